import type { Pickup } from "./course";
import type { MotionState, RiderSnapshots } from "./rider";

export type RidePhase = "loading" | "countdown" | "ride" | "paused" | "finish";
export type CameraMode = "chase" | "close" | "ego" | "high" | "tv" | "side";

/** Weather as sounds and effects need it. */
export interface WeatherFx {
  /** How wet the road is, 0 to 1. */
  wet: number;
  precip: "none" | "rain" | "snow";
  time: string;
  kind: string;
}

/**
 * State of a ride in one frame. Whoever gets it reads what they need during the call: `riders` and `motion` are the
 * same records in the next frame, with other values.
 */
export interface RideFrame {
  /** Seconds since the first frame, in every phase. */
  time: number;
  /** 0 to 0.1 s; a slower frame moves the ride no further. */
  dt: number;
  phase: RidePhase;
  /** Seconds ridden so far, pauses left out. */
  rideT: number;
  /** Number that the countdown shows; 0 when there is none. */
  countdown: number;

  selfId: string;
  riders: RiderSnapshots;
  motion: Readonly<MotionState>;
  /** Whether the rider is out of the saddle. */
  standing: boolean;
  headingRad: number;
  powerW: number;
  cadenceRpm: number;
  /** Counts from 0. */
  gear: number;
  /** Shelter from the wind, 0 to 1. */
  draft: number;
  /** How much the corner ahead asks to brake, 0 to 1. */
  brake: number;

  /** Distance over all laps, measured on the main road; null unless the rider rides there. */
  mainM: number | null;
  /** Where the side road under the rider left the main road, over all laps; null on the main road. */
  exitM: number | null;
  lap: number;
  laps: number;
  /** Seconds behind the best ride, negative when ahead; null without one. */
  ghostS: number | null;
  finish: { newBest: boolean; early: boolean; timeS: number; levelUp: boolean; badges: number; points: number } | null;

  pickups: readonly Pickup[];
  /** Index of the next pickup not passed yet. */
  pickupCursor: number;
  /** Where along the main road rings and far mountains are shown, in every phase; null on a side road. */
  ringsM: number | null;
  rings: number;
  charges: number;
  boostActive: boolean;

  mode: CameraMode;
  /** Progress of the fly-in, 0 to 1. */
  intro: number;
  /** Whether the camera circles the rider, as in a pause. */
  orbit: boolean;
  calm: boolean;
  names: "off" | "near" | "always";

  weather: WeatherFx | null;
  wet: number;
  /** How much snow lies on the ground, 0 to 1. */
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

/** What the effects around a ride go by, such as celebrations. */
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
