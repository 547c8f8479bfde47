import type { Workout } from "../../records";
import type { TrainingResult } from "../trainingResult";

/** Where the rider is within the training area. */
export type TrainingView =
  | { v: "menu" | "library" | "zone" | "hr" }
  | { v: "workout"; w: Workout }
  | { v: "summary"; r: TrainingResult }
  | { v: "ride"; mode: "free" | "erg" | "ramp" | "ftp20" }
  | { v: "play"; w: Workout; sprintsFree: boolean }
  | { v: "hrRide"; bpm: number };

export type Go = (view: TrainingView) => void;
