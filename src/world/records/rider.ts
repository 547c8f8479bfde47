import type { RoutePath } from "./geometry";

/**
 * Where a rider is in this frame, and what they do. Written in place by whoever moves the rider, read by everybody
 * else. NaN is as good as missing.
 */
export interface RiderSnapshot {
  /** Metres along the main route, or along `path`; may run past a lap. */
  distM: number;
  /** Metres from the road's middle, positive to the right. */
  lateralM: number;
  speedMs: number;
  cadenceRpm: number;
  powerW: number;
  finished: boolean;
  /** Others neither see, hear nor draft an invisible one. */
  visible: boolean;
  /** Replays the best earlier ride. */
  ghost?: boolean;
  /** Whether the rider comes the other way. */
  reverse?: boolean;
  /** The side road that the rider is on. */
  path?: RoutePath;
  /** Lean that bends of the road ask for; `leanRad` is added to it. */
  curveLeanRad?: number;
  leanRad?: number;
  barRad?: number;
  crankRad?: number;
  wheelRad?: number;
  /** Whether the rider is out of the saddle. */
  standing?: boolean;
  /** Hands in the drops, 0 to 1. */
  drops?: number;
  /** Tucked for a descent, 0 to 1. */
  tuck?: number;
  /** How far the head is turned to the left, to talk to somebody. */
  headRad?: number;
}

/** Snapshots by the rider's id: `self`, `ghost`, `bot0`, `oncoming0`, or `net:` with the id of the peer. */
export type RiderSnapshots = ReadonlyMap<string, RiderSnapshot>;

export interface RiderSource {
  readonly id: string;
  readonly kind: "self" | "ghost" | "bot" | "remote";
  readonly name: string;
  /** Moves the rider on by one frame. */
  update(stepS: number, rideTimeS: number): RiderSnapshot;
}

/**
 * One of a pool of passers-by that are used again and again. `look` is a cyclist's index in `oncomingLooks`; joggers
 * don't need it.
 */
export interface TrafficSlot {
  readonly id: string;
  look: number;
  readonly snap: RiderSnapshot;
}

/** How the rider's own body and bike move. Changes in place. */
export interface MotionState {
  speedMs: number;
  crankRad: number;
  wheelRad: number;
  /** Radians per metre, signed. */
  curvature: number;
  leanRad: number;
  /** Speed at which the corners ahead can still be taken; infinite on a straight. */
  cornerLimitMs: number;
  /** 0 to 1, how much the corner ahead asks to brake. */
  cornerBrake: number;
  standing: boolean;
  posture: "hoods" | "drops" | "tuck";
  drops: number;
  tuck: number;
  accelMs2: number;
}
