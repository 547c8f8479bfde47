/**
 * Follows a target that moves at a known speed. Critically damped, so it never swings to and fro. Exact for steps of
 * any length.
 */
export class Spring {
  value = 0;
  velocity = 0;

  set(value: number, velocity = 0): void {
    this.value = value;
    this.velocity = velocity;
  }

  follow(target: number, targetVelocity: number, stiffness: number, dt: number): number {
    const offset = this.value - (target - targetVelocity * dt);
    const speed = this.velocity - targetVelocity;
    const decay = Math.exp(-stiffness * dt);
    const pull = speed + stiffness * offset;
    this.value = target + (offset + pull * dt) * decay;
    this.velocity = targetVelocity + (speed - stiffness * pull * dt) * decay;
    return this.value;
  }
}

/** Share of the way to a target after a time. */
export const eased = (dt: number, perS: number): number => 1 - Math.exp(-perS * dt);

export const wrapAngle = (rad: number): number => rad - 2 * Math.PI * Math.round(rad / (2 * Math.PI));

/** A view direction that knows how fast the road turns, so that it neither lags in bends nor trembles. */
export class YawSpring {
  readonly #spring = new Spring();
  #turnRate = 0;
  #lastBase = 0;
  #isOn = false;

  get velocity(): number {
    return this.#spring.velocity;
  }

  release(): void {
    this.#isOn = false;
  }

  steer(base: number, offset: number, stiffness: number, dt: number): number {
    const spring = this.#spring;
    if (!this.#isOn) {
      this.#isOn = true;
      this.#turnRate = 0;
      this.#lastBase = base;
      spring.set(base + offset);
      return spring.value;
    }
    if (dt > 0) this.#turnRate += (wrapAngle(base - this.#lastBase) / dt - this.#turnRate) * eased(dt, 4);
    this.#lastBase = base;
    const target = spring.value + wrapAngle(base + offset - spring.value);
    return spring.follow(target, this.#turnRate, stiffness, dt);
  }
}
