import { hexColour, linearColour, scaleColour } from "../../../../core/colour";
import { lerp } from "../../../../core/easing";
import type { Steps } from "../../../../core/steps";
import type { Point, Triple } from "../../../mesh/polygons";
import { fade, valueNoise } from "../../../space/valueNoise";
import type { StoneMeshBuilder } from "../../stone/stoneMeshBuilder";
import { landmarkTiles } from "./landmarkPalette";

/** A rock of any shape, with holes and overhangs. */
export interface GrownRock {
  /** About how many metres a place lies below the surface; outside it is negative. */
  depthAt: (x: number, y: number, z: number) => number;
  from: Point;
  to: Point;
  /** Size in metres of the cells through which the surface is drawn. */
  cellM: readonly [across: number, up: number];
  colourAt: (y: number) => number;
  /** Height below which nothing is drawn. */
  footAt: (x: number, z: number) => number;
}

/** Noise from −1 to 1, smooth in all directions. */
export function rockNoise(x: number, y: number, z: number, seed: number): number {
  const layer = Math.floor(z);
  return lerp(valueNoise(x, y, seed + 57 * layer), valueNoise(x, y, seed + 57 * (layer + 1)), fade(z - layer));
}

/** Draws the surface with one vertex in each cell that it runs through. */
export function* growRock(
  b: StoneMeshBuilder,
  { depthAt, from, to, cellM: [across, up], colourAt, footAt }: GrownRock,
): Steps {
  const size = [across, up, across];
  const [nx, ny, nz] = size.map((cell, axis) => Math.ceil((to[axis] - from[axis]) / cell) + 1);
  const steps = [1, nx, nx * ny];
  const depths = new Float32Array(nx * ny * nz);
  const placeOf = (i: number): Triple => [
    from[0] + across * (i % nx),
    from[1] + up * (Math.floor(i / nx) % ny),
    from[2] + across * Math.floor(i / steps[2]),
  ];
  for (let i = 0; i < depths.length; i++) {
    depths[i] = depthAt(...placeOf(i));
    if (i % 400 === 399) yield;
  }

  const corners = new Map<number, { point: Point; normal: Point }>();
  const cornerOf = (cell: number) => {
    const known = corners.get(cell);
    if (known) return known;
    const made = surfaceIn(cell, depths, steps, size, placeOf(cell));
    corners.set(cell, made);
    return made;
  };
  for (let i = 0; i < depths.length; i++) {
    if (i % 500 === 499) yield;
    const at = [i % nx, Math.floor(i / nx) % ny, Math.floor(i / steps[2])];
    for (let axis = 0; axis < 3; axis++) {
      const [one, other] = [(axis + 1) % 3, (axis + 2) % 3];
      if (
        at[axis] + 1 >= [nx, ny, nz][axis] ||
        at[one] === 0 ||
        at[other] === 0 ||
        at[one] + 1 >= [nx, ny, nz][one] ||
        at[other] + 1 >= [nx, ny, nz][other]
      )
        continue;
      const next = i + steps[axis];
      if (depths[i] > 0 === depths[next] > 0) continue;
      const around = [i, i - steps[one], i - steps[one] - steps[other], i - steps[other]].map(cornerOf);
      // The face is turned by what lies on either side: of a bent face, no single point can tell which way it looks.
      if (depths[i] <= 0) around.reverse();
      const [x, y, z] = placeOf(depths[i] > 0 ? i : next);
      if (y < footAt(x, z)) continue;
      const blotch = 1 + 0.16 * rockNoise(x / 5, y / 14, z / 5, 31);
      const colour = hexColour(scaleColour(linearColour(colourAt(y)), blotch));
      b.poly(
        around.map(({ point }) => point),
        colour,
        landmarkTiles.rock,
        { normals: around.map(({ normal }) => normal), vary: 0.02 },
      );
    }
  }
}

/** Finds a cell's vertex, in the middle of where the surface cuts the cell's edges, and the surface's normal there. */
function surfaceIn(
  cell: number,
  depths: Float32Array,
  steps: readonly number[],
  size: readonly number[],
  origin: Point,
): { point: Point; normal: Point } {
  const sum = [0, 0, 0];
  const slope = [0, 0, 0];
  let cuts = 0;
  for (let corner = 0; corner < 8; corner++) {
    const bits = [corner & 1, (corner >> 1) & 1, corner >> 2];
    const here = cell + bits[0] * steps[0] + bits[1] * steps[1] + bits[2] * steps[2];
    for (let axis = 0; axis < 3; axis++) {
      if (bits[axis]) continue;
      const [low, high] = [depths[here], depths[here + steps[axis]]];
      slope[axis] += (low - high) / size[axis];
      if (low > 0 === high > 0) continue;
      cuts++;
      for (let k = 0; k < 3; k++) sum[k] += k === axis ? low / (low - high) : bits[k];
    }
  }
  const length = Math.hypot(...slope) || 1;
  return {
    point: [0, 1, 2].map((k) => origin[k] + (size[k] * sum[k]) / cuts) as Triple,
    normal: slope.map((one) => one / length) as Triple,
  };
}
