import type { Place, TurtleStep } from "../records";

/**
 * Lays the steps down as a line with a point every metre or less. `stepStart` holds the first point of each step, then
 * the last point.
 */
export function turtlePoints(
  start: Place,
  headingDeg: number,
  steps: readonly TurtleStep[],
): { pts: Float64Array; stepStart: number[] } {
  let [x, z] = start;
  let heading = (headingDeg * Math.PI) / 180;
  const stepStart = [0];
  for (const { len } of steps) stepStart.push(stepStart[stepStart.length - 1] + Math.max(1, Math.ceil(len)));
  const pts = new Float64Array(2 * stepStart[steps.length] + 2);
  pts[0] = x;
  pts[1] = z;
  let n = 2;
  for (const [k, { len, turn = 0 }] of steps.entries()) {
    const pieces = stepStart[k + 1] - stepStart[k];
    const half = (turn * Math.PI) / 180 / pieces / 2;
    for (let piece = 0; piece < pieces; piece++) {
      heading += half;
      x += (Math.cos(heading) * len) / pieces;
      z += (Math.sin(heading) * len) / pieces;
      heading += half;
      pts[n++] = x;
      pts[n++] = z;
    }
  }
  return { pts, stepStart };
}

/** Lengths of a line x0, z0, x1, z1 … from its first point to each of its points. */
export function arcLengths(pts: Float64Array): Float64Array {
  const lengths = new Float64Array(pts.length / 2);
  for (let k = 1, i = 2; k < lengths.length; k++, i += 2) {
    lengths[k] = lengths[k - 1] + Math.hypot(pts[i] - pts[i - 2], pts[i + 1] - pts[i - 1]);
  }
  return lengths;
}
