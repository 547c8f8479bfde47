import { dot, length, minus, plus, type Point, times, unit } from "../../kit/vectors";

/** Bones of a rider of 1.81 m, in metres. */
export const bones = { upperArm: 0.275, forearm: 0.255, thigh: 0.435, calf: 0.435 };

export interface Limb {
  from: Point;
  /** Where the elbow or the knee is. */
  bend: Point;
  to: Point;
}

/** Where the joints are, left before right. */
export interface Figure {
  hips: Point;
  waist: Point;
  chest: Point;
  neck: Point;
  head: Point;
  /** Radians: positive looks down. */
  nod: number;
  /** Radians: positive looks to the left. */
  turn: number;
  arms: readonly [Limb, Limb];
  legs: readonly [Limb, Limb];
  /** From heel to toes. */
  feet: readonly [Point, Point];
}

export interface Outfit {
  jersey: number;
  shorts: number;
  helmet: number;
  skin: number;
  shoes: number;
  /** A ponytail of this colour. */
  hair?: number;
  /** Of the collar, where it isn't the jersey's. */
  collar?: number;
}

/** Two bones between two points, bent towards `pole`. What is out of reach is pulled nearer. */
export function bent(from: Point, target: Point, first: number, second: number, pole: Point): Limb {
  const to = minus(target, from);
  const reach = Math.min(length(to), first + second - 0.002);
  const along = unit(to);
  const share = (first * first - second * second + reach * reach) / (2 * reach);
  const out = unit(minus(pole, times(along, dot(pole, along))));
  const bend = plus(plus(from, times(along, share)), times(out, Math.sqrt(Math.max(0, first * first - share * share))));
  return { from, bend, to: plus(from, times(along, reach)) };
}
