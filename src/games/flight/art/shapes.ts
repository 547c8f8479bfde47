import { clamp } from "../../../core/numbers";
import { layerColour, type ToneSet } from "./flightPalettes";

export type Ctx = CanvasRenderingContext2D;
export type Point = readonly [x: number, y: number];

export function tracePoly(ctx: Ctx, points: readonly Point[]): void {
  ctx.beginPath();
  points.forEach(([x, y], i) => i === 0 ? ctx.moveTo(x, y) : ctx.lineTo(x, y));
}

export function fillPoly(ctx: Ctx, points: readonly Point[], colour: string): void {
  tracePoly(ctx, points);
  ctx.fillStyle = colour;
  ctx.fill();
}

export function strokePoly(ctx: Ctx, points: readonly Point[], colour: string, width: number): void {
  tracePoly(ctx, points);
  ctx.strokeStyle = colour;
  ctx.lineWidth = width;
  ctx.stroke();
}

/** Its outline in the same colour hides the seams between neighbours. */
export function flightTriangle(ctx: Ctx, a: Point, b: Point, c: Point, colour: string, seam: number): void {
  ctx.beginPath();
  ctx.moveTo(a[0], a[1]);
  ctx.lineTo(b[0], b[1]);
  ctx.lineTo(c[0], c[1]);
  ctx.closePath();
  ctx.fillStyle = ctx.strokeStyle = colour;
  ctx.fill();
  ctx.lineWidth = seam;
  ctx.stroke();
}

/** Draws what crosses an edge once more at the other one, so that pictures join side by side. */
export function wrapDraw(width: number, x: number, radius: number, draw: (x: number) => void): void {
  draw(x);
  if (x - radius < 0) draw(x + width);
  if (x + radius > width) draw(x - width);
}

/** A soft ball that fades outwards. */
export function fillBlob(ctx: Ctx, x: number, y: number, rx: number, ry: number, colour: (alpha: number) => string, alpha: number): void {
  ctx.save();
  ctx.translate(x, y);
  ctx.scale(1, ry / rx);
  const fade = ctx.createRadialGradient(0, 0, 0, 0, 0, rx);
  fade.addColorStop(0, colour(alpha));
  fade.addColorStop(0.55, colour(0.6 * alpha));
  fade.addColorStop(1, colour(0));
  ctx.fillStyle = fade;
  ctx.fillRect(-rx, -rx, 2 * rx, 2 * rx);
  ctx.restore();
}

/** Two tiers, with the light from the right. */
export function drawPine(ctx: Ctx, x: number, baseY: number, height: number, tone: ToneSet, light: number): void {
  const dark = layerColour(tone, clamp(0.25 + light, 0, 1));
  const lit = layerColour(tone, clamp(0.72 + light, 0, 1));
  for (const [top, foot, half] of [[0.72, 0, 0.36], [1, 0.36, 0.26]] as const) {
    const [topY, footY] = [baseY - top * height, baseY - foot * height];
    fillPoly(ctx, [[x, topY], [x - half * height, footY], [x, footY]], dark);
    fillPoly(ctx, [[x, topY], [x + half * height, footY], [x, footY]], lit);
  }
}

export function rotateScale(x: number, y: number, angle: number, scale: number): Point {
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
  return [(x * cos - y * sin) * scale, (x * sin + y * cos) * scale];
}

export function boltPath(ctx: Ctx, x: number, y: number, r: number): void {
  tracePoly(ctx, [[x + 0.15 * r, y - r], [x - 0.55 * r, y + 0.15 * r], [x - 0.05 * r, y + 0.15 * r], [x - 0.2 * r, y + r], [x + 0.55 * r, y - 0.2 * r], [x + 0.05 * r, y - 0.2 * r]]);
  ctx.closePath();
}
