import { Vector3 } from "three";

/** How a left hand lies on the bar. */
export interface Grip {
  /** Direction from the wrist to the fingers, and the one in which the palm faces. */
  hand: Vector3;
  palm: Vector3;
  /**
   * Where the held place lies in the hand: `along` in lengths of the hand from the wrist, `depth` in metres out of the
   * palm, `beside` in metres towards the thumb.
   */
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
  // `beside` moves the hand forward, from the straight end of the bar to where it bends.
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
