import type { Point } from "../kit/vectors";

/** Heights at which hair and helmets ask for the back of the head, counted from its middle. */
const heights = Array.from({ length: 81 }, (_, i) => -0.28 + 0.005 * i);

/** The middle of the head, and how far back it reaches at each height, found as the program does: where triangles cross the middle of the body. */
export function headBack(points: readonly Point[], indices: ArrayLike<number>, top: number) {
  const level = top - 0.105 + 0.02;
  const [head, profile] = [top - 0.105, heights.map(() => NaN)];
  const depths: number[] = [];
  for (let i = 0; i < indices.length; i += 3) {
    const corners = [0, 1, 2].map((corner) => points[indices[i + corner]]);
    for (const [x, , z] of crossings(corners, 1, level)) if (Math.abs(x) <= 0.03) depths.push(z);
    const [from, to] = crossings(corners, 0, 0);
    if (!to) continue;
    const [low, high] = from[1] < to[1] ? [from, to] : [to, from];
    heights.forEach((height, sample) => {
      const y = head + height;
      if (y < low[1] || y > high[1]) return;
      const z = low[2] + (high[2] - low[2]) * (y - low[1]) / (high[1] - low[1] || 1);
      if (!(profile[sample] < z)) profile[sample] = z;
    });
  }
  return { middleZ: (Math.min(...depths) + Math.max(...depths)) / 2, profile };
}

/** The highest place where only the face was found, or nothing. */
export function highestMiss(profile: readonly number[], top: number): number | undefined {
  const found = heights.map((height) => top - 0.105 + height);
  return found.findLast((y, i) => y < top - 0.003 && !(profile[i] < -0.02));
}

/** Where a plane across one axis cuts the edges of a triangle. A corner exactly on it counts for neither side. */
function crossings(corners: readonly Point[], axis: 0 | 1, place: number): Point[] {
  return corners.flatMap((from, i) => {
    const to = corners[(i + 1) % 3];
    const [before, after] = [from[axis] - place, to[axis] - place];
    if (before * after >= 0) return [];
    const share = before / (before - after);
    return [[0, 1, 2].map((each) => from[each] + (to[each] - from[each]) * share) as unknown as Point];
  });
}
