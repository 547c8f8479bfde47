import { hexToRgba } from "../../kit/palette";
import { beatColours, feverRainbow } from "./beatThemes";

type Ctx = CanvasRenderingContext2D;

/** Sizes in units; each is painted once per colour. */
export const glowSizes = { glow: [64, 64], beam: [24, 128], ray: [48, 256], eq: [8, 90] } as const;
export const eqSegments = 9;

export function paintGlow(ctx: Ctx, colour: string): void {
  const fade = ctx.createRadialGradient(32, 32, 0, 32, 32, 32);
  for (const [at, alpha] of [[0, 1], [0.35, 0.55], [0.7, 0.14], [1, 0]]) fade.addColorStop(at, hexToRgba(colour, alpha));
  ctx.fillStyle = fade;
  ctx.fillRect(0, 0, 64, 64);
}

/** Brightest at its foot, soft at its sides. */
export function paintBeam(ctx: Ctx, colour: string): void {
  const fade = ctx.createLinearGradient(0, 128, 0, 0);
  for (const [at, alpha] of [[0, 0.9], [0.4, 0.35], [1, 0]]) fade.addColorStop(at, hexToRgba(colour, alpha));
  ctx.fillStyle = fade;
  ctx.fillRect(0, 0, 24, 128);
  const stripe = ctx.createLinearGradient(0, 0, 24, 0);
  for (const [at, alpha] of [[0, 0], [0.5, 1], [1, 0]]) stripe.addColorStop(at, `rgba(0,0,0,${alpha})`);
  ctx.globalCompositeOperation = "destination-in";
  ctx.fillStyle = stripe;
  ctx.fillRect(0, 0, 24, 128);
}

export function paintRay(ctx: Ctx, colour: string): void {
  const fade = ctx.createLinearGradient(0, 256, 0, 0);
  for (const [at, alpha] of [[0, 0.75], [0.5, 0.22], [1, 0]]) fade.addColorStop(at, hexToRgba(colour, alpha));
  ctx.fillStyle = fade;
  ctx.beginPath();
  ctx.moveTo(0, 0);
  ctx.lineTo(48, 0);
  ctx.lineTo(25, 256);
  ctx.lineTo(23, 256);
  ctx.fill();
}

/** All lit; the road shows as many segments as sound. */
export function paintEqualiser(ctx: Ctx, inFever: boolean): void {
  for (let k = 0; k < eqSegments; k++) {
    const share = k / (eqSegments - 1);
    ctx.fillStyle = inFever ? feverRainbow[k] : share < 0.5 ? beatColours.teal : share <= 0.8 ? beatColours.gold : beatColours.magenta;
    ctx.fillRect(0, 90 - 10 * k - 7.8, 8, 7.8);
  }
}
