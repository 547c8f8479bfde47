import { dbToGain } from "../mixer/curves";
import { playVoice, type NoiseVoice, type ToneVoice, type Voice, type VoiceOut } from "../synth/voice";
import { jointGapS, shiftShape } from "./bikeCurves";

interface More {
  at?: number;
  attackS?: number;
}

const tone = (hz: number, lengthS: number, peak: number, more: More & Partial<ToneVoice> = {}): ToneVoice => ({
  hz,
  lengthS,
  peak,
  attackS: 0.008,
  ...more,
});
const burst =
  (type: "lowpass" | "highpass" | "bandpass") =>
  (hz: number, toHz: number, q: number, lengthS: number, peak: number, more: More = {}): NoiseVoice => ({
    filter: { type, hz, toHz, q },
    lengthS,
    peak,
    attackS: 0.003,
    ...more,
  });
const [band, low, high] = [burst("bandpass"), burst("lowpass"), burst("highpass")];

const mallet = (hz: number, lengthS: number, peak: number, at = 0): ToneVoice[] => [
  tone(hz, lengthS, peak, { at }),
  tone(hz, 0.6 * lengthS, 0.35 * peak, { at, type: "triangle" }),
  tone(4 * hz, 0.22 * lengthS, 0.16 * peak, { at }),
];

/** A short sound: its voices, share of reverb, stereo position and gain. */
export interface ShotRecipe {
  voices: readonly Voice[];
  verb?: number;
  pan?: number;
  db?: number;
  brass?: readonly BrassNote[];
}
export interface BrassNote {
  hz: number;
  at: number;
  lengthS: number;
  peak: number;
}

type Random = () => number;

export const engageShot: ShotRecipe = {
  voices: [
    band(2600, 1800, 3, 0.03, 0.18),
    tone(1900, 0.04, 0.04, { type: "triangle", toHz: 1500 }),
    tone(240, 0.06, 0.06, { at: 0.005, toHz: 170 }),
  ],
};

export function jointShot(speedMs: number, random: Random): ShotRecipe {
  const strength = 0.6 * Math.min(1, speedMs / 8);
  const hit = (at: number, k: number): Voice[] => [
    low(900, 300, 1, 0.05, strength * k, { at }),
    tone(120 * (0.95 + 0.1 * random()), 0.09, 0.9 * strength * k, { at, toHz: 80 }),
    tone(1450 * (0.97 + 0.06 * random()), 0.05, 0.12 * strength * k, { at: at + 0.003, type: "triangle" }),
  ];
  return { verb: 0.1, voices: [...hit(0, 1), ...hit(jointGapS(speedMs), 0.8)] };
}

export function pebbleShot(speedMs: number, random: Random): ShotRecipe {
  const pan = (random() - 0.5) * 0.6;
  const gain = 0.012 + 0.02 * random() * Math.min(1, speedMs / 8);
  const first = tone(2600 + 3000 * random(), 0.03 + 0.03 * random(), gain);
  const second =
    random() < 0.4 ? [tone(2200 + 2400 * random(), 0.025, 0.6 * gain, { at: 0.02 + 0.04 * random() })] : [];
  return { pan, voices: [first, ...second] };
}

export function clankShot(speedMs: number, random: Random): ShotRecipe {
  const pan = (random() - 0.5) * 0.3;
  const gain = 0.03 * Math.min(1, speedMs / 6);
  const hits = Array.from({ length: 2 + Math.floor(3 * random()) }, (_, e) => {
    const at = e * (0.012 + 0.01 * random());
    return [
      band(2350, 2000, 12, 0.02, gain / (e + 1), { at }),
      tone(1250 * (0.97 + 0.06 * random()), 0.05, (0.5 * gain) / (e + 1), { at, type: "triangle" }),
    ];
  });
  return { pan, voices: hits.flat() };
}

export function shiftShot(up: boolean, load: number, random: Random): ShotRecipe {
  const { lagS, clunk, rattle, bright } = shiftShape(up, load);
  let at = lagS + 0.03;
  const rattles = Array.from({ length: rattle }, (_, e) => {
    if (e > 0) at += 0.016 + 0.014 * random();
    return band(2200 * bright + 600 * random(), 1700, 5, 0.02, (0.2 * clunk) / (1 + 0.6 * e), { at });
  });
  return {
    pan: 0.15,
    db: 6,
    voices: [
      band(4200 * bright, 3600 * bright, 4, 0.018, 0.16),
      band(2600 * bright, 1500, 3, 0.05, (0.5 * clunk) / 0.4, { at: lagS }),
      tone(1300 * bright, 0.07, 0.1 * clunk, { at: lagS, type: "triangle", toHz: 950 * bright }),
      tone(230, 0.09, 0.3 * clunk, { at: lagS + 0.004, toHz: 160 }),
      ...rattles,
    ],
  };
}

export const bikeBellShot: ShotRecipe = {
  verb: 0.15,
  db: 4,
  voices: [0, 0.16].flatMap((at) =>
    [
      [1, 0.16],
      [2.76, 0.07],
      [5.4, 0.035],
    ].map(([ratio, gain]) => tone(2350 * ratio, 0.55 / Math.sqrt(ratio), gain, { at })),
  ),
};

const bigBellPartials = [
  [0.5, 0.18, 3.2],
  [1, 0.22, 2.4],
  [1.2, 0.12, 1.8],
  [1.5, 0.09, 1.5],
  [2, 0.12, 1.4],
  [2.51, 0.05, 0.9],
  [3, 0.04, 0.7],
];

export const bigBellShot = (random: Random): ShotRecipe => ({
  verb: 0.55,
  voices: [
    [0, 0.7],
    [1.1, 0.56],
  ].flatMap(([at, r]) => [
    ...bigBellPartials.map(([ratio, gain, lengthS]) =>
      tone(392 * ratio * (1 + (random() - 0.5) * 0.002), lengthS * r, gain * r, { at, attackS: 0.004 }),
    ),
    band(1800, 1200, 2, 0.05, 0.12 * r, { at }),
  ]),
});

export const whistlesShot = (strength: number): ShotRecipe => ({
  verb: 0.2,
  voices: [band(900, 700, 6, 0.9, 0.1 * strength, { at: 0.2, attackS: 0.05 })],
});

export function fireworkShots(delayS: number, whistleS: number, random: Random): readonly ShotRecipe[] {
  const pan = (random() - 0.5) * 1.2;
  const whistleAt = Math.max(0, delayS - whistleS);
  const at = Math.max(0, delayS);
  return [
    {
      verb: 0.5,
      pan,
      voices: [
        tone(700 + 300 * random(), whistleS, 0.045, { at: whistleAt, toHz: 2400 + 600 * random() }),
        low(2400, 110, 0.7, 1.6, 0.5, { at, attackS: 0.002 }),
        tone(58, 0.7, 0.2, { at, toHz: 32 }),
        band(900, 400, 1.2, 0.25, 0.2, { at, attackS: 0.002 }),
      ],
    },
    {
      verb: 0.35,
      pan: 0.6 * pan,
      voices: Array.from({ length: 16 }, () =>
        high(3000, 2000, 1, 0.03, 0.1 + 0.12 * random(), { at: at + 0.25 + 1.1 * random() }),
      ),
    },
  ];
}

export const whooshVoices: readonly NoiseVoice[] = [
  band(300, 3200, 1.4, 0.65, 0.45, { attackS: 0.25 }),
  band(600, 4200, 2, 0.5, 0.18, { at: 0.08, attackS: 0.2 }),
];

const run = [523.25, 659.25, 783.99, 1046.5];
const chords = { best: [261.63, 523.25, 659.25, 783.99, 1046.5, 1318.5], usual: [523.25, 659.25, 783.99] };

export function fanfareShot(isBest: boolean): ShotRecipe {
  const at = 0.48;
  const chord = isBest ? chords.best : chords.usual;
  const [lengthS, peak, ringS] = isBest ? [1.8, 0.035, 1.6] : [1.1, 0.045, 1];
  return {
    verb: 0.4,
    brass: [
      ...run.map((hz, k) => ({ hz, at: 0.12 * k, lengthS: 0.24, peak: 0.07 })),
      ...chord.map((hz) => ({ hz, at, lengthS, peak })),
    ],
    voices: [
      ...run.flatMap((hz, k) => mallet(2 * hz, 0.3, 0.035, 0.12 * k)),
      ...chord.flatMap((hz) => mallet(2 * hz, ringS, 0.015, at)),
      tone(98, 0.8, 0.12, { at, toHz: 82 }),
      band(700, 300, 1.5, 0.25, 0.12, { at, attackS: 0.002 }),
      ...(isBest ? [high(5000, 3500, 0.7, 2, 0.07, { at, attackS: 0.01 })] : []),
    ],
  };
}

export const chimeShot = (isHigh: boolean): ShotRecipe => ({
  verb: 0.25,
  db: 8,
  voices: [...mallet(isHigh ? 1318.5 : 1046.5, 0.3, 0.12), ...mallet(isHigh ? 2093 : 1568, 0.42, 0.11, 0.07)],
});

export const beepShot = (isStart: boolean): ShotRecipe =>
  isStart
    ? { verb: 0.3, db: 5, voices: [...mallet(1046.5, 0.7, 0.17), tone(523.25, 0.5, 0.06, { type: "triangle" })] }
    : { verb: 0.15, db: 8, voices: mallet(523.25, 0.22, 0.17) };

export const sparkleShot: ShotRecipe = {
  verb: 0.35,
  db: 8,
  voices: [1046.5, 1174.7, 1318.5, 1568, 1760, 2093].flatMap((hz, k) => mallet(hz, 0.45, 0.05, 0.055 * k)),
};

/** Plays a brass note: two oscillators, slightly out of tune, behind a low-pass filter that opens as lips do. */
function playBrass({ ctx, dest, t: start }: VoiceOut, { hz, at, lengthS, peak }: BrassNote): void {
  const t = start + at;
  const endS = t + lengthS + 0.3;
  const lips = new BiquadFilterNode(ctx, { type: "lowpass", frequency: 380, Q: 1.2 });
  lips.frequency.setValueAtTime(380, t);
  lips.frequency.exponentialRampToValueAtTime(Math.min(2600, 3.2 * hz), t + 0.06);
  lips.frequency.exponentialRampToValueAtTime(Math.min(1800, 2.2 * hz), t + 0.7 * lengthS);
  const gain = new GainNode(ctx, { gain: 0 });
  gain.gain.setValueAtTime(0.0001, t);
  gain.gain.exponentialRampToValueAtTime(peak, t + 0.035);
  gain.gain.setTargetAtTime(0.75 * peak, t + 0.06, 0.1);
  gain.gain.setTargetAtTime(0.0001, t + 0.75 * lengthS, 0.15 * lengthS);
  lips.connect(gain).connect(dest);
  for (const detune of [-5, 5]) {
    const reed = new OscillatorNode(ctx, { type: "sawtooth", frequency: hz, detune });
    reed.connect(lips);
    reed.start(t);
    reed.stop(endS);
    if (detune > 0) reed.onended = () => gain.disconnect();
  }
}

export function playShot(out: VoiceOut, { voices, brass = [] }: ShotRecipe): void {
  for (const voice of voices) playVoice(out, voice);
  for (const note of brass) playBrass(out, note);
}

export const shotGain = ({ db = 0 }: ShotRecipe): number => dbToGain(db);
