import { lerp } from "../../../src/core/easing";
import { clamp } from "../../../src/core/numbers";

/** Colours 0xRRGGBB, evenly spread from shade 0 to shade 1. */
export type Ramp = readonly number[];

/** Returns red, green and blue, 0 to 255. They are mixed as sRGB values, not as light. */
export function rampColour(ramp: Ramp, shade: number): [number, number, number] {
  const place = clamp(shade, 0, 1) * (ramp.length - 1);
  const below = Math.min(Math.floor(place), Math.max(0, ramp.length - 2));
  const above = Math.min(below + 1, ramp.length - 1);
  const channel = (shift: number) =>
    Math.round(lerp((ramp[below] >> shift) & 255, (ramp[above] >> shift) & 255, place - below));
  return [channel(16), channel(8), channel(0)];
}

/** Makes a ramp around a colour: darker in folds and dirt, lighter in the light. */
export function around(colour: number, dark = 0.5, light = 1.18): Ramp {
  const scaled = (by: number) =>
    [16, 8, 0].reduce((sum, shift) => sum + (Math.min(255, Math.round(((colour >> shift) & 255) * by)) << shift), 0);
  return [scaled(dark), colour, scaled(light)];
}
