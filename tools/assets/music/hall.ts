import { samplesOf } from "../sound/finished";
import { Track } from "./track";

/** Lengths of the room's delay lines in samples. They have no common divisor, so that no echo stands out. */
const lines = [1557, 1867, 2251, 2687, 3167, 3607, 4057, 4517];

/**
 * Returns the echo of a track in a wide, soft room. The track goes round twice, so that the room is already full when
 * the loop begins.
 */
export function inHall(dry: Track, seconds = 3.4): Track {
  const wet = new Track(dry.length);
  const delays = lines.map((length) => new Float32Array(length));
  const places = lines.map(() => 0);
  const damped = new Float32Array(lines.length);
  const losses = lines.map((length) => 0.001 ** (length / samplesOf(seconds)));
  const [left, right] = dry.channels;
  const heard = new Float32Array(lines.length);
  for (let pass = 0; pass < 2; pass++) {
    for (let i = 0; i < dry.length; i++) {
      let sum = 0;
      for (let k = 0; k < lines.length; k++) {
        // The room swallows high notes first.
        damped[k] += 0.42 * (delays[k][places[k]] - damped[k]);
        heard[k] = damped[k];
        sum += heard[k];
      }
      const shared = (sum * 2) / lines.length;
      for (let k = 0; k < lines.length; k++) {
        delays[k][places[k]] = (heard[k] - shared) * losses[k] + (k % 2 ? right[i] : left[i]) * 0.35;
        if (++places[k] === lines[k]) places[k] = 0;
      }
      wet.channels[0][i] = heard[0] + heard[2] - heard[4] + heard[6];
      wet.channels[1][i] = heard[1] + heard[3] - heard[5] + heard[7];
    }
  }
  return wet;
}
