import { fract } from "../../../core/numbers";
import { clipForSpeed } from "./clips";
import { dressed, pickPedestrianStyle, tintFor, type Tints } from "./memberLook";
import type { ClipName, CrowdMember, CrowdState } from "./records";
import type { PedestrianStyle } from "./styles";

/** A body of their own, for somebody close by. */
export interface OwnFigure { pose: (person: Person) => void }

/** Somebody in a crowd, as they are now. */
export class Person {
  readonly style: PedestrianStyle;
  readonly tints: Tints;
  readonly scale: number;
  readonly #standing: ClipName | undefined;
  /** Nobody stands in step with the others. */
  readonly #tempo: number;
  x: number;
  y: number;
  z: number;
  dirRad: number;
  speed: number;
  clip: ClipName;
  phase: number;
  isShown: boolean;
  /** Place in the instanced mesh; -1 without. */
  slot = -1;
  figure: OwnFigure | undefined;

  constructor(wanted: CrowdMember, isShown: boolean) {
    const member = dressed(wanted);
    this.style = pickPedestrianStyle(member);
    this.tints = tintFor(this.style, member);
    this.x = member.x;
    this.y = member.y ?? 0;
    this.z = member.z;
    this.dirRad = member.dirRad;
    this.speed = member.speed;
    this.scale = member.scale ?? 1;
    this.#standing = member.clip;
    this.#tempo = 0.82 + 0.36 * fract(member.phase * 57.31);
    this.phase = fract(member.phase);
    this.clip = clipForSpeed(this.speed, this.#standing);
    this.isShown = isShown;
  }

  follow({ x, y, z, dirRad, speed }: CrowdState): void {
    this.x = x;
    if (y !== undefined) this.y = y;
    this.z = z;
    this.dirRad = dirRad;
    this.speed = speed;
    this.clip = clipForSpeed(speed, this.#standing);
  }

  /** Whoever goes covers the ground with their steps: `cycleM` for each round of the clip. Others take `durationS`. */
  advance(elapsedS: number, cycleM: number, durationS: number): void {
    const isGoing = this.clip === "Walk" || this.clip === "Run";
    const rounds = isGoing ? Math.abs(this.speed) * elapsedS / Math.max(0.05, cycleM * this.scale) : elapsedS * this.#tempo / Math.max(0.05, durationS);
    this.phase = fract(this.phase + rounds);
  }
}
