import type { Pickup } from "./course";
import type { MotionState, RiderSnapshots } from "./rider";

export type RidePhase = "loading" | "countdown" | "ride" | "paused" | "finish";
export type CameraMode = "chase" | "close" | "ego" | "high" | "tv" | "side";

/** The weather as far as others need it. */
export interface WeatherFx {
  /** 0 to 1, of the road. */
  wet: number;
  precip: "none" | "rain" | "snow";
  time: string;
  kind: string;
}

/** What a ride tells of one frame. Whoever gets it reads what they need during the call: riders and motion are the same records in the next one. */
export interface RideFrame {
  /** Seconds since the first frame, in every phase. */
  time: number;
  /** 0 to 0.1 s; a slower frame moves the ride no further. */
  dt: number;
  phase: RidePhase;
  /** Seconds in the saddle. */
  rideT: number;
  /** The number on show, else 0. */
  countdown: number;

  selfId: string;
  riders: RiderSnapshots;
  motion: Readonly<MotionState>;
  /** Out of the saddle. */
  standing: boolean;
  headingRad: number;
  powerW: number;
  cadenceRpm: number;
  /** Counts from 0. */
  gear: number;
  /** Shelter from the wind, 0 to 1. */
  draft: number;
  /** What the corner ahead asks for, 0 to 1. */
  brake: number;

  /** Distance over all laps, measured on the main road; null unless the rider rides there. */
  mainM: number | null;
  /** On a side road: where on the main road it began, over all laps. */
  exitM: number | null;
  lap: number;
  laps: number;
  /** Behind the best ride, in seconds. */
  ghostS: number | null;
  finish: { newBest: boolean; early: boolean; timeS: number; levelUp: boolean; badges: number; points: number } | null;

  pickups: readonly Pickup[];
  /** The next one not passed yet. */
  pickupCursor: number;
  /** Where along the main road rings and far mountains are shown, in every phase; null on a side road. */
  ringsM: number | null;
  rings: number;
  charges: number;
  boostActive: boolean;

  mode: CameraMode;
  /** Progress of the fly-in, 0 to 1. */
  intro: number;
  /** Round and round the rider, as in a pause. */
  orbit: boolean;
  calm: boolean;
  names: "off" | "near" | "always";

  weather: WeatherFx | null;
  wet: number;
  /** Lying on the ground, 0 to 1. */
  snow: number;
  volume: number;
}

export type WorldFrameState = Pick<
  RideFrame,
  | "time"
  | "dt"
  | "selfId"
  | "riders"
  | "pickups"
  | "pickupCursor"
  | "ringsM"
  | "boostActive"
  | "mode"
  | "intro"
  | "orbit"
  | "headingRad"
  | "motion"
  | "calm"
  | "names"
>;

/** What the celebrations around a ride go by. */
export type FxFrameState = Pick<
  RideFrame,
  | "time"
  | "dt"
  | "phase"
  | "selfId"
  | "riders"
  | "mainM"
  | "exitM"
  | "standing"
  | "countdown"
  | "rideT"
  | "powerW"
  | "cadenceRpm"
  | "draft"
  | "gear"
  | "rings"
  | "charges"
  | "boostActive"
  | "lap"
  | "laps"
  | "ghostS"
  | "finish"
  | "volume"
  | "wet"
  | "snow"
>;

export type RideSoundInput = Pick<
  RideFrame,
  "dt" | "phase" | "selfId" | "riders" | "mainM" | "standing" | "brake" | "weather"
>;
