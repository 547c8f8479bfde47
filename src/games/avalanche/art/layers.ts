import type { Steps } from "../../../core/steps";
import { hash01 } from "../../kit/numbers";
import type { Ctx } from "../../kit/paint";
import type { AvalancheTheme } from "./avalancheThemes";
import { mountainRange, type RangeShape } from "./mountains";
import { drawPine } from "./pines";

export function paintFarRange(ctx: Ctx, w: number, h: number, theme: AvalancheTheme): Steps {
  return mountainRange(
    w,
    h,
    {
      seed: 12,
      peaks: 4,
      peakH: 0.86,
      minH: 0.3,
      baseY: 0.98,
      cols: Math.round(w / 46),
      rows: 5,
      snowLine: 0.5,
      hazeAmt: 0.55,
      fade: 0.22,
      rimW: Math.max(1.2, 0.005 * h),
      rimShade: 0,
    },
    theme.far,
  ).paint(ctx);
}

export function paintMidRange(ctx: Ctx, w: number, h: number, theme: AvalancheTheme): Steps {
  return mountainRange(
    w,
    h,
    {
      seed: 27,
      peaks: 5,
      peakH: 0.78,
      minH: 0.22,
      baseY: 0.98,
      cols: Math.round(w / 40),
      rows: 5,
      snowLine: 0.42,
      hazeAmt: 0.5,
      fade: 0.04,
      rimW: Math.max(1.4, 0.007 * h),
      rimShade: 0,
    },
    theme.mid,
  ).paint(ctx);
}

const hillShape = (w: number, h: number): RangeShape => ({
  seed: 8,
  peaks: 6,
  peakH: 0.62,
  minH: 0.36,
  baseY: 1,
  cols: Math.round(w / 36),
  rows: 3,
  snowLine: -1,
  hazeAmt: 0.3,
  fade: 0.22,
  rimW: Math.max(1, 0.008 * h),
  rimShade: 0.3,
});

const bankShape = (w: number, h: number): RangeShape => ({
  seed: 41,
  peaks: 7,
  peakH: 0.74,
  minH: 0.42,
  baseY: 1,
  cols: Math.round(w / 30),
  rows: 3,
  snowLine: -1,
  hazeAmt: 0.5,
  fade: 0,
  rimW: Math.max(1.5, 0.012 * h),
  rimShade: 0.6,
});

/** Draws a pine. One near an edge is drawn at both edges, so that copies of the layer fit together without a seam. */
function drawWrappedPine(
  ctx: Ctx,
  w: number,
  x: number,
  baseY: number,
  height: number,
  theme: AvalancheTheme,
  haze: number,
  variant: number,
): void {
  drawPine(ctx, x, baseY, height, theme.pine, haze, variant);
  if (x < height / 2) drawPine(ctx, x + w, baseY, height, theme.pine, haze, variant);
  if (x > w - height / 2) drawPine(ctx, x - w, baseY, height, theme.pine, haze, variant);
}

/** A row of pines behind the hill and one on it. */
export function* paintHillForest(ctx: Ctx, w: number, h: number, theme: AvalancheTheme): Steps {
  const hill = mountainRange(w, h, hillShape(w, h), theme.hill);
  const slots = Math.floor(w / Math.max(9, 0.085 * h));
  function* row(isFront: boolean): Steps {
    for (let s = 0; s < slots; s++) {
      if (s % 12 === 0) yield;
      if (hash01(1.7 * s + (isFront ? 9 : 0)) < (isFront ? 0.45 : 0.25)) continue;
      const x = ((s + hash01(3.1 * s + (isFront ? 2 : 0))) * w) / slots;
      const height = h * (isFront ? 0.36 + 0.2 * hash01(4.3 * s) : 0.26 + 0.14 * hash01(5.9 * s));
      drawWrappedPine(
        ctx,
        w,
        x,
        hill.ridgeY(x) + (isFront ? 0.24 : 0.04) * h,
        height,
        theme,
        isFront ? 0.32 : 0.5,
        Math.floor(4 * hash01(8.3 * s)),
      );
    }
  }
  yield* row(false);
  yield* hill.paint(ctx);
  yield* row(true);
}

/** Snow close to the eye, with groups of young pines whose feet it hides. */
export function* paintSnowBanks(ctx: Ctx, w: number, h: number, theme: AvalancheTheme): Steps {
  const bank = mountainRange(w, h, bankShape(w, h), theme.bank);
  for (let group = 0; group < 4; group++) {
    const middle = ((group + 0.25 + 0.5 * hash01(7.1 * group)) / 4) * w;
    for (let k = 2 * Math.floor(2 * hash01(5.3 * group)); k >= 0; k--) {
      const id = 10 * group + k;
      const x = middle + (k - 1 + 0.5 * hash01(2.9 * id)) * 0.34 * h;
      const foot = bank.ridgeY(x) + 0.12 * h;
      drawWrappedPine(ctx, w, x, foot, Math.min(0.96 * foot, h * (0.3 + 0.5 * hash01(3.3 * id))), theme, 0, id % 4);
    }
  }
  yield;
  yield* bank.paint(ctx);
}
