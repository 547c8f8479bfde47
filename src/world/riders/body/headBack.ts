import { lerp } from "../../../core/easing";
import { clamp } from "../../../core/numbers";

const samples = 81;
const lowestM = -0.28;
const stepM = 0.005;

/** Height of a profile's sample above the middle of the head. */
export const headSampleY = (sample: number): number => lowestM + sample * stepM;

type Corner = readonly [x: number, y: number, z: number];

/** Finds where a plane across X or Y cuts the edges of a triangle. A corner exactly on it counts for neither side. */
function cuts(corners: readonly Corner[], axis: 0 | 1, at: number): Corner[] {
  return corners.flatMap((from, i) => {
    const to = corners[(i + 1) % 3];
    const [before, after] = [from[axis] - at, to[axis] - at];
    if (before * after >= 0) return [];
    const share = before / (before - after);
    return [[0, 1, 2].map((each) => from[each] + (to[each] - from[each]) * share) as unknown as Corner];
  });
}

function* triangles(places: ArrayLike<number>, index: ArrayLike<number>): Generator<Corner[]> {
  for (let i = 0; i < index.length; i += 3)
    yield [0, 1, 2].map((k) => [0, 1, 2].map((axis) => places[3 * index[i + k] + axis]) as unknown as Corner);
}

/** Finds the middle of the head along Z, half way between forehead and nape. `topM` is the crown's height. */
export function headMiddleZ(places: ArrayLike<number>, index: ArrayLike<number>, topM: number): number {
  let [back, front] = [Infinity, -Infinity];
  for (const corners of triangles(places, index)) {
    for (const [x, , z] of cuts(corners, 1, topM - 0.085)) {
      if (Math.abs(x) > 0.03) continue;
      back = Math.min(back, z);
      front = Math.max(front, z);
    }
  }
  return back < front ? (back + front) / 2 : 0;
}

/**
 * Measures how far back a head reaches at each height, both counted from its middle. A height without a value takes
 * that of the one below.
 */
export function headBackOf(
  places: ArrayLike<number>,
  index: ArrayLike<number>,
  middle: { y: number; z: number },
): Float32Array {
  const profile = new Float32Array(samples).fill(NaN);
  for (const corners of triangles(places, index)) {
    const [from, to] = cuts(corners, 0, 0);
    if (!to) continue;
    const [low, high] = from[1] < to[1] ? [from, to] : [to, from];
    const [lowY, highY] = [low[1] - middle.y, high[1] - middle.y];
    const first = Math.max(0, Math.ceil((lowY - lowestM) / stepM - 1e-6));
    for (let i = first; i < samples && headSampleY(i) <= highY + 1e-9; i++) {
      const share = highY > lowY ? (headSampleY(i) - lowY) / (highY - lowY) : low[2] < high[2] ? 0 : 1;
      const z = lerp(low[2], high[2], share) - middle.z;
      if (!(profile[i] <= z)) profile[i] = z;
    }
  }
  for (let i = 0; i < samples; i++) if (Number.isNaN(profile[i])) profile[i] = i > 0 ? profile[i - 1] : -0.1;
  return profile;
}

/** Reads a profile of `headBackOf` at any height; beyond its ends, the last value holds. */
export function headBackAt(profile: ArrayLike<number>, y: number): number {
  const at = clamp((y - lowestM) / stepM, 0, samples - 1);
  const below = Math.min(Math.floor(at), samples - 2);
  return lerp(profile[below], profile[below + 1], at - below);
}
