import { roundTo } from "../../core/numbers";

export interface Axis {
  lo: number;
  hi: number;
  ticks: readonly number[];
}

/** Returns a round step (1, 2, 2.5 or 5 times a power of ten), at most `count` of which fill the span. */
export function niceStep(span: number, count: number): number {
  if (!(span > 0 && count > 0)) return 1;
  const raw = span / count;
  const power = 10 ** Math.floor(Math.log10(raw));
  return ([1, 2, 2.5, 5].find((step) => step * power >= raw) ?? 10) * power;
}

export function niceAxis(lo: number, hi: number, count: number): Axis {
  const step = niceStep(hi - lo, count);
  const first = Math.floor(lo / step) * step + 0;
  const last = Math.ceil(hi / step) * step + 0;
  const ticks: number[] = [];
  for (let tick = first; tick <= last + step / 2; tick += step) ticks.push(roundTo(tick, 0.001));
  return { lo: first, hi: last === first ? first + step : last, ticks };
}

/** Estimates a text's width in px, without measuring it in the browser. */
export function estimateTextWidth(text: string, fontPx: number): number {
  let ems = 0;
  for (const character of text) ems += /\d/.test(character) ? 0.56 : ".,:;' ".includes(character) ? 0.3 : 0.62;
  return ems * fontPx + 2;
}

/**
 * How many of `count` items have room, each `perPx` wide: at least `minimum`, and up to 6 while the width isn't known.
 */
export function fittingItemCount(widthPx: number, count: number, perPx = 44, minimum = 4): number {
  const room = widthPx > 0 ? Math.floor(widthPx / perPx) : 6;
  return Math.max(Math.min(minimum, count), Math.min(count, room));
}

/** Returns n when a label has room at every n-th slot. */
export function labelStride(slotPx: number, labelPx: number, gapPx = 6): number {
  return slotPx > 0 ? Math.max(1, Math.ceil((labelPx + gapPx) / slotPx)) : 1;
}

/** Which labels can stand side by side, given their middles. The first stays, the last if it can. */
export function spacedLabelIndices(middlesPx: readonly number[], widthsPx: readonly number[], gapPx = 6): number[] {
  const fits = (before: number | undefined, i: number) =>
    before === undefined || middlesPx[before] + widthsPx[before] / 2 + gapPx <= middlesPx[i] - widthsPx[i] / 2;
  const kept: number[] = [];
  for (let i = 0; i < middlesPx.length; i++) if (fits(kept.at(-1), i)) kept.push(i);
  const last = middlesPx.length - 1;
  if (kept.at(-1) === last) return kept;
  const before = kept.filter((i) => fits(i, last));
  return before.length > 0 ? [...before, last] : kept;
}

/** Returns which labels can stand side by side at even distances, always with both ends. */
export function evenLabelIndices(middlesPx: readonly number[], widthsPx: readonly number[], gapPx = 8): number[] {
  const last = middlesPx.length - 1;
  for (let stride = 1; stride <= last; stride++) {
    if (last % stride !== 0) continue;
    const indices = Array.from({ length: last / stride + 1 }, (_, i) => i * stride);
    const spaced = spacedLabelIndices(
      indices.map((i) => middlesPx[i]),
      indices.map((i) => widthsPx[i]),
      gapPx,
    );
    if (spaced.length === indices.length) return indices;
  }
  return last > 0 ? [0, last] : [0];
}
