import { fract } from "../../../core/numbers";
import type { Texel } from "./bakeCells";
import { bond } from "./bond";
import { latticeHash, paint, tinted, wallTone } from "./facadeTexel";

export function roofTiles(u: number, v: number, n: number): Texel {
  const { column, course, across, up } = bond(u, v, 5, 3);
  return tinted(
    wallTone * (across < 0.06 ? 0.62 : 0.7 + 0.3 * up + (latticeHash(column, course, 3) - 0.5) * 0.12) +
      (across < 0.06 ? 0 : n),
  );
}

export function slates(u: number, v: number, n: number): Texel {
  const { column, course, across, up } = bond(u, v, 7, 4);
  return across < 0.05 || up < 0.06
    ? tinted(wallTone * 0.6)
    : tinted(wallTone * (0.82 + 0.18 * up + (latticeHash(column, course, 5) - 0.5) * 0.14) + n);
}

export function slabs(u: number, v: number, n: number): Texel {
  if (fract(4 * u) < 0.035 || fract(4 * v) < 0.035) return tinted(wallTone * 0.72);
  return tinted(wallTone * (0.95 + (latticeHash(Math.floor(4 * u), Math.floor(4 * v), 9) - 0.5) * 0.1) + n);
}

export function cobbles(u: number, v: number, n: number): Texel {
  const { column, course, across, up } = bond(u, v, 8, 8);
  const toMiddle = Math.max(Math.abs(across - 0.5), Math.abs(up - 0.5));
  if (toMiddle > 0.42) return paint(wallTone * 0.5, wallTone * 0.49, wallTone * 0.47, 1);
  const tone = wallTone * (0.8 + 0.22 * latticeHash(column, course, 11) - 0.25 * toMiddle) + n;
  const warmth = 14 * latticeHash(column, course, 12);
  return paint(Math.min(255, tone + warmth), tone + 0.6 * warmth, tone, 1);
}

export function ashlar(u: number, v: number, n: number): Texel {
  const { column, course, across, up } = bond(u, v, 2, 3);
  return across < 0.02 || up < 0.03
    ? tinted(wallTone * 0.8)
    : tinted(wallTone * (0.92 + (latticeHash(column, course, 13) - 0.5) * 0.14) + 1.5 * n);
}

export function bricks(u: number, v: number, n: number): Texel {
  const { column, course, across, up } = bond(u, v, 4, 12);
  return across < 0.05 || up < 0.14
    ? paint(206, 200, 190, 0, 0, 0.6)
    : tinted(wallTone * (0.86 + (latticeHash(column, course, 17) - 0.5) * 0.22) + n);
}

export function grass(u: number, v: number, n: number): Texel {
  const blade = latticeHash(Math.floor(60 * u), Math.floor(60 * v), 21);
  return paint(70 + 30 * blade + n, 112 + 34 * blade + n, 50 + 16 * blade);
}
