import { Vector3 } from "three";

/** How a left hand lies on the bar. */
export interface Grip {
  /** From the wrist to the fingers, and where the palm looks. */
  hand: Vector3;
  palm: Vector3;
  /** Where the held place lies in the hand: so many hands from the wrist, and metres below its middle and towards the thumb. */
  along: number;
  depth: number;
  beside: number;
}

const grip = (hand: Vector3, palm: Vector3, along: number, depth: number, beside = 0): Grip => ({
  hand: hand.normalize(),
  palm: palm.normalize(),
  along,
  depth,
  beside,
});

export const grips = {
  hoods: grip(new Vector3(-0.08, -0.42, 1), new Vector3(-0.5, -0.87, 0), 0.6, 0.018),
  // Where the bar bends.
  drops: grip(new Vector3(0, -0.85, 0.52), new Vector3(-1, 0, 0), 0.76, 0.03, -0.05),
  tuck: grip(new Vector3(-0.45, -0.25, 1), new Vector3(-0.15, -1, 0), 0.55, 0.03),
  upright: grip(new Vector3(0.12, -0.35, 1), new Vector3(-0.25, -1, 0), 0.55, 0.03),
};

const toThumb = new Vector3();

/** Where the wrist is when a hand holds a place on the bar. */
export function wristAt(held: Vector3, { hand, palm, along, depth, beside }: Grip, handM: number): Vector3 {
  return held
    .clone()
    .addScaledVector(hand, -along * handM)
    .addScaledVector(palm, -depth)
    .addScaledVector(toThumb.crossVectors(palm, hand), -beside);
}
