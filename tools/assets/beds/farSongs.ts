import type { Chance } from "../kit/chance";
import { sampleRate } from "../kit/ogg";
import { samplesOf } from "../sound/finished";
import { softened, surrounded } from "../sound/air";
import { whistle } from "../voices/song";
import type { Loop } from "./loops";

interface Singer {
  hz: number;
  syllables: number;
  everyS: number;
  bends: readonly number[][];
  gain: number;
  pan: number;
}

/** A bird with a pitch and a pace of its own, and with the syllables that it likes. */
const singer = (draw: Chance, [low, high]: readonly [number, number]): Singer => ({
  hz: low * (high / low) ** draw(),
  syllables: Math.round(draw.between(2, 11)),
  everyS: draw.between(0.09, 0.3),
  gain: draw.between(0.15, 1) ** 1.5,
  pan: draw.between(-0.9, 0.9),
  bends: [0, 1, 2, 3, 4].map(() => [0, 1, 2].map(() => draw.between(0.78, 1.25))),
});

/** Birds all over the place, so far away that the wood between has blurred them: nobody could say what they sing. */
export function farSongs(
  length: number,
  draw: Chance,
  singers: number,
  hz: readonly [number, number],
): readonly [Loop, Loop] {
  // Samples before the loop's start. They repeat its end, so that what still rings there is heard at the start.
  const lead = samplesOf(1);
  const sides = [new Float32Array(length + lead), new Float32Array(length + lead)] as const;
  for (let bird = 0; bird < singers; bird++) {
    const { hz: pitch, syllables, everyS, bends, gain, pan } = singer(draw, hz);
    const phraseS = syllables * everyS;
    for (
      let atS = draw.between(0, 6);
      atS < length / sampleRate - phraseS - 0.4;
      atS += phraseS + draw.between(2.5, 9)
    ) {
      const phrase = new Float32Array(samplesOf(phraseS + 0.4));
      // In each phrase, the bird picks other syllables, and climbs or sinks with them.
      const [high, slope] = [draw.between(0.88, 1.13), draw.between(-0.2, 0.2)];
      const [first, second] = [draw.pick(bends), draw.pick(bends)];
      for (let k = 0; k < syllables; k++) {
        const bend = k % 3 === 2 ? second : first;
        const climb = high * (1 + (slope * k) / syllables) * draw.between(0.96, 1.04);
        whistle(phrase, draw, {
          at: k * everyS * draw.between(0.9, 1.1),
          seconds: everyS * draw.between(0.5, 0.8),
          hz: bend.map((share) => pitch * climb * share),
          gain: gain * draw.between(0.5, 1),
        });
      }
      const far = softened(phrase, 2500 + 5000 * gain);
      const start = lead + samplesOf(atS);
      far.forEach((x, i) =>
        sides.forEach((side, s) => {
          side[start + i] += x * Math.sqrt(0.5 + (s ? 0.45 : -0.45) * pan);
        }),
      );
    }
  }
  return sides.map((side) => {
    side.copyWithin(0, length);
    return surrounded(side, draw, { seconds: 0.8, gain: 0.9, hz: 4200 }).subarray(lead);
  }) as unknown as readonly [Loop, Loop];
}
