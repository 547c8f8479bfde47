import { chance } from "../kit/chance";
import { sampleRate } from "../kit/ogg";
import { inHall } from "./hall";
import { bass, guitar, strings, tick, tines } from "./instruments";
import { bars, melody, picking } from "./score";
import { type Stereo, Track } from "./track";

/** Length of a beat in whole samples: about 76 beats a minute. */
export const beatSamples = 34_800;
export const loopSamples = bars.length * 4 * beatSamples;
const beatS = beatSamples / sampleRate;

/** Music for the screens between rides: an evening with a guitar, and somewhere a freewheel ticks. */
export function horizonLoop(): Stereo {
  const near = new Track(loopSamples);
  const far = new Track(loopSamples);
  const draw = chance("horizon loop");
  const at = (bar: number, beat: number) => (bar * 4 + beat) * beatSamples;

  bars.forEach(({ root, notes }, bar) => {
    notes.forEach((note, i) =>
      far.add(at(bar, 0) - 0.6 * sampleRate, strings(note, 4 * beatS, `strings ${bar} ${i}`), 0.062, (i - 1.5) * 0.45),
    );
    near.add(at(bar, 0), bass(root, 2.9 * beatS, ""), 0.13);
    near.add(at(bar, 3), bass(bar % 4 === 3 ? root + 7 : root, 0.9 * beatS, ""), 0.075);
    picking[bar % picking.length].forEach((string, eighth) => {
      const note = string === 0 ? root + 12 : notes[string - 1] + (string > 2 ? 12 : 0);
      const late = draw.between(0, 0.016) * sampleRate;
      const strength = (eighth === 0 ? 1 : eighth % 2 ? 0.62 : 0.78) * draw.between(0.85, 1.1);
      near.add(at(bar, eighth / 2) + late, guitar(note, 3.2, `guitar ${bar} ${eighth}`), 0.3 * strength, -0.28);
    });
    // The freewheel ticks through every other bar, slower and slower.
    if (bar % 2 === 1) {
      for (let i = 0, beat = 1; beat < 3.9; i++, beat += 0.12 + 0.012 * i)
        far.add(at(bar, beat), tick(`tick ${i % 5}`), 0.05 * (1 - beat / 4.4), 0.55 - 0.25 * beat);
    }
  });
  for (const [bar, beat, note, beats] of melody) {
    const sound = tines(note, beats * beatS * 0.96, "");
    near.add(at(bar, beat), sound, 0.105, 0.24);
    // Two quiet echoes, as if from across the valley.
    far.add(at(bar, beat + 0.75), sound, 0.032, -0.6);
    far.add(at(bar, beat + 1.5), sound, 0.016, 0.6);
  }

  const room = new Track(loopSamples);
  room.mix(near, 0.5);
  room.mix(far);
  near.mix(far, 0.8);
  near.mix(inHall(room), 0.55);
  return levelled(near.channels);
}

/** Scales the music to a peak of 0.8, and rounds its peaks off so that all else gets louder. */
function levelled(channels: Stereo): Stereo {
  let peak = 0;
  for (const channel of channels) for (const value of channel) peak = Math.max(peak, Math.abs(value));
  return channels.map((channel) =>
    channel.map((value) => (0.8 * Math.tanh((0.7 * value) / peak)) / Math.tanh(0.7)),
  ) as unknown as Stereo;
}
