export type Ctx = CanvasRenderingContext2D;
export type Point = readonly [x: number, y: number];

/** Colour stops of a gradient, from 0 to 1. */
export type Stops = readonly (readonly [at: number, colour: string])[];

/** Begins a closed path around the corners. */
export function tracePolygon(ctx: Ctx, corners: readonly Point[]): void {
  ctx.beginPath();
  for (const [x, y] of corners) ctx.lineTo(x, y);
  ctx.closePath();
}

export function fillPolygon(ctx: Ctx, colour: string, corners: readonly Point[]): void {
  tracePolygon(ctx, corners);
  ctx.fillStyle = colour;
  ctx.fill();
}

/** Fills a polygon and draws its edges in the same colour, so that no seams show between neighbours. */
export function fillFacet(ctx: Ctx, colour: string, corners: readonly Point[], seam = 0.8): void {
  tracePolygon(ctx, corners);
  ctx.fillStyle = ctx.strokeStyle = colour;
  ctx.lineWidth = seam;
  ctx.lineJoin = "round";
  ctx.fill();
  ctx.stroke();
}

function coloured(fade: CanvasGradient, stops: Stops): CanvasGradient {
  for (const [at, colour] of stops) fade.addColorStop(at, colour);
  return fade;
}

export const verticalFade = (ctx: Ctx, top: number, bottom: number, stops: Stops): CanvasGradient =>
  coloured(ctx.createLinearGradient(0, top, 0, bottom), stops);
export const horizontalFade = (ctx: Ctx, left: number, right: number, stops: Stops): CanvasGradient =>
  coloured(ctx.createLinearGradient(left, 0, right, 0), stops);
/** Gradient around (x, y), between two distances from it. */
export const radialFade = (ctx: Ctx, x: number, y: number, from: number, to: number, stops: Stops): CanvasGradient =>
  coloured(ctx.createRadialGradient(x, y, from, x, y, to), stops);

/** Fills a round glow around (x, y) that ends at the distance `to`. */
export function fillGlow(ctx: Ctx, x: number, y: number, from: number, to: number, stops: Stops): void {
  ctx.fillStyle = radialFade(ctx, x, y, from, to, stops);
  ctx.fillRect(x - to, y - to, 2 * to, 2 * to);
}

/** Fills rays that fan out from (x, y). `rayAt` gives each ray's direction and half its width, in radians. */
export function fillRays(
  ctx: Ctx,
  x: number,
  y: number,
  length: number,
  count: number,
  rayAt: (k: number) => readonly [angle: number, half: number],
): void {
  for (let k = 0; k < count; k++) {
    const [angle, half] = rayAt(k);
    ctx.beginPath();
    ctx.moveTo(x, y);
    for (const side of [-half, half])
      ctx.lineTo(x + Math.cos(angle + side) * length, y + Math.sin(angle + side) * length);
    ctx.fill();
  }
}
