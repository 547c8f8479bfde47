import type { Vector3 } from "three";
import type { PoseTargets } from "./poseTargets";

const degree = Math.PI / 180;
const restingFoot = 10.5 * degree;

/**
 * Where a bike's pedals turn: the axle of the cranks, how long these are, and how far to the side the left pedal
 * stands.
 */
export interface PedalPlace {
  bb: Vector3;
  crank: number;
  pedalX: number;
}

/**
 * How far a foot tips on its pedal, in radians: the heel drops as the pedal goes down and rises behind. 0 is the crank
 * at the top.
 */
export const pedalFootAngle = (crankRad: number): number =>
  restingFoot - (12.5 * Math.sin(crankRad) + 2 * Math.cos(crankRad)) * degree;

/** Puts both pedals and feet where they are when the cranks have turned that far. */
export function setPedals(targets: PoseTargets, { bb, crank, pedalX }: PedalPlace, crankRad: number): void {
  const { pedalL, pedalR } = targets;
  const ahead = Math.sin(crankRad);
  const up = Math.cos(crankRad);
  pedalL.x = pedalX;
  pedalL.y = bb.y + up * crank;
  pedalL.z = bb.z + ahead * crank;
  pedalR.x = -pedalX;
  pedalR.y = bb.y - up * crank;
  pedalR.z = bb.z - ahead * crank;
  const swing = (12.5 * ahead + 2 * up) * degree;
  targets.footL = restingFoot - swing;
  targets.footR = restingFoot + swing;
}
