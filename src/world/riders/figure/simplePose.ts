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
/** The ankle above and behind the pedal, under which the ball of the foot rests. */
const [ankleUpM, ankleBackM] = [0.095, 0.11];
const up = new Vector3(0, 1, 0);
const elbowsOut = new Vector3(0.6, -0.4, -0.1);
const [from, to, way, bend] = Array.from({ length: 4 }, () => new Vector3());
const turn = new Quaternion();

export function poseSimpleBody({ upper, head, limbs }: BodyJoints, fit: BikeFit, pose: SimplePose): void {
  const { stand, drops, tuck } = pose;
  const { pelvis } = bodyPoints;
  const low = 0.3 * Math.max(drops, tuck);
  upper.position.y = pelvis.y - 0.03 * stand * Math.abs(Math.cos(pose.crankRad));
  upper.position.z = pelvis.z + 0.23 * stand;
  upper.rotation.x = 0.004 * Math.sin(2 * pose.crankRad) * pose.effort - 0.22 * stand + low;
  upper.rotation.z = pose.swayRad;
  // The eyes stay on the road.
  head.rotation.x = -0.8 * low + 0.15 * stand;
  upper.updateMatrix();
  for (let i = 0; i < limbs.length; i++) {
    poseArm(limbs[i], upper, pose);
    poseLeg(limbs[i], upper, fit, pose);
  }
}

function poseArm({ side, upperArm, forearm, hand }: Limbs, upper: Object3D, pose: SimplePose): void {
  const { shoulder, pelvis, upperArm: upperM, forearm: foreM } = bodyPoints;
  hand.position.copy(grips.hoods);
  if (pose.drops > 0) hand.position.lerp(grips.drops, pose.drops);
  if (pose.tuck > 0) hand.position.lerp(grips.tops, pose.tuck);
  hand.position.x *= side;
  from.copy(shoulder).sub(pelvis);
  from.x *= side;
  from.applyMatrix4(upper.matrix);
  way.copy(hand.position).sub(from);
  const reach = Math.min(way.length(), upperM + foreM - 0.001);
  way.normalize();
  const along = (upperM ** 2 - foreM ** 2 + reach ** 2) / (2 * reach);
  bend.copy(elbowsOut);
  bend.x *= side;
  bend.projectOnPlane(way).normalize();
  const out = Math.sqrt(Math.max(0, upperM ** 2 - along ** 2));
  to.x = from.x + along * way.x + out * bend.x;
  to.y = from.y + along * way.y + out * bend.y;
  to.z = from.z + along * way.z + out * bend.z;
  point(upperArm, from, to);
  point(forearm, to, hand.position);
}

function poseLeg({ side, thigh, shank, foot }: Limbs, { position: hip }: Object3D, { bb, crank, pedalX }: BikeFit, { crankRad }: SimplePose): void {
  foot.position.x = pedalX * side;
  foot.position.y = bb.y + side * Math.cos(crankRad) * crank;
  foot.position.z = bb.z + side * Math.sin(crankRad) * crank;
  // The heel drops as the pedal goes down and rises behind.
  const toesDown = 0.22 - 0.14 * side * Math.sin(crankRad - 0.4);
  foot.rotation.x = toesDown;
  from.copy(hip);
  from.x = 0.095 * side;
  const ankleY = foot.position.y + ankleUpM * Math.cos(toesDown) + ankleBackM * Math.sin(toesDown) - hip.y;
  const ankleZ = foot.position.z + ankleUpM * Math.sin(toesDown) - ankleBackM * Math.cos(toesDown) - hip.z;
  const away = Math.sqrt(ankleY ** 2 + ankleZ ** 2);
  const reach = Math.min(away, reachM);
  const { thigh: thighM, shank: shankM } = bodyPoints;
  const angle = Math.atan2(ankleY, ankleZ) + Math.acos(clamp((thighM ** 2 + reach ** 2 - shankM ** 2) / (2 * thighM * reach), -1, 1));
  to.x = 0.1 * side;
  to.y = hip.y + thighM * Math.sin(angle);
  to.z = hip.z + thighM * Math.cos(angle);
  point(thigh, from, to);
  from.x = 0.11 * side;
  from.y += ankleY * reach / away;
  from.z += ankleZ * reach / away;
  point(shank, to, from);
}

// Numbers handed to functions of three.js are allocated: what changes in every frame is written into fields.
/** Hangs a limb at one point and turns it towards another. */
function point(limb: Object3D, start: Vector3, end: Vector3): void {
  limb.position.copy(start);
  limb.quaternion.copy(turn.setFromUnitVectors(up, way.copy(end).sub(start).normalize()));
}
