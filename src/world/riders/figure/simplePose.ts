import { type Object3D, Quaternion, Vector3 } from "three";
import { clamp } from "../../../core/numbers";
import type { BikeFit } from "./bikeFit";
import { bodyPoints } from "./simpleBody";

/** How the rider sits right now. `stand`, `effort`, `drops` and `tuck` run from 0 to 1. */
export interface SimplePose { crankRad: number; stand: number; effort: number; swayRad: number; drops: number; tuck: number }

/** Of one side of the body. */
export interface Limbs { side: 1 | -1; upperArm: Object3D; forearm: Object3D; hand: Object3D; thigh: Object3D; shank: Object3D; foot: Object3D }

export interface BodyJoints { upper: Object3D; head: Object3D; limbs: readonly Limbs[] }

/** Where the left hand rests. */
const grips = { hoods: new Vector3(0.2, 0.98, 0.53), drops: new Vector3(0.2, 0.775, 0.545), tops: new Vector3(0.11, 0.925, 0.465) };
/** As far as a leg stretches. */
const reachM = 0.868;
const up = new Vector3(0, 1, 0);
const [from, to, way, bend, elbow] = Array.from({ length: 5 }, () => new Vector3());
const turn = new Quaternion();

export function poseSimpleBody({ upper, head, limbs }: BodyJoints, fit: BikeFit, pose: SimplePose): void {
  const { crankRad, stand, effort, swayRad, drops, tuck } = pose;
  const { pelvis } = bodyPoints;
  const hipY = pelvis.y - 0.03 * stand * Math.abs(Math.cos(crankRad));
  const hipZ = pelvis.z + 0.23 * stand;
  const low = 0.3 * Math.max(drops, tuck);
  upper.position.set(0, hipY, hipZ);
  upper.rotation.set(0.004 * Math.sin(2 * crankRad) * effort - 0.22 * stand + low, 0, swayRad);
  // The eyes stay on the road.
  head.rotation.x = -0.8 * low + 0.15 * stand;
  upper.updateMatrix();
  for (const limb of limbs) {
    poseArm(limb, upper, drops, tuck);
    poseLeg(limb, fit, hipY, hipZ, crankRad);
  }
}

function poseArm({ side, upperArm, forearm, hand }: Limbs, upper: Object3D, drops: number, tuck: number): void {
  const { shoulder, pelvis, upperArm: upperM, forearm: foreM } = bodyPoints;
  hand.position.copy(grips.hoods).lerp(grips.drops, drops).lerp(grips.tops, tuck);
  hand.position.x *= side;
  from.copy(shoulder).sub(pelvis);
  from.x *= side;
  from.applyMatrix4(upper.matrix);
  way.copy(hand.position).sub(from);
  const reach = Math.min(way.length(), upperM + foreM - 0.001);
  way.normalize();
  const along = (upperM ** 2 - foreM ** 2 + reach ** 2) / (2 * reach);
  bend.set(0.6 * side, -0.4, -0.1).projectOnPlane(way).normalize();
  elbow.copy(from).addScaledVector(way, along).addScaledVector(bend, Math.sqrt(Math.max(0, upperM ** 2 - along ** 2)));
  point(upperArm, from, elbow);
  point(forearm, elbow, hand.position);
}

function poseLeg({ side, thigh, shank, foot }: Limbs, { bb, crank }: BikeFit, hipY: number, hipZ: number, crankRad: number): void {
  const pedalY = bb.y + side * Math.cos(crankRad) * crank;
  const pedalZ = bb.z + side * Math.sin(crankRad) * crank;
  const x = 0.095 * side;
  let ankleY = pedalY + 0.075 - hipY;
  let ankleZ = pedalZ - 0.04 - hipZ;
  const shorter = Math.min(1, reachM / Math.hypot(ankleY, ankleZ));
  ankleY *= shorter;
  ankleZ *= shorter;
  const reach = Math.hypot(ankleY, ankleZ);
  const { thigh: thighM, shank: shankM } = bodyPoints;
  const angle = Math.atan2(ankleY, ankleZ) + Math.acos(clamp((thighM ** 2 + reach ** 2 - shankM ** 2) / (2 * thighM * reach), -1, 1));
  const kneeY = hipY + thighM * Math.sin(angle);
  const kneeZ = hipZ + thighM * Math.cos(angle);
  point(thigh, from.set(x, hipY, hipZ), to.set(1.05 * x, kneeY, kneeZ));
  point(shank, from.set(1.05 * x, kneeY, kneeZ), to.set(1.1 * x, hipY + ankleY, hipZ + ankleZ));
  foot.position.set(1.15 * x, pedalY + 0.035, pedalZ);
  foot.rotation.x = -0.1 - side * Math.sin(crankRad) * 0.14;
}

/** Hangs a limb at one point and turns it towards another. */
function point(limb: Object3D, start: Vector3, end: Vector3): void {
  limb.position.copy(start);
  limb.quaternion.copy(turn.setFromUnitVectors(up, way.copy(end).sub(start).normalize()));
}
