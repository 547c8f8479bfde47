import type { RiderFigure } from "../../../core/settings";

/**
 * Where clothes end on the fixed figure, in metres: from the middle outwards along a stretched arm, or from the ground
 * up.
 */
export interface KitCut {
  sleeveEnd: number;
  gloveEnd: number;
  shortsHem: number;
  hemFront: number;
  hemBack: number;
  sockTop: number;
  shoeLen: number;
  shoeWidth: number;
  /** Share of the shoe behind the ball of the foot. */
  shoeHeel?: number;
}

const common = { sleeveEnd: 0.35, shortsHem: 0.6, hemFront: 1.06, hemBack: 1.06 };

export const kitCut: Readonly<Record<RiderFigure, KitCut>> = {
  m: { ...common, sockTop: 0.24, gloveEnd: 0.845, shoeLen: 0.27, shoeWidth: 0.094, shoeHeel: 0.72 },
  w: { ...common, sockTop: 0.235, gloveEnd: 0.84, shoeLen: 0.245, shoeWidth: 0.086 },
};

/** How far above the hem the pockets on the back open. */
export const pocketM = 0.15;
