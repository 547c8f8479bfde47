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

/*
 * The ride fills one record for each of its readers, again in every frame. They read it during the call and keep none of it.
 */

export interface WorldFrameState {
  /** Seconds since the first frame, in every phase. */
  time: number;
  /** 0 to 0.1 s; a slower frame moves the ride no further. */
  dt: number;
  selfId: string;
  riders: RiderSnapshots;
  pickups: readonly Pickup[];
  /** The next one not passed yet. */
  pickupCursor: number;
  boostActive: boolean;
  /** Distance over all laps, measured on the main route; null on a side road. */
  mainM: number | null;
  mode: CameraMode;
  /** Progress of the fly-in, 0 to 1. */
  intro: number;
  /** Round and round the rider, as in a pause. */
  orbit: boolean;
  headingRad: number;
  motion: Readonly<MotionState>;
  calm: boolean;
  names: "off" | "near" | "always";
}

/** What the celebrations around a ride go by. */
export interface FxFrameState {
  time: number;
  dt: number;
  phase: RidePhase;
  /** The number on show, else 0. */
  countdown: number;
  selfId: string;
  riders: RiderSnapshots;
  mainM: number | null;
  rideT: number;
  powerW: number;
  cadenceRpm: number;
  /** Shelter from the wind, 0 to 1. */
  draft: number;
  /** Counts from 0. */
  gear: number;
  rings: number;
  charges: number;
  boostActive: boolean;
  lap: number;
  laps: number;
  /** Behind the best ride, in seconds. */
  ghostS: number | null;
  finish: { newBest: boolean; early: boolean; timeS: number; levelUp: boolean; badges: number; points: number } | null;
  volume: number;
  wet: number;
  /** Lying on the ground, 0 to 1. */
  snow: number;
}

export interface RideSoundInput {
  dt: number;
  phase: RidePhase;
  mainM: number | null;
  selfId: string;
  riders: RiderSnapshots;
  /** 0 to 1 */
  brake: number;
  weather: WeatherFx | null;
}
