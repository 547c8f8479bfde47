export type Ctx = CanvasRenderingContext2D;
export type Point = readonly [x: number, y: number];

/** Its edges are drawn in its own colour, so that no seams show between neighbours. */
export function fillFacet(ctx: Ctx, colour: string, ...corners: readonly Point[]): void {
  traceFacet(ctx, corners);
  ctx.fillStyle = ctx.strokeStyle = colour;
  ctx.lineWidth = 0.8;
  ctx.lineJoin = "round";
  ctx.fill();
  ctx.stroke();
}

export function traceFacet(ctx: Ctx, corners: readonly Point[]): void {
  ctx.beginPath();
  for (const [x, y] of corners) ctx.lineTo(x, y);
  ctx.closePath();
}

/** Light around a place, weaker towards `radius`. */
export function fillGlow(ctx: Ctx, x: number, y: number, innerRadius: number, radius: number, stops: readonly (readonly [at: number, colour: string])[]): void {
  const light = ctx.createRadialGradient(x, y, innerRadius, x, y, radius);
  for (const [at, colour] of stops) light.addColorStop(at, colour);
  ctx.fillStyle = light;
  ctx.fillRect(x - radius, y - radius, 2 * radius, 2 * radius);
}

export function verticalFade(ctx: Ctx, top: number, bottom: number, stops: readonly (readonly [at: number, colour: string])[]): CanvasGradient {
  const fade = ctx.createLinearGradient(0, top, 0, bottom);
  for (const [at, colour] of stops) fade.addColorStop(at, colour);
  return fade;
}
