import { Matrix4 } from "three";
import { fract } from "../../../core/numbers";
import type { BakedClip, BakedStyle } from "./bake/bakeStyle";
import { clipForSpeed } from "./clips";
import { clothesCut } from "./clothesCut";
import { dressed, pickPedestrianStyle, tintFor, type Tints } from "./memberLook";
import { MovingState } from "./movingState";
import type { ClipName, CrowdMember, CrowdState } from "./records";
import type { PedestrianStyle } from "./styles";

/** A body of their own, for somebody close by. */
export interface OwnFigure { pose: (person: Person) => void }

/** From one clip into the next. At once, whoever stops would jump out of their step. */
const fadeS = 0.4;

/** Somebody in a crowd, as they are now. */
export class Person extends MovingState {
  readonly style: PedestrianStyle;
  readonly tints: Tints;
  /** Of their clothes: some of `cuts`. */
  readonly cut: number;
  readonly scale: number;
  clip: ClipName = "Idle";
  isShown: boolean;
  /** Place in the instanced mesh; -1 without. */
  slot = -1;
  figure: OwnFigure | undefined;
  readonly #standing: ClipName | undefined;
  /** Nobody stands in step with the others. */
  readonly #tempo: number;
  readonly #phase = new Float64Array(1);
  /** The frames that are drawn: the first one, how many, and the phase in them. */
  readonly shown = new Float64Array(3);
  /** The clip's first frame, the last one that was drawn before it, and how many seconds ago. */
  readonly #fade = Float64Array.of(-1, 0, fadeS);

  constructor(wanted: CrowdMember, isShown: boolean) {
    super();
    const member = dressed(wanted);
    this.style = pickPedestrianStyle(member);
    this.tints = tintFor(this.style, member);
    this.cut = member.cut ?? clothesCut(this.style, member);
    this.scale = member.scale ?? 1;
    this.isShown = isShown;
    this.#standing = member.clip;
    this.#tempo = 0.82 + 0.36 * fract(member.phase * 57.31);
    this.#phase[0] = fract(member.phase);
    this.follow(member);
  }

  /** From 0 to 1 in each round of the clip. */
  get phase(): number { return this.#phase[0]; }

  override follow(state: CrowdState): void {
    super.follow(state);
    this.clip = clipForSpeed(this.speed, this.#standing);
  }

  /** Whoever goes covers the ground with their steps; others take the clip's own time. The seconds come in a list: as a number, they would be garbage for each person. */
  advance(elapsed: Float64Array, clip: BakedClip, { cycleWalkM, cycleRunM }: BakedStyle): void {
    const elapsedS = elapsed[0];
    const isRunning = this.clip === "Run";
    const rounds = isRunning || this.clip === "Walk"
      ? Math.abs(this.speed) * elapsedS / Math.max(0.05, (isRunning ? cycleRunM : cycleWalkM) * this.scale)
      : elapsedS * this.#tempo / Math.max(0.05, clip.durS);
    const phase = this.phase + rounds;
    this.#phase[0] = phase - Math.floor(phase);
    this.#show(clip, elapsed);
  }

  #show({ start, frames }: BakedClip, elapsed: Float64Array): void {
    const { shown, phase } = this;
    const fade = this.#fade;
    fade[2] += elapsed[0];
    if (fade[0] !== start) {
      if (fade[0] >= 0) fade[2] = 0;
      fade[0] = start;
      fade[1] = shown[0] + Math.floor(shown[1] * shown[2]) % shown[1];
    }
    shown[0] = start;
    shown[1] = frames;
    shown[2] = phase;
    if (fade[2] >= fadeS) return;
    // Only neighbours are mixed, and a clip's last frame with its first: any two can be these.
    const to = start + Math.floor(frames * phase);
    const apart = Math.abs(to - fade[1]);
    const share = fade[2] / fadeS;
    shown[0] = Math.min(to, fade[1]);
    shown[1] = apart + 1;
    shown[2] = (apart + (to > fade[1] ? 1 - share : share)) / shown[1];
  }
}

const unmoved = new Matrix4().elements;

/** Writes the matrix that puts somebody where they are, `scale` times as large, as seen from the place of the matrix `origin`. */
export function writeStand(matrix: { [i: number]: number }, at: number, { x, y, z, dirRad }: Person, scale: number, origin: readonly number[] = unmoved): void {
  matrix[at] = matrix[at + 10] = Math.cos(dirRad) * scale;
  matrix[at + 8] = Math.sin(dirRad) * scale;
  matrix[at + 2] = -matrix[at + 8];
  matrix[at + 5] = scale;
  matrix[at + 12] = x - origin[12];
  matrix[at + 13] = y - origin[13];
  matrix[at + 14] = z - origin[14];
  matrix[at + 15] = 1;
}
