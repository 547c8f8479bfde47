import { fract } from "../../../core/numbers";
import type { Texel } from "./bakeCells";
import { fixed, inRect, latticeHash, paint, pane, plaster } from "./facadeTexel";
import { metal, paintWindow, revealShadow, windows, wood } from "./facadeWindows";

/** Share of glass of things that are seen through a shop's pane. */
const behindGlass = 0.3;

function goodsColour(x: number, y: number, seed: number, spread: number, n: number): Texel {
  const base = 104 + 70 * latticeHash(x, y, seed) + n;
  const off = (channel: number) => (latticeHash(x, y, seed + channel) - 0.5) * 70 * spread;
  return paint(base + off(1), base + off(2), base + off(3), 0, behindGlass);
}

/** Goods on a stage before a wall. `floor` is how high the shop's own floor lies. */
function shopDisplay(u: number, v: number, n: number, floor: number): Texel {
  if (v < floor) return fixed([96, 92, 88], n, behindGlass);
  if (v < floor + 0.1) return fixed([196, 192, 184], n, behindGlass);
  const column = Math.floor(11 * u);
  const across = fract(11 * u);
  const top = floor + 0.16 + 0.06 * latticeHash(column, 0, 41);
  if (v < floor + 0.22 && across > 0.2 && across < 0.75 && v < top) return goodsColour(column, 0, 43, 0.6, n);
  const wall = 132 + 40 * Math.min(1, (v - floor) / 0.5);
  return fixed([wall, wall - 4, wall - 10], n, behindGlass);
}

export function shop(u: number, v: number, n: number): Texel {
  if (v < 0.06) return fixed([74, 74, 76], n);
  const window = paintWindow(u, v, windows.shop, n);
  if (window) return window[4] === 1 && v < 0.62 ? shopDisplay(u, v, n, 0.1) : window;
  if (v >= 0.76 && v < 0.8) return fixed(metal);
  return plaster(v > 0.94 ? 0.82 : 1.04, n);
}

/** Shelves beside a door. */
export function shopWithShelves(u: number, v: number, n: number): Texel {
  if (v < 0.05) return fixed([70, 70, 72], n);
  if (!inRect(u, v, 0.03, 0.05, 0.97, 0.78)) return v >= 0.78 && v < 0.84 ? fixed([84, 88, 94]) : plaster(1.02, n);
  const isFrame =
    u < 0.05 || u >= 0.95 || v >= 0.75 || Math.abs(u - 0.66) < 0.012 || (u > 0.66 && Math.abs(v - 0.62) < 0.01);
  if (isFrame) return fixed([60, 62, 66]);
  if (u > 0.66) return v > 0.62 ? pane((v - 0.62) / 0.13, n) : shopDisplay(u, v, n, 0.4);
  return v < 0.66 ? shelves(u, v, n) : pane((v - 0.66) / 0.1, n);
}

function shelves(u: number, v: number, n: number): Texel {
  const row = Math.floor((v - 0.08) / 0.14);
  const up = fract((v - 0.08) / 0.14);
  if (v < 0.08 || up < 0.1) return fixed([150, 142, 132], 0, behindGlass);
  const column = Math.floor(26 * u);
  const isGap = fract(26 * u) < 0.14 || up > 0.82 - 0.3 * latticeHash(column, row, 31);
  return isGap ? fixed([206, 200, 190], n, behindGlass) : goodsColour(column, row, 33, 0.5, n);
}

export function restaurant(u: number, v: number, n: number): Texel {
  if (v < 0.06) return fixed([92, 88, 84], n);
  if (inRect(u, v, 0.05, 0.06, 0.95, 0.75)) {
    const isFrame =
      u < 0.08 || u >= 0.92 || v >= 0.72 || Math.abs(v - 0.6) < 0.014 || (v < 0.6 && Math.abs(u - 0.5) < 0.008);
    if (isFrame) return fixed(wood);
    return v > 0.6 ? pane((v - 0.6) / 0.12, n) : paintGastroInterior(u, v, n);
  }
  if (inRect(u, v, 0.02, 0.75, 0.98, 0.82)) return fixed([58, 48, 40], n / 2);
  return plaster(revealShadow(u, v, { u0: 0.05, u1: 0.95, v0: 0.06, v1: 0.82 }, 0.025) ? 0.8 : 1, n);
}

const lamps = [0.28, 0.72];
const tables = [
  [0.14, 0.42],
  [0.58, 0.86],
] as const;

/** Lamps over tables, before panelled walls. */
function paintGastroInterior(u: number, v: number, n: number): Texel {
  for (const lamp of lamps) {
    if (((u - lamp) * 2.4) ** 2 + ((v - 0.47) * 3.7) ** 2 < 0.011) return paint(255, 222 + n, 160 + n, 0, 0.15);
    if (Math.abs(u - lamp) < 0.004 && v > 0.47) return fixed([40, 32, 26], 0, behindGlass);
  }
  if (v < 0.11) return fixed([78, 56, 40], n, behindGlass);
  for (const [from, to] of tables) {
    if (inRect(u, v, from, 0.25, to, 0.27)) return fixed([176, 136, 94], n, behindGlass);
    if (v < 0.25 && Math.min(Math.abs(u - from - 0.03), Math.abs(u - to + 0.03)) < 0.008)
      return fixed([52, 38, 28], 0, behindGlass);
    if (
      v < 0.34 &&
      (inRect(u, v, from - 0.05, 0.11, from - 0.02, 0.34) || inRect(u, v, to + 0.02, 0.11, to + 0.05, 0.34))
    )
      return fixed([62, 44, 32], n, behindGlass);
  }
  if (v < 0.21) return fixed([96, 66, 44], n, behindGlass);
  if (v < 0.36) return fixed([110, 76, 50], n, behindGlass);
  const k = Math.min(1, (v - 0.36) / 0.24);
  return fixed([150 + 30 * k, 112 + 24 * k, 78 + 14 * k], n, behindGlass);
}
