import { clamp } from "../../core/numbers";
import { hudUnit } from "../kit/text";

/** Where things are on the screen, in layout pixels. */
export interface BeatLayout {
  w: number;
  h: number;
  wide: boolean;
  /** Units of length: `u` for effects, `hu` for the display and its texts. */
  u: number;
  hu: number;
  /** Screen y of the horizon and of the hit line. */
  hy: number;
  hitY: number;
  /** Half the road's width at the hit line. */
  half: number;
  cx: number;
  sun: { x: number; y: number; r: number };
}

/** Height of the bar that the stage shows at the bottom of the screen. */
export const beatBottomBar = (w: number, h: number): number => (w >= 1600 && h >= 900 ? 70 : 56) + 6;

export function beatLayout(w: number, h: number): BeatLayout {
  const wide = w > 1.05 * h;
  const u = hudUnit(w, h);
  const hu = Math.max(u, wide ? 13 : 12);
  const hy = (wide ? 0.34 : 0.36) * h;
  const half = wide ? Math.min(0.27 * w, 0.6 * h) : 0.46 * w;
  const sunR = Math.min(0.17 * w, 0.62 * (hy + 2), 0.75 * half);
  return {
    w,
    h,
    wide,
    u,
    hu,
    hy,
    hitY: wide ? clamp(h - beatBottomBar(w, h) - 0.06 * h, 0.62 * h, 0.82 * h) : 0.8 * h,
    half,
    cx: w / 2,
    sun: { x: w / 2, y: hy + 2 - 0.18 * sunR, r: sunR },
  };
}

/**
 * Depths at which the road ends: at the horizon and just below the hit line. Depths count in travel times of a note: 0
 * at the line, 1 where notes appear.
 */
export const [farDepth, nearDepth] = [40, -0.42];

export const beatDepthScale = (z: number): number => 3 / Math.max(0.4, 3 + 9 * z);
export const depthY = ({ hy, hitY }: BeatLayout, z: number): number => hy + (hitY - hy) * beatDepthScale(z);
/** Screen x of a point on the road; `x` is −1 at its left edge and 1 at its right one. */
export const roadX = ({ cx, half }: BeatLayout, x: number, z: number): number => cx + x * half * beatDepthScale(z);
export const laneCentre = (lane: number): number => -0.75 + 0.5 * lane;
/** Skew that leans things at `x` towards the vanishing point of the road. */
export const laneSkew = ({ half, hy, hitY }: BeatLayout, x: number): number => (x * half) / (hitY - hy);

/** Font size in pixels, never so small that it can't be read on a bike. */
export const beatFontSize = (size: number, factor: number): number => Math.max(12, size * factor);
