import { fillGlow, horizontalFade, tracePolygon, verticalFade, type Ctx, type Stops } from "../../kit/paint";
import { hexToRgba } from "../../kit/palette";
import { beatColours, feverRainbow } from "./beatThemes";

/**
 * Width and height of each picture, in pixels before its pixel ratio. Glows, beams and rays are painted once per
 * colour.
 */
export const glowSizes = { glow: [64, 64], beam: [24, 128], ray: [48, 256], eq: [8, 90] } as const;
export const eqSegments = 9;

const inColour = (colour: string, alphas: readonly (readonly [at: number, alpha: number])[]): Stops =>
  alphas.map(([at, alpha]) => [at, hexToRgba(colour, alpha)]);

export function paintGlow(ctx: Ctx, colour: string): void {
  fillGlow(
    ctx,
    32,
    32,
    0,
    32,
    inColour(colour, [
      [0, 1],
      [0.35, 0.55],
      [0.7, 0.14],
      [1, 0],
    ]),
  );
}

/** Brightest at its foot, soft at its sides. */
export function paintBeam(ctx: Ctx, colour: string): void {
  ctx.fillStyle = verticalFade(
    ctx,
    128,
    0,
    inColour(colour, [
      [0, 0.9],
      [0.4, 0.35],
      [1, 0],
    ]),
  );
  ctx.fillRect(0, 0, 24, 128);
  ctx.globalCompositeOperation = "destination-in";
  ctx.fillStyle = horizontalFade(
    ctx,
    0,
    24,
    inColour("#000000", [
      [0, 0],
      [0.5, 1],
      [1, 0],
    ]),
  );
  ctx.fillRect(0, 0, 24, 128);
}

export function paintRay(ctx: Ctx, colour: string): void {
  ctx.fillStyle = verticalFade(
    ctx,
    256,
    0,
    inColour(colour, [
      [0, 0.75],
      [0.5, 0.22],
      [1, 0],
    ]),
  );
  tracePolygon(ctx, [
    [0, 0],
    [48, 0],
    [25, 256],
    [23, 256],
  ]);
  ctx.fill();
}

/**
 * Paints an equaliser with all segments lit. The towers beside the road show only its lower part, a larger one the
 * louder the music.
 */
export function paintEqualiser(ctx: Ctx, inFever: boolean): void {
  for (let k = 0; k < eqSegments; k++) {
    const share = k / (eqSegments - 1);
    ctx.fillStyle = inFever
      ? feverRainbow[k]
      : share < 0.5
        ? beatColours.teal
        : share <= 0.8
          ? beatColours.gold
          : beatColours.magenta;
    ctx.fillRect(0, 90 - 10 * k - 7.8, 8, 7.8);
  }
}
