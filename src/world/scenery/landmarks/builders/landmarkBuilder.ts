import type { Group } from "three";
import type { Steps } from "../../../../core/steps";
import type { PlacedLandmark } from "../siting/placedLandmark";

/** `high` is for those who stand before it. From afar, `low` has the same outline. */
export type LandmarkLevel = "low" | "high";

/** What a landmark is built by. Its metres count from its place: x to its own right, y up from its base, z to its front. */
export interface LandmarkPlan {
  readonly placement: PlacedLandmark;
  readonly level: LandmarkLevel;
  /** Height of the ground as it is drawn there, for foundations, ramps and feet. Under a bridge it is that of the road: there, go by the path. */
  readonly groundAt: (x: number, z: number) => number;
}

/**
 * Builds one level of a landmark, with a pause after each few milliseconds of work. What moves in it has a `tick` in the model's `userData`,
 * which takes the time in seconds.
 */
export type LandmarkBuilder = (plan: LandmarkPlan) => Steps<Group>;
