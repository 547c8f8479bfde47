import type { Point } from "../../kit/paint";
import { mixHex } from "../../kit/palette";

const [lightX, lightY] = [-0.6, -0.8];

/** Mixes a colour with white, or with black if `by` is below 0. */
export const shadeHex = (hex: string, by: number): string =>
  by >= 0 ? mixHex(hex, "#ffffff", by) : mixHex(hex, "#000000", -by);

/** From −1 to 1: how much the outside of an edge looks at the light, which comes from the upper left. */
export function edgeLight([ax, ay]: Point, [bx, by]: Point): number {
  const length = Math.hypot(bx - ax, by - ay) || 1;
  return ((by - ay) * lightX - (bx - ax) * lightY) / length;
}

/** A rectangle around the origin without its corners, clockwise. */
export function octagon(w: number, h: number): Point[] {
  const [x, y, cutX, cutY] = [w / 2, h / 2, 0.17 * w, 0.3 * h];
  return [
    [cutX - x, -y],
    [x - cutX, -y],
    [x, cutY - y],
    [x, y - cutY],
    [x - cutX, y],
    [cutX - x, y],
    [-x, y - cutY],
    [-x, cutY - y],
  ];
}
