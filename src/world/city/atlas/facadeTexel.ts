import { clamp } from "../../../core/numbers";
import type { Texel } from "./bakeCells";

/** `n` is the grain of this one texel. */
export type FacadePainter = (u: number, v: number, n: number) => Texel;

/** Bytes from 0 to 255. */
export type Rgb = readonly [red: number, green: number, blue: number];

const texel = new Float64Array(7);

/**
 * A colour in bytes, then how much of it takes the building's colour, and how much is glass. Dark things lie deeper than light ones, without a `height` of their own.
 * `up` is how far up its pane a point lies, from 0 to 1.
 */
export function paint(
  r: number,
  g: number,
  b: number,
  tint = 0,
  glass = 0,
  height = glass > 0 ? 0 : g / 255,
  up = 0,
): Texel {
  texel[0] = r / 255;
  texel[1] = g / 255;
  texel[2] = b / 255;
  texel[3] = tint;
  texel[4] = glass;
  texel[5] = height;
  texel[6] = up;
  return texel;
}

/** Painted in its own colour, whatever the house's is. */
export const fixed = ([r, g, b]: Rgb, n = 0, glass = 0): Texel => paint(r + n, g + n, b + n, 0, glass);

/** Of all that takes the building's colour. */
export const wallTone = 238;

/** In the building's colour. */
export const tinted = (tone: number): Texel => paint(tone, tone, tone, 1);

export const plaster = (brightness: number, n: number): Texel => tinted(Math.min(255, wallTone * brightness + n));

/** Lighter towards its top, where it mirrors more sky. */
export function pane(t: number, n: number): Texel {
  const up = clamp(t, 0, 1);
  const q = up ** 2;
  return paint(52 + 66 * q + n, 62 + 70 * q + n, 76 + 72 * q + n, 0, 1, 0, up);
}

/** From 0 to 1, for whole numbers. */
export function latticeHash(x: number, y: number, seed: number): number {
  let h = (x * 374761393 + y * 668265263 + seed * 2147483647) | 0;
  h = Math.imul(h ^ (h >>> 13), 1274126177);
  return ((h ^ (h >>> 16)) >>> 0) / 2 ** 32;
}

export const inRect = (u: number, v: number, u0: number, v0: number, u1: number, v1: number): boolean =>
  u >= u0 && u < u1 && v >= v0 && v < v1;
