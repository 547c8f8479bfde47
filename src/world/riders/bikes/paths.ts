import { CatmullRomCurve3, Vector3 } from "three";

const halfGapM = 0.0004;

/**
 * Adds two points at each share of the way, one just before and one just after it, so that a colour can change there at
 * once.
 */
export function insertBreaks(points: readonly Vector3[], shares: readonly number[]): Vector3[] {
  const length = points.reduce((sum, point, i) => sum + (i === 0 ? 0 : point.distanceTo(points[i - 1])), 0);
  const cuts = shares
    .flatMap((share) => [share * length - halfGapM, share * length + halfGapM])
    .filter((cut) => cut > 0 && cut < length);
  let passed = 0;
  return points.flatMap((point, i) => {
    if (i === 0) return [point];
    const from = passed;
    const step = point.distanceTo(points[i - 1]);
    passed += step;
    const inside = cuts.filter((cut) => cut > from && cut < passed);
    return [...inside.map((cut) => points[i - 1].clone().lerp(point, (cut - from) / step)), point];
  });
}

/** Evenly spaced points of a smooth way through the given ones, or of the straight line between two. */
export function splinePoints(points: readonly Vector3[], segments: number): Vector3[] {
  if (points.length > 2) return new CatmullRomCurve3([...points]).getSpacedPoints(segments);
  return Array.from({ length: segments + 1 }, (_, i) => points[0].clone().lerp(points[1], i / segments));
}

/** Point in the side view of a bike. */
export interface SidePoint {
  z: number;
  y: number;
}

/** Evenly spaced points of a closed line, and the distance between them. */
export function resampleLoop(points: readonly SidePoint[], count: number): { pts: SidePoint[]; step: number } {
  const next = (i: number) => points[(i + 1) % points.length];
  const ends: number[] = [];
  for (const [i, { z, y }] of points.entries())
    ends.push((ends[i - 1] ?? 0) + Math.max(Math.hypot(next(i).z - z, next(i).y - y), 1e-9));
  const step = ends[ends.length - 1] / count;
  let segment = 0;
  const pts = Array.from({ length: count }, (_, k) => {
    while (segment < points.length - 1 && ends[segment] < k * step) segment++;
    const start = ends[segment - 1] ?? 0;
    const share = (k * step - start) / (ends[segment] - start);
    const { z, y } = points[segment];
    return { z: z + (next(segment).z - z) * share, y: y + (next(segment).y - y) * share };
  });
  return { pts, step };
}
