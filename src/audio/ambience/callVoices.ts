import type { NoiseVoice, ToneVoice } from "../synth/voice";
import type { CallKind } from "./ambienceCalls";

export interface CallNoise extends NoiseVoice {
  pink?: boolean;
}
export type CallVoice = ToneVoice | CallNoise;

/** A synthesised call, for when no recording is available. */
export interface MadeCall {
  voices: readonly CallVoice[];
  lengthS: number;
  /** Seconds in which the sound passes from one side to the other; missing for sounds that stay in one place. */
  passesS?: number;
}

type Random = () => number;
type Partial3 = readonly [ratio: number, gain: number, lengthS: number];

const soft = { soft: true, floor: 0.0004 } as const;

interface ToneWish {
  at?: number;
  type?: OscillatorType;
  attackS?: number;
  vibrato?: ToneVoice["vibrato"];
  band?: readonly [hz: number, q: number];
}

/**
 * Makes a tone whose pitch moves evenly from point to point. Each point of `path` holds the seconds after the start and
 * the pitch in Hz.
 */
function tone(
  hz: number,
  path: readonly (readonly [number, number])[],
  lengthS: number,
  peak: number,
  { attackS = 0.012, band, ...more }: ToneWish = {},
): ToneVoice {
  return {
    hz,
    path,
    lengthS,
    peak,
    attackS: Math.min(attackS, lengthS / 2),
    ...soft,
    ...more,
    ...(band && { filter: { type: "bandpass", hz: band[0], q: band[1] } as const }),
  };
}

interface NoiseWish {
  at?: number;
  attackS?: number;
  toHz?: number;
  pink?: boolean;
  readS?: number;
}

const noise = (
  random: Random,
  type: "bandpass" | "lowpass" | "highpass",
  hz: number,
  q: number,
  lengthS: number,
  peak: number,
  { attackS = 0.004, toHz, readS = 2, ...more }: NoiseWish = {},
): CallNoise => ({
  filter: { type, hz, q, toHz },
  lengthS,
  peak,
  attackS: Math.min(attackS, lengthS / 2),
  offsetS: random() * readS,
  ...soft,
  ...more,
});

const struck = (at: number, hz: number, amp: number, partials: readonly Partial3[]): ToneVoice[] =>
  partials.map(([ratio, gain, lengthS]) => tone(hz * ratio, [], lengthS, amp * gain, { at, attackS: 0.004 }));

const cowbellPartials: readonly Partial3[] = [
  [1, 1, 0.6],
  [1.5, 0.6, 0.45],
  [2.41, 0.45, 0.35],
  [3.75, 0.25, 0.25],
];
const bellPartials: readonly Partial3[] = [
  [0.5, 0.5, 6],
  [1, 0.6, 4.5],
  [1.19, 0.4, 3.5],
  [1.5, 0.25, 2.5],
  [2, 0.5, 3],
  [3.01, 0.15, 1.4],
];
const tramBellPartials: readonly Partial3[] = [
  [1, 1, 0.5],
  [2.7, 0.35, 0.3],
];

/** Repeats a sound `count` times. `stepS` is the time until the next repetition. */
function inTurn(
  count: number,
  tailS: number,
  one: (at: number, i: number) => { voices: readonly CallVoice[]; stepS: number },
): MadeCall {
  const voices: CallVoice[] = [];
  let at = 0;
  for (let i = 0; i < count; i++) {
    const next = one(at, i);
    voices.push(...next.voices);
    at += next.stepS;
  }
  return { voices, lengthS: at + tailS };
}

/** `r` is the call's rate. It scales the pitch of tones, and in some calls their speed. */
const recipes: Readonly<Record<CallKind, (r: number, random: Random) => MadeCall>> = {
  bird(r, random) {
    const hz = between(random, 2600, 3900) * r;
    return inTurn(whole(random, 2, 5), 0.2, (at) => {
      const lengthS = between(random, 0.06, 0.13) / r;
      const [from, to] = random() < 0.5 ? [0.8, 1.25] : [1.2, 0.75];
      return {
        voices: [tone(from * hz, [[lengthS, to * hz]], lengthS, 0.22, { at, attackS: 0.008 })],
        stepS: lengthS + between(random, 0.06, 0.16),
      };
    });
  },
  owl(r) {
    const hz = 390 * r;
    const hoots = [
      [1.1, 0.22],
      [1.4, 0.22],
      [1.7, 0.55],
    ].map(([at, lengthS]) =>
      tone(0.98 * hz, [[0.2, 0.93 * hz]], lengthS, 0.26, { at, type: "triangle", attackS: 0.04 }),
    );
    return {
      voices: [tone(hz, [[0.45, 0.94 * hz]], 0.5, 0.3, { type: "triangle", attackS: 0.06 }), ...hoots],
      lengthS: 2.5,
    };
  },
  cuckoo: (r, random) =>
    inTurn(whole(random, 2, 3), 0.2, (at) => ({
      voices: [
        tone(740 * r, [], 0.24, 0.26, { at, attackS: 0.02 }),
        tone(590 * r, [], 0.34, 0.24, { at: at + 0.3, attackS: 0.02 }),
      ],
      stepS: 0.95,
    })),
  woodpecker(r, random) {
    const taps = whole(random, 14, 22);
    return inTurn(taps, 0.2, (at, k) => ({
      voices: [noise(random, "bandpass", 1800, 3, 0.014, 0.5 * (1 - (0.6 * k) / taps), { at })],
      stepS: 1 / (18 * r),
    }));
  },
  crow: (r, random) =>
    inTurn(whole(random, 2, 3), 0.2, (at) => ({
      voices: [
        tone(520 * r, [[0.35, 440 * r]], 0.36, 0.2, { at, type: "sawtooth", attackS: 0.02, band: [1300, 2] }),
        noise(random, "bandpass", 1500, 2, 0.3, 0.05, { at }),
      ],
      stepS: 0.6,
    })),
  gull: (r, random) =>
    inTurn(whole(random, 3, 5), 0.2, (at, i) => {
      const lengthS = i === 0 ? 0.42 : 0.2;
      return {
        voices: [
          tone(
            1100 * r,
            [
              [0.4 * lengthS, 1400 * r],
              [lengthS, 900 * r],
            ],
            lengthS,
            0.16,
            { at, type: "sawtooth", attackS: 0.02, band: [1600, 3] },
          ),
        ],
        stepS: lengthS + 0.12,
      };
    }),
  raptor: (r) => ({
    voices: [
      tone(2300 * r, [[0.9, 1500 * r]], 1, 0.18, {
        type: "triangle",
        attackS: 0.06,
        vibrato: { rateHz: 9, depthHz: 40 },
      }),
    ],
    lengthS: 1.2,
  }),
  duck: (r, random) =>
    inTurn(whole(random, 2, 4), 0.2, (at) => ({
      voices: [tone(270 * r, [[0.15, 240 * r]], 0.16, 0.3, { at, type: "sawtooth", attackS: 0.01, band: [1000, 4] })],
      stepS: 0.3,
    })),
  frog: (r, random) =>
    inTurn(whole(random, 3, 7), 0.2, (at) => ({
      voices: [0, 0.07].map((later) =>
        tone(420 * r, [], 0.045, 0.25, { at: at + later, type: "sawtooth", attackS: 0.005, band: [900, 5] }),
      ),
      stepS: between(random, 0.35, 0.7),
    })),
  cow: (r) => ({
    voices: [
      tone(
        112 * r,
        [
          [0.4, 132 * r],
          [1.3, 100 * r],
        ],
        1.4,
        0.3,
        { type: "sawtooth", attackS: 0.15, band: [700, 1.2] },
      ),
    ],
    lengthS: 1.6,
  }),
  sheep: (r) => ({
    voices: [
      tone(240 * r, [[0.8, 225 * r]], 0.85, 0.28, {
        type: "sawtooth",
        attackS: 0.05,
        vibrato: { rateHz: 7, depthHz: 12 },
        band: [1000, 3],
      }),
    ],
    lengthS: 1,
  }),
  goat: (r) => ({
    voices: [
      tone(340 * r, [[0.6, 320 * r]], 0.65, 0.26, {
        type: "sawtooth",
        attackS: 0.04,
        vibrato: { rateHz: 9, depthHz: 25 },
        band: [1200, 3],
      }),
    ],
    lengthS: 0.8,
  }),
  horse: (r, random) => ({
    voices: [
      tone(
        700 * r,
        [
          [0.3, 1000 * r],
          [1.1, 600 * r],
        ],
        1.15,
        0.18,
        { type: "sawtooth", attackS: 0.05, vibrato: { rateHz: 11, depthHz: 60 }, band: [1500, 2] },
      ),
      noise(random, "bandpass", 700, 1, 0.35, 0.2, { at: 1.2, attackS: 0.03, pink: true, readS: 4 }),
    ],
    lengthS: 1.7,
  }),
  cowbell: (r, random) =>
    inTurn(whole(random, 2, 4), 0.8, (at) => ({
      voices: struck(at, 560 * r * between(random, 0.98, 1.02), 0.18, cowbellPartials),
      stepS: between(random, 0.3, 0.7),
    })),
  dog: (r, random) =>
    inTurn(whole(random, 2, 3), 0.2, (at) => ({
      voices: [
        tone(480 * r, [[0.12, 380 * r]], 0.13, 0.2, { at, type: "sawtooth", attackS: 0.01, band: [800, 1.5] }),
        noise(random, "bandpass", 1100, 1.5, 0.1, 0.08, { at }),
      ],
      stepS: between(random, 0.28, 0.45),
    })),
  thunder: (_, random) =>
    inTurn(whole(random, 3, 5), 2, (at) => {
      const lengthS = between(random, 1.5, 3);
      const rumble = noise(random, "lowpass", between(random, 380, 520), 0.707, lengthS, between(random, 0.5, 0.9), {
        at,
        attackS: between(random, 0.15, 0.5),
        toHz: 160,
        pink: true,
        readS: 6,
      });
      return { voices: [rumble], stepS: lengthS * between(random, 0.45, 0.8) };
    }),
  bell: (r, random) =>
    inTurn(whole(random, 4, 6), 5, (at) => ({ voices: struck(at, 196 * r, 0.32, bellPartials), stepS: 2.4 })),
  tramBell: (r, random) =>
    inTurn(whole(random, 1, 2), 0.4, (at) => ({
      voices: [0, 0.22].flatMap((later) => struck(at + later, 1400 * r, 0.2, tramBellPartials)),
      stepS: 0.8,
    })),
  tramPass(r, random) {
    const passesS = 6 / r;
    const swells = { attackS: 0.45 * passesS, pink: true, readS: 2 };
    return {
      voices: [
        noise(random, "bandpass", 420, 0.8, passesS, 0.35, { ...swells, toHz: 900 }),
        noise(random, "lowpass", 260, 0.707, passesS, 0.3, swells),
        tone(2500 * r, [[0.9, 2650 * r]], 0.9, 0.025, { at: 0.4 * passesS, attackS: 0.2 }),
      ],
      lengthS: passesS + 0.3,
      passesS,
    };
  },
};

function between(random: Random, from: number, to: number): number {
  return from + (to - from) * random();
}

/** Random whole number from `from` to `to`, both included. */
function whole(random: Random, from: number, to: number): number {
  return Math.floor(between(random, from, to + 1));
}

export const madeCall = (kind: CallKind, rate: number, random: Random): MadeCall => recipes[kind](rate, random);
