import type { NoiseVoice, ToneVoice, Voice } from "../synth/voice";

type Random = () => number;

/** Two glasses that meet. */
export const clinkVoices = (random: Random): Voice[] =>
  [0, 0.045].flatMap((at) =>
    [
      [2950, 0.3],
      [4370, 0.2],
      [6120, 0.12],
    ].map(([hz, peak]) => ({ at, hz: hz * (0.98 + 0.04 * random()), peak, attackS: 0.002, lengthS: 0.28 })),
  );

/** Wings of a flock that takes off, slower and softer as it gains height. */
export function flutterVoices(random: Random): Voice[] {
  let at = 0;
  return Array.from({ length: 16 }, (_, k) => {
    const beat: NoiseVoice = {
      at,
      filter: { type: "bandpass", hz: 1400 + 900 * random(), q: 0.9 },
      peak: 1.3 * (1 - k / 18),
      attackS: 0.012,
      lengthS: 0.07,
    };
    at += 0.085 - 0.002 * k + 0.01 * random();
    return beat;
  });
}

/** A band's flourish: two short chords and a long one. */
export const tuschVoices = (random: Random): Voice[] =>
  [
    [0, 0.13],
    [0.17, 0.13],
    [0.34, 0.95],
  ].flatMap(([at, lengthS]) =>
    [262, 330, 392, 523].map((hz): ToneVoice => ({
      at,
      hz: hz * (0.997 + 0.006 * random()),
      type: "sawtooth",
      peak: 0.17,
      attackS: 0.025,
      holdS: 0.7 * lengthS,
      lengthS,
      filter: { type: "lowpass", hz: 2400, q: 0.707 },
    })),
  );

const bellPartials = [
  [0.5, 0.5, 5],
  [1, 0.6, 3.5],
  [1.2, 0.35, 2.5],
  [1.5, 0.25, 2],
  [2, 0.3, 1.6],
  [2.67, 0.12, 1],
];

export const bellVoices = (hz: number): Voice[] =>
  bellPartials.map(([ratio, peak, lengthS]) => ({ hz: hz * ratio, peak: 0.12 * peak, attackS: 0.01, lengthS }));
