import { smoothStep } from "../../../../core/easing";
import { fract } from "../../../../core/numbers";
import { hash3 } from "../../../../core/random";
import { ashlar, blotches, grain, stone, type Texel } from "./masonry";

export const wall = (u: number, v: number): Texel => stone(0.935 * ashlar(u, v, 0.25, 0.125, 1));

export const rubble = (u: number, v: number): Texel => stone(ashlar(u, v, 0.2, 1 / 7, 101) * blotches(u, v, 101));

export function plinth(u: number, v: number): Texel {
  if (v > 0.8) return stone(v > 0.86 ? 1.02 : 0.62);
  return stone(ashlar(u, v, 0.5, 0.2, 91) * blotches(u, v, 91));
}

export const render = (u: number, v: number): Texel => stone(0.92 + 0.05 * grain(u, v, 24, 24, 31));

export function boards(u: number, v: number): Texel {
  const board = Math.floor(u * 8);
  const across = fract(u * 8);
  let tone = 0.84 + 0.14 * (hash3(board, 0, 41) - 0.5) + 0.04 * grain(u, v, 64, 8, 42);
  if (across < 0.12) tone *= across < 0.06 ? 1.18 : 0.72;
  if (fract(v * 2) < 0.03) tone *= 0.85;
  return stone(tone);
}

export function paving(u: number, v: number): Texel {
  const course = Math.floor(v * 4);
  const along = u * 4 + (course % 2 === 1 ? 0.5 : 0);
  const [x, y] = [fract(along), fract(v * 4)];
  const tone = 0.84 + 0.12 * (hash3(Math.floor(along) % 4, course, 51) - 0.5) + 0.08 * grain(u, v, 40, 40, 52);
  return stone(Math.min(x, 1 - x, y, 1 - y) / 4 < 0.01 ? 0.7 * tone : tone);
}

export function slates(u: number, v: number): Texel {
  const course = Math.floor(v * 14);
  const along = u * 7 + (course % 2 === 1 ? 0.5 : 0);
  const [x, y] = [fract(along), fract(v * 14)];
  const tone = 0.72 + 0.18 * hash3(Math.floor(along) % 7, course, 61);
  if (y < 0.45 && Math.hypot(x - 0.5, y - 0.45) > 0.55) return stone(0.7 * tone);
  return stone(Math.min(x, 1 - x) < 0.05 ? 0.75 * tone : tone);
}

/** Layers that lean and break off as ledges, and clefts that come and go. */
export function rock(u: number, v: number): Texel {
  const bentU = u + 0.12 * grain(u, v, 3, 4, 71);
  const bentV = v + 0.16 * grain(u, v, 2, 3, 72) + 0.03 * grain(u, v, 11, 9, 73);
  const layer = fract(4 * bentV + 0.9 * grain(u, v, 2, 5, 74));
  const ledge = smoothStep(0.7, 0.95, layer) * 0.1 - (1 - smoothStep(0, 0.25, layer)) * 0.2;
  const seen = smoothStep(-0.1, 0.2, grain(u, v, 4, 4, 75));
  const cleft = 1 - smoothStep(0, 0.07, Math.abs(grain(bentU, bentV, 6, 3, 76)));
  const isOpen = smoothStep(0, 0.25, grain(u, v, 5, 5, 77));
  const swell =
    0.22 * grain(bentU, bentV, 5, 7, 78) + 0.16 * grain(bentU, bentV, 13, 17, 79) + 0.12 * grain(u, v, 37, 41, 80);
  return stone(0.86 + ledge * seen - 0.26 * cleft * isOpen + swell);
}
