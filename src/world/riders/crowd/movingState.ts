import type { CrowdState } from "./records";

/**
 * State of somebody in a crowd that changes in place. In plain fields, each new number would be garbage, in every frame
 * for everybody.
 */
export class MovingState implements CrowdState {
  /** Holds x, y, z, heading and speed, in this order. */
  readonly numbers = new Float64Array(5);

  get x(): number {
    return this.numbers[0];
  }
  set x(value: number) {
    this.numbers[0] = value;
  }
  get y(): number {
    return this.numbers[1];
  }
  set y(value: number) {
    this.numbers[1] = value;
  }
  get z(): number {
    return this.numbers[2];
  }
  set z(value: number) {
    this.numbers[2] = value;
  }
  get dirRad(): number {
    return this.numbers[3];
  }
  set dirRad(value: number) {
    this.numbers[3] = value;
  }
  get speed(): number {
    return this.numbers[4];
  }
  set speed(value: number) {
    this.numbers[4] = value;
  }

  /** Takes over another state. If that lacks a height, the last height stays. */
  follow(state: CrowdState): void {
    if (state instanceof MovingState) {
      for (let i = 0; i < this.numbers.length; i++) this.numbers[i] = state.numbers[i];
      return;
    }
    this.x = state.x;
    this.y = state.y ?? this.y;
    this.z = state.z;
    this.dirRad = state.dirRad;
    this.speed = state.speed;
  }
}
