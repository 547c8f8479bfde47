import { type FacadeCell, facadeCellOrigin } from "../../atlas/facadeCells";

const attempts = 400;
const f32 = Math.fround;

/** Finds a seed, from `start` on, with which a shop's single window is lit at night. */
export function litShopSeed(cell: FacadeCell, start: number): number {
  const [cu, cv] = facadeCellOrigin(cell);
  const from = Math.floor(start);
  for (let seed = from; seed < from + attempts; seed++) {
    if (windowHash(f32(seed + 97 * cu), f32(97 * cv)) < 0.22) return seed;
  }
  return from;
}

/** Random number of a window, computed as the facades' shader does: each step has single precision. */
function windowHash(x: number, y: number): number {
  const n = part(f32(f32(0.1031) * x));
  const m = part(f32(f32(0.1031) * y));
  const shift = f32(33.33);
  const q = f32(f32(f32(n * f32(m + shift)) + f32(m * f32(n + shift))) + f32(n * f32(n + shift)));
  return part(f32(f32(f32(n + q) + f32(m + q)) * f32(n + q)));
}

const part = (value: number): number => f32(value - Math.floor(value));
