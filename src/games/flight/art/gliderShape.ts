import type { Point } from "../../kit/paint";

const [turn, tilt] = [0.58, 0.34];
const [cosTurn, sinTurn, cosTilt, sinTilt] = [Math.cos(turn), Math.sin(turn), Math.cos(tilt), Math.sin(tilt)];
const eyeY = 2.6;
const distance = 15;

/** Projects a point of the glider's own space (x forward, y up, z across) onto its picture, where y points down. */
export function gliderProject(x: number, y: number, z: number): Point {
  const [across, depth] = [x * cosTurn - z * sinTurn, x * sinTurn + z * cosTurn];
  const up = y * cosTilt - depth * sinTilt;
  const near = distance / (distance - (depth * cosTilt + y * sinTilt));
  return [across * near, -(eyeY + (up - eyeY) * near)];
}

export type Corners = readonly [Point, Point, Point, Point];

/**
 * Leading root, leading tip, trailing tip and trailing root of a wing. `side` is 1 for the near wing, −1 for the far
 * one.
 */
export const gliderWing = (side: 1 | -1): Corners => [
  gliderProject(1.35, 3.2, 0),
  gliderProject(0.75, 3.75, 6.2 * side),
  gliderProject(-0.65, 3.75, 6.2 * side),
  gliderProject(-1.35, 3.2, 0),
];

export const gliderFin = (side: 1 | -1): Corners => [
  gliderProject(-4.9, 0.45, 0),
  gliderProject(-5.4, 0.5, 2.3 * side),
  gliderProject(-6.1, 0.5, 2.3 * side),
  gliderProject(-6.3, 0.45, 0),
];

const middle = ([ax, ay]: Point, [bx, by]: Point): Point => [(ax + bx) / 2, (ay + by) / 2];
const wingTip = ([, leading, trailing]: Corners) => middle(leading, trailing);
export const gliderTips = { near: wingTip(gliderWing(1)), far: wingTip(gliderWing(-1)) } as const;

export const gliderTail = gliderProject(-5.8, 0.45, 0);
export const propeller: { hub: Point; radius: number } = { hub: [3.75, 0.05], radius: 2.3 };

/** Transform with which a unit circle looks like the propeller's disc, which stands across the direction of flight. */
export const discTransform = (() => {
  const rim = (up: number, aside: number) => gliderProject(3.9, 0.2 + up * propeller.radius, aside * propeller.radius);
  const [[topX, topY], [footX, footY], [nearX, nearY], [farX, farY]] = [rim(1, 0), rim(-1, 0), rim(0, 1), rim(0, -1)];
  return { a: (nearX - farX) / 2, b: (nearY - farY) / 2, c: (footX - topX) / 2, d: (footY - topY) / 2 };
})();

/** Finds the joint between two bones of the same length, such as a knee. Fills and returns `joint`. */
export function equalBoneJoint(
  x1: number,
  y1: number,
  x2: number,
  y2: number,
  bone: number,
  joint: { x: number; y: number },
): { x: number; y: number } {
  const dx = x2 - x1;
  const dy = y2 - y1;
  const chord = Math.sqrt(dx * dx + dy * dy) || 1e-6;
  const half = Math.min(chord, 1.98 * bone) / 2;
  const aside = Math.sqrt(bone * bone - half * half) / chord;
  joint.x = (x1 + x2) / 2 + dy * aside;
  joint.y = (y1 + y2) / 2 - dx * aside;
  return joint;
}
