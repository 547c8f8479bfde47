import { smoothUnit } from "../../../src/core/easing";
import { chance } from "../kit/chance";
import { sampleRate } from "../kit/ogg";
import { samplesOf, type Sound } from "../sound/finished";
import { softened, surrounded } from "../sound/air";
import { clack, strike, type Mode } from "../sound/struck";

/**
 * Tones of a church bell of two tons: hum, strike tone, minor third, fifth, octave and what glitters above. The deep
 * ones outlast many strokes.
 */
const bellTones: readonly (readonly [ratio: number, gain: number, seconds: number, beatHz: number])[] = [
  [0.5, 0.5, 42, 0.21],
  [1, 0.8, 28, 0.37],
  [1.2, 0.75, 24, 0.52],
  [1.5, 0.4, 15, 0.66],
  [2, 0.85, 18, 0.58],
  [2.51, 0.3, 8, 0.9],
  [2.66, 0.26, 7, 1.1],
  [3.01, 0.36, 8, 0.8],
  [4.02, 0.28, 5, 1.2],
  [5.26, 0.16, 2.6, 1.5],
  [6.6, 0.1, 1.4, 1.8],
  [8.05, 0.06, 0.8, 2.1],
];
/** Length of the fade at the end: the file ends before the bell does, so it sinks into the strokes that follow. */
const sinksS = 3.2;

/** A church bell as heard from the square, with echoes from the tower and the fronts around. */
export function bigBell(hz: number, seconds: number, name: string): Sound {
  const draw = chance(name);
  const out = new Float32Array(samplesOf(seconds));
  const size = 196 / hz;
  const modes = bellTones.map(([ratio, gain, fade, beatHz]): Mode => ({
    hz: hz * ratio,
    gain,
    seconds: fade * size ** 0.4,
    beatHz: beatHz * draw.between(0.8, 1.25),
  }));
  strike(out, modes, draw, { contactS: 0.0006 * size });
  // Iron on bronze: the whole rim clashes, in tones that belong to no chord and are gone at once.
  const clash = Array.from({ length: 60 }, (): Mode => ({
    hz: 900 * 7 ** draw(),
    gain: draw.between(0.03, 0.1),
    seconds: draw.between(0.1, 0.35),
  }));
  strike(out, clash, draw, { contactS: 0.0001 });
  clack(out, draw, { strength: 0.3, hz: 2600, seconds: 0.012 });
  const heard = surrounded(softened(out, 6000), draw, { seconds: 2.4, gain: 0.55, hz: 2200 });
  return [heard.map((x, i) => x * smoothUnit((seconds - i / sampleRate) / sinksS))];
}

/** A thumb on the lever: the striker hits twice, the second time on the way back. */
export function bikeBell(
  hz: number,
  blows: readonly (readonly [at: number, strength: number])[],
  seconds: number,
  name: string,
): Sound {
  const draw = chance(name);
  const out = new Float32Array(samplesOf(seconds));
  const modes: readonly Mode[] = [
    [1, 1, 0.95],
    [2.74, 0.42, 0.6],
    [5.15, 0.26, 0.34],
    [8.1, 0.1, 0.2],
  ].map(([ratio, gain, fade]) => ({ hz: hz * ratio, gain, seconds: fade }));
  for (const [at, strength] of blows) {
    strike(out, modes, draw, { at, strength, contactS: 0.00007 });
    clack(out, draw, { at, strength: 0.25 * strength, hz: 5000, seconds: 0.0015 });
  }
  return [surrounded(out, draw, { seconds: 0.3, gain: 0.12, hz: 4000 })];
}

/** The driver's foot on the gong: two quick strokes, twice. */
export function tramBell(name: string): Sound {
  const draw = chance(name);
  const out = new Float32Array(samplesOf(2.91));
  const modes: readonly Mode[] = [
    [1, 1, 1.9],
    [1.51, 0.3, 1.2],
    [2.31, 0.55, 1.1],
    [3.6, 0.34, 0.7],
    [5.1, 0.22, 0.45],
    [6.9, 0.1, 0.3],
  ].map(([ratio, gain, fade]) => ({ hz: 1180 * ratio, gain, seconds: fade }));
  for (const [at, strength] of [
    [0, 0.85],
    [0.21, 1],
    [0.72, 0.8],
    [0.94, 0.95],
  ]) {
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
    const modes = [
      [1, 0.7, 0.42],
      [2.32, 1, 0.5],
      [4.25, 0.62, 0.34],
      [6.63, 0.3, 0.2],
    ].map(([ratio, gain, fade]): Mode => ({
      hz: low * ratio * draw.between(0.99, 1.01),
      gain,
      seconds: fade * draw.between(0.85, 1.1),
    }));
    strike(out, modes, draw, { at: 0.0008 * glass, contactS: 0.00005 });
    // They touch again before they part.
    strike(out, modes, draw, { at: draw.between(0.024, 0.04), strength: 0.3, contactS: 0.00007 });
  });
  clack(out, draw, { strength: 0.35, hz: 7000, seconds: 0.0008 });
  return [out];
}
