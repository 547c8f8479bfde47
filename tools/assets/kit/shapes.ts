// Shapes as distances: negative inside, positive outside, in metres. `polygonised` makes meshes of them.
import { clamp } from "../../../src/core/numbers";
import { type Point, unit } from "./vectors";

export type Shape = (x: number, y: number, z: number) => number;

/** An ellipsoid. */
export function ball([cx, cy, cz]: Point, radius: number | Point): Shape {
  const [rx, ry, rz] = typeof radius === "number" ? [radius, radius, radius] : radius;
  return (px, py, pz) => {
    const [x, y, z] = [px - cx, py - cy, pz - cz];
    const inUnits = Math.hypot(x / rx, y / ry, z / rz);
    const slope = Math.hypot(x / (rx * rx), y / (ry * ry), z / (rz * rz));
    return slope < 1e-9 ? -Math.min(rx, ry, rz) : (inUnits * (inUnits - 1)) / slope;
  };
}

/** A round body from one point to the other, with a radius at each end. */
export function limb(from: Point, to: Point, radius: number, endRadius = radius): Shape {
  const [dx, dy, dz] = [to[0] - from[0], to[1] - from[1], to[2] - from[2]];
  const squared = dx * dx + dy * dy + dz * dz;
  return (px, py, pz) => {
    const [x, y, z] = [px - from[0], py - from[1], pz - from[2]];
    const share = clamp((x * dx + y * dy + z * dz) / squared, 0, 1);
    return Math.hypot(x - dx * share, y - dy * share, z - dz * share) - (radius + (endRadius - radius) * share);
  };
}

/** A box around its centre with rounded edges. */
export function block([cx, cy, cz]: Point, [hx, hy, hz]: Point, rounding = 0.01): Shape {
  return (px, py, pz) => {
    const x = Math.abs(px - cx) - hx + rounding;
    const y = Math.abs(py - cy) - hy + rounding;
    const z = Math.abs(pz - cz) - hz + rounding;
    return Math.hypot(Math.max(x, 0), Math.max(y, 0), Math.max(z, 0)) + Math.min(Math.max(x, y, z), 0) - rounding;
  };
}

/** Shapes that flow into each other within `softness` metres. */
export function blended(softness: number, ...shapes: readonly Shape[]): Shape {
  return (x, y, z) => shapes.reduce((distance, shape) => softMinimum(distance, shape(x, y, z), softness), Infinity);
}

export function union(...shapes: readonly Shape[]): Shape {
  return (x, y, z) => {
    let distance = Infinity;
    for (const shape of shapes) distance = Math.min(distance, shape(x, y, z));
    return distance;
  };
}

/** The first shape without the others, its new edges softened. */
export function without(softness: number, shape: Shape, ...cuts: readonly Shape[]): Shape {
  return (x, y, z) => cuts.reduce((distance, cut) => -softMinimum(-distance, cut(x, y, z), softness), shape(x, y, z));
}

export const common =
  (a: Shape, b: Shape): Shape =>
  (x, y, z) =>
    Math.max(a(x, y, z), b(x, y, z));

/** Thicker by `by` metres: clothes on a body, dents in a rock. */
export function grown(shape: Shape, by: number | Shape): Shape {
  return typeof by === "number" ? (x, y, z) => shape(x, y, z) - by : (x, y, z) => shape(x, y, z) - by(x, y, z);
}

/** Makes the half at −X the mirror image of the one at +X. */
export const mirrored =
  (shape: Shape): Shape =>
  (x, y, z) =>
    shape(Math.abs(x), y, z);

/** Turns a shape around `centre` by radians around X, then Y, then Z. */
export function turned(shape: Shape, centre: Point, [aroundX, aroundY, aroundZ]: Point): Shape {
  const [sinX, cosX, sinY, cosY, sinZ, cosZ] = [-aroundX, -aroundY, -aroundZ].flatMap((angle) => [
    Math.sin(angle),
    Math.cos(angle),
  ]);
  return (px, py, pz) => {
    let [x, y, z] = [px - centre[0], py - centre[1], pz - centre[2]];
    [x, y] = [x * cosZ - y * sinZ, x * sinZ + y * cosZ];
    [x, z] = [x * cosY + z * sinY, z * cosY - x * sinY];
    [y, z] = [y * cosX - z * sinX, y * sinX + z * cosX];
    return shape(x + centre[0], y + centre[1], z + centre[2]);
  };
}

/** Returns the direction straight out of the shape, measured over `step` metres on each side. */
export function normalAt(shape: Shape, [x, y, z]: Point, step: number): Point {
  return unit([
    shape(x + step, y, z) - shape(x - step, y, z),
    shape(x, y + step, z) - shape(x, y - step, z),
    shape(x, y, z + step) - shape(x, y, z - step),
  ]);
}

/** Returns the z of a head's front at `x` and `y`. */
export function frontOf(head: Shape, x: number, y: number): number {
  let z = 0.13;
  for (let step = 0; step < 40; step++) z -= head(x, y, z) * 0.8;
  return z;
}

function softMinimum(a: number, b: number, softness: number): number {
  const overlap = Math.max(softness - Math.abs(a - b), 0);
  return overlap > 0 ? Math.min(a, b) - (overlap * overlap) / softness / 4 : Math.min(a, b);
}
