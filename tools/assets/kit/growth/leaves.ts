import { smoothStep } from "../../../../src/core/easing";
import { clamp } from "../../../../src/core/numbers";
import { noise3 } from "../noise";
import { minus, type Point, unit } from "../vectors";

/** A ball of twigs and leaves, one of many in a crown. */
export interface Clump {
  at: Point;
  radius: Point;
}

/** A crown as a whole: its outside is light, its inside dark. */
export interface Outline {
  middle: Point;
  reach: Point;
}

export function inside(place: Point, { at, radius }: Clump): number {
  return Math.hypot((place[0] - at[0]) / radius[0], (place[1] - at[1]) / radius[1], (place[2] - at[2]) / radius[2]);
}

export function lightAt(place: Point, normal: Point, { middle, reach }: Outline): number {
  const out = inside(place, { at: middle, radius: reach });
  const above = clamp((place[1] - middle[1]) / reach[1], -1, 1);
  return (
    0.5 * smoothStep(0.45, 1.05, out) +
    0.16 * normal[1] +
    0.12 * above +
    0.34 * (noise3(place[0] * 1.1, place[1] * 1.1, place[2] * 1.1, 3) - 0.5)
  );
}

/** Returns a normal with which light takes the crown for one round body, not for single leaves. */
export function outward(to: Point, place: Point, { middle, reach }: Outline): Point {
  const from = minus(place, middle);
  return unit([
    to[0] * 0.55 + (from[0] / reach[0]) * 0.7,
    to[1] * 0.55 + (from[1] / reach[1]) * 0.7 + 0.2,
    to[2] * 0.55 + (from[2] / reach[2]) * 0.7,
  ]);
}
