import { dot, length, minus, plus, type Point, times, unit } from "../../kit/vectors";

/** Lengths of a rider's bones in metres, for somebody 1.81 m tall. */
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
  /** Directions from heel to toes. */
  feet: readonly [Point, Point];
}

export interface Outfit {
  jersey: number;
  shorts: number;
  helmet: number;
  skin: number;
  shoes: number;
  /** Colour of a ponytail; without it, hair is short. */
  hair?: number;
  /** Colour of the collar, where it isn't the jersey's. */
  collar?: number;
}

/** Returns an arm or a leg between two points, bent towards `pole`. A target out of reach is pulled nearer. */
export function bent(from: Point, target: Point, first: number, second: number, pole: Point): Limb {
  const to = minus(target, from);
  const reach = Math.min(length(to), first + second - 0.002);
  const along = unit(to);
  const share = (first * first - second * second + reach * reach) / (2 * reach);
  const out = unit(minus(pole, times(along, dot(pole, along))));
  const bend = plus(plus(from, times(along, share)), times(out, Math.sqrt(Math.max(0, first * first - share * share))));
  return { from, bend, to: plus(from, times(along, reach)) };
}
