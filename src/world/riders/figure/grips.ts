import { Vector3 } from "three";

/** How a left hand lies on the bar. */
export interface Grip {
  /** From the wrist to the fingers, and where the palm looks. */
  hand: Vector3;
  palm: Vector3;
  /** How far the wrist lies behind the place that is held, in hands, and how far above it. */
  along: number;
  depth: number;
}

const grip = (hand: Vector3, palm: Vector3, along: number, depth: number): Grip => ({ hand: hand.normalize(), palm: palm.normalize(), along, depth });

export const grips = {
  hoods: grip(new Vector3(-0.08, -0.42, 1), new Vector3(-0.5, -0.87, 0), 0.6, 0.018),
  drops: grip(new Vector3(0, -0.15, 1), new Vector3(-0.8, -0.6, 0), 0.55, 0.034),
  tuck: grip(new Vector3(-0.45, -0.25, 1), new Vector3(-0.15, -1, 0), 0.55, 0.03),
  upright: grip(new Vector3(0.12, -0.35, 1), new Vector3(-0.25, -1, 0), 0.55, 0.03),
};

/** Where the wrist is when a hand holds a place on the bar. */
export function wristAt(held: Vector3, { hand, palm, along, depth }: Grip, handM: number): Vector3 {
  return held.clone().addScaledVector(hand, -along * handM).addScaledVector(palm, -depth);
}
