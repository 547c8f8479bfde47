import { clamp, finiteOr } from "../../core/numbers";
import { pentatonicStep, type Timbre } from "../../audio/synth/notes";

/** One enveloped tone. Times count from the moment of the call. */
export interface ToneOptions {
  at?: number;
  dur: number;
  type?: OscillatorType;
  gain?: number;
  /** The frequency to which the tone glides, in Hz. */
  to?: number;
  attack?: number;
  detune?: number;
  /** Cut-off frequency of a low-pass filter, in Hz. */
  lp?: number;
  /** Share of the sound that is sent to the reverb. */
  verb?: number;
  music?: boolean;
}

export interface NoiseHitOptions {
  at?: number;
  dur: number;
  freq: number;
  to?: number;
  type?: "bandpass" | "lowpass" | "highpass";
  q?: number;
  gain?: number;
  attack?: number;
  verb?: number;
  music?: boolean;
}

export interface VoiceOptions {
  at?: number;
  dur: number;
  gain?: number;
  timbre?: Timbre;
  verb?: number;
  music?: boolean;
}

/** A tone, a noise or a note. A sound is a list of such parts. */
export type Part =
  | readonly ["tone", number, ToneOptions]
  | readonly ["noise", NoiseHitOptions]
  | readonly ["voice", number, VoiceOptions];

const tone = (hz: number, options: ToneOptions): Part => ["tone", hz, options];
const noise = (options: NoiseHitOptions): Part => ["noise", options];
const voice = (note: number, dur: number, gain: number, verb: number, more: Partial<VoiceOptions> = {}): Part => [
  "voice",
  note,
  { dur, gain, verb, ...more },
];
const bell = { timbre: "bell" } as const;
const bells = (notes: readonly number[], from: number, step: number, dur: number, gain: number, verb: number): Part[] =>
  notes.map((note, i) => voice(note, dur, gain, verb, { at: from + step * i, ...bell }));

export const arpeggio = [0, 4, 7, 12, 16, 19, 24] as const;

export const pling = (note: number, bright: boolean, at: number): Part[] => [
  voice(note, bright ? 0.38 : 0.26, 0.2, 0.14, { at }),
  ...(bright ? [voice(note + 12, 0.4, 0.07, 0.25, { at: at + 0.012, ...bell })] : []),
];

export const arp = (base: number, intervals: readonly number[], step: number, gain: number): Part[] =>
  intervals.map((interval, k) =>
    voice(base + interval, k === intervals.length - 1 ? 0.7 : 0.36, 1.3 * gain, 0.22, {
      at: k * step,
      timbre: k === intervals.length - 1 ? "bell" : "marimba",
    }),
  );

export const thud = (g: number): Part[] => [
  tone(120, { to: 40, dur: 0.35, gain: g, verb: 0 }),
  tone(240, { to: 110, type: "triangle", dur: 0.14, gain: 0.3 * g, verb: 0.05 }),
  noise({ type: "lowpass", freq: 600, dur: 0.25, gain: 0.65 * g }),
];

export const miss: readonly Part[] = [
  tone(392, { to: 311, type: "triangle", dur: 0.2, gain: 0.07, lp: 1400, verb: 0.08 }),
  tone(196, { to: 155, dur: 0.18, gain: 0.04, verb: 0 }),
];

export const whoosh = (up: boolean, gain: number): Part[] => [
  noise({ q: 1.8, freq: up ? 500 : 2500, to: up ? 3000 : 400, dur: 0.45, gain, attack: 0.12, verb: 0.08 }),
];

export const pickup: readonly Part[] = [
  voice(88, 0.16, 0.09, 0.18, bell),
  voice(95, 0.26, 0.09, 0.18, { at: 0.06, ...bell }),
];

export const power: readonly Part[] = [
  tone(220, { to: 880, type: "triangle", dur: 0.5, gain: 0.11, verb: 0.1 }),
  tone(440, { to: 1760, dur: 0.5, gain: 0.04, verb: 0.1 }),
  ...whoosh(true, 0.16),
  voice(96, 0.4, 0.03, 0.3, { at: 0.45, ...bell }),
];

/** Beep of a countdown with `n` seconds left; 0 is the start. */
export const countdown = (n: number): Part[] =>
  n > 0
    ? [voice(72, 0.22, 0.17, 0.12), voice(84, 0.12, 0.03, 0, { timbre: "soft" })]
    : [voice(84, 0.75, 0.15, 0.25, bell), voice(72, 0.4, 0.08, 0.1)];

export const success: readonly Part[] = [72, 76, 79, 84].map((note, i) =>
  voice(note, i === 3 ? 0.7 : 0.3, 0.15, 0.22, { at: 0.075 * i, timbre: i === 3 ? "bell" : "marimba" }),
);

/** Sound for `count` hits in a row: its note climbs with them. */
export function combo(count: number): Part[] {
  const k = clamp(Math.floor(finiteOr(count, 0)), 0, 14);
  const note = pentatonicStep(72, k);
  const sparkles = Math.floor(count) === k && (k === 5 || k === 10);
  return [
    voice(note, 0.25, 0.15, 0.15),
    ...(sparkles ? bells([note + 12, note + 19, note + 24], 0.06, 0.05, 0.35, 0.04, 0.3) : []),
  ];
}

export function levelUp(level: number): Part[] {
  const reached = clamp(Math.floor(finiteOr(level, 2)), 2, 5);
  const base = 67 + 2 * (reached - 2);
  const steps = arpeggio.slice(0, reached + 1);
  return [
    ...steps.map((interval, k) =>
      k === reached
        ? voice(base + interval, 0.5, 0.13, 0.2, { at: 0.055 * k, ...bell })
        : voice(base + interval, 0.2, 0.11, 0.2, { at: 0.055 * k }),
    ),
    ...(reached >= 4 ? [voice(base + 24, 0.6, 0.035, 0.35, { at: (reached + 1) * 0.055, ...bell })] : []),
  ];
}

export const grandLevelUp: readonly Part[] = [
  ...[72, 76, 79, 84].map((note, i) => voice(note, 0.4, 0.14, 0.25, { at: 0.1 * i })),
  ...bells([72, 76, 79, 84, 88], 0.42, 0.022, 1.6, 0.06, 0.4),
  ...bells([96, 100, 103, 108], 0.5, 0.05, 0.45, 0.02, 0.4),
];

const music = { music: true, verb: 0 } as const;

/**
 * Bass drum of the rhythm game. Here and in the instruments below, `at` is when the sound begins, in seconds from now.
 */
export const kick = (at: number, g: number): Part[] => [
  tone(150, { at, to: 45, dur: 0.28, gain: g, ...music }),
  tone(320, { at, to: 110, type: "triangle", dur: 0.05, gain: 0.22 * g, ...music }),
  noise({ at, type: "highpass", freq: 3500, dur: 0.012, gain: 0.12 * g, ...music }),
];

export const snare = (at: number, g: number): Part[] => [
  noise({ at, freq: 1600, q: 0.9, dur: 0.15, gain: g, music: true, verb: 0.12 }),
  noise({ at, type: "highpass", freq: 5000, dur: 0.09, gain: 0.4 * g, ...music }),
  tone(200, { at, to: 165, type: "triangle", dur: 0.08, gain: 0.45 * g, ...music }),
];

export const hat = (at: number, open: boolean, g: number): Part[] => [
  noise({ at, type: "highpass", freq: 7500, dur: open ? 0.18 : 0.04, gain: 0.8 * g, ...music }),
  noise({ at, freq: 10_000, q: 1.5, dur: open ? 0.14 : 0.035, gain: 0.5 * g, ...music }),
];

export const bass = (at: number, hz: number, dur: number, g: number): Part[] => [
  tone(hz, { at, dur, type: "sawtooth", lp: 520, gain: 0.7 * g, attack: 0.01, ...music }),
  tone(hz, { at, dur, type: "triangle", gain: 0.5 * g, attack: 0.01, ...music }),
  tone(2 * hz, { at, dur: 0.8 * dur, gain: 0.15 * g, attack: 0.01, ...music }),
];

export const lead = (at: number, hz: number, dur: number, g: number): Part[] => [
  tone(hz, { at, dur, type: "triangle", gain: 1.3 * g, attack: 0.01, music: true, verb: 0.18 }),
  tone(hz, { at, dur, type: "sawtooth", detune: 7, lp: 2000, gain: 0.45 * g, attack: 0.012, music: true, verb: 0.18 }),
  tone(2 * hz, { at, dur: 0.6 * dur, gain: 0.15 * g, attack: 0.01, ...music }),
];

export const pad = (at: number, pitches: readonly number[], dur: number, g: number): Part[] =>
  pitches.flatMap((hz) => [
    ...[-8, 8].map((detune) =>
      tone(hz, {
        at,
        dur,
        type: "sawtooth",
        detune,
        lp: 900,
        gain: 0.6 * g,
        attack: 0.3 * dur,
        music: true,
        verb: 0.25,
      }),
    ),
    tone(hz, { at, dur, type: "triangle", gain: 0.5 * g, attack: 0.3 * dur, ...music }),
  ]);
