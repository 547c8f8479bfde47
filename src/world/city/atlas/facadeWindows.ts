import type { Texel } from "./bakeCells";
import { fixed, inRect, pane, type Rgb } from "./facadeTexel";

/** A window within a tile, whose width and height are 1. */
export interface WindowSpec {
  u0: number;
  u1: number;
  v0: number;
  v1: number;
  /** Widths of the frame, across and up. */
  fu: number;
  fv: number;
  frame: Rgb;
  /** Places of the upright bars, as shares of the tile's width. */
  mu?: readonly number[];
  /** Places of the level bars, as shares of the tile's height. */
  mv?: readonly number[];
}

export const wood: Rgb = [82, 58, 42];
export const metal: Rgb = [48, 50, 54];
const white: Rgb = [236, 234, 228];

const sash = {
  u0: 0.28,
  u1: 0.72,
  v0: 0.25,
  v1: 0.83,
  fu: 0.04,
  fv: 0.028,
  frame: white,
  mu: [0.5],
  mv: [0.66],
} satisfies WindowSpec;
const tall = {
  u0: 0.3,
  u1: 0.7,
  v0: 0.2,
  v1: 0.78,
  fu: 0.035,
  fv: 0.025,
  frame: white,
  mu: [0.5],
  mv: [0.62],
} satisfies WindowSpec;
const doorLight = { v0: 0.34, v1: 0.78, fu: 0.02, fv: 0.02, frame: white };

export const windows = {
  sash,
  narrowSash: { ...sash, u0: 0.32, u1: 0.68 },
  tall,
  tallLowBar: { ...tall, mv: [0.6] },
  keystone: { ...tall, u0: 0.31, u1: 0.69, v0: 0.25, v1: 0.8, mv: [0.63] },
  wide: { u0: 0.2, u1: 0.8, v0: 0.3, v1: 0.8, fu: 0.025, fv: 0.02, frame: white, mu: [0.56] },
  balconyDoor: { u0: 0.14, u1: 0.46, v0: 0.03, v1: 0.82, fu: 0.025, fv: 0.02, frame: white, mv: [0.55] },
  besideBalcony: { u0: 0.56, u1: 0.86, v0: 0.32, v1: 0.82, fu: 0.025, fv: 0.02, frame: white },
  shop: { u0: 0.04, u1: 0.96, v0: 0.06, v1: 0.76, fu: 0.022, fv: 0.018, frame: metal, mu: [0.5], mv: [0.62] },
  leftOfDoor: { ...doorLight, u0: 0.06, u1: 0.24 },
  rightOfDoor: { ...doorLight, u0: 0.76, u1: 0.94 },
} satisfies Record<string, WindowSpec>;

/** Paints a texel of a window. Undefined beside the window. */
export function paintWindow(
  u: number,
  v: number,
  { u0, u1, v0, v1, fu, fv, frame, mu, mv }: WindowSpec,
  n: number,
): Texel | undefined {
  if (!inRect(u, v, u0, v0, u1, v1)) return undefined;
  const isFrame =
    u < u0 + fu || u >= u1 - fu || v < v0 + fv || v >= v1 - fv || isNear(u, mu, 0.6 * fu) || isNear(v, mv, 0.6 * fv);
  return isFrame ? fixed(frame) : pane((v - v0) / (v1 - v0), n);
}

/** Whether a point lies in the shade to the right of an opening or above it. */
export function revealShadow(
  u: number,
  v: number,
  { u0, u1, v0, v1 }: Pick<WindowSpec, "u0" | "u1" | "v0" | "v1">,
  width: number,
): boolean {
  return inRect(u, v, u1, v0 - width, u1 + width, v1) || inRect(u, v, u0, v1, u1 + width, v1 + 1.2 * width);
}

function isNear(place: number, bars: readonly number[] | undefined, reach: number): boolean {
  if (bars) for (const bar of bars) if (Math.abs(place - bar) < reach) return true;
  return false;
}
