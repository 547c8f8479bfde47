import { smoothUnit } from "../../../core/easing";
import { clamp, finiteOr } from "../../../core/numbers";

const riseS = 0.18;
const fallS = 0.45;
const fullDeg = 4;

/** Widens the view for a moment, when something big happens. */
export class FovKick {
  #amplitude = 0;
  #from = 0;
  #passedS = 0;
  #lastInput = 0;

  update(strength: number, calm: boolean, dt: number): void {
    const input = clamp(finiteOr(strength, 0), 0, 1);
    const now = this.degrees();
    if (calm) this.#amplitude = 0;
    else if (input > this.#lastInput && fullDeg * input > now) {
      this.#from = now;
      this.#amplitude = fullDeg * input;
      this.#passedS = 0;
    } else {
      this.#passedS += dt;
    }
    this.#lastInput = input;
  }

  degrees(): number {
    if (this.#amplitude === 0) return 0;
    if (this.#passedS < riseS) return this.#from + (this.#amplitude - this.#from) * smoothUnit(this.#passedS / riseS);
    const fall = (this.#passedS - riseS) / fallS;
    return fall < 1 ? this.#amplitude * 0.5 * (1 + Math.cos(Math.PI * fall)) : 0;
  }
}
