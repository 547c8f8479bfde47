import { smoothStep } from "../../../../core/easing";
import { clamp, fract } from "../../../../core/numbers";
import { hash3 } from "../../../../core/random";
import { tileNoise } from "../../../files/bakes/tileNoise";

/** Red, green and blue in sRGB, 0 to 1. Stone takes the colour of its wall, glass and wood keep their own. */
export interface Texel {
  r: number;
  g: number;
  b: number;
  isStone: boolean;
  /** Whether there is light behind it at night. */
  isLit?: boolean;
}

export const stone = (tone: number): Texel => ({ r: tone, g: tone, b: tone, isStone: true });
export const inset = (r: number, g: number, b: number, brightness = 1): Texel => ({
  r: r * brightness,
  g: g * brightness,
  b: b * brightness,
  isStone: false,
});

/** Noise from -0.5 to 0.5 that repeats after each cell. `extent` is the cell's height. */
export function grain(u: number, v: number, across: number, up: number, seed: number, extent = 1): number {
  const rows = Math.max(1, Math.round(extent * up));
  return tileNoise(u * across, (v / extent) * rows, across, rows, seed) - 0.5;
}

/** Hewn blocks in courses, each shifted by chance. */
export function ashlar(u: number, v: number, blockWidth: number, courseHeight: number, seed: number): number {
  const blocks = Math.round(1 / blockWidth);
  const course = Math.floor(v / courseHeight);
  const along = u * blocks + hash3(course, 7, seed);
  const up = fract(v / courseHeight);
  const across = fract(along);
  let tone = 0.86 + (hash3(Math.floor(along) % blocks, course, seed + 3) - 0.5) * 0.16;
  tone += grain(u, v, 40, 40, seed + 5) * 0.07;
  tone *= 0.94 + 0.06 * smoothStep(0, 0.35, up);
  const toEdge = Math.min(Math.min(across, 1 - across) / blocks, Math.min(up, 1 - up) * courseHeight);
  return toEdge < 0.006 ? 0.68 * tone : tone;
}

/** Tone of a plain wall in a picture of many metres: the shader lays its courses, in their true size. */
export const plainWall = 0.86;

/**
 * Factor for the streaks that rain has drawn down from a ledge, at a distance of `below` cell widths. Some run out
 * sooner than others.
 */
export function soot(u: number, below: number, seed: number): number {
  if (below < 0) return 1;
  const reach = 0.14 + 0.8 * tileNoise(u * 7, 0, 7, 1, seed) * tileNoise(u * 19, 0, 19, 1, seed + 1);
  return 1 - 0.42 * (1 - smoothStep(0, reach, below));
}

/** Factor for stains on walls that are many cells high, where streaks would line up as boards do. */
export function blotches(u: number, v: number, seed: number): number {
  return (
    1 -
    0.14 * smoothStep(0.5, 0.85, grain(u, v, 7, 5, seed + 11) + 0.5) -
    0.06 * smoothStep(0.5, 0.9, grain(u, v, 3, 2, seed + 12) + 0.5)
  );
}

const glassTones = [
  [0.21, 0.25, 0.31],
  [0.25, 0.23, 0.25],
  [0.24, 0.25, 0.23],
  [0.2, 0.26, 0.27],
  [0.24, 0.27, 0.3],
] as const;

/** Glass as seen from outside by day. */
export function stainedGlass(u: number, v: number, brightness = 1): Texel {
  const [x, y] = [Math.floor(u * 30), Math.floor(v * 20)];
  const [r, g, b] = glassTones[Math.floor(hash3(x, y, 91) * glassTones.length)];
  const [inX, inY] = [fract(u * 30), fract(v * 20)];
  const isLead = Math.min(inX, 1 - inX, inY, 1 - inY) < 0.1;
  const light = (0.7 + 0.45 * hash3(x, y, 92)) * (isLead ? 0.45 : 1);
  const sky = 0.05 * clamp(v / 2.5, 0, 1);
  return { ...inset(r * light + sky, g * light + sky, b * light + 1.4 * sky, brightness), isLit: true };
}
