import { midiToHz, timbreAttackS, timbrePartials, type Timbre } from "../../synth/notes";
import type { NoiseVoice, ToneVoice, Voice } from "../../synth/voice";
import { edgeBumpTone, type CueId, type SoundCue } from "./cueTable";

export interface CueForm {
  pan?: number;
  send: number;
  voices: readonly Voice[];
}

/** How a recording is played in place of a synthesised cue. */
export interface CueSample {
  at: number;
  gain: number;
  send: number;
  pan?: number;
}

const soft = { soft: true } as const;

const note = (at: number, hz: number, lengthS: number, peak: number, timbre: Timbre): ToneVoice[] =>
  timbrePartials(timbre, hz).map(({ ratio, type, gain, decay }) => {
    const attackS = timbreAttackS(timbre);
    return {
      at,
      hz: hz * ratio,
      type,
      peak: peak * gain,
      attackS,
      lengthS: attackS + Math.max(0.02, lengthS * decay),
      ...soft,
    };
  });

/** Plays MIDI notes one after the other, `step` seconds apart. */
const notes = (
  list: readonly number[],
  at: number,
  step: number,
  lengthS: number,
  peak: number,
  timbre: Timbre,
): ToneVoice[] => list.flatMap((midi, k) => note(at + step * k, midiToHz(midi), lengthS, peak, timbre));

const glide = (
  at: number,
  hz: number,
  toHz: number,
  lengthS: number,
  peak: number,
  { type = "sine", attackS = 0.005 }: { type?: OscillatorType; attackS?: number } = {},
): ToneVoice => ({ at, hz, toHz, type, peak, attackS, lengthS: attackS + lengthS, ...soft });

const sweep = (
  lengthS: number,
  peak: number,
  type: "bandpass" | "lowpass",
  hz: number,
  toHz: number,
  q: number,
  attackS: number,
): NoiseVoice => ({ filter: { type, hz, toHz, q }, peak, attackS, lengthS: attackS + lengthS, ...soft });

type Form = (cue: SoundCue, wish: { random: () => number; pointsNote: number }) => CueForm;

/** Synthesised form of each cue. */
export const cueForms: Readonly<Record<CueId, Form>> = {
  badge: () => ({
    send: 0.42,
    voices: [
      ...notes([72, 76, 79, 84], 0, 0.1, 0.5, 0.11, "marimba"),
      ...notes([72, 76, 79, 84, 88], 0.42, 0.022, 1.9, 0.05, "bell"),
      ...notes([96, 100, 103, 108], 0.48, 0.05, 0.5, 0.018, "bell"),
    ],
  }),
  level: () => ({
    send: 0.38,
    voices: [
      ...notes([79, 84, 88], 0, 0.08, 0.35, 0.1, "marimba"),
      ...notes([79, 84, 88], 0.26, 0.02, 1.1, 0.045, "bell"),
    ],
  }),
  markBest: () => ({
    send: 0.45,
    voices: [...notes([84, 88, 91, 96], 0.15, 0.03, 1.4, 0.055, "bell"), ...notes([108], 0.32, 0, 0.6, 0.015, "bell")],
  }),
  lapRecord: () => ({
    send: 0.4,
    voices: [
      ...notes([79, 84, 88, 91], 0.15, 0.07, 0.4, 0.09, "marimba"),
      ...notes([84, 88, 91], 0.45, 0.02, 1.1, 0.04, "bell"),
    ],
  }),
  lapFast: () => ({ send: 0.3, voices: notes([84, 91], 0.1, 0.09, 0.45, 0.08, "marimba") }),
  forkAhead: () => ({ send: 0.3, voices: notes([79, 84], 0, 0.18, 0.5, 0.07, "soft") }),
  forkChoice: ({ dir }) => ({
    pan: 0.75 * dir,
    send: 0.12,
    voices: [
      sweep(0.025, 0.08, "bandpass", 3200, 2400, 2.2, 0.002),
      ...notes([dir === 0 ? 96 : 91], 0.004, 0, 0.07, 0.035, "marimba"),
    ],
  }),
  forkTaken: ({ dir }) => ({ pan: 0.4 * dir, send: 0.25, voices: notes([84, 88], 0, 0.07, 0.3, 0.075, "marimba") }),
  laneChange: ({ dir }) => ({
    pan: 0.5 * dir,
    send: 0.05,
    voices: [sweep(0.24, 0.035, "bandpass", 700, 2200, 1.2, 0.08)],
  }),
  dodge: ({ strength }, { random }) => ({
    pan: (random() - 0.5) * 0.6,
    send: 0.08,
    voices: [sweep(0.28, 0.05 + 0.1 * strength, "bandpass", 2400, 600, 0.9, 0.03)],
  }),
  edgeBump({ strength }) {
    const { gain, cutoffHz } = edgeBumpTone(strength);
    return {
      send: 0.05,
      voices: [
        sweep(0.2, 0.22 * gain, "lowpass", cutoffHz, 220, 0.8, 0.004),
        glide(0, 110, 55, 0.25, 0.18 * gain),
        glide(0, 260, 170, 0.12, 0.07 * gain, { type: "triangle" }),
      ],
    };
  },
  overtake: () => ({
    send: 0.2,
    voices: [glide(0, midiToHz(84), midiToHz(88), 0.14, 0.035), ...notes([88], 0.1, 0, 0.3, 0.05, "marimba")],
  }),
  draftFound: () => ({
    send: 0.2,
    voices: [
      sweep(0.6, 0.05, "lowpass", 250, 1800, 0.7, 0.35),
      glide(0.05, midiToHz(72), midiToHz(79), 0.6, 0.022, { attackS: 0.3 }),
    ],
  }),
  intervalOk: () => ({ send: 0.3, voices: notes([84, 91], 0, 0.12, 0.45, 0.09, "marimba") }),
  intervalDone: () => ({ send: 0.25, voices: notes([79, 79], 0, 0.16, 0.35, 0.055, "soft") }),
  points: (_, { pointsNote }) => ({ send: 0.15, voices: notes([pointsNote], 0, 0, 0.2, 0.04, "bell") }),
};

const samples: Readonly<Partial<Record<CueId, CueSample>>> = {
  badge: { at: 0, gain: 0.75, send: 0.25 },
  level: { at: 0, gain: 0.7, send: 0.25 },
  markBest: { at: 0.15, gain: 0.7, send: 0.3 },
  lapRecord: { at: 0.15, gain: 0.7, send: 0.3 },
  forkAhead: { at: 0, gain: 0.55, send: 0.2 },
  forkTaken: { at: 0, gain: 0.5, send: 0.2 },
  points: { at: 0, gain: 0.35, send: 0.15 },
};

export const cueSample = ({ id, dir }: SoundCue): CueSample => ({
  ...(samples[id] ?? { at: 0, gain: 0.5, send: 0.2 }),
  pan: id === "forkTaken" ? 0.4 * dir : 0,
});
