import { Vector3 } from "three";

/** Velocity of the camera, smoothed and without its jumps from one view to another. */
export class CameraVelocity extends Vector3 {
  readonly #before = new Vector3();
  readonly #raw = new Vector3();
  #isKnown = false;

  /** `speedMs` is the rider's. */
  follow(stepS: number, position: Vector3, speedMs: number): void {
    if (!this.#isKnown || stepS === 0) this.#before.copy(position);
    this.#isKnown = true;
    const raw = this.#raw
      .subVectors(position, this.#before)
      .divideScalar(Math.max(stepS, 0.001))
      .clampLength(0, Math.max(2, 1.5 * speedMs + 2));
    this.lerp(raw, Math.min(1, 6 * stepS));
    this.#before.copy(position);
  }
}
