import { clamp } from "../../core/numbers";
import type { RiderSnapshot } from "../../world/records";

/** What the pack asks of a computer rider for one frame. */
export interface BotCommand {
  /** Wanted speed; infinite lets it ride at its own power. */
  vDes: number;
  aimLat: number;
  /** Lowest and highest place across the road that the riders alongside leave free. */
  latLo: number;
  latHi: number;
  /** Furthest distance that it may reach in this frame, behind the wheel in front. */
  blockM: number;
  blockV: number;
  /** Whether it has to get out of somebody's way quickly. */
  urgent: boolean;
}

// Computer riders keep to the right half of the road.
export const innerLateralM = 0.5;
export const outerLateralM = 3.9;
export const homeLateral = (lane: -1 | 1): number => 2 + 1.3 * lane;
export const clampToLane = (lateralM: number): number => clamp(lateralM, innerLateralM, outerLateralM);

/** Moves a computer rider across the road, unhurried and with a slight weave. */
export class BotSteering {
  lateralM = 0;
  #vMs = 0;
  #shownAccel = 0;

  constructor(
    private readonly homeM: number,
    private readonly seed: number,
  ) {
    this.lateralM = homeM;
  }

  update(
    { stepS, timeS }: Readonly<{ stepS: number; timeS: number }>,
    snap: RiderSnapshot,
    command: BotCommand | undefined,
  ): void {
    const { speedMs } = snap;
    const target = clampToLane(command ? command.aimLat : this.homeM);
    const mostMs = Math.min(command?.urgent ? 2.2 : 1.4, 0.3 + 0.18 * speedMs);
    const mostMs2 = command?.urgent ? 3.5 : 1.8;
    const wanted = clamp(1.2 * (target - this.lateralM), -mostMs, mostMs);
    let accel = clamp((wanted - this.#vMs) / 0.4, -mostMs2, mostMs2);
    this.#vMs += accel * stepS;
    const free = this.lateralM + this.#vMs * stepS;
    let next = free;
    // Never steers into the rider alongside, and isn't pushed away by a bound that was passed already.
    if (command && free > this.lateralM && free > command.latHi) next = Math.max(this.lateralM, command.latHi);
    if (command && free < this.lateralM && free < command.latLo) next = Math.min(this.lateralM, command.latLo);
    next = clampToLane(next);
    if (next !== free) accel = this.#vMs = 0;
    this.lateralM = next;

    const isRolling = speedMs > 1;
    this.#shownAccel += ((isRolling ? accel : 0) - this.#shownAccel) * Math.min(1, stepS / 0.15);
    snap.leanRad = clamp(-Math.atan(this.#shownAccel / 9.81), -0.35, 0.35);
    snap.barRad = isRolling ? clamp(Math.atan((0.99 * this.#shownAccel) / Math.max(speedMs ** 2, 4)), -0.25, 0.25) : 0;
    snap.lateralM = this.lateralM + 0.035 * Math.sin(0.5 * timeS + this.seed);
  }
}
