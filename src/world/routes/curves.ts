import type { Place } from "../records";

/**
 * A smooth line x0, z0, x1, z1 … through all points, without loops or cusps (centripetal Catmull-Rom).
 * Each span gets at least `perSpan` points, and none lies further than `maxStepM` from the next.
 */
export function resampleSpline(points: readonly Place[], perSpan: number, maxStepM: number): number[] {
  const last = points.length - 1;
  const mirrored = ([x, z]: Place, [ox, oz]: Place): Place => [2 * x - ox, 2 * z - oz];
  const at = (k: number) =>
    k < 0 ? mirrored(points[0], points[1]) : k > last ? mirrored(points[last], points[last - 1]) : points[k];
  const line: number[] = [];
  for (let k = 0; k < last; k++) {
    const span = [at(k - 1), at(k), at(k + 1), at(k + 2)] as const;
    const knots = [0];
    for (let i = 0; i < 3; i++) knots.push(knots[i] + Math.max(0.0001, Math.sqrt(distance(span[i], span[i + 1]))));
    const pieces = Math.max(perSpan, Math.ceil(distance(span[1], span[2]) / maxStepM));
    for (let piece = 0; piece < pieces + (k === last - 1 ? 1 : 0); piece++) {
      const t = knots[1] + ((knots[2] - knots[1]) * piece) / pieces;
      line.push(
        splineValue(
          span.map(([x]) => x),
          knots,
          t,
        ),
        splineValue(
          span.map(([, z]) => z),
          knots,
          t,
        ),
      );
    }
  }
  return line;
}

function distance([ax, az]: Place, [bx, bz]: Place): number {
  return Math.hypot(bx - ax, bz - az);
}

function splineValue([a, b, c, d]: number[], [t0, t1, t2, t3]: number[], t: number): number {
  const between = (from: number, to: number, start: number, end: number) =>
    ((end - t) * from + (t - start) * to) / (end - start);
  const ab = between(a, b, t0, t1);
  const bc = between(b, c, t1, t2);
  const cd = between(c, d, t2, t3);
  return between(between(ab, bc, t0, t2), between(bc, cd, t1, t3), t1, t2);
}

/**
 * A smooth curve through values at ascending places that never swings beyond two neighbours. With a `period`, the last
 * place lies that far after the first, repeats its value, and the curve is smooth across the seam.
 */
export function monotoneCurve(
  places: readonly number[],
  values: readonly number[],
  period?: number,
): (place: number) => number {
  const xs = [...places];
  const ys = [...values];
  if (period !== undefined) {
    const n = places.length;
    xs.unshift(places[n - 2] - period);
    ys.unshift(values[n - 2]);
    xs.push(places[1] + period);
    ys.push(values[1]);
  }
  const last = xs.length - 1;
  const slope = (k: number) => (ys[k + 1] - ys[k]) / (xs[k + 1] - xs[k]);
  const tangents = xs.map((_, k) => {
    if (k === 0 || k === last) return slope(k === 0 ? 0 : last - 1);
    const before = slope(k - 1);
    const after = slope(k);
    if (before * after <= 0) return 0;
    const wide = xs[k + 1] - xs[k - 1];
    const weightBefore = wide + xs[k + 1] - xs[k];
    const weightAfter = wide + xs[k] - xs[k - 1];
    return (weightBefore + weightAfter) / (weightBefore / before + weightAfter / after);
  });

  return (place) => {
    if (place < xs[0]) return ys[0] + (place - xs[0]) * tangents[0];
    if (place > xs[last]) return ys[last] + (place - xs[last]) * tangents[last];
    let low = 0;
    let high = last;
    while (high - low > 1) {
      const middle = (low + high) >> 1;
      if (xs[middle] <= place) low = middle;
      else high = middle;
    }
    const width = xs[high] - xs[low];
    const s = (place - xs[low]) / width;
    const rest = 1 - s;
    return (
      (1 + 2 * s) * rest * rest * ys[low] +
      s * rest * rest * width * tangents[low] +
      s * s * (3 - 2 * s) * ys[high] -
      s * s * rest * width * tangents[high]
    );
  };
}
