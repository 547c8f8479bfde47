import type { Group } from "three";
import type { Steps } from "../../../../core/steps";
import type { PlacedLandmark } from "../siting/placedLandmark";

/** How detailed a model is: `high` for viewers close by; `low`, with the same outline, for those far away. */
export type LandmarkLevel = "low" | "high";

/**
 * What a landmark is built from. Its coordinates are metres from the landmark's place: x to the right for someone who
 * faces its front, y up from its base, z out of its front.
 */
export interface LandmarkPlan {
  readonly placement: PlacedLandmark;
  readonly level: LandmarkLevel;
  /**
   * Height of the ground as it is drawn, for foundations, ramps and feet. Under a bridge this is the road's height: use
   * the heights in the bridge's `path` there.
   */
  readonly groundAt: (x: number, z: number) => number;
}

/**
 * Builds one level of a landmark, with a pause after each few milliseconds of work. What moves in it has a `tick` in
 * the model's `userData`, which takes the time in seconds.
 */
export type LandmarkBuilder = (plan: LandmarkPlan) => Steps<Group>;
