import { Vector3 } from "three";
import type { BodyBones, BoneInfo } from "./bodyBones";
import type { PoseTargets } from "./poseTargets";
import { twoBoneJoint } from "./twoBoneJoint";
import { unit } from "./unit";

/** Share by which shoulders turn towards the hands. */
const shoulderFollows = 0.45;
/** Share of its length to which an arm stretches before the shoulder helps: arms are never quite straight. */
const straightest = 0.985;
const [dir, side, palm, hand, elbow, way] = Array.from({ length: 6 }, () => new Vector3());

/** An arm whose hand lies on a bar. All places and lengths are the figure's own. */
export class HoldingArm {
  /** Where the hand has to begin. */
  readonly wrist = new Vector3();
  readonly upper: BoneInfo;
  readonly fore: BoneInfo;
  readonly hand: BoneInfo;
  readonly #clavicle: BoneInfo;
  readonly #finger: BoneInfo;
  /** Direction in which the elbow bends. */
  readonly #pole: Vector3;

  constructor(
    private readonly bones: BodyBones,
    side: "l" | "r",
    readonly sign: 1 | -1,
  ) {
    this.#clavicle = bones.info(`clavicle_${side}`);
    this.upper = bones.info(`upperarm_${side}`);
    this.fore = bones.info(`lowerarm_${side}`);
    this.hand = bones.info(`hand_${side}`);
    this.#finger = bones.info(`middle_01_${side}`);
    this.#pole = new Vector3(sign * 0.3, -0.8, -0.3);
  }

  /** Poses the arm. While the body is fitted to its bike, the shoulder doesn't help it to reach the bar. */
  hold({ hand: handWay, palm: palmWay }: PoseTargets, isFitting: boolean): void {
    const { bones, wrist, upper, fore, sign } = this;
    const clavicle = this.#clavicle;
    if (palmWay) palm.copy(palmWay);
    else palm.set(-1, -0.2, 0);
    palm.x *= sign;
    if (handWay) hand.copy(handWay);
    else hand.set(-0.15, -0.3, 1);
    hand.x *= sign;

    // The shoulder goes along with the hand.
    bones.follow(clavicle);
    unit(dir.subVectors(bones.place(upper), clavicle.pos));
    unit(unit(side.subVectors(wrist, clavicle.pos)).lerp(dir, 1 - shoulderFollows));
    bones.swing(clavicle, dir, side);
    bones.place(upper);
    if (!isFitting) this.#stretch();
    twoBoneJoint(upper.pos, wrist, upper, fore, this.#pole, elbow);
    dir.subVectors(elbow, upper.pos);
    way.subVectors(wrist, elbow);
    bones.aim(upper, dir, way);
    bones.place(fore);
    // The forearm takes half of the hand's turn: all of it would wring the elbow's skin.
    bones.aim(fore, way, unit(side.crossVectors(dir, way)).multiplyScalar(sign).add(palm));
    bones.place(this.hand);
    bones.aim(this.hand, unit(dir.copy(way)).multiplyScalar(0.4).add(unit(hand)), palm);
    bones.follow(this.#finger);
  }

  /** Lets the shoulder help out, as far as is needed, when the hand is too far away, as on a turned bar. */
  #stretch(): void {
    const { bones, wrist, upper, fore } = this;
    const clavicle = this.#clavicle;
    const { x, y, z } = upper.pos;
    const missM =
      Math.sqrt((wrist.x - x) ** 2 + (wrist.y - y) ** 2 + (wrist.z - z) ** 2) - straightest * (upper.len + fore.len);
    if (missM <= 0) return;
    dir.subVectors(upper.pos, clavicle.pos);
    const shoulderM = Math.sqrt(dir.x * dir.x + dir.y * dir.y + dir.z * dir.z);
    unit(dir);
    unit(side.subVectors(wrist, clavicle.pos));
    const away = Math.max(0.1, 1 - dir.x * side.x - dir.y * side.y - dir.z * side.z);
    unit(side.lerp(dir, 1 - Math.min(0.8, (1.4 * missM) / shoulderM / away)));
    bones.swing(clavicle, dir, side);
    bones.place(upper);
  }
}
