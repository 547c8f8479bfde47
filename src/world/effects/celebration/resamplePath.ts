import { lerp } from "../../../core/easing";

export interface PathPoint {
  x: number;
  y: number;
  z: number;
}

/**
 * Writes `n` places, equally far apart along the points and `lift` metres above them, as far as `out` has room. Returns
 * how many.
 */
export function resamplePath(
  points: readonly PathPoint[],
  n: number,
  out: { [i: number]: number; readonly length: number },
  lift: number,
): number {
  const most = Math.min(Math.floor(n), Math.floor(out.length / 3));
  if (points.length === 0 || !(most > 0)) return 0;
  const ways = [0];
  for (let i = 1; i < points.length; i++) ways.push(ways[i - 1] + distance(points[i - 1], points[i]));
  const totalM = ways[ways.length - 1];
  const count = totalM > 0 ? most : 1;
  for (let k = 0, next = 1; k < count; k++) {
    const wayM = count > 1 ? (totalM * k) / (count - 1) : 0;
    while (next < points.length - 1 && ways[next] < wayM) next++;
    const from = points[next - 1];
    const to = points[next] ?? from;
    const share = Math.min(1, (wayM - ways[next - 1]) / (ways[next] - ways[next - 1] || 1));
    out[3 * k] = lerp(from.x, to.x, share);
    out[3 * k + 1] = lerp(from.y, to.y, share) + lift;
    out[3 * k + 2] = lerp(from.z, to.z, share);
  }
  return count;
}

const distance = (a: PathPoint, b: PathPoint): number => Math.hypot(b.x - a.x, b.y - a.y, b.z - a.z);
