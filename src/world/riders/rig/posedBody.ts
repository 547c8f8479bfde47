import { type BufferGeometry, Vector3 } from "three";
import { clamp } from "../../../core/numbers";
import type { RiderBodyModel } from "../body/riderBodyModel";
import { BodyBones, type BoneInfo } from "./bodyBones";
import { HoldingArm } from "./holdingArm";
import { pedalFootAngle, type PedalPlace, setPedals } from "./pedals";
import { type PoseTargets, stillTargets } from "./poseTargets";
import { SkinPatch } from "./skinPatch";
import { twoBoneJoint } from "./twoBoneJoint";

const degree = Math.PI / 180;
/** How much each bone takes of the back's lean, and of its sway. */
const pelvisLean = 0.75;
const spine = [
  ["spine_01", 0.95, 1],
  ["spine_02", 1, 1],
  ["spine_03", 1.02, 0.6],
  ["neck_01", 0.85, 0],
] as const;
const breathRad = 0.02;
const headPitchRad = 0.175;
const pedalTopM = 0.012;
/** Least bend of a knee: legs never stretch quite straight. */
const leastKneeBend = 12 * degree;
/** How far the hip joints stand ahead of the sit bones, and how far above them until that has been measured. */
const [hipAheadM, hipUpM] = [0.005, 0.1];
/**
 * Metres that a narrow saddle presses in between the thighs, and a wide one into them. Only then does the seat rest on
 * the saddle's rear end.
 */
const sinksM = { narrow: 0.048, wide: 0.026 };
/**
 * Angles of the cranks, in radians, at which both thighs lie on the saddle. A thigh that hangs down may press into its
 * side.
 */
const nearlyLevel = [1.2, 1.9, 4.3, 5];

const left = new Vector3(1, 0, 0);
/** Directions in which the left and the right knee bend. */
const [kneePole, kneePoleR] = [new Vector3(0.02, 0.1, 1), new Vector3(-0.02, 0.1, 1)];
const [dir, side, joint, hip, way] = Array.from({ length: 5 }, () => new Vector3());
/**
 * How far a bone leans ahead and to the side, for `standUp`. Handed on as numbers, they would be garbage in every
 * frame.
 */
const leaning = new Float64Array(2);

interface Leg {
  sign: 1 | -1;
  thigh: BoneInfo;
  calf: BoneInfo;
  foot: BoneInfo;
  ball: BoneInfo;
  /** How far the foot tips, and where its ankle and ball are then. */
  tip: number;
  ankleAt: Vector3;
  ballAt: Vector3;
}

/** The saddle's height above the place of the sit bones, so far to the left and ahead of it; NaN beside the saddle. */
export type SaddleHeightAt = (x: number, z: number) => number;

/**
 * How high the hip joints are above the sit bones at one lean of the back, and how that changes with the lean. For a
 * figure of size 1.
 */
export interface SeatFit {
  upM: number;
  slope: number;
  torso: number;
}
const untried: SeatFit = { upM: hipUpM, slope: 0, torso: 0 };

/**
 * The bones of one body that sits, pedals and reaches for the bar. All places that it is given are the bike's, whatever
 * its own size.
 */
export class PosedBody {
  readonly bones: BodyBones;
  /** How far the back leans, in radians. */
  torsoAngle = 0.9;
  /** Lowest point of the shoes at rest. */
  sole = 0;
  seat: SeatFit = untried;
  #size = 1;
  /**
   * Whether `fit` is looking for the back's lean. Shoulders don't help the arms then, or the back would lean too
   * little.
   */
  #isFitting = false;
  readonly #pelvis: BoneInfo;
  readonly #spine;
  readonly #head: BoneInfo;
  readonly #arms: readonly HoldingArm[];
  readonly #legs: readonly Leg[];
  readonly #leftLeg: Leg;
  /** Middle between the hip joints, in the pelvis's own space. */
  readonly #hipOnPelvis: Vector3;

  constructor(protected readonly model: RiderBodyModel) {
    const bones = (this.bones = new BodyBones(model));
    this.#pelvis = bones.info("pelvis");
    this.#head = bones.info("Head");
    this.#spine = spine.map(([name, lean, sway]) => ({ bone: bones.info(name), lean, sway }));
    const sides = [
      ["l", 1],
      ["r", -1],
    ] as const;
    this.#arms = sides.map(([name, sign]) => new HoldingArm(bones, name, sign));
    this.#legs = sides.map(([name, sign]) => ({
      sign,
      thigh: bones.info(`thigh_${name}`),
      calf: bones.info(`calf_${name}`),
      foot: bones.info(`foot_${name}`),
      ball: bones.info(`ball_${name}`),
      tip: 0,
      ankleAt: new Vector3(),
      ballAt: new Vector3(),
    }));
    const [left, right] = this.#legs;
    this.#leftLeg = left;
    this.#hipOnPelvis = left.thigh.rest
      .clone()
      .add(right.thigh.rest)
      .multiplyScalar(0.5)
      .applyMatrix4(this.#pelvis.restInverse);
  }

  get scale(): number {
    return this.#size;
  }
  setScale(size: number): void {
    this.#size = size;
  }

  get handLength(): number {
    return this.#arms[0].hand.len * this.#size;
  }

  /** How far an arm reaches with its elbow bent by so many degrees, as a share of its length. */
  armReach(elbowDeg: number): number {
    const [
      {
        upper: { len: u },
        fore: { len: l },
      },
    ] = this.#arms;
    return Math.sqrt(u * u + l * l + 2 * u * l * Math.cos(elbowDeg * degree)) / (u + l);
  }

  /**
   * Leans the back just so far that the left hand reaches its place with the arm stretched to `reach`, a share of its
   * length.
   */
  fit(targets: PoseTargets, reach = 0.97, least = 0.5): number {
    const [{ upper, fore }] = this.#arms;
    const armM = (upper.len + fore.len) * reach * this.#size;
    let [upright, low] = [least, 1.5];
    this.#isFitting = true;
    for (let i = 0; i < 18; i++) {
      this.torsoAngle = (upright + low) / 2;
      this.pose(targets);
      if (joint.copy(upper.pos).multiplyScalar(this.#size).distanceTo(targets.wrist) > armM) upright = this.torsoAngle;
      else low = this.torsoAngle;
    }
    this.#isFitting = false;
    return this.torsoAngle;
  }

  /** Finds where the hips are of somebody whose sit bones rest at `sit`. */
  seatHip(sit: Vector3, out: Vector3, torso?: number): Vector3 {
    const usual = this.torsoAngle;
    if (torso !== undefined) this.torsoAngle = torso;
    this.#sit(sit, out);
    this.torsoAngle = usual;
    return out;
  }

  /**
   * Does the work of `seatHip` for the torso's lean as it is. It takes no number: one would be garbage in every frame.
   */
  #sit(sit: Vector3, out: Vector3): void {
    const { upM, slope, torso } = this.seat;
    const size = this.#size;
    const further = Math.min(0.5, Math.max(-0.5, this.torsoAngle - torso));
    out.x = sit.x;
    out.y = sit.y + (upM + slope * further) * size;
    out.z = sit.z + hipAheadM * size;
  }

  /** How far the left knee stays bent when its leg is longest, in degrees. */
  kneeAtBottom(hipAt: Vector3, { bb, crank, pedalX }: PedalPlace): number {
    const { thigh, calf, ankleAt } = this.#leftLeg;
    joint.copy(hipAt).divideScalar(this.#size);
    joint.x += Math.abs(thigh.rest.x);
    let longest = 0;
    for (let k = 0; k < 32; k++) {
      const turn = (k / 32) * 2 * Math.PI;
      way.set(pedalX, bb.y + crank * Math.cos(turn), bb.z + crank * Math.sin(turn)).divideScalar(this.#size);
      this.#leftLeg.tip = pedalFootAngle(turn);
      this.#placeFoot(this.#leftLeg, way);
      longest = Math.max(longest, ankleAt.distanceTo(joint));
    }
    return (
      Math.acos(clamp((longest ** 2 - thigh.len ** 2 - calf.len ** 2) / (2 * thigh.len * calf.len), -1, 1)) / degree
    );
  }

  /** Finds where ball and ankle are of a foot that stands on a pedal, all in the figure's own measures. */
  #placeFoot({ tip, ballAt: ball, ankleAt: ankle }: Leg, pedal: Vector3): void {
    const {
      foot,
      ball: { rest },
    } = this.#leftLeg;
    const up = Math.cos(tip);
    const forward = Math.sin(tip);
    const liftM = pedalTopM - this.sole + rest.y;
    const heelY = foot.rest.y - rest.y;
    const heelZ = foot.rest.z - rest.z;
    ball.x = ankle.x = pedal.x;
    ball.y = pedal.y + liftM * up;
    ball.z = pedal.z + liftM * forward;
    ankle.y = ball.y + heelY * up - heelZ * forward;
    ankle.z = ball.z + heelY * forward + heelZ * up;
  }

  resetSeat(): void {
    this.seat = untried;
  }

  /** Sets the body on a saddle: measures how high the hips are when its skin rests there. */
  calibrateSeat(
    sit: Vector3,
    pedals: PedalPlace,
    torso: number,
    heightAt: SaddleHeightAt = (x) => (Math.abs(x) < 0.065 ? 0 : NaN),
    saddle: keyof typeof sinksM = "narrow",
  ): void {
    const sinkM = sinksM[saddle];
    const skin = seatSkin(
      this.model,
      this.#legs.map(({ thigh }) => thigh.rest),
    );
    const targets = stillTargets({ seat: sit, wrist: new Vector3(0.2, sit.y + 0.1, sit.z + 0.5) });
    const gapM = (angle: number) => {
      this.torsoAngle = angle;
      let sum = 0;
      for (const crankRad of nearlyLevel) {
        setPedals(targets, pedals, crankRad);
        this.pose(targets);
        let least = Infinity;
        skin.forEach(this.bones.skeleton, (at) => {
          at.multiplyScalar(this.#size).sub(sit);
          const gap = at.y - heightAt(at.x, at.z);
          if (gap < least) least = gap;
        });
        sum += least === Infinity ? -sinkM : least;
      }
      return (sum / nearlyLevel.length + sinkM) / this.#size;
    };
    this.resetSeat();
    const gap = gapM(torso);
    const slope = (gapM(torso + 0.2) - gapM(torso - 0.2)) / 0.4;
    this.seat = { upM: hipUpM - gap, slope: -slope, torso };
    this.torsoAngle = torso;
  }

  pose(targets: PoseTargets): void {
    const { bones, torsoAngle: torso } = this;
    const { sway, stand, seat, breath, headYaw, headPitch } = targets;
    for (let i = 0; i < this.#legs.length; i++) {
      const leg = this.#legs[i];
      const isLeft = leg.sign > 0;
      way.copy(isLeft ? targets.pedalL : targets.pedalR);
      this.#toOwn(way);
      if (isLeft) leg.tip = targets.footL;
      else leg.tip = targets.footR;
      this.#placeFoot(leg, way);
    }

    const { x: standX, y: standY, z: standZ } = targets.hip;
    if (seat) {
      this.#sit(seat, hip);
      hip.x += (standX - hip.x) * stand;
      hip.y += (standY - hip.y) * stand;
      hip.z += (standZ - hip.z) * stand;
    } else hip.copy(targets.hip);
    this.#toOwn(hip);
    this.#placePelvis(targets);
    if (this.#lowerHip()) this.#placePelvis(targets);

    for (let i = 0; i < this.#spine.length; i++) {
      const { bone, lean, sway: share } = this.#spine[i];
      bones.place(bone);
      leaning[0] = torso * lean - (i === 2 ? breathRad * breath : 0);
      leaning[1] = sway * share;
      standUp();
      bones.aim(bone, dir, side);
    }
    bones.place(this.#head);
    const pitch = headPitchRad + headPitch;
    dir.x = 0;
    dir.y = Math.cos(pitch);
    dir.z = Math.sin(pitch);
    side.x = Math.cos(headYaw);
    side.y = Math.sin(headYaw) * dir.z;
    side.z = -Math.sin(headYaw) * dir.y;
    bones.aim(this.#head, dir, side);

    for (let i = 0; i < this.#arms.length; i++) {
      const arm = this.#arms[i];
      const { wrist, sign } = arm;
      if (sign < 0 && targets.wristR) wrist.copy(targets.wristR);
      else {
        wrist.copy(targets.wrist);
        wrist.x *= sign;
      }
      this.#toOwn(wrist);
      arm.hold(targets, this.#isFitting);
    }
    for (let i = 0; i < this.#legs.length; i++) this.#tread(this.#legs[i]);
    bones.settle();
  }

  /** Turns a place from the bike's measures into the figure's own. */
  #toOwn(place: Vector3): void {
    const size = this.#size;
    place.x /= size;
    place.y /= size;
    place.z /= size;
  }

  /** Places the pelvis so that `hip` is the middle between the hip joints. */
  #placePelvis({ sway }: PoseTargets): void {
    const pelvis = this.#pelvis;
    leaning[0] = this.torsoAngle * pelvisLean;
    leaning[1] = sway;
    standUp();
    pelvis.pos.set(0, 0, 0);
    this.bones.aim(pelvis, dir, side);
    pelvis.pos.copy(hip).sub(way.copy(this.#hipOnPelvis).applyMatrix4(pelvis.bone.matrixWorld));
    pelvis.bone.matrixWorld.setPosition(pelvis.pos);
  }

  /** Lowers `hip` until both legs reach their pedals. Returns whether that was needed. */
  #lowerHip(): boolean {
    let dropM = 0;
    for (let i = 0; i < this.#legs.length; i++) {
      const { thigh, calf, ankleAt } = this.#legs[i];
      const { x, y, z } = this.bones.place(thigh);
      const reach =
        thigh.len ** 2 +
        calf.len ** 2 +
        2 * Math.cos(leastKneeBend) * thigh.len * calf.len -
        (x - ankleAt.x) ** 2 -
        (z - ankleAt.z) ** 2;
      dropM = Math.max(dropM, y - ankleAt.y - Math.sqrt(Math.max(0, reach)));
    }
    hip.y -= dropM;
    return dropM > 0;
  }

  #tread({ sign, thigh, calf, foot, ball, ankleAt, ballAt }: Leg): void {
    const { bones } = this;
    bones.place(thigh);
    twoBoneJoint(thigh.pos, ankleAt, thigh, calf, sign > 0 ? kneePole : kneePoleR, joint);
    bones.aim(thigh, dir.subVectors(joint, thigh.pos), left);
    bones.aim(calf, dir.subVectors(ankleAt, bones.place(calf)), left);
    bones.aim(foot, dir.subVectors(ballAt, bones.place(foot)), left);
    bones.follow(ball);
  }
}

/** Fills `dir` with the way up, tipped by `leaning`, and `side` with the way to the left. */
function standUp(): void {
  const lean = leaning[0];
  const sway = leaning[1];
  const up = Math.cos(lean);
  side.x = Math.cos(sway);
  side.y = Math.sin(sway);
  side.z = 0;
  dir.x = -up * side.y;
  dir.y = up * side.x;
  dir.z = Math.sin(lean);
}

const seats = new WeakMap<BufferGeometry, SkinPatch>();

/** The skin between the thighs and behind, which may touch a saddle. */
function seatSkin(
  {
    hd: {
      geos: [geometry],
    },
  }: RiderBodyModel,
  [thigh, other]: readonly Vector3[],
): SkinPatch {
  const known = seats.get(geometry);
  if (known) return known;
  const middle = thigh.clone().add(other).multiplyScalar(0.5);
  const atRest = geometry.getAttribute("tpose");
  const skin = new SkinPatch(geometry, (vertex) => {
    const down = middle.y - atRest.getY(vertex);
    return Math.abs(atRest.getX(vertex)) < 0.1 && down > 0.02 && down < 0.25;
  });
  seats.set(geometry, skin);
  return skin;
}
