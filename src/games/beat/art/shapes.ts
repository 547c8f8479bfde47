import { mixHex } from "../../kit/palette";

type Ctx = CanvasRenderingContext2D;
export type Point = readonly [x: number, y: number];

const [lightX, lightY] = [-0.6, -0.8];

/** Its edge is drawn too, so that no gap shows between neighbours. */
export function beatTriangle(ctx: Ctx, colour: string, a: Point, b: Point, c: Point): void {
  ctx.fillStyle = ctx.strokeStyle = colour;
  ctx.lineWidth = 0.7;
  polygonPath(ctx, [a, b, c]);
  ctx.fill();
  ctx.stroke();
}

export function polygonPath(ctx: Ctx, points: readonly Point[], dx = 0, dy = 0): void {
  ctx.beginPath();
  points.forEach(([x, y], i) => i === 0 ? ctx.moveTo(x + dx, y + dy) : ctx.lineTo(x + dx, y + dy));
  ctx.closePath();
}

/** Towards white, or below 0 towards black. */
export const shadeHex = (hex: string, by: number): string => by >= 0 ? mixHex(hex, "#ffffff", by) : mixHex(hex, "#000000", -by);

/** From −1 to 1: how much the outside of an edge looks at the light, which comes from the upper left. */
export function edgeLight([ax, ay]: Point, [bx, by]: Point): number {
  const length = Math.hypot(bx - ax, by - ay) || 1;
  return ((by - ay) * lightX - (bx - ax) * lightY) / length;
}

/** A rectangle around the origin without its corners, clockwise. */
export function octagon(w: number, h: number): Point[] {
  const [x, y, cutX, cutY] = [w / 2, h / 2, 0.17 * w, 0.3 * h];
  return [[cutX - x, -y], [x - cutX, -y], [x, cutY - y], [x, y - cutY], [x - cutX, y], [cutX - x, y], [-x, y - cutY], [-x, cutY - y]];
}
