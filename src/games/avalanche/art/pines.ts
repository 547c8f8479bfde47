import { fillPolygon, type Ctx } from "../../kit/paint";
import { mixHex } from "../../kit/palette";
import type { Sprite } from "../../kit/sprites";
import type { PineColours } from "./avalancheThemes";

/** Draws a snowy pine of one of four kinds. `haze` goes from 0 to 1. */
export function drawPine(
  ctx: Ctx,
  x: number,
  baseY: number,
  height: number,
  colours: PineColours,
  haze: number,
  variant: number,
): void {
  const wood = (colour: string) => mixHex(colour, colours.haze, haze);
  const snow = (colour: string) => mixHex(colour, colours.haze, 0.6 * haze);
  const [trunk, shade, lit, snowShade, snowLit] = [
    wood(colours.trunk),
    wood(colours.shade),
    wood(colours.lit),
    snow(colours.snowShade),
    snow(colours.snowLit),
  ];
  const tiers = 3 + (variant % 2);
  const half = height * (0.34 + 0.05 * (variant % 3));
  ctx.fillStyle = trunk;
  ctx.fillRect(x - 0.03 * height, baseY - 0.14 * height, 0.06 * height, 0.14 * height);
  for (let i = 0; i < tiers; i++) {
    const t = i / tiers;
    const bottom = baseY - height * (0.1 + 0.78 * t);
    const top = bottom - height * (0.38 - 0.04 * t);
    const wide = half * (1 - 0.66 * t);
    const [middle, tall] = [x + 0.1 * wide, bottom - top];
    const fold = bottom + 0.015 * height;
    fillPolygon(ctx, shade, [
      [x - wide, bottom],
      [x, top],
      [middle, fold],
    ]);
    fillPolygon(ctx, lit, [
      [middle, fold],
      [x, top],
      [x + wide, bottom],
    ]);
    const right = [x + 0.57 * wide, top + 0.56 * tall] as const;
    const dip = [x + 0.18 * wide, top + 0.44 * tall] as const;
    fillPolygon(ctx, snowShade, [
      [x, top],
      right,
      dip,
      [x - 0.12 * wide, top + 0.62 * tall],
      [x - 0.6 * wide, top + 0.54 * tall],
    ]);
    fillPolygon(ctx, snowLit, [[x, top], right, dip, [x + 0.05 * wide, top + 0.5 * tall]]);
  }
}

/** Draws a picture that stands upright on the point (x, baseY). */
export function drawSpriteOnBase(ctx: Ctx, { image, w, h }: Sprite, x: number, baseY: number, height: number): void {
  const width = (height * w) / h;
  ctx.drawImage(image, x - width / 2, baseY - height, width, height);
}
