import { clamp } from "../../core/numbers";
import { hudUnit } from "../kit/text";

/** Where things are on the screen, in layout pixels. */
export interface BeatLayout {
  w: number;
  h: number;
  wide: boolean;
  /** Unit of effects, and of the display and its texts. */
  u: number;
  hu: number;
  /** Horizon and hit line. */
  hy: number;
  hitY: number;
  /** Half the road's width at the hit line. */
  half: number;
  cx: number;
  sun: { x: number; y: number; r: number };
}

/** At the bottom the stage has a bar of its own. */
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

/** The road from the horizon to just below the hit line. Depths count in travel times of a note: 0 at the line, 1 where notes appear. */
export const [farDepth, nearDepth] = [40, -0.42];

export const beatDepthScale = (z: number): number => 3 / Math.max(0.4, 3 + 9 * z);
export const depthY = ({ hy, hitY }: BeatLayout, z: number): number => hy + (hitY - hy) * beatDepthScale(z);
/** `x` in halves of the road's width. */
export const roadX = ({ cx, half }: BeatLayout, x: number, z: number): number => cx + x * half * beatDepthScale(z);
export const laneCentre = (lane: number): number => -0.75 + 0.5 * lane;
/** Leans what stands at `x` towards the point where the road vanishes. */
export const laneSkew = ({ half, hy, hitY }: BeatLayout, x: number): number => (x * half) / (hitY - hy);

/** Nobody reads smaller ones on a bike. */
export const beatFontSize = (size: number, factor: number): number => Math.max(12, size * factor);
