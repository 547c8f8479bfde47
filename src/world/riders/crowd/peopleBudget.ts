import { type Camera, type IUniform, type Object3D, Vector3 } from "three";
import { currentQuality } from "../../quality/preset";
import type { MovingState } from "./movingState";

/** Height below which people are parked: nobody is there. */
export const parkedBelowM = -100;
/** Metres behind the camera from which on people give way to whoever stands ahead. */
const behindM = 8;
const behindPenalty = 1e7;
/**
 * Factor on the squared distance of people who are shown already: they keep their place against somebody a little
 * nearer.
 */
const shownBonus = 0.8;
/** Metres around somebody's feet: who stands just outside the picture may reach into it. */
const aroundM = 1.5;

/**
 * Metres within which people have their full form: beside a road, those further away look the same in their simple one.
 */
export function fullFormM(): number {
  return currentQuality().tier === "medium" ? 7 : 12;
}

export interface Passer extends MovingState {
  isShown: boolean;
}
export interface BudgetCrowd {
  readonly object: Object3D;
  readonly people: readonly Passer[];
}

/** Shows the people nearest the rider's camera, as many as the machine can draw, whatever crowd they belong to. */
export class PeopleBudget {
  /** Place of the ride's camera. Shaders read it too, since mirrors and shadows have cameras of their own. */
  readonly eye: IUniform<Vector3> = { value: new Vector3() };
  readonly #ahead = new Vector3();
  /** Cosine of the angle from the middle of the picture to its corner. */
  #cornerCos = 0;
  #frame = 0;
  #appliedFrame = -1;
  readonly #crowds: BudgetCrowd[] = [];
  #scores = new Float64Array(0);
  #sorted = new Float64Array(0);

  /** Takes the camera that the rider sees through, once a frame. */
  see(camera: Camera): void {
    camera.getWorldDirection(this.#ahead);
    this.eye.value.setFromMatrixPosition(camera.matrixWorld);
    const { elements: p } = camera.projectionMatrix;
    // The picture may be shifted aside, which widens the angle to one corner.
    this.#cornerCos = 1 / Math.sqrt(1 + ((1 + Math.abs(p[8])) / p[0]) ** 2 + ((1 + Math.abs(p[9])) / p[5]) ** 2);
    this.#frame++;
  }

  /** Whether a place may be in the picture and is at most so far from the camera. */
  seesWithin(x: number, y: number, z: number, reachM: number): boolean {
    const { value: eye } = this.eye;
    const dx = x - eye.x;
    const dy = y - eye.y;
    const dz = z - eye.z;
    const away = dx * dx + dy * dy + dz * dz;
    return (
      away < reachM * reachM &&
      dx * this.#ahead.x + dy * this.#ahead.y + dz * this.#ahead.z > this.#cornerCos * Math.sqrt(away) - aroundM
    );
  }

  /** Adds a crowd. Returns a function that takes it out again. */
  join(crowd: BudgetCrowd): () => void {
    this.#crowds.push(crowd);
    this.#appliedFrame = -1;
    return () => {
      const at = this.#crowds.indexOf(crowd);
      if (at >= 0) this.#crowds.splice(at, 1);
      this.#appliedFrame = -1;
    };
  }

  /** Chooses who is shown, at most so many. Works once a frame, however many crowds ask. */
  apply(most: number): void {
    if (this.#appliedFrame === this.#frame) return;
    this.#appliedFrame = this.#frame;
    this.#score();
    const scores = this.#scores;
    const sorted = this.#sorted;
    sorted.set(scores);
    sorted.sort();
    const last = most < 1 ? -1 : sorted[Math.min(most, sorted.length) - 1];
    let ties = most;
    for (let i = 0; i < sorted.length && sorted[i] < last; i++) ties--;
    let i = 0;
    for (const { people } of this.#crowds) {
      for (const person of people) {
        const score = scores[i++];
        person.isShown = score < Infinity && (score < last || (score === last && ties-- > 0));
      }
    }
  }

  #score(): void {
    let count = 0;
    for (const { people } of this.#crowds) count += people.length;
    if (this.#scores.length !== count)
      [this.#scores, this.#sorted] = [new Float64Array(count), new Float64Array(count)];
    const { x: eyeX, z: eyeZ } = this.eye.value;
    const { x: aheadX, z: aheadZ } = this.#ahead;
    const scores = this.#scores;
    let i = 0;
    for (const { object, people } of this.#crowds) {
      const { elements: e } = object.matrixWorld;
      for (const { numbers, isShown } of people) {
        const x = numbers[0];
        const y = numbers[1];
        const z = numbers[2];
        const dx = e[0] * x + e[4] * y + e[8] * z + e[12] - eyeX;
        const dz = e[2] * x + e[6] * y + e[10] * z + e[14] - eyeZ;
        const isBehind = dx * aheadX + dz * aheadZ < -behindM;
        const away = dx * dx + dz * dz + (isBehind ? behindPenalty : 0);
        scores[i] = isShown ? shownBonus * away : away;
        // Before anybody looked, the first ones are shown.
        if (this.#frame === 0) scores[i] = i;
        if (y < parkedBelowM) scores[i] = Infinity;
        i++;
      }
    }
  }
}

export const peopleBudget = new PeopleBudget();
