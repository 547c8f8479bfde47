import { chance } from "../kit/chance";
import { samplesOf, type Sound } from "../sound/finished";
import { softened, surrounded } from "../sound/air";
import { clack, strike, type Mode } from "../sound/struck";

/** Of a church bell: hum, strike tone, minor third, fifth, octave and what glitters above. */
const bellTones: readonly (readonly [ratio: number, gain: number, seconds: number])[] = [
  [0.5, 0.55, 16], [1, 0.75, 9], [1.2, 0.62, 7.5], [1.5, 0.3, 4.6], [2, 0.8, 5.2], [2.51, 0.28, 2.6], [2.66, 0.24, 2.4], [3.01, 0.3, 2.1], [4.02, 0.24, 1.5], [5.26, 0.15, 1],
  [6.6, 0.1, 0.7], [8.05, 0.06, 0.5],
];

/** Heard from the street: the tower and the fronts around answer. */
export function bigBell(hz: number, seconds: number, name: string): Sound {
  const draw = chance(name);
  const out = new Float32Array(samplesOf(seconds));
  const size = 196 / hz;
  const modes = bellTones.map(([ratio, gain, fade]): Mode => ({ hz: hz * ratio * draw.between(0.998, 1.002), gain, seconds: fade * size ** 0.4 }));
  strike(out, modes, draw, { contactS: 0.0006 * size });
  clack(out, draw, { strength: 0.5, hz: 1600, seconds: 0.012 });
  return [surrounded(softened(out, 5200), draw, { seconds: 1.2, gain: 0.4, hz: 2200 })];
}

/** A thumb on the lever: the striker hits twice, the second time on the way back. */
export function bikeBell(hz: number, blows: readonly (readonly [at: number, strength: number])[], seconds: number, name: string): Sound {
  const draw = chance(name);
  const out = new Float32Array(samplesOf(seconds));
  const modes: readonly Mode[] = [[1, 1, 0.95], [2.74, 0.42, 0.6], [5.15, 0.26, 0.34], [8.1, 0.1, 0.2]].map(([ratio, gain, fade]) => ({ hz: hz * ratio, gain, seconds: fade }));
  for (const [at, strength] of blows) {
    strike(out, modes, draw, { at, strength, contactS: 0.00007 });
    clack(out, draw, { at, strength: 0.25 * strength, hz: 5000, seconds: 0.0015 });
  }
  return [surrounded(out, draw, { seconds: 0.3, gain: 0.12, hz: 4000 })];
}

/** The driver's foot on the gong: two quick ones. */
export function tramBell(name: string): Sound {
  const draw = chance(name);
  const out = new Float32Array(samplesOf(2.91));
  const modes: readonly Mode[] = [[1, 1, 1.9], [1.51, 0.3, 1.2], [2.31, 0.55, 1.1], [3.6, 0.34, 0.7], [5.1, 0.22, 0.45], [6.9, 0.1, 0.3]]
    .map(([ratio, gain, fade]) => ({ hz: 1180 * ratio, gain, seconds: fade }));
  for (const [at, strength] of [[0, 0.85], [0.21, 1], [0.72, 0.8], [0.94, 0.95]]) {
    strike(out, modes, draw, { at, strength: strength * draw.between(0.92, 1), contactS: 0.00012 });
    clack(out, draw, { at, strength: 0.3 * strength, hz: 2600, seconds: 0.004 });
  }
  return [surrounded(softened(out, 8000), draw, { seconds: 0.7, gain: 0.3, hz: 3000 })];
}

/** Two glasses that meet: each rings in its own tones, the wine in them damps the low ones. */
export function glasses(hz: readonly [number, number], seconds: number, name: string): Sound {
  const draw = chance(name);
  const out = new Float32Array(samplesOf(seconds));
  hz.forEach((low, glass) => {
    const modes = [[1, 0.7, 0.42], [2.32, 1, 0.5], [4.25, 0.62, 0.34], [6.63, 0.3, 0.2]].map(([ratio, gain, fade]): Mode => ({ hz: low * ratio * draw.between(0.99, 1.01), gain, seconds: fade * draw.between(0.85, 1.1) }));
    strike(out, modes, draw, { at: 0.0008 * glass, contactS: 0.00005 });
    // They touch again before they part.
    strike(out, modes, draw, { at: draw.between(0.024, 0.04), strength: 0.3, contactS: 0.00007 });
  });
  clack(out, draw, { strength: 0.35, hz: 7000, seconds: 0.0008 });
  return [out];
}
