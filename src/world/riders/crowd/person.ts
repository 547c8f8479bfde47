import { Matrix4 } from "three";
import { fract } from "../../../core/numbers";
import type { BakedClip, BakedStyle } from "./bake/bakeStyle";
import { clipForSpeed } from "./clips";
import { clothesCut } from "./clothesCut";
import { dressed, pickPedestrianStyle, tintFor, type Tints } from "./memberLook";
import { MovingState } from "./movingState";
import type { ClipName, CrowdMember, CrowdState } from "./records";
import type { PedestrianStyle } from "./styles";

/** Body that a person has for themselves while they are close by. */
export interface OwnFigure {
  pose: (person: Person) => void;
}

/** Seconds on the way from one clip into the next. Without them, whoever stops would jump out of their step. */
const fadeS = 0.4;

/** Somebody in a crowd, as they are now. */
export class Person extends MovingState {
  readonly style: PedestrianStyle;
  readonly tints: Tints;
  /** Cut and pattern of their clothes, as the sum of some `cuts`. */
  readonly cut: number;
  readonly scale: number;
  clip: ClipName = "Idle";
  isShown: boolean;
  /** Place in the instanced mesh; -1 without. */
  slot = -1;
  figure: OwnFigure | undefined;
  readonly #standing: ClipName | undefined;
  /** Factor on the pace of clips in which they stand, so that nobody moves in step with the others. */
  readonly #tempo: number;
  /** Place in the clip, from 0 to 1 in each round. */
  readonly #phase = new Float64Array(1);
  /** The frames that are drawn: the first one, how many, and the phase in them. */
  readonly shown = new Float64Array(3);
  /**
   * Change between clips: the clip's first frame, the frames that the change leads from and to, and the seconds since
   * it began.
   */
  readonly #fade = Float64Array.of(0, 0, 0, fadeS);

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

  override follow(state: CrowdState): void {
    super.follow(state);
    this.clip = clipForSpeed(this.speed, this.#standing);
  }

  /**
   * Moves on by some seconds. The clip of somebody who walks or runs keeps step with the ground that they cover; other
   * clips go on at a pace of their own. The seconds come in an array: as a number, they would be garbage for each
   * person.
   */
  advance(elapsed: Float64Array, { start, frames, durS }: BakedClip, { cycleWalkM, cycleRunM }: BakedStyle): void {
    const { shown } = this;
    const phase = this.#phase;
    const fade = this.#fade;
    fade[3] += elapsed[0];
    // The next change begins only after the last one is over.
    if (fade[3] >= fadeS) {
      const isChanging = shown[1] > 0 && fade[0] !== start;
      // The next clip is entered where it will be when the change is over.
      const elapsedS = isChanging ? fadeS : elapsed[0];
      const isRunning = this.clip === "Run";
      phase[0] +=
        isRunning || this.clip === "Walk"
          ? (Math.abs(this.speed) * elapsedS) / Math.max(0.05, (isRunning ? cycleRunM : cycleWalkM) * this.scale)
          : (elapsedS * this.#tempo) / Math.max(0.05, durS);
      phase[0] -= Math.floor(phase[0]);
      fade[0] = start;
      if (!isChanging) {
        shown[0] = start;
        shown[1] = frames;
        shown[2] = phase[0];
        return;
      }
      const to = Math.round(frames * phase[0]) % frames;
      phase[0] = to / frames;
      fade[1] = shown[0] + (Math.round(shown[1] * shown[2]) % shown[1]);
      fade[2] = start + to;
      fade[3] = 0;
    }
    // Shaders mix only neighbouring frames, and a clip's last frame with its first. So the two frames of a change are
    // passed on as the first and the last of a clip.
    const apart = Math.abs(fade[2] - fade[1]);
    const share = fade[3] / fadeS;
    shown[0] = Math.min(fade[1], fade[2]);
    shown[1] = apart + 1;
    shown[2] = (apart + (fade[2] > fade[1] ? 1 - share : share)) / shown[1];
  }
}

const unmoved = new Matrix4().elements;

/**
 * Writes the matrix that puts somebody where they are, `scale` times as large, as seen from the place of the matrix
 * `origin`.
 */
export function writeStand(
  matrix: { [i: number]: number },
  at: number,
  { x, y, z, dirRad }: Person,
  scale: number,
  origin: readonly number[] = unmoved,
): void {
  matrix[at] = matrix[at + 10] = Math.cos(dirRad) * scale;
  matrix[at + 8] = Math.sin(dirRad) * scale;
  matrix[at + 2] = -matrix[at + 8];
  matrix[at + 5] = scale;
  matrix[at + 12] = x - origin[12];
  matrix[at + 13] = y - origin[13];
  matrix[at + 14] = z - origin[14];
  matrix[at + 15] = 1;
}
