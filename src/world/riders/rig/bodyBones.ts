import { Bone, Matrix4, type Object3D, Quaternion, Skeleton, type SkinnedMesh, Vector3 } from "three";
import type { RiderBodyModel } from "../body/riderBodyModel";

const left = new Vector3(1, 0, 0);
const ahead = new Vector3(0, 0, 1);
const down = new Vector3(0, -1, 0);
const up = new Vector3(0, 1, 0);

const limbs = (side: "l" | "r") => ({
  [`clavicle_${side}`]: undefined,
  [`upperarm_${side}`]: `lowerarm_${side}`,
  [`lowerarm_${side}`]: `hand_${side}`,
  [`hand_${side}`]: `middle_01_${side}`,
  [`middle_01_${side}`]: undefined,
});
const legs = (side: "l" | "r") => ({
  [`thigh_${side}`]: `calf_${side}`,
  [`calf_${side}`]: `foot_${side}`,
  [`foot_${side}`]: `ball_${side}`,
  [`ball_${side}`]: undefined,
});

/** The bones that are posed, each with the one it points at. A model without one of them can't ride. */
const pointsAt: Readonly<Record<string, string | undefined>> = {
  root: undefined,
  pelvis: "spine_01",
  spine_01: "spine_02",
  spine_02: "spine_03",
  spine_03: "neck_01",
  neck_01: "Head",
  Head: undefined,
  ...limbs("l"),
  ...limbs("r"),
  ...legs("l"),
  ...legs("r"),
};
export const rigBones: readonly string[] = Object.keys(pointsAt);

/** One posed bone. All places and directions are the figure's, in metres. */
export interface BoneInfo {
  readonly bone: Bone;
  readonly parent: BoneInfo | undefined;
  /** At rest: where the bone begins, its direction and length, and the direction that tells its turn about itself. */
  readonly rest: Vector3;
  readonly dir: Vector3;
  readonly side: Vector3;
  readonly len: number;
  /** Where the bone begins now. */
  readonly pos: Vector3;
  readonly restInverse: Matrix4;
  /** Where the bone begins, in its parent's space. */
  readonly onParent: Vector3;
  /** How the bone is turned in the axes that `dir` and `side` span. */
  readonly inAxes: Matrix4;
}

const axes = new Matrix4();
const turn = new Quaternion();

/**
 * Fills a matrix with axes: the first is a direction, the second as near as can be to a side. Written out, number by
 * number: vectors' own methods and lists would leave garbage in every frame.
 */
function spanAxes(dir: Vector3, side: Vector3, { elements: e }: Matrix4): void {
  const length = Math.sqrt(dir.x * dir.x + dir.y * dir.y + dir.z * dir.z) || 1;
  const ax = dir.x / length;
  const ay = dir.y / length;
  const az = dir.z / length;
  const along = side.x * ax + side.y * ay + side.z * az;
  let bx = side.x - along * ax;
  let by = side.y - along * ay;
  let bz = side.z - along * az;
  if (bx * bx + by * by + bz * bz < 1e-8) {
    bx = ay;
    by = -ax;
    bz = 0;
  }
  const width = Math.sqrt(bx * bx + by * by + bz * bz) || 1;
  bx /= width;
  by /= width;
  bz /= width;
  e[0] = ax;
  e[1] = ay;
  e[2] = az;
  e[4] = bx;
  e[5] = by;
  e[6] = bz;
  e[8] = ay * bz - az * by;
  e[9] = az * bx - ax * bz;
  e[10] = ax * by - ay * bx;
}

/**
 * A rider's own copy of a model's bones. They stand in no scene, and their world matrices lead to the figure's own
 * space: far out in a world, numbers on the graphics card are too coarse for fingers.
 */
export class BodyBones {
  readonly skeleton: Skeleton;
  readonly #infos = new Map<string, BoneInfo>();
  /** Bones that only follow their parents, such as fingers, parents first. */
  readonly #followers: { bone: Bone; parent: Bone }[] = [];
  readonly #swinging: { bone: Bone; parent: Bone; place: Matrix4 }[] = [];

  constructor({ scene, hd }: RiderBodyModel) {
    const { bones, boneInverses } = (scene.getObjectByName(hd.name) as SkinnedMesh).skeleton;
    const copies = new Map<Object3D, Bone>();
    // `traverse` visits parents first, so each bone finds the copy that it hangs on.
    scene.traverse((original) => {
      if (!bones.includes(original as Bone)) return;
      const bone = new Bone();
      bone.name = original.name;
      bone.matrix.copy(original.matrix);
      bone.matrixWorld.copy(original.matrixWorld);
      const finger = /^(index|middle|ring|pinky|thumb)_0([123])_([lr])$/.exec(bone.name);
      // Thumbs lie on the other side of what is held.
      if (finger?.[1] === "thumb" && finger[2] === "1")
        bone.matrix.multiply(axes.makeRotationZ(finger[3] === "l" ? 0.75 : -0.75));
      // Hands stay closed, whatever they hold.
      if (finger) bone.matrix.multiply(axes.makeRotationX(finger[1] === "thumb" ? 0.1 : finger[2] === "1" ? 0.9 : 1.1));
      copies.set(original, bone);
      const parent = copies.get(original.parent!);
      if (!(bone.name in pointsAt)) {
        if (parent) this.#followers.push({ bone, parent });
        return;
      }
      const rest = new Vector3().setFromMatrixPosition(bone.matrixWorld);
      const end = pointsAt[bone.name];
      const dir = end
        ? (original.getObjectByName(end)?.getWorldPosition(new Vector3()).sub(rest) ?? missing(end))
        : up.clone();
      const side = bone.name.startsWith("upperarm") ? ahead : /^(lowerarm|hand)/.test(bone.name) ? down : left;
      const inAxes = new Matrix4();
      spanAxes(dir, side, inAxes);
      inAxes.transpose().multiply(new Matrix4().extractRotation(bone.matrixWorld));
      this.#infos.set(bone.name, {
        bone,
        parent: parent && this.#infos.get(parent.name),
        rest,
        side,
        len: dir.length(),
        dir: dir.normalize(),
        pos: rest.clone(),
        restInverse: bone.matrixWorld.clone().invert(),
        onParent: new Vector3().setFromMatrixPosition(bone.matrix),
        inAxes,
      });
    });
    for (const name of rigBones) this.info(name);
    this.skeleton = new Skeleton(
      bones.map((bone) => copies.get(bone)!),
      boneInverses.slice(),
    );
  }

  info(name: string): BoneInfo {
    return this.#infos.get(name) ?? missing(name);
  }

  /**
   * Adds a bone at a place of the resting body, so that what hangs there can swing. Its own space begins at that place.
   */
  grow(on: string, at: Vector3): Bone {
    const { bone: parent, restInverse } = this.info(on);
    const bone = new Bone();
    const { bones, boneInverses } = this.skeleton;
    bones.push(bone);
    boneInverses.push(new Matrix4());
    this.skeleton.init();
    this.#swinging.push({ bone, parent, place: restInverse.clone().multiply(new Matrix4().makeTranslation(at)) });
    return bone;
  }

  /** Puts a bone's beginning where its parent has it now. */
  place(info: BoneInfo): Vector3 {
    return info.pos.copy(info.onParent).applyMatrix4(info.parent!.bone.matrixWorld);
  }

  /** Points a bone, whose place is set already, in a direction. */
  aim({ bone, inAxes, pos }: BoneInfo, dir: Vector3, side: Vector3): void {
    spanAxes(dir, side, axes);
    bone.matrixWorld.multiplyMatrices(axes, inAxes).setPosition(pos);
  }

  /** Moves a bone with its parent as if they were one. */
  follow(info: BoneInfo): void {
    info.bone.matrixWorld.multiplyMatrices(info.parent!.bone.matrixWorld, info.bone.matrix);
    info.pos.setFromMatrixPosition(info.bone.matrixWorld);
  }

  /** Turns a bone by the shortest turn that leads from one direction to another, both of length 1. */
  swing({ bone, pos }: BoneInfo, from: Vector3, to: Vector3): void {
    const w = 1 + from.x * to.x + from.y * to.y + from.z * to.z;
    const x = from.y * to.z - from.z * to.y;
    const y = from.z * to.x - from.x * to.z;
    const z = from.x * to.y - from.y * to.x;
    const length = Math.sqrt(w * w + x * x + y * y + z * z) || 1;
    turn.set(x / length, y / length, z / length, w / length);
    bone.matrixWorld.premultiply(axes.makeRotationFromQuaternion(turn)).setPosition(pos);
  }

  /** Moves all bones that aren't posed by themselves along with their parents. */
  settle(): void {
    for (let i = 0; i < this.#followers.length; i++) {
      const { bone, parent } = this.#followers[i];
      bone.matrixWorld.multiplyMatrices(parent.matrixWorld, bone.matrix);
    }
    for (let i = 0; i < this.#swinging.length; i++) {
      const { bone, parent, place } = this.#swinging[i];
      bone.updateMatrix();
      bone.matrixWorld.multiplyMatrices(parent.matrixWorld, place).multiply(bone.matrix);
    }
  }
}

function missing(name: string): never {
  throw new Error(`Fahrermodell: Gelenk ${name} fehlt`);
}
