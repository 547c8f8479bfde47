import { Vector3 } from "three";

/**
 * What a body is to reach, in the bike's space: metres, +Y up, +Z ahead, +X the rider's left. Kept from frame to frame
 * and filled anew.
 */
export interface PoseTargets {
  /** Middle between the hip joints of somebody who stands or has no saddle. */
  hip: Vector3;
  /** Where the sit bones rest. */
  seat: Vector3 | undefined;
  /** 0 in the saddle, 1 on the pedals. */
  stand: number;
  /** Place of the left wrist. The right one mirrors it unless `wristR` is given, as with a turned bar. */
  wrist: Vector3;
  wristR: Vector3 | undefined;
  /** Middles of the pedals' axles. */
  pedalL: Vector3;
  pedalR: Vector3;
  /** How far the feet tip, in radians; more lifts the heel. */
  footL: number;
  footR: number;
  /** How far the back leans to the side, in radians. */
  sway: number;
  /** Directions in which the left hand points from its wrist, and in which its palm faces. */
  hand: Vector3 | undefined;
  palm: Vector3 | undefined;
  /** How far the chest is filled, 0 to 1. */
  breath: number;
  headYaw: number;
  headPitch: number;
}

/**
 * Returns targets of somebody who holds still, with some `wishes`. All targets come from here: if some had other
 * fields, reading their numbers would leave garbage in every frame.
 */
export const stillTargets = (wishes: Partial<PoseTargets> = {}): PoseTargets =>
  Object.assign(
    {
      hip: new Vector3(),
      seat: undefined,
      stand: 0,
      wrist: new Vector3(),
      wristR: undefined,
      pedalL: new Vector3(),
      pedalR: new Vector3(),
      footL: 0,
      footR: 0,
      sway: 0,
      hand: undefined,
      palm: undefined,
      breath: 0,
      headYaw: 0,
      headPitch: 0,
    },
    wishes,
  );
