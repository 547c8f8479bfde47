import { clamp } from "../../../core/numbers";
import { fillGlow, fillPolygon, tracePolygon, type Ctx, type Point } from "../../kit/paint";
import { layerColour, type ToneSet } from "./flightPalettes";

export function strokePoly(ctx: Ctx, points: readonly Point[], colour: string, width: number): void {
  ctx.beginPath();
  for (const [x, y] of points) ctx.lineTo(x, y);
  ctx.strokeStyle = colour;
  ctx.lineWidth = width;
  ctx.stroke();
}

/**
 * Draws something at `x` and, if it reaches over the left or right edge, once more at the opposite edge, so that copies
 * of the picture join without a seam.
 */
export function wrapDraw(width: number, x: number, radius: number, draw: (x: number) => void): void {
  draw(x);
  if (x - radius < 0) draw(x + width);
  if (x + radius > width) draw(x - width);
}

/** A soft ball that fades outwards. */
export function fillBlob(
  ctx: Ctx,
  x: number,
  y: number,
  rx: number,
  ry: number,
  colour: (alpha: number) => string,
  alpha: number,
): void {
  ctx.save();
  ctx.translate(x, y);
  ctx.scale(1, ry / rx);
  fillGlow(ctx, 0, 0, 0, rx, [
    [0, colour(alpha)],
    [0.55, colour(0.6 * alpha)],
    [1, colour(0)],
  ]);
  ctx.restore();
}

/** Draws a pine of two tiers, lit from the right. */
export function drawPine(ctx: Ctx, x: number, baseY: number, height: number, tone: ToneSet, light: number): void {
  const dark = layerColour(tone, clamp(0.25 + light, 0, 1));
  const lit = layerColour(tone, clamp(0.72 + light, 0, 1));
  for (const [top, foot, half] of [
    [0.72, 0, 0.36],
    [1, 0.36, 0.26],
  ] as const) {
    const [topY, footY] = [baseY - top * height, baseY - foot * height];
    fillPolygon(ctx, dark, [
      [x, topY],
      [x - half * height, footY],
      [x, footY],
    ]);
    fillPolygon(ctx, lit, [
      [x, topY],
      [x + half * height, footY],
      [x, footY],
    ]);
  }
}

export function rotateScale(x: number, y: number, angle: number, scale: number): Point {
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
  return [(x * cos - y * sin) * scale, (x * sin + y * cos) * scale];
}

export function boltPath(ctx: Ctx, x: number, y: number, r: number): void {
  tracePolygon(ctx, [
    [x + 0.15 * r, y - r],
    [x - 0.55 * r, y + 0.15 * r],
    [x - 0.05 * r, y + 0.15 * r],
    [x - 0.2 * r, y + r],
    [x + 0.55 * r, y - 0.2 * r],
    [x + 0.05 * r, y - 0.2 * r],
  ]);
}
