import { type Object3D, Quaternion, Vector3 } from "three";
import { clamp } from "../../../core/numbers";
import type { BikeFit } from "./bikeFit";
import { grips } from "./grips";
import type { SimpleBike } from "./simpleBike";
import { bodyMeasures } from "./simpleBody";

/** How the rider sits right now. `stand`, `effort`, `drops` and `tuck` run from 0 to 1. */
export interface SimplePose {
  crankRad: number;
  wheelRad: number;
  steerRad: number;
  stand: number;
  effort: number;
  swayRad: number;
  drops: number;
  tuck: number;
}

/** Joints of the limbs on one side of the body. */
export interface Limbs {
  side: 1 | -1;
  upperArm: Object3D;
  forearm: Object3D;
  hand: Object3D;
  thigh: Object3D;
  shank: Object3D;
  foot: Object3D;
}

export interface BodyJoints {
  upper: Object3D;
  head: Object3D;
  limbs: readonly Limbs[];
}

/** How far a rider on a bike bends forward for each hold, in radians beyond the pose that the body was made in. */
export interface Leans {
  hoods: number;
  drops: number;
  tuck: number;
}

/** Height of the hips above the sit bones. */
const hipUpM = 0.065;
/** How far a leg stretches, from hip to ankle. */
const reachM = 0.868;
/** How far the ankle is above and behind the pedal, on which the ball of the foot rests. */
const [ankleUpM, ankleBackM] = [0.095, 0.11];
const up = new Vector3(0, 1, 0);
const right = new Vector3(1, 0, 0);
const elbowsOut = new Vector3(0.6, -0.4, -0.1);
const [from, to, way, bend] = Array.from({ length: 4 }, () => new Vector3());
const turn = new Quaternion();

/**
 * Works out how far the body bends for each hold, so that the arms reach the bar with their elbows bent as that hold
 * asks.
 */
export function leansFor({ sit, hoods, drops, tuck }: BikeFit): Leans {
  const { shoulder, upperArm, forearm } = bodyMeasures;
  const lean = (wrist: Vector3, elbowDeg: number) => {
    const reach = Math.sqrt(
      upperArm ** 2 + forearm ** 2 + 2 * upperArm * forearm * Math.cos((elbowDeg * Math.PI) / 180),
    );
    let [upright, low] = [-0.3, 0.42];
    for (let i = 0; i < 20; i++) {
      const middle = (upright + low) / 2;
      to.copy(shoulder).applyAxisAngle(right, middle).add(sit);
      to.y += hipUpM;
      if (to.distanceTo(wrist) > reach) upright = middle;
      else low = middle;
    }
    return low;
  };
  return { hoods: lean(hoods, 29), drops: lean(drops, 25), tuck: lean(tuck, 85) };
}

/** Poses body and limbs. `steered` is how far the bar has turned. */
export function poseSimpleBody(
  { upper, head, limbs }: BodyJoints,
  { fit, steer }: SimpleBike,
  steered: Quaternion,
  leans: Leans,
  pose: SimplePose,
): void {
  const { stand, drops, tuck } = pose;
  const seated = leans.hoods + (leans.drops - leans.hoods) * drops;
  const lean = seated + (leans.tuck - seated) * tuck;
  upper.position.y = fit.sit.y + hipUpM - 0.03 * stand * Math.abs(Math.cos(pose.crankRad));
  upper.position.z = fit.sit.z + 0.23 * stand;
  upper.rotation.x = 0.004 * Math.sin(2 * pose.crankRad) * pose.effort + lean - 0.22 * stand;
  upper.rotation.z = pose.swayRad;
  // The eyes stay on the road.
  head.rotation.x = -0.8 * lean + 0.15 * stand;
  upper.updateMatrix();
  for (let i = 0; i < limbs.length; i++) {
    poseArm(limbs[i], upper, fit, steer.origin, steered, pose);
    poseLeg(limbs[i], upper, fit, pose);
  }
}

function poseArm(
  { side, upperArm, forearm, hand }: Limbs,
  upper: Object3D,
  fit: BikeFit,
  origin: Vector3,
  steered: Quaternion,
  pose: SimplePose,
): void {
  const { shoulder, upperArm: upperM, forearm: foreM } = bodyMeasures;
  hand.position.copy(fit.hoods);
  way.copy(grips.hoods.hand);
  if (pose.drops > 0) {
    mix(hand.position, fit.drops, pose.drops);
    mix(way, grips.drops.hand, pose.drops);
  }
  if (pose.tuck > 0) {
    mix(hand.position, fit.tuck, pose.tuck);
    mix(way, grips.tuck.hand, pose.tuck);
  }
  hand.position.x *= side;
  way.x *= side;
  if (pose.steerRad !== 0) {
    hand.position.sub(origin).applyQuaternion(steered).add(origin);
    way.applyQuaternion(steered);
  }
  hand.quaternion.copy(turn.setFromUnitVectors(up, way.normalize()));
  from.copy(shoulder);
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

function poseLeg(
  { side, thigh, shank, foot }: Limbs,
  { position: hip }: Object3D,
  { bb, crank, pedalX }: BikeFit,
  { crankRad }: SimplePose,
): void {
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
  const { thigh: thighM, shank: shankM } = bodyMeasures;
  const angle =
    Math.atan2(ankleY, ankleZ) +
    Math.acos(clamp((thighM ** 2 + reach ** 2 - shankM ** 2) / (2 * thighM * reach), -1, 1));
  to.x = 0.1 * side;
  to.y = hip.y + thighM * Math.sin(angle);
  to.z = hip.z + thighM * Math.cos(angle);
  point(thigh, from, to);
  from.x = 0.11 * side;
  from.y += (ankleY * reach) / away;
  from.z += (ankleZ * reach) / away;
  point(shank, to, from);
}

// Written out: all riders are posed in every frame, and functions of three.js that take numbers, as `lerp` does, would
// leave 2 KB of garbage each time.
function mix(place: Vector3, towards: Vector3, share: number): void {
  place.x += (towards.x - place.x) * share;
  place.y += (towards.y - place.y) * share;
  place.z += (towards.z - place.z) * share;
}

/** Hangs a limb at one point and turns it towards another. */
function point(limb: Object3D, start: Vector3, end: Vector3): void {
  limb.position.copy(start);
  limb.quaternion.copy(turn.setFromUnitVectors(up, way.copy(end).sub(start).normalize()));
}
