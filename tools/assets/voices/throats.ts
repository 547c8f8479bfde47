import { readFileSync } from "node:fs";
import { chance, type Chance } from "../kit/chance";
import { answered, lowCut, softened } from "../sound/air";
import { samplesOf, type Sound } from "../sound/finished";
import { swell, through, utter, type Utterance } from "../sound/throat";

type Add = (call: Utterance) => void;

const called = (name: string, seconds: number, call: (add: Add, draw: Chance) => void, { softHz = 7000, lowHz = 320 } = {}): Sound => {
  const draw = chance(name);
  const out = new Float32Array(samplesOf(seconds));
  call((utterance) => {
    const one = new Float32Array(out.length);
    utter(one, utterance, draw);
    // Nothing may ring on over the end and turn up at the start.
    const from = Math.max(0, Math.round(utterance.at * 44_100));
    for (let i = from; i < out.length; i++) out[i] += one[i];
  }, draw);
  // Small bodies give no low tones.
  const small = lowCut(lowCut(out, lowHz), lowHz);
  return [answered(softened(small, softHz), [[0.061, 0.07, 3400], [0.118, 0.05, 2500], [0.207, 0.03, 1800]])];
};

/** The meadow's oldest argument: a shaking bleat. */
const shaking = (rateHz: number, depth: number, seconds: number, rise: number, fade: number) => {
  const shape = swell(rise, fade);
  return (share: number) => shape(share) * (1 - depth + depth * (0.5 + 0.5 * Math.sin(2 * Math.PI * rateHz * share * seconds)));
};

export const sheep = (name: string, seconds: number, hz: number): Sound => called(name, seconds, (add, draw) => {
  const lasts = seconds * 0.86;
  add({
    at: 0.015, seconds: lasts, hz: through(hz * 0.94, hz * 1.05, hz * 1.02, hz * 0.9), level: shaking(draw.between(6.4, 7.6), 0.42, lasts, 0.16, 0.3), rough: 0.22, breath: 0.24,
    hollows: [{ hz: through(520, 760, 740, 560), q: 5, gain: 1.2 }, { hz: through(1250, 1520, 1480, 1300), q: 7, gain: 1 }, { hz: () => 2550, q: 9, gain: 0.75 }, { hz: () => 3700, q: 10, gain: 0.4 }],
  });
});

export const goat = (name: string, seconds: number, hz: number): Sound => called(name, seconds, (add, draw) => {
  const lasts = seconds * 0.85;
  add({
    at: 0.015, seconds: lasts, hz: through(hz * 0.9, hz * 1.08, hz * 1.04, hz * 0.86), level: shaking(draw.between(8.6, 10), 0.82, lasts, 0.1, 0.3), rough: 0.12, breath: 0.16,
    hollows: [{ hz: through(700, 980, 900), q: 6, gain: 1.1 }, { hz: through(1700, 2050, 1900), q: 8, gain: 1 }, { hz: () => 3150, q: 9, gain: 0.6 }],
  });
});

/** Two barks and, after a look around, a third. */
export const dog = (name: string): Sound => called(name, 1.97, (add, draw) => {
  for (const [at, strength] of [[0.03, 0.9], [0.42, 1], [1.28, 0.85]]) {
    const hz = draw.between(390, 450);
    add({
      at, seconds: draw.between(0.15, 0.19), hz: through(hz * 0.7, hz * 1.3, hz * 1.15, hz * 0.65), level: (share) => strength * Math.min(1, share / 0.07) * (1 - share) ** 0.75, rough: 0.5, breath: 0.5,
      hollows: [{ hz: through(450, 820, 700, 420), q: 3.5, gain: 1.3 }, { hz: through(1050, 1500, 1250), q: 5, gain: 0.9 }, { hz: () => 2600, q: 6, gain: 0.4 }],
    });
  }
}, { softHz: 5200, lowHz: 250 });

/** Climbs, shakes and tumbles down, and breathes out through the nose. */
export const horse = (name: string): Sound => called(name, 1.34, (add) => {
  const lasts = 0.98;
  add({
    at: 0.02, seconds: lasts, hz: (share) => through(620, 1250, 1480, 1380, 1050, 620)(share) * (1 + 0.07 * Math.sin(2 * Math.PI * 12.5 * share * lasts)), level: shaking(12.5, 0.55, lasts, 0.1, 0.35),
    rough: 0.1, breath: 0.2, hollows: [{ hz: () => 1250, q: 2.5, gain: 1.1 }, { hz: () => 2500, q: 4, gain: 0.9 }, { hz: () => 3900, q: 6, gain: 0.35 }],
  });
  add({
    at: 1.0, seconds: 0.28, hz: () => 32, level: swell(0.15, 0.6), rough: 0.7, breath: 1, gain: 0.5,
    hollows: [{ hz: () => 480, q: 1.5, gain: 1 }, { hz: () => 1400, q: 1.6, gain: 0.8 }],
  });
}, { softHz: 6500, lowHz: 400 });

/** The harbour's voice: one long cry and short ones behind it. */
export const gull = (name: string, seconds: number, cries: readonly (readonly [at: number, seconds: number, hz: number])[]): Sound => called(name, seconds, (add, draw) => {
  for (const [at, lasts, hz] of cries) {
    add({
      at, seconds: lasts, hz: through(hz * 0.72, hz * 1.16, hz * 1.08, hz * 0.95, hz * 0.7), level: swell(0.12, 0.3), rough: 0.14, breath: 0.14, gain: draw.between(0.85, 1),
      hollows: [{ hz: through(1300, 2050, 1900, 1400), q: 3.5, gain: 1.2 }, { hz: through(2700, 3300, 3000), q: 5, gain: 1 }, { hz: () => 5200, q: 6, gain: 0.45 }],
    });
  }
}, { softHz: 8500, lowHz: 600 });

/** A bag that fills and clicks: slow pulses between two hollows. */
export const frog = (name: string, seconds: number, croaks: readonly (readonly [at: number, seconds: number])[], hz: number): Sound => called(name, seconds, (add, draw) => {
  for (const [at, lasts] of croaks) {
    const pace = draw.between(46, 58);
    add({
      at, seconds: lasts, hz: through(pace * 0.85, pace, pace * 1.06), level: swell(0.3, 0.25), rough: 0.16, breath: 0.05,
      hollows: [{ hz: through(hz * 0.9, hz), q: 7, gain: 1 }, { hz: through(hz * 2.15, hz * 2.3), q: 9, gain: 0.8 }, { hz: () => hz * 3.6, q: 10, gain: 0.25 }],
    });
  }
}, { softHz: 6000, lowHz: 520 });

let crowCall: Float32Array | undefined;

/** A real one, which calls again and again: each time a little higher or lower, longer or shorter. */
export function crow(name: string, seconds: number, calls: readonly (readonly [at: number, rate: number, gain: number])[]): Sound {
  if (!crowCall) {
    const file = readFileSync("tools/assets/voices/recordings/crow.wav");
    const data = file.subarray(file.indexOf("data", 0, "latin1") + 8);
    crowCall = Float32Array.from({ length: Math.floor(data.length / 2) }, (_, i) => data.readInt16LE(2 * i) / 32_768);
  }
  const one = crowCall;
  const out = new Float32Array(samplesOf(seconds));
  for (const [at, rate, gain] of calls) {
    const start = samplesOf(at);
    const bend = 0.05 * Math.sin(at * 7);
    for (let i = 0, place = 0; start + i < out.length && place < one.length - 1; i++) {
      const share = place / one.length;
      const k = Math.floor(place);
      out[start + i] += (one[k] + (one[k + 1] - one[k]) * (place - k)) * gain * Math.min(1, (1 - share) / 0.12);
      place += rate * (1 + bend * (share - 0.5));
    }
  }
  return [answered(softened(out, 6500), [[0.093, 0.08, 2800], [0.187, 0.06, 2000], [0.31, 0.035, 1500]])];
}
