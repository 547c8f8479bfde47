import { type AnimationClip, AnimationMixer, Matrix4, type Object3D, Quaternion, Vector3 } from "three";

/** Numbers for each bone of a pose: its place and its turn, seen from its parent. */
const perBone = 7;
const framesPerS = 10;
const turnAt = 3;

/** A clip as poses, one after the other. It begins anew after the last. */
export interface Motion {
  name: string;
  durationS: number;
  frames: number;
  poses: Float32Array;
}

/**
 * What vertices are bound to: a bone, counted as `traverse` meets them, and the inverse of where it was when they were
 * bound.
 */
export interface Joint {
  bone: number;
  inverse: Matrix4;
}

const place = new Vector3();
const turn = new Quaternion();
const local = new Matrix4();

/**
 * The bones of an animal as plain numbers: objects and mixers for each of a herd would leave garbage in every frame.
 */
export class Rig {
  readonly rest: Float32Array;
  readonly motions: readonly Motion[];
  readonly #parents: readonly number[];
  readonly #scales: readonly Vector3[];
  readonly #worlds: readonly Matrix4[];
  readonly #toFoot: Matrix4;

  /** `foot` becomes the origin. */
  constructor(
    bones: Object3D,
    readonly joints: readonly Joint[],
    clips: readonly AnimationClip[],
    foot: Vector3,
  ) {
    const nodes = nodesOf(bones);
    this.rest = new Float32Array(perBone * nodes.length);
    writePose(this.rest, 0, nodes);
    this.#parents = nodes.map(({ parent }) => (parent ? nodes.indexOf(parent) : -1));
    this.#scales = nodes.map(({ scale }) => scale.clone());
    this.#worlds = nodes.map(() => new Matrix4());
    this.#toFoot = new Matrix4().makeTranslation(-foot.x, -foot.y, -foot.z);
    this.motions = clips.map((clip) => recorded(bones, clip, this.rest));
  }

  /** Writes where a pose brings each joint, as graphics cards want to know it. */
  pose(pose: Float32Array, out: Float32Array): void {
    const { joints } = this;
    const worlds = this.#worlds;
    for (let i = 0; i < worlds.length; i++) {
      local.compose(place.fromArray(pose, perBone * i), turn.fromArray(pose, perBone * i + turnAt), this.#scales[i]);
      const parent = this.#parents[i];
      worlds[i].multiplyMatrices(parent < 0 ? this.#toFoot : worlds[parent], local);
    }
    for (let i = 0; i < joints.length; i++)
      local.multiplyMatrices(worlds[joints[i].bone], joints[i].inverse).toArray(out, 16 * i);
  }
}

/**
 * Changes a pose towards another one: `toAt` is where that begins in a list of poses. A share of 1 makes it the same.
 */
export function mixPose(pose: Float32Array, to: Float32Array, toAt: number, share: number): void {
  for (let at = 0; at < pose.length; at += perBone) {
    let square = 0;
    for (let k = 0; k < perBone; k++) {
      const mixed = pose[at + k] + (to[toAt + at + k] - pose[at + k]) * share;
      pose[at + k] = mixed;
      if (k >= turnAt) square += mixed * mixed;
    }
    const stretch = 1 / Math.sqrt(square);
    for (let k = turnAt; k < perBone; k++) pose[at + k] *= stretch;
  }
}

function nodesOf(root: Object3D): Object3D[] {
  const nodes: Object3D[] = [];
  root.traverse((node) => nodes.push(node));
  return nodes;
}

function writePose(out: Float32Array, from: number, nodes: readonly Object3D[]): void {
  nodes.forEach(({ position, quaternion }, i) => {
    position.toArray(out, from + perBone * i);
    quaternion.toArray(out, from + perBone * i + turnAt);
  });
}

function recorded(bones: Object3D, clip: AnimationClip, rest: Float32Array): Motion {
  const body = bones.clone();
  const nodes = nodesOf(body);
  const mixer = new AnimationMixer(body);
  mixer.clipAction(clip).play();
  const frames = Math.max(1, Math.round(clip.duration * framesPerS));
  const poses = new Float32Array(frames * rest.length);
  for (let frame = 0; frame < frames; frame++) {
    mixer.setTime((frame / frames) * clip.duration);
    writePose(poses, frame * rest.length, nodes);
  }
  // A quaternion and its negative are the same turn. All get the sign that is nearest to the pose at rest, so that
  // mixed poses go the short way round.
  for (let at = turnAt; at < poses.length; at += perBone) {
    const restAt = at % rest.length;
    let nearness = 0;
    for (let k = 0; k < 4; k++) nearness += poses[at + k] * rest[restAt + k];
    if (nearness < 0) for (let k = 0; k < 4; k++) poses[at + k] *= -1;
  }
  // A clip may be a single pose, and last no time at all.
  return { name: clip.name, durationS: clip.duration || 1, frames, poses };
}
