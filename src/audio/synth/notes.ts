/** A part of a note: its pitch, gain and length relative to the note's own. */
export interface TimbrePartial {
  ratio: number;
  type: "sine" | "triangle";
  gain: number;
  decay: number;
}

const sine = (ratio: number, gain: number, decay: number): TimbrePartial => ({ ratio, type: "sine", gain, decay });
const triangle = (ratio: number, gain: number, decay: number): TimbrePartial => ({
  ratio,
  type: "triangle",
  gain,
  decay,
});

export const timbres = {
  marimba: [sine(1, 1, 1), triangle(1, 0.25, 0.7), sine(4, 0.16, 0.14), sine(10, 0.035, 0.05)],
  bell: [sine(1, 1, 1), triangle(1, 0.18, 0.8), sine(2, 0.32, 0.7), sine(3, 0.14, 0.45), sine(4.2, 0.06, 0.3)],
  soft: [sine(1, 1, 1), triangle(1, 0.3, 1), sine(2, 0.08, 0.6)],
} as const satisfies Readonly<Record<string, readonly TimbrePartial[]>>;

export type Timbre = keyof typeof timbres;

export const maxPartialHz = 9000;
const attacksS: Readonly<Record<Timbre, number>> = { marimba: 0.004, bell: 0.003, soft: 0.025 };
const pentatonicIntervals = [0, 3, 5, 7, 10];

export const midiToHz = (note: number): number => 440 * 2 ** ((note - 69) / 12);

/**
 * Note that lies `step` steps above `base` in a pentatonic scale, in which no two notes clash. Negative steps go down.
 */
export function pentatonicStep(base: number, step: number): number {
  const octave = Math.floor(step / 5);
  return base + 12 * octave + pentatonicIntervals[step - 5 * octave];
}

/** Partials of a note, without those that are too high to be pleasant. */
export const timbrePartials = (timbre: Timbre, hz: number): readonly TimbrePartial[] =>
  timbres[timbre].filter(({ ratio }) => hz * ratio <= maxPartialHz);

export const timbreAttackS = (timbre: Timbre): number => attacksS[timbre];
