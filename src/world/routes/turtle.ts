import type { Place, TurtleStep } from "../records";

/** Lays the steps down as a line with a point every metre or less. `stepStart` holds the first point of each step, then the last point. */
export function turtlePoints(start: Place, headingDeg: number, steps: readonly TurtleStep[]): { pts: number[]; stepStart: number[] } {
  let [x, z] = start;
  let heading = headingDeg * Math.PI / 180;
  const pts = [x, z];
  const stepStart = [0];
  for (const { len, turn = 0 } of steps) {
    const pieces = Math.max(1, Math.ceil(len));
    const half = turn * Math.PI / 180 / pieces / 2;
    for (let piece = 0; piece < pieces; piece++) {
      heading += half;
      x += Math.cos(heading) * len / pieces;
      z += Math.sin(heading) * len / pieces;
      heading += half;
      pts.push(x, z);
    }
    stepStart.push(pts.length / 2 - 1);
  }
  return { pts, stepStart };
}

/** The way from the first point to each point of a line x0, z0, x1, z1 … */
export function arcLengths(pts: ArrayLike<number>): number[] {
  const lengths = [0];
  for (let i = 2; i < pts.length; i += 2) {
    lengths.push(lengths[lengths.length - 1] + Math.hypot(pts[i] - pts[i - 2], pts[i + 1] - pts[i - 1]));
  }
  return lengths;
}
