import type { CourseMark, RoutePath } from "../../world/records";
import type { LapResult } from "../course/lapTimer";
import type { EggSpot } from "./eggSpots";

/** What the frames of a ride tell, each thing once. */
export type Happening =
  | { type: "count"; n: 1 | 2 | 3 }
  | { type: "go" }
  | { type: "shift"; up: boolean }
  | { type: "ring" }
  | { type: "charge" }
  | { type: "boost" }
  /** Soon the rider passes the arch over a mark's start or end. What flies from it is only seen from ahead of it. */
  | { type: "startAhead"; mark: CourseMark }
  | { type: "endAhead"; mark: CourseMark }
  /** The same for the arch over the finish line. */
  | { type: "lineAhead" }
  | { type: "markStart"; mark: CourseMark }
  /** `gainS` compares with the best time of this ride, negative when faster; null for the first one. */
  | { type: "markEnd"; mark: CourseMark; timeS: number; gainS: number | null }
  /** Number `n` of `of`. */
  | { type: "egg"; egg: EggSpot; n: number; of: number; isSoonAfter: boolean }
  | { type: "lastLap" }
  | { type: "lead"; byS: number }
  | { type: "lap"; lap: LapResult }
  /** `isFirst` of this ride. */
  | { type: "draft"; isFirst: boolean }
  | { type: "fork"; road: RoutePath; distM: number }
  | { type: "passed"; names: readonly string[] }
  | { type: "end"; best: boolean; early: boolean }
  | { type: "points"; n: number }
  /** Over the finish line, not before it. */
  | { type: "finish"; best: boolean; timeS: number; levelUp: boolean };

export type HappeningOf<Type extends Happening["type"]> = Extract<Happening, { type: Type }>;
