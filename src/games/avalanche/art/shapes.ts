import type { Ctx } from "../../kit/paint";

/** Adds a triangle to the current path. */
export function trianglePath(ctx: Ctx, ax: number, ay: number, bx: number, by: number, cx: number, cy: number): void {
  ctx.moveTo(ax, ay);
  ctx.lineTo(bx, by);
  ctx.lineTo(cx, cy);
  ctx.closePath();
}

/** Adds a diamond to the current path. It is 2.6 times as high as `r`, which suits gems and sparks. */
export function diamondPath(ctx: Ctx, x: number, y: number, r: number, width = 1): void {
  ctx.moveTo(x, y - 1.3 * r);
  ctx.lineTo(x + 0.8 * r * width, y);
  ctx.lineTo(x, y + 1.3 * r);
  ctx.lineTo(x - 0.8 * r * width, y);
  ctx.closePath();
}
