import type { Ctx } from "../../kit/paint";
import type { Sprite } from "../../kit/sprites";
import type { BeatScene } from "../beatScene";

/** Draws a soft, round glow with the radii `rx` and `ry`. */
export function drawGlow(
  ctx: Ctx,
  { art }: BeatScene,
  colour: string,
  x: number,
  y: number,
  rx: number,
  ry: number,
  alpha: number,
): void {
  stamp(ctx, art?.glows.get(colour), x - rx, y - ry, 2 * rx, 2 * ry, alpha);
}

/** Draws a beam of light that stands on (x, y). */
export function drawBeam(
  ctx: Ctx,
  { art }: BeatScene,
  colour: string,
  x: number,
  y: number,
  width: number,
  height: number,
  alpha: number,
): void {
  stamp(ctx, art?.beams.get(colour), x - width / 2, y - height, width, height, alpha);
}

function stamp(ctx: Ctx, sprite: Sprite | undefined, x: number, y: number, w: number, h: number, alpha: number): void {
  if (!sprite || alpha <= 0.004) return;
  ctx.globalAlpha = Math.min(1, alpha);
  ctx.drawImage(sprite.image, x, y, w, h);
}
