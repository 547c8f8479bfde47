import { clamp } from "../../../core/numbers";
import type { Texel } from "./bakeCells";

/** Paints one texel. `n` is random grain that is added to its colour. */
export type FacadePainter = (u: number, v: number, n: number) => Texel;

/** Bytes from 0 to 255. */
export type Rgb = readonly [red: number, green: number, blue: number];

const texel = new Float64Array(7);

/**
 * Fills the shared texel with a colour in bytes, how much of it takes on the building's colour (`tint`), and how much
 * is glass. Without a `height` of their own, dark things lie deeper than light ones. `up` is how far up a pane the
 * texel lies, from 0 to 1.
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

/** A texel in its own colour, whatever the building's is. */
export const fixed = ([r, g, b]: Rgb, n = 0, glass = 0): Texel => paint(r + n, g + n, b + n, 0, glass);

/** Usual brightness of surfaces that take on the building's colour, as a byte. */
export const wallTone = 238;

/** A texel in the building's colour. */
export const tinted = (tone: number): Texel => paint(tone, tone, tone, 1);

export const plaster = (brightness: number, n: number): Texel => tinted(Math.min(255, wallTone * brightness + n));

/** Glass at height `t` of its pane, from 0 to 1. It is lighter towards its top, where it mirrors more sky. */
export function pane(t: number, n: number): Texel {
  const up = clamp(t, 0, 1);
  const q = up ** 2;
  return paint(52 + 66 * q + n, 62 + 70 * q + n, 76 + 72 * q + n, 0, 1, 0, up);
}

/** Random number from 0 to 1, always the same for the same whole numbers. */
export function latticeHash(x: number, y: number, seed: number): number {
  let h = (x * 374761393 + y * 668265263 + seed * 2147483647) | 0;
  h = Math.imul(h ^ (h >>> 13), 1274126177);
  return ((h ^ (h >>> 16)) >>> 0) / 2 ** 32;
}

export const inRect = (u: number, v: number, u0: number, v0: number, u1: number, v1: number): boolean =>
  u >= u0 && u < u1 && v >= v0 && v < v1;
