import { Bone, DetachedBindMode, Group, type Material, Matrix4, Skeleton, SkinnedMesh, Sphere, Vector3 } from "three";
import { smoothStep } from "../../../core/easing";
import type { ModelTemplate } from "./modelTemplate";
import { mixPose, type Motion, type Rig } from "./rig";

const usualFadeS = 0.4;
/**
 * Radius of an animal's bounding sphere, as a share of its box's diagonal. More than half, as necks reach further than
 * the box of an animal at rest.
 */
const reach = 0.75;

/** A skeleton whose bones are only counted: a rig moves them. */
class PosedSkeleton extends Skeleton {
  constructor(private readonly rig: Rig) {
    const bones = rig.joints.map(() => new Bone());
    super(
      bones,
      bones.map(() => new Matrix4()),
    );
  }

  stand(pose: Float32Array): void {
    this.rig.pose(pose, this.boneMatrices as Float32Array);
    if (this.boneTexture) this.boneTexture.needsUpdate = true;
  }

  override update(): void {}
}

/** `phase`, from 0 to 1, tells how far into a clip it begins. */
export function makeAnimatedActor(
  template: ModelTemplate,
  material: Material,
  heightM: number,
  phase = Math.random(),
): AnimatedActor {
  return new AnimatedActor(template, material, heightM, phase);
}

/** One animal that moves. It stands at rest until it is told what to do. */
export class AnimatedActor {
  readonly object = new Group();
  readonly #skeleton: PosedSkeleton;
  /** How it stands now, and how it stood when it began to do something else. */
  readonly #pose: Float32Array;
  readonly #before: Float32Array;
  #motion: Motion | undefined;
  #timeS = 0;
  #fadeS = 0;
  #sinceS = 0;

  constructor(
    private readonly template: ModelTemplate,
    material: Material,
    heightM: number,
    private readonly phase: number,
  ) {
    const { name, geometry, rig, size } = template;
    this.#pose = rig.rest.slice();
    this.#before = rig.rest.slice();
    this.#skeleton = new PosedSkeleton(rig);
    const mesh = new SkinnedMesh(geometry, material);
    // Places in the world are too large for the numbers on a graphics card: legs would tremble.
    mesh.bindMode = DetachedBindMode;
    mesh.bind(this.#skeleton, new Matrix4());
    mesh.boundingSphere = new Sphere(new Vector3(0, size.y / 2, 0), reach * size.length());
    mesh.scale.setScalar(heightM / Math.max(1e-6, size.y));
    mesh.updateMatrix();
    mesh.castShadow = mesh.receiveShadow = true;
    mesh.matrixAutoUpdate = false;
    this.object.name = `animal-${name}`;
    this.object.add(mesh);
    this.#skeleton.stand(this.#pose);
  }

  /** Plays a clip. Returns false when the animal doesn't have it. */
  play(clipName: string, fadeS = usualFadeS): boolean {
    const motion = this.template.rig.motions.find(({ name }) => name === clipName);
    if (motion && motion !== this.#motion) this.#begin(motion, this.phase * motion.durationS, fadeS);
    return motion !== undefined;
  }

  /** Stands still like its still form: at the beginning of a clip, or at rest. */
  stand(clipName: string | undefined, fadeS: number): void {
    const motion = this.template.rig.motions.find(({ name }) => name === clipName);
    const { rest } = this.template.rig;
    this.#begin(
      { name: "", durationS: Infinity, frames: 1, poses: motion ? motion.poses.subarray(0, rest.length) : rest },
      0,
      fadeS,
    );
  }

  update(stepS: number): void {
    const motion = this.#motion;
    if (!motion) return;
    this.#timeS = (this.#timeS + stepS) % motion.durationS;
    this.#sinceS += stepS;
    const { frames, poses } = motion;
    const at = (this.#timeS / motion.durationS) * frames;
    const frame = Math.floor(at);
    const pose = this.#pose;
    mixPose(pose, poses, frame * pose.length, 1);
    mixPose(pose, poses, ((frame + 1) % frames) * pose.length, at - frame);
    if (this.#sinceS < this.#fadeS) mixPose(pose, this.#before, 0, 1 - smoothStep(0, this.#fadeS, this.#sinceS));
    this.#skeleton.stand(pose);
  }

  dispose(): void {
    this.#skeleton.dispose();
    this.object.removeFromParent();
  }

  #begin(motion: Motion, timeS: number, fadeS: number): void {
    this.#before.set(this.#pose);
    this.#motion = motion;
    this.#timeS = timeS;
    this.#fadeS = fadeS;
    this.#sinceS = 0;
  }
}
