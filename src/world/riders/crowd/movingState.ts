import type { CrowdState } from "./records";

/** Changes in place. As plain fields, each new number would be garbage, in every frame for everybody. */
export class MovingState implements CrowdState {
  /** In the order below. */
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

  /** Whatever lacks a height keeps the last one. */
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
