import { approach } from "../../core/easing";
import { clamp, finiteOr } from "../../core/numbers";
import { surfaceKinds, type TyreSurface } from "../../world/road/surfaceSampler";
import { clamp01 } from "../mixer/curves";

/** How loud, high and fast each sound of a bike is at a speed `v` in m/s. NaN and infinity count as 0. */

const real = (x: number) => Math.max(0, finiteOr(x, 0));
const between = (x: number, min: number, max: number) => clamp(real(x), min, max);

export type SurfaceMix = Record<TyreSurface, number>;

export const rollLevel = (v: number): number => (real(v) < 0.5 ? 0 : Math.min(1, ((real(v) - 0.5) / 13.5) ** 0.7));
export const rollBandHz = (v: number): number => 180 + 38 * Math.min(real(v), 25);
export const roughLevel = (v: number): number => (real(v) < 0.8 ? 0 : Math.min(1, (real(v) - 0.8) / 9));
export const wetLevel = (v: number, wet: number): number =>
  real(wet) <= 0.02 ? 0 : 0.34 * real(wet) * Math.min(1, (Math.max(0, real(v) - 0.6) / 12) ** 0.8);
export const grainRate = (v: number): number => between(v / 8, 0.45, 2);
export const grainCutoffHz = (v: number): number => 900 + 260 * Math.min(real(v), 22);
export const roughSampleRate = (v: number): number => between(0.75 + real(v) / 30, 0.8, 1.3);
export const windLevel = (v: number, draft: number): number =>
  Math.min(1, (real(v) / 16) ** 2) * (1 - 0.6 * clamp01(draft));
export const windCutoffHz = (v: number): number => 250 + 70 * Math.min(real(v), 25);
export const gustScale = (gust: number): number => 0.78 + 0.4 * clamp01(gust);
export const whistleLevel = (v: number, draft: number): number =>
  real(v) <= 9 ? 0 : 0.05 * Math.min(1, (real(v) - 9) / 9) ** 1.5 * (1 - 0.7 * clamp01(draft));
export const whistleBandHz = (v: number, gust: number): number =>
  900 + 70 * Math.min(real(v), 25) + 200 * clamp01(gust);

const wheelCircumferenceM = 2.1;
export const isCoasting = (v: number, cadenceRpm: number, powerW: number): boolean =>
  real(v) > 1.2 && real(cadenceRpm) < 12 && real(powerW) < 25;
/** Clicks of the freewheel per second: 24 per turn of the wheel. */
export const ratchetHz = (v: number): number => (real(v) / wheelCircumferenceM) * 24;
export const freewheelLevel = (v: number): number => 0.1 + 0.07 * Math.min(1, real(v) / 10);
/** Whether the freewheel takes hold audibly, as it does after a while of coasting. */
export const shouldEngage = (wasCoasting: boolean, coasting: boolean, v: number, coastS: number): boolean =>
  wasCoasting && !coasting && real(v) > 1 && coastS > 0.4;

export const loadFraction = (powerW: number, ftpW: number): number => clamp01(real(powerW) / (real(ftpW) || 200));
export function chainLevel(cadenceRpm: number, powerW: number, ftpW: number, standing: boolean): number {
  return 0.03 * clamp01((real(cadenceRpm) - 15) / 75) * (0.5 + 0.5 * loadFraction(powerW, ftpW)) * (standing ? 1.3 : 1);
}
/** Chain links per second: 50 per turn of the cranks. */
export const chainLinkHz = (cadenceRpm: number): number => (real(cadenceRpm) / 60) * 50;

export interface BrakeLevels {
  scrape: number;
  squeal: number;
  squealHz: number;
}

/** Fills `out` with the sounds of braking. The wetter the rims, the less they squeal. */
export function brakeLevels(brake: number, v: number, wet: number, out: BrakeLevels): BrakeLevels {
  const b = clamp01(brake);
  const speed = real(v);
  out.scrape = b * Math.min(1, speed / 6) * 0.09;
  out.squeal =
    b > 0.35 && speed > 2.5
      ? Math.min(0.014, ((b - 0.35) / 0.65) * Math.min(1, speed / 8) * 0.014 * clamp01(1 - 1.5 * clamp01(wet)))
      : 0;
  out.squealHz = 1900 + 500 * b;
  return out;
}

export type BikeLayerLevels = Record<"roll" | "grain" | "hum" | "gravel" | "cobble" | "wood" | "metal" | "wet", number>;

/** Fills `out` and returns it, so that a frame allocates nothing. */
export function bikeLayerLevels(
  v: number,
  mix: Readonly<SurfaceMix>,
  wet: number,
  out: BikeLayerLevels,
): BikeLayerLevels {
  const roll = rollLevel(v);
  const rough = roughLevel(v);
  const w = clamp01(wet);
  const smooth = clamp01(mix.asphalt);
  const dry = 1 - 0.35 * w;
  out.roll = roll * (0.2 + 0.06 * (1 - smooth)) * dry;
  out.grain = roll * 0.24 * smooth * dry;
  out.hum = roll * 0.05 * smooth * (1 - 0.5 * w);
  out.gravel = rough * 0.5 * mix.gravel;
  out.cobble = rough * 0.7 * mix.cobble;
  out.wood = rough * 0.28 * mix.wood * (1 - 0.3 * w);
  out.metal = roll * 0.32 * mix.metal;
  out.wet = wetLevel(v, w);
  return out;
}

/** Blends `mix` towards one surface, so that a border is rolled over and not cut. */
export function blendSurface(mix: SurfaceMix, surface: TyreSurface, stepS: number, timeConstantS = 0.22): void {
  let sum = 0;
  for (const kind of surfaceKinds)
    sum += mix[kind] = clamp01(approach(mix[kind], kind === surface ? 1 : 0, stepS, timeConstantS));
  for (const kind of surfaceKinds) mix[kind] = sum > 1e-6 ? mix[kind] / sum : kind === surface ? 1 : 0;
}

/** Seconds between the front and the back wheel on a joint in the road. */
export const jointGapS = (v: number): number => 1 / Math.max(1.5, real(v));

export interface ShiftShape {
  lagS: number;
  clunk: number;
  rattle: number;
  bright: number;
}

/** Under load a shift clunks harder; downwards it is lower, later and rattles longer. */
export function shiftShape(up: boolean, load: number): ShiftShape {
  const n = clamp01(load);
  return {
    lagS: 0.035 + 0.05 * n + (up ? 0 : 0.015),
    clunk: 0.28 + 0.3 * n,
    rattle: (up ? 2 : 4) + Math.round(2 * n),
    bright: up ? 1.15 : 0.9,
  };
}
