import { lerp } from "../../../../core/easing";
import { clamp } from "../../../../core/numbers";

/** Where the camera is: metres behind the rear wheel, above the road, and how far the rider is to its right. */
export interface RiderSight {
  behindM: number;
  aboveM: number;
  asideM: number;
}

export interface RiderPose {
  crank: number;
  /** 0 in the saddle, 1 on the pedals. */
  standing: number;
  /** 0 sits up, 1 lies flat behind the bars. */
  low: number;
  /** How hard they push: elbows go out, and the bike swings. */
  effort: number;
  /** 1 waits for the start with still legs. */
  ready: number;
  /** 1 has won, with both arms up. */
  joy: number;
  bib: string;
  dark: boolean;
  time: number;
  blinkPhase: number;
}

/** Joints come in pairs: the left one, then the right one. */
export const joint = {
  hip: 0,
  shoulder: 1,
  head: 2,
  saddle: 3,
  crank: 4,
  headTube: 5,
  rearHub: 6,
  frontHub: 7,
  light: 8,
  hips: 10,
  knees: 12,
  hems: 14,
  ankles: 16,
  toes: 18,
  shoulders: 20,
  elbows: 22,
  hands: 24,
  barTops: 26,
  barBends: 28,
  barEnds: 30,
  cuffs: 32,
  thighs: 34,
} as const;

/** Joints as the camera sees them: metres to the right of where the rear wheel touches the road, and above it. */
export const seenX = new Float64Array(36);
export const seenY = new Float64Array(36);

const sight: RiderSight = { behindM: 5.5, aboveM: 2.15, asideM: 0.5 };
/** How far the bike leans to the right, and the body on it. */
const lean = { bike: 0.5, body: 0.5 };

/**
 * Where each joint is, in metres: ahead of where the rear wheel touches the road, to the right of it and above the
 * road. Kept in typed arrays, numbers leave no garbage.
 */
const aheadM = new Float64Array(seenX.length);
const rightM = new Float64Array(seenX.length);
const upM = new Float64Array(seenX.length);

function place(i: number, ahead: number, right: number, up: number): void {
  aheadM[i] = ahead;
  rightM[i] = right;
  upM[i] = up;
}

function placeOnBike(i: number, ahead: number, right: number, up: number): void {
  aheadM[i] = ahead;
  rightM[i] = right + lean.bike * up;
  upM[i] = up - lean.bike * right;
}

function placeBetween(i: number, a: number, b: number, share: number): void {
  aheadM[i] = lerp(aheadM[a], aheadM[b], share);
  rightM[i] = lerp(rightM[a], rightM[b], share);
  upM[i] = lerp(upM[a], upM[b], share);
}

function see(): void {
  const { behindM, aboveM, asideM } = sight;
  for (let i = 0; i < seenX.length; i++) {
    const share = behindM / (behindM + aheadM[i]);
    seenX[i] = (asideM + rightM[i]) * share - asideM;
    seenY[i] = aboveM * (1 - share) + upM[i] * share;
  }
}

export const wheelCorners = 20;
export const wheelX = new Float64Array(wheelCorners);
export const wheelY = new Float64Array(wheelCorners);

/** Computes the outline of a wheel whose hub is `hubM` ahead of the rear one. */
export function placeWheel(hubM: number): void {
  for (let i = 0; i < wheelCorners; i++) {
    const angle = (2 * Math.PI * i) / wheelCorners;
    const up = 0.335 + 0.31 * Math.sin(angle);
    const ahead = hubM + 0.31 * Math.cos(angle);
    const share = sight.behindM / (sight.behindM + ahead);
    wheelX[i] = (sight.asideM + lean.bike * up) * share - sight.asideM;
    wheelY[i] = sight.aboveM * (1 - share) + up * share;
  }
}

/** Places all joints of a rider in this pose. */
export function placeJoints({ behindM, aboveM, asideM }: RiderSight, pose: RiderPose): void {
  sight.behindM = behindM;
  sight.aboveM = aboveM;
  sight.asideM = asideM;
  const { standing, ready, effort } = pose;
  // The pushing leg's arm pulls the bike to the other side; the body stays over the wheels.
  lean.bike = Math.sin(pose.crank) * (0.012 + 0.05 * effort + 0.16 * standing) * (1 - ready);
  lean.body = 0.35 * lean.bike;
  placeBike();
  placeBody(pose);
  placeLeg(pose, 0);
  placeLeg(pose, 1);
  placeArm(pose, 0);
  placeArm(pose, 1);
  see();
}

function placeBike(): void {
  placeOnBike(joint.saddle, 0.2, 0, 0.9);
  placeOnBike(joint.crank, 0.41, 0, 0.28);
  placeOnBike(joint.headTube, 0.84, 0, 0.86);
  placeOnBike(joint.rearHub, 0, 0, 0.34);
  placeOnBike(joint.frontHub, 0.99, 0, 0.34);
  placeOnBike(joint.light, 0.08, 0, 0.8);
  for (let i = 0; i < 2; i++) {
    const side = 2 * i - 1;
    placeOnBike(joint.barTops + i, 0.86, 0.2 * side, 0.97);
    placeOnBike(joint.barBends + i, 0.98, 0.31 * side, 0.93);
    placeOnBike(joint.barEnds + i, 0.8, 0.31 * side, 0.76);
  }
}

/** Hip and shoulder in metres: ahead of the rear wheel, and above the road. */
const trunk = { hipAhead: 0.5, hipUp: 0.5, shoulderAhead: 0.5, shoulderUp: 0.5 };

function placeBody({ crank, standing, low, ready, joy }: RiderPose): void {
  const bob = Math.sin(2 * crank) * (0.008 + 0.02 * standing) * (1 - ready);
  const flat = low * (1 - joy);
  trunk.hipAhead = 0.24 + 0.2 * standing;
  trunk.hipUp = 0.98 + 0.17 * standing + bob;
  trunk.shoulderAhead = trunk.hipAhead + lerp(0.24, 0.48, flat);
  trunk.shoulderUp = trunk.hipUp + lerp(0.43, 0.2, flat) + 0.03 * standing - bob / 2;
  place(joint.hip, trunk.hipAhead, lean.body * trunk.hipUp, trunk.hipUp);
  place(joint.shoulder, trunk.shoulderAhead, lean.body * trunk.shoulderUp * 0.6, trunk.shoulderUp);
  place(
    joint.head,
    trunk.shoulderAhead + 0.06 + 0.14 * flat,
    lean.body * trunk.shoulderUp * 0.3,
    trunk.shoulderUp + lerp(0.2, 0.055, flat) + bob / 2,
  );
}

const boneM = 0.44;

/** `i` is 0 for the left leg, 1 for the right one. */
function placeLeg({ crank, ready }: RiderPose, i: number): void {
  const side = 2 * i - 1;
  const angle = crank + i * Math.PI;
  const reach = 0.17 * (1 - 0.6 * ready);
  const footAhead = 0.41 + reach * Math.sin(angle) - 0.08;
  const footUp = 0.39 + reach * Math.cos(angle);
  const hipRight = 0.085 * side + lean.body * trunk.hipUp;
  const forward = trunk.hipAhead - footAhead;
  const rise = trunk.hipUp - footUp;
  const length = Math.min(2 * boneM - 0.01, Math.sqrt(forward * forward + rise * rise));
  const bend = Math.sqrt(boneM * boneM - (length * length) / 4) / length;
  const kneeAhead = footAhead + forward / 2 + rise * bend;
  const kneeUp = footUp + rise / 2 - forward * bend;
  const kneeRight = 0.125 * side + 0.7 * lean.bike * kneeUp;
  place(joint.hips + i, trunk.hipAhead, hipRight, trunk.hipUp - 0.03);
  place(joint.knees + i, kneeAhead, kneeRight, kneeUp);
  placeBetween(joint.hems + i, joint.hips + i, joint.knees + i, 0.72);
  placeBetween(joint.thighs + i, joint.hips + i, joint.knees + i, 0.58);
  placeOnBike(joint.ankles + i, footAhead, 0.115 * side, footUp);
  placeOnBike(joint.toes + i, footAhead + 0.1, 0.125 * side, footUp - 0.1);
}

function placeArm({ effort, standing, low, joy }: RiderPose, i: number): void {
  const side = 2 * i - 1;
  const { shoulderAhead, shoulderUp } = trunk;
  const shoulderRight = 0.185 * side + 0.6 * lean.body * shoulderUp;
  // 1 with the hands down in the drops, 0 on top of the bars.
  const drop = clamp(2 * low, 0, 1);
  const handRight = lerp(0.27, 0.315, drop) * side + lean.bike * 0.85;
  const handUp = lerp(0.98, 0.82, drop) - lean.bike * 0.3 * side;
  const out = lerp(0.05, 0.13, Math.max(effort, standing)) * (0.4 + 0.6 * low);
  const elbowRight = (shoulderRight + handRight) / 2 + out * side;
  place(joint.shoulders + i, shoulderAhead, shoulderRight, shoulderUp);
  place(
    joint.elbows + i,
    lerp(lerp(shoulderAhead, 0.9, 0.4), shoulderAhead, joy),
    lerp(elbowRight, 0.37 * side, joy),
    lerp(lerp(shoulderUp, handUp, 0.45), shoulderUp + 0.16, joy),
  );
  place(
    joint.hands + i,
    lerp(0.88, shoulderAhead, joy),
    lerp(handRight, 0.43 * side, joy),
    lerp(handUp, shoulderUp + 0.45, joy),
  );
  placeBetween(joint.cuffs + i, joint.shoulders + i, joint.elbows + i, 0.84);
}
