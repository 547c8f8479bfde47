import { smoothStep } from "../../../core/easing";

const degree = Math.PI / 180;

/** Somebody who looks about now and then, at moments of their own. Out of a name come the four phases, and no two riders turn their heads together. */
export class Glances {
  /** Radians: to the left, and down. */
  yaw = 0;
  pitch = 0;
  readonly #phases: readonly [number, number, number, number];

  constructor(hash: number) {
    const phase = (k: number) => (hash >>> 7 * k & 127) / 127 * 2 * Math.PI;
    this.#phases = [phase(0), phase(1), phase(2), phase(3)];
  }

  look(timeS: number): void {
    const [a, b, c, d] = this.#phases;
    const aside = smoothStep(0.85, 0.97, 0.6 * Math.sin(0.07 * timeS + a) + 0.4 * Math.sin(0.17 * timeS + b));
    const down = smoothStep(0.85, 0.97, 0.6 * Math.sin(0.06 * timeS + c) + 0.4 * Math.sin(0.15 * timeS + d));
    this.yaw = 12 * degree * aside * Math.sin(0.05 * timeS + b + c);
    this.pitch = 8 * degree * down;
  }
}
