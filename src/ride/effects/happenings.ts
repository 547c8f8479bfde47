import type { CourseMark, RoutePath } from "../../world/records";
import type { LapResult } from "../course/lapTimer";
import type { EggSpot } from "./eggSpots";

/** Something that has happened in a ride, told once. */
export type Happening =
  | { type: "count"; n: 1 | 2 | 3 }
  | { type: "go" }
  | { type: "shift"; up: boolean }
  | { type: "ring" }
  | { type: "charge" }
  | { type: "boost" }
  /**
   * The rider will soon pass the arch over a mark's start or end. What flies from the arch can only be seen before
   * that.
   */
  | { type: "startAhead"; mark: CourseMark }
  | { type: "endAhead"; mark: CourseMark }
  /** The rider will soon pass the arch over the finish line. */
  | { type: "lineAhead" }
  | { type: "markStart"; mark: CourseMark }
  /** `gainS` compares with the best time of this ride, negative when faster; null for the first one. */
  | { type: "markEnd"; mark: CourseMark; timeS: number; gainS: number | null }
  /** The rider has noticed surprise number `n` of `of`. */
  | { type: "egg"; egg: EggSpot; n: number; of: number; isSoonAfter: boolean }
  | { type: "lastLap" }
  | { type: "lead"; byS: number }
  | { type: "lap"; lap: LapResult }
  /** The rider has found a draft, with `isFirst` for the first time in this ride. */
  | { type: "draft"; isFirst: boolean }
  | { type: "fork"; road: RoutePath; distM: number }
  | { type: "passed"; names: readonly string[] }
  | { type: "end"; best: boolean; early: boolean }
  | { type: "points"; n: number }
  /** The rider has crossed the finish line. A ride that ends before it only has an `end`. */
  | { type: "finish"; best: boolean; timeS: number; levelUp: boolean };

export type HappeningOf<Type extends Happening["type"]> = Extract<Happening, { type: Type }>;
