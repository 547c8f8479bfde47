import { type AnimationAction, type AnimationClip, AnimationMixer, type Object3D, Quaternion, Vector3 } from "three";
import type { ClipName } from "../records";

/** Seconds of a wave that is made here, for a model without one. */
export const madeWaveS = 1.25;

const forwards = new Vector3(0, 0, 1);

/** Raises the right arm of a standing figure. */
class WaveArm {
  readonly #upper: Object3D | undefined;
  readonly #lower: Object3D | undefined;
  readonly #own = [new Quaternion(), new Quaternion()] as const;
  #isUp = false;
  readonly #axis = new Vector3();
  readonly #turn = new Quaternion();
  readonly #world = new Quaternion();

  constructor(private readonly figure: Object3D) {
    const [upper, lower] = ["Upper", "Lower"].map(
      (part) => figure.getObjectByName(`${part}ArmR`) ?? figure.getObjectByName(`${part}Arm.R`),
    );
    if (upper && lower) [this.#upper, this.#lower] = [upper, lower];
  }

  /** The hand waves twice while `phase` goes from 0 to 1. */
  raise(phase: number): void {
    if (!this.#upper || !this.#lower) return;
    this.#own[0].copy(this.#upper.quaternion);
    this.#own[1].copy(this.#lower.quaternion);
    this.#isUp = true;
    this.#axis.copy(forwards).applyQuaternion(this.figure.getWorldQuaternion(this.#world));
    this.#turnBy(this.#upper, -2.35);
    this.#turnBy(this.#lower, -(0.9 + 0.35 * Math.sin(4 * Math.PI * phase)));
  }

  /** Puts the arm back to where the clip held it: mixers write only what changes. */
  lower(): void {
    if (!this.#isUp) return;
    this.#upper!.quaternion.copy(this.#own[0]);
    this.#lower!.quaternion.copy(this.#own[1]);
    this.#isUp = false;
  }

  /** Turns a bone about an axis of the world, on top of its own turn. */
  #turnBy(bone: Object3D, angle: number): void {
    const parent = bone.parent!.getWorldQuaternion(this.#world);
    this.#turn.setFromAxisAngle(this.#axis, angle).multiply(parent).premultiply(parent.invert());
    bone.quaternion.premultiply(this.#turn);
  }
}

/** Puts a figure into any moment of its clips. */
export class Poser {
  readonly #mixer: AnimationMixer;
  readonly #wave: WaveArm;
  readonly #actions = new Map<string, AnimationAction>();
  #action: AnimationAction | undefined;

  constructor(
    private readonly figure: Object3D,
    clips: readonly AnimationClip[],
  ) {
    this.#mixer = new AnimationMixer(figure);
    this.#wave = new WaveArm(figure);
    for (const clip of clips) this.#actions.set(clip.name, this.#mixer.clipAction(clip));
  }

  /** Seconds of a clip; 0 for what the model can't do. */
  durationS(clip: ClipName): number {
    return this.#actions.get(clip)?.getClip().duration ?? 0;
  }

  /**
   * Poses the figure for a moment of a clip; `phase` goes from 0 to 1. Without the clip it stands at rest; a missing
   * wave is made from `Idle`.
   */
  pose(clip: ClipName, phase: number): void {
    this.#wave.lower();
    const isMadeWave = clip === "Wave" && !this.#actions.has("Wave");
    const action = this.#actions.get(isMadeWave ? "Idle" : clip);
    if (action !== this.#action) {
      this.#action?.stop();
      action?.reset().play();
      this.#action = action;
    }
    if (action) action.time = phase * action.getClip().duration;
    this.#mixer.update(0);
    if (isMadeWave) this.#wave.raise(phase);
    this.figure.updateMatrixWorld();
  }

  /** Forgets the figure, which returns to its rest. */
  dispose(): void {
    this.#wave.lower();
    this.#mixer.stopAllAction();
    this.#mixer.uncacheRoot(this.figure);
    this.figure.updateMatrixWorld();
  }
}
