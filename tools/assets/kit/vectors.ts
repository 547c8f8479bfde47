import { lerp } from "../../../src/core/easing";

export type Point = readonly [x: number, y: number, z: number];

export const plus = (a: Point, b: Point): Point => [a[0] + b[0], a[1] + b[1], a[2] + b[2]];
export const minus = (a: Point, b: Point): Point => [a[0] - b[0], a[1] - b[1], a[2] - b[2]];
export const times = (a: Point, factor: number): Point => [a[0] * factor, a[1] * factor, a[2] * factor];
export const mixed = (from: Point, to: Point, share: number): Point => [
  lerp(from[0], to[0], share),
  lerp(from[1], to[1], share),
  lerp(from[2], to[2], share),
];
export const dot = (a: Point, b: Point): number => a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
export const cross = (a: Point, b: Point): Point => [
  a[1] * b[2] - a[2] * b[1],
  a[2] * b[0] - a[0] * b[2],
  a[0] * b[1] - a[1] * b[0],
];
export const length = (a: Point): number => Math.sqrt(dot(a, a));
export const unit = (a: Point): Point => times(a, 1 / (length(a) || 1));

/** Returns the point of the unit sphere at the height `y` and the angle `turn`, counted from +X to +Z. */
export function onSphere(turn: number, y: number): Point {
  const radius = Math.sqrt(Math.max(0, 1 - y * y));
  return [Math.cos(turn) * radius, y, Math.sin(turn) * radius];
}
