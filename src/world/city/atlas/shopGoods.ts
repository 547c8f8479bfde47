import { fract } from "../../../core/numbers";
import type { Texel } from "./bakeCells";
import { latticeHash, paint, type Rgb } from "./facadeTexel";

/** Goods in a shop window. The shader contains these numbers; 0 keeps what is painted in the shop's own cell. */
export const ShopGoods = { PAINTED: 0, BREAD: 1, CLOTHES: 2, FLOWERS: 3, JARS: 4, TABLES: 5 } as const;
export type ShopGoods = (typeof ShopGoods)[keyof typeof ShopGoods];

/** Height at which the pictures of goods begin on their layer, which is 1 high. Names of shops lie below them. */
export const goodsFrom = 140 / 256;
export const goodsKinds = 5;

const colour = ([r, g, b]: Rgb, n: number, light = 1): Texel =>
  paint(r * light + n, g * light + n, b * light + n, 0, 0, 1);
const pick = (list: readonly Rgb[], x: number, y: number, seed: number): Rgb =>
  list[Math.floor(latticeHash(x, y, seed) * list.length)];
const isIn = (x: number, y: number, halfX: number, halfY: number): boolean => (x / halfX) ** 2 + (y / halfY) ** 2 < 1;

const crusts: readonly Rgb[] = [
  [188, 122, 60],
  [164, 98, 44],
  [206, 150, 84],
  [140, 84, 42],
];
const cakes: readonly Rgb[] = [
  [236, 214, 178],
  [196, 62, 58],
  [96, 58, 38],
  [240, 196, 92],
];

/** Loaves on shelves behind a counter with cakes. */
function bread(s: number, t: number, n: number): Texel {
  if (t < 0.07) return colour([88, 62, 44], n);
  if (t < 0.34) {
    const [row, up] = [Math.floor((t - 0.07) / 0.135), fract((t - 0.07) / 0.135)];
    if (up < 0.1) return colour([214, 206, 190], n);
    const [column, across] = [Math.floor(5 * s), fract(5 * s) - 0.5];
    if (up < 0.52 && Math.abs(across) < 0.36) return colour(pick(cakes, column, row, 51), n, up > 0.42 ? 1.12 : 0.95);
    return colour([250, 232, 192], n, 0.84 + 0.16 * up);
  }
  if (t < 0.39) return colour([152, 104, 62], n, t > 0.37 ? 1.2 : 1);
  const [row, up] = [Math.floor((t - 0.39) / 0.2), fract((t - 0.39) / 0.2)];
  if (up < 0.1) return colour([120, 80, 48], n);
  const count = row === 1 ? 3 : 4;
  const [column, across] = [Math.floor(count * s), fract(count * s) - 0.5];
  const crust = pick(crusts, column, row, 53);
  if (isIn(across, up - 0.34, 0.45, row === 1 ? 0.34 : 0.27))
    return colour(crust, n, fract(4 * (across + up)) < 0.2 ? 1.3 : 0.8 + 0.5 * up);
  return colour([226, 190, 140], n, 0.7 + 0.3 * up);
}

const cloths: readonly Rgb[] = [
  [42, 58, 92],
  [176, 48, 46],
  [222, 208, 182],
  [36, 36, 40],
  [92, 120, 88],
  [206, 150, 62],
  [124, 74, 98],
];

/** A rail of coats and shirts over shoes. */
function clothes(s: number, t: number, n: number): Texel {
  if (t < 0.06) return colour([112, 84, 60], n);
  if (t < 0.2) {
    const [column, across] = [Math.floor(5 * s), fract(5 * s) - 0.5];
    if (t < 0.1) return colour([236, 232, 224], n);
    if ((t < 0.13 && Math.abs(across) < 0.38) || (t < 0.165 && across > -0.38 && across < -0.08))
      return colour(cloths[(3 * column + 1) % cloths.length], n);
  }
  if (Math.abs(t - 0.84) < 0.008) return colour([70, 70, 74], 0);
  const [column, across] = [Math.floor(6 * s), fract(6 * s) - 0.5];
  const foot = 0.32 + 0.16 * latticeHash(column, 0, 59);
  const half = t > 0.74 ? 0.46 * Math.sqrt(Math.max(0, (0.83 - t) / 0.09)) : 0.43 + 0.06 * (0.74 - t);
  if (t > foot && t < 0.83 && Math.abs(across) < half)
    return colour(cloths[(5 * column) % cloths.length], n, 1.1 - 0.9 * Math.abs(across) * fract(3 * across + 1));
  return colour([196, 188, 176], n, 0.6 + 0.4 * t);
}

const petals: readonly Rgb[] = [
  [188, 62, 74],
  [222, 184, 84],
  [232, 228, 216],
  [160, 104, 156],
  [214, 138, 88],
  [226, 172, 180],
];

/** Bunches in buckets, on two steps. */
function flowers(s: number, t: number, n: number): Texel {
  if (t < 0.04) return colour([96, 92, 84], n);
  const step = t < 0.46 ? 0 : 1;
  const up = (t - (step === 0 ? 0.04 : 0.46)) / 0.42;
  const count = 3 + step;
  const [column, across] = [Math.floor(count * s), fract(count * s) - 0.5];
  if (up < 0.06 && step === 1) return colour([132, 100, 70], n);
  if (up < 0.36 && Math.abs(across) < 0.26 + 0.22 * up)
    return colour(step === 0 ? [150, 156, 160] : [170, 96, 66], n, 1.1 - Math.abs(across));
  if (up >= 0.34 && isIn(across, up - 0.6, 0.46, 0.3)) {
    const [px, py] = [Math.floor(count * s * 4), Math.floor(up * 9)];
    const isBlossom =
      up > 0.48 &&
      latticeHash(px, py, 63 + step) < 0.5 &&
      isIn(fract(count * s * 4) - 0.5, fract(up * 9) - 0.5, 0.5, 0.5);
    return isBlossom
      ? colour(petals[(column + 3 * step) % petals.length], n, 0.85 + 0.3 * latticeHash(px, py, 69))
      : colour([62, 106, 54], n, 0.7 + 0.6 * latticeHash(px, py, 71));
  }
  return colour([166, 176, 152], n, 0.6 + 0.3 * t);
}

const glasses: readonly Rgb[] = [
  [52, 98, 66],
  [146, 76, 34],
  [232, 232, 226],
  [62, 92, 132],
  [198, 160, 74],
  [120, 36, 40],
];

/** Bottles, jars and tins on lit shelves. */
function jars(s: number, t: number, n: number): Texel {
  if (t < 0.12) return colour([104, 92, 80], n, t > 0.1 ? 1.3 : 1);
  const [row, up] = [Math.floor((t - 0.12) / 0.176), fract((t - 0.12) / 0.176)];
  if (up < 0.09) return colour([146, 132, 114], n);
  const count = 7 + (row % 2);
  const [column, across] = [Math.floor(count * s), Math.abs(fract(count * s) - 0.5)];
  const high = 0.45 + 0.4 * latticeHash(Math.floor(column / 2), row, 73);
  const isNeck = up > 0.68 * high;
  if (up < high && across < (isNeck ? 0.16 : 0.37)) {
    if (!isNeck && up > 0.28 * high && up < 0.5 * high) return colour([226, 216, 192], n);
    return colour(pick(glasses, Math.floor(column / 2), row, 77), n, across < 0.12 ? 1.25 : 0.95);
  }
  return colour([206, 190, 160], n, 0.6 + 0.4 * up);
}

/** A guest at a table, before a bar with its bottles and the day's dishes on a board. */
function tables(s: number, t: number, n: number): Texel {
  const isTable = t > 0.27 && t < 0.31 && s > 0.24 && s < 0.78;
  if (isTable) return colour([206, 160, 106], n);
  if (t > 0.31 && t < 0.38 && Math.abs(s - 0.44) < 0.05) return colour([240, 236, 226], n);
  if (t > 0.31 && t < 0.44 && Math.abs(s - 0.6) < 0.022) return colour([146, 44, 40], n);
  if (t < 0.27 && Math.abs(s - 0.51) < 0.025) return colour([48, 36, 30], n);
  if (isIn(s - 0.86, t - 0.6, 0.065, 0.07)) return colour(t > 0.62 ? [70, 44, 30] : [214, 160, 126], n);
  if (t > 0.16 && t < 0.54 && Math.abs(s - 0.87) < 0.1 - 0.12 * Math.max(0, t - 0.44)) return colour([58, 92, 128], n);
  if (
    (t < 0.46 && Math.abs(s - 0.12) < 0.02) ||
    (t > 0.17 && t < 0.21 && s > 0.1 && s < 0.26) ||
    (t < 0.17 && Math.abs(s - 0.24) < 0.015)
  )
    return colour([74, 48, 34], n);
  if (isIn(s - 0.5, t - 0.84, 0.11, 0.07) && t > 0.82) return colour([255, 226, 160], 0);
  if (t > 0.88 && Math.abs(s - 0.5) < 0.008) return colour([40, 34, 30], 0);
  if (t < 0.1) return colour([112, 80, 56], n);
  if (t < 0.47) return colour([126, 84, 56], n, fract(8 * s) < 0.07 ? 0.7 : t > 0.44 ? 1.35 : 1);
  if (t > 0.56 && t < 0.8 && s > 0.06 && s < 0.3)
    return colour(fract(14 * t) < 0.4 && s > 0.09 && s < 0.26 ? [206, 206, 196] : [44, 50, 48], n);
  if (t > 0.58 && t < 0.76 && s > 0.62) {
    const [column, across] = [Math.floor(16 * s), Math.abs(fract(16 * s) - 0.5)];
    if (t < 0.6) return colour([92, 62, 42], n);
    if (across < (t > 0.69 ? 0.14 : 0.34)) return colour(pick(glasses, column, 0, 79), n);
  }
  return colour([216, 186, 142], n, 0.7 + 0.3 * t);
}

const painters = [bread, clothes, flowers, jars, tables];

export function paintGoods(u: number, v: number, n: number): Texel {
  return painters[Math.floor(goodsKinds * u)](fract(goodsKinds * u), (v - goodsFrom) / (1 - goodsFrom), n);
}
