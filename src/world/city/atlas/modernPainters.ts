import { clamp, fract } from "../../../core/numbers";
import { hash3 } from "../../../core/random";
import { tileNoise } from "../../files/bakes/tileNoise";
import type { Texel } from "./bakeCells";
import { bond } from "./bond";
import { ModernCell } from "./modernCells";

/** Paints one texel. `n` is random grain that is added to its colour. */
export type ModernPainter = (u: number, v: number, n: number) => Texel;

const texel = new Float64Array(8);

/**
 * Fills the shared texel: its colour, how much of it takes on the building's, then how much is glass, a window that may
 * be lit, a warm lamp, a red signal light. All from 0 to 1.
 */
function paint(r: number, g: number, b: number, tint = 0, glass = 0, window = 0, warm = 0, red = 0): Float64Array {
  texel[0] = r;
  texel[1] = g;
  texel[2] = b;
  texel[3] = tint;
  texel[4] = glass;
  texel[5] = window;
  texel[6] = warm;
  texel[7] = red;
  return texel;
}

const grey = (tone: number, tint = 1, glass = 0): Texel => paint(tone, tone, tone, tint, glass);

/** Glass at height `t` of its pane, from 0 to 1. It is lighter towards its top, where it mirrors more sky. */
function modernGlass(t: number, n: number, window = 1, scale = 1, tint = 0, glass = 1, warm = 0): Texel {
  const q = clamp(t, 0, 1) ** 2;
  return paint(
    (0.2 + 0.2 * q + n) * scale,
    (0.26 + 0.22 * q + n) * scale,
    (0.31 + 0.24 * q + n) * scale,
    tint,
    glass,
    window,
    warm,
  );
}

const noise = (u: number, v: number, across: number, up: number, seed: number): number =>
  tileNoise(across * u, up * v, across, up, seed);

function kran(u: number, v: number, n: number): Texel {
  if (v < 0.24)
    return v < 0.012 || Math.abs(v - 0.235) < 0.006 ? grey(0.55, 0) : paint(0.9 + n, 0.91 + n, 0.92 + n, 1, 0.35);
  if (v < 0.26) return grey(0.3, 0);
  if (u < 0.035 || u > 0.965) return paint(0.72, 0.75, 0.77, 0, 0.4);
  if (Math.abs(v - 0.86) < 0.008) return paint(0.6, 0.63, 0.66, 0, 0.4);
  const pane = modernGlass((v - 0.26) / 0.74, n);
  return v > 0.86 ? paint(1.08 * pane[0], 1.08 * pane[1], 1.06 * pane[2], 0, 1, 1) : pane;
}

function flats(u: number, v: number, n: number): Texel {
  if (v < 0.09) return paint(0.93 + n, 0.93 + n, 0.92 + n, 1, 0.2);
  if (v < 0.1) return grey(0.35, 0);
  if (u < 0.02 || u > 0.98 || Math.abs(u - 0.5) < 0.008) return paint(0.75, 0.77, 0.78, 0, 0.4);
  const up = (v - 0.1) / 0.9;
  // Balconies hide the lower part of each storey.
  if (v < 0.4) return Math.abs(v - 0.39) < 0.008 ? paint(0.8, 0.82, 0.83, 0, 0.5) : modernGlass(up, n, 0, 1.35, 0, 0.8);
  return Math.abs(v - 0.93) < 0.01 ? paint(0.62, 0.64, 0.66, 0, 0.4) : modernGlass(up, n);
}

function curtain(u: number, v: number, n: number): Texel {
  if (u < 0.025 || u > 0.975) return paint(0.62, 0.66, 0.69, 0, 0.6);
  if (v < 0.13) return v < 0.01 || v > 0.12 ? paint(0.5, 0.54, 0.57, 0, 0.6) : modernGlass(0.1, n, 0, 0.75);
  return modernGlass(0.1 + (v - 0.13) * 0.95, n, 1, 1, 0.6);
}

function concrete(u: number, v: number, n: number): Texel {
  let tone = 0.84 + (noise(u, v, 24, 24, 3) - 0.5) * 0.08 + 0.5 * n + (noise(u, v, 4, 4, 4) - 0.5) * 0.06;
  // Joints between the boards of the formwork, and the holes that its ties have left.
  if (fract(4 * v) < 0.012) tone *= 0.82;
  if (fract(2 * u) < 0.006) tone *= 0.9;
  if (Math.hypot(fract(4 * u) - 0.5, (fract(4 * v) - 0.5) * 2) < 0.03) tone *= 0.75;
  return grey(tone * (1 - 0.06 * clamp((noise(u, v, 16, 1.5, 5) - 0.55) * 4, 0, 1)));
}

function brick(u: number, v: number, n: number): Texel {
  const { column, course, across, up } = bond(u, v, 4, 16);
  if (up < 0.15 || across < 0.045) return paint(0.68 + n, 0.65 + n, 0.6 + n);
  const tone = 0.82 + (hash3(column, course, 17) - 0.5) * 0.26 + n;
  return grey(hash3(column, course, 18) < 0.08 ? 0.72 * tone : tone);
}

function brickWindow(u: number, v: number, n: number): Texel {
  const beside = Math.abs(u - 0.5);
  const isWithin = (half: number) =>
    beside < half &&
    v > 0.18 - (half - 0.2) / 2 &&
    (v <= 0.72 || (beside / half) ** 2 + ((v - 0.72) / ((half * 3.2) / 4.2)) ** 2 < 1);
  if (isWithin(0.2)) {
    if (beside < 0.008 || Math.abs(v - 0.55) < 0.006) return grey(0.92, 0);
    return beside > 0.188 ? grey(0.88, 0) : modernGlass((v - 0.18) / 0.8, n);
  }
  if (isWithin(0.245)) return paint(0.82 + n, 0.76 + n, 0.64 + n);
  if (v > 0.15 && v < 0.18 && beside < 0.27) return paint(0.86, 0.8, 0.68);
  if (v < 0.04) return paint(0.8 + n, 0.74 + n, 0.62 + n);
  return brick(1.6 * u, 2.1 * v, n);
}

function metal(u: number, v: number, n: number): Texel {
  if (fract(2 * u) < 0.012 || fract(4 * v) < 0.025) return paint(0.4, 0.42, 0.44, 0, 0.3);
  return grey(0.86 + (hash3(Math.floor(2 * u), Math.floor(4 * v), 23) - 0.5) * 0.05 + 0.5 * n, 1, 0.45);
}

function membrane(u: number, v: number, n: number): Texel {
  let tone = 0.88 + (noise(u, v, 6, 10, 31) - 0.5) * 0.08 + 0.3 * n;
  const seam = fract(4 * u);
  if (seam < 0.04) tone *= seam < 0.02 ? 0.72 : 1.06;
  return grey(tone * (1 - 0.04 * Math.abs(Math.sin(6 * Math.PI * v + 9 * u))));
}

/** Panes in a grid of bars. */
function glazing(u: number, v: number, n: number, scale: number, warm: number): Texel {
  const isBar = Math.min(u, 1 - u, Math.abs(u - 0.5)) < 0.018 || Math.min(v, 1 - v, Math.abs(v - 0.5)) < 0.012;
  return isBar ? paint(0.26, 0.29, 0.31, 0, 0.3) : modernGlass(0.45 + 0.3 * v, n, 0, scale, 0, 1, warm);
}

function paving(u: number, v: number, n: number): Texel {
  const { column, course, across, up } = bond(u, v, 4, 4);
  if (up < 0.03 || across < 0.015) return grey(0.62);
  return grey(0.86 + (hash3(column, course, 41) - 0.5) * 0.12 + (noise(u, v, 40, 40, 42) - 0.5) * 0.06 + n);
}

function sheetMetal(u: number, v: number, n: number): Texel {
  const tone = 0.84 + (noise(u, v, 3, 3, 51) - 0.5) * 0.1 + n;
  const seam = fract(6 * u);
  return grey(tone * (seam < 0.05 ? 1.15 : seam < 0.1 ? 0.72 : 1), 1, 0.25);
}

function signal(u: number, v: number): Texel {
  const isBulb = Math.hypot(u - 0.5, v - 0.5) < 0.2;
  return paint(1, isBulb ? 0.52 : 0.12, isBulb ? 0.38 : 0.08, 0, 0.2, 0, 0, 1);
}

export const modernCellPainters: Readonly<Record<ModernCell, ModernPainter>> = {
  [ModernCell.KRAN]: kran,
  [ModernCell.WOHN]: flats,
  [ModernCell.CURTAIN]: curtain,
  [ModernCell.BETON]: concrete,
  [ModernCell.BRICK]: brick,
  [ModernCell.BRICKWIN]: brickWindow,
  [ModernCell.METALL]: metal,
  [ModernCell.MEMBRAN]: membrane,
  [ModernCell.GLASDACH]: (u, v, n) => glazing(u, v, n, 1.2, 0),
  [ModernCell.PFLASTER]: paving,
  [ModernCell.BLECH]: sheetMetal,
  [ModernCell.HALLE]: (u, v, n) => glazing(u, v, n, 1.05, 0.5),
  [ModernCell.ROT]: signal,
  [ModernCell.WARM]: () => paint(1, 0.93, 0.8, 0, 0, 0, 1),
  [ModernCell.WEISS]: (u, v, n) => grey(0.94 + (noise(u, v, 10, 10, 71) - 0.5) * 0.03 + 0.3 * n),
  [ModernCell.KIES]: (u, v, n) =>
    grey(
      0.78 + (hash3(Math.floor(90 * u), Math.floor(90 * v), 61) - 0.5) * 0.22 + (noise(u, v, 8, 8, 62) - 0.5) * 0.1 + n,
    ),
};
