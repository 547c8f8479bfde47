import { lerp } from "../../../src/core/easing";
import { clamp } from "../../../src/core/numbers";

/** Colours 0xRRGGBB, evenly spread from shade 0 to shade 1. */
export type Ramp = readonly number[];

/** Red, green and blue, 0 to 255, mixed as they are written down. */
export function rampColour(ramp: Ramp, shade: number): [number, number, number] {
  const place = clamp(shade, 0, 1) * (ramp.length - 1);
  const below = Math.min(Math.floor(place), Math.max(0, ramp.length - 2));
  const above = Math.min(below + 1, ramp.length - 1);
  const channel = (shift: number) => Math.round(lerp(ramp[below] >> shift & 255, ramp[above] >> shift & 255, place - below));
  return [channel(16), channel(8), channel(0)];
}
