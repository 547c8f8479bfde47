import { approach } from "../../core/easing";
import { clamp, finiteOr } from "../../core/numbers";
import { clampLateral, shoulderLimitM } from "./roadPlace";

type Direction = -1 | 1;

export interface SteerView {
  input: number;
  headingRad: number;
  leanRad: number;
  barRad: number;
  vyMs: number;
}

const stepS = 0.01;
const tapLastsS = 0.5;
const idleInput = 0.05;

/** Moves a rider across the road: by hand, towards a chosen fork, or gently by itself while nobody steers. */
export class SteerControl {
  lateralM = 0;
  vyMs = 0;
  accMs2 = 0;
  /** Angle between the rider's course and the road. */
  headingRad = 0;
  leanRad = 0;
  barRad = 0;
  /** The sideways speed asked for, as a share of what is possible, −1 to 1. */
  input = 0;
  readonly #held = { [-1]: new Set<string>(), 1: new Set<string>() };
  #userU = 0;
  #keyU = 0;
  #paddleU = 0;
  #tap = { dir: 0, leftS: 0 };
  /**
   * Move to the lateral position of a chosen fork. Armed once the rider has let go of the steering: from then on,
   * steering ends the move.
   */
  #aim: { lateralM: number; armed: boolean } | undefined;
  #soft: { lateralM: number; strength: number } | undefined;
  #idleS = 0;

  constructor(lateralM: number) {
    this.lateralM = lateralM;
  }

  get guiding(): boolean {
    return this.#aim !== undefined;
  }
  get assisting(): boolean {
    return this.#soft !== undefined;
  }
  get steering(): boolean {
    return Math.abs(this.#userU) > idleInput;
  }
  get idleS(): number {
    return this.#idleS;
  }

  /**
   * Takes a key or button that goes down or up; several may be held. Unless `allowTap` is false, even a short press
   * steers for half a second.
   */
  press(id: string, dir: Direction, down: boolean, allowTap = true): void {
    const held = this.#held[dir];
    if (!down) {
      held.delete(id);
      return;
    }
    if (allowTap && held.size === 0) this.#tap = { dir, leftS: tapLastsS };
    held.add(id);
  }

  keyInput(): -1 | 0 | 1 {
    const [left, right] = [this.#held[-1].size > 0, this.#held[1].size > 0];
    return left === right ? 0 : left ? -1 : 1;
  }

  guideTo(lateralM: number): void {
    this.#aim = { lateralM: clampLateral(lateralM), armed: false };
    this.#soft = undefined;
  }

  /**
   * Leads the rider gently to a lateral position; null ends that. Ignored while the rider steers or follows a chosen
   * fork.
   */
  assist(lateralM: number | null, strength = 0.4): void {
    if (lateralM === null || Number.isNaN(lateralM)) {
      this.#soft = undefined;
      return;
    }
    if (this.#aim || (Math.abs(this.input) > idleInput && this.#idleS === 0)) return;
    this.#soft = { lateralM: clampLateral(lateralM), strength: clamp(finiteOr(strength, 0), 0.05, 1) };
  }

  /** Moves the rider on by `passedS` seconds. `paddle` is −1 to 1. Returns the new lateral position. */
  update(passedS: number, speedMs: number, paddle = 0): number {
    const speed = Math.max(0, finiteOr(speedMs, 0));
    const pull = clamp(finiteOr(paddle, 0), -1, 1);
    for (let leftS = clamp(finiteOr(passedS, 0), 0, 0.5); leftS > 1e-9; leftS -= stepS)
      this.#step(Math.min(stepS, leftS), speed, pull);
    return this.lateralM;
  }

  view(): SteerView {
    const { input, headingRad, leanRad, barRad, vyMs } = this;
    return { input, headingRad, leanRad, barRad, vyMs };
  }

  /** Drops all input at the end of a ride. Bike and rider then straighten up by themselves. */
  letGo(): void {
    this.#forgetInputs();
    this.input = 0;
    this.#aim = this.#soft = undefined;
  }

  /** Drops all input for a pause and stops every sideways movement at once. */
  release(): void {
    this.#forgetInputs();
    this.vyMs = this.accMs2 = this.headingRad = this.leanRad = this.barRad = this.input = this.#idleS = 0;
    this.#soft = undefined;
  }

  #forgetInputs(): void {
    this.#held[-1].clear();
    this.#held[1].clear();
    this.#tap = { dir: 0, leftS: 0 };
    this.#userU = this.#keyU = this.#paddleU = 0;
  }

  #step(h: number, speed: number, paddle: number): void {
    this.#takeInputs(h, paddle);
    if (speed <= 0.05) {
      this.vyMs = this.accMs2 = this.headingRad = 0;
      this.input = this.#userU;
      this.#settle(h, 0, 0);
      return;
    }
    // Nobody crosses the road at more than 2.2 m/s, or at an angle of more than 0.6 rad (34°).
    const most = Math.min(2.2, speed * Math.sin(0.6));
    const wanted = this.#withRoom(this.#wantedMs(most));
    this.input = most > 0 ? wanted / most : 0;
    this.#move(h, wanted, most);
    const { accMs2 } = this;
    this.headingRad = Math.asin(clamp(this.vyMs / speed, -1, 1));
    const lean = clamp(-Math.atan(accMs2 / 9.81), -0.35, 0.35);
    const bar = clamp(
      Math.atan(accMs2 / (speed * Math.max(0.5, Math.cos(this.headingRad)) * Math.max(1, speed))),
      -0.5,
      0.5,
    );
    this.#settle(h, lean, bar);
  }

  #takeInputs(h: number, paddle: number): void {
    this.#tap.leftS = Math.max(0, this.#tap.leftS - h);
    const isHeld = this.#held[-1].size + this.#held[1].size > 0;
    const target = isHeld ? this.keyInput() : this.#tap.leftS > 0 ? this.#tap.dir : 0;
    const most = h / (target !== 0 && target * this.#keyU >= 0 ? 0.15 : 0.06);
    this.#keyU += clamp(target - this.#keyU, -most, most);
    this.#paddleU = approach(this.#paddleU, paddle, h, 0.05);
    this.#userU = clamp(this.#keyU + this.#paddleU, -1, 1);
    if (this.steering) {
      this.#idleS = 0;
      this.#soft = undefined;
    } else {
      this.#idleS += h;
    }
  }

  /** The sideways speed that somebody asks for: the rider, the chosen fork, or the assist. */
  #wantedMs(most: number): number {
    const byHand = this.#userU * most;
    if (this.#aim) {
      if (!this.steering) this.#aim.armed = true;
      else if (this.#aim.armed) this.#aim = undefined;
    }
    if (this.#aim) {
      const off = this.#aim.lateralM - this.lateralM;
      if (this.#hasArrived(off)) this.#aim = undefined;
      return clamp(1.4 * off, -0.6 * most, 0.6 * most);
    }
    if (this.#soft) {
      const off = this.#soft.lateralM - this.lateralM;
      const cap = this.#soft.strength * most;
      if (this.#hasArrived(off)) this.#soft = undefined;
      return clamp(1.2 * off, -cap, cap);
    }
    return byHand;
  }

  #hasArrived(offM: number): boolean {
    return Math.abs(offM) <= 0.05 && Math.abs(this.vyMs) < 0.1;
  }

  #roomM(direction: number): number {
    return direction >= 0 ? shoulderLimitM - this.lateralM : shoulderLimitM + this.lateralM;
  }

  /** Limits the sideways speed so that the rider can still stop before the shoulder's edge. */
  #withRoom(wanted: number): number {
    const cap = Math.sqrt(5.6 * Math.max(0, this.#roomM(wanted) - 0.02));
    return clamp(wanted, -cap, cap);
  }

  #move(h: number, wanted: number, most: number): void {
    const accel = (wanted - this.vyMs) / 0.16;
    const isBraking = accel * this.vyMs < 0 && Math.abs(wanted) < Math.abs(this.vyMs);
    const limit = isBraking ? 8 : 3;
    this.accMs2 = approach(this.accMs2, clamp(accel, -limit, limit), h, 0.04);
    const free = this.vyMs + this.accMs2 * h;
    const cap = Math.min(most, Math.sqrt(8 * Math.max(0, this.#roomM(free))));
    this.vyMs = clamp(free, -cap, cap);
    if (this.vyMs !== free) this.accMs2 = 0;
    const next = this.lateralM + this.vyMs * h;
    this.lateralM = clampLateral(next);
    if (this.lateralM !== next) this.vyMs = 0;
  }

  #settle(h: number, lean: number, bar: number): void {
    this.leanRad = approach(this.leanRad, lean, h, 0.06);
    this.barRad = approach(this.barRad, bar, h, 0.06);
  }
}
