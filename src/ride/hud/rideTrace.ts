import type { RideHudState } from "./hudState";
import { LapClock } from "./lapClock";
import { LiveHistory } from "./liveHistory";

const smoothedS = 3;

/** What the display remembers of a ride beyond the newest record. */
export class RideTrace {
  /** Power averaged over three seconds. While the ride stands still, it is the live value. */
  powerW = 0;
  lapS = 0;
  readonly #laps = new LapClock();

  constructor(readonly history = new LiveHistory()) {}

  /**
   * Adds a new record. While the ride stands still, the power is shown all the same, but belongs to no second of the
   * ride.
   */
  take({ timeS, powerW, hr, lap }: RideHudState, isRiding = true): void {
    this.lapS = this.#laps.update(lap, timeS);
    if (!isRiding) {
      this.powerW = powerW;
      return;
    }
    const closed = this.history.add(timeS, powerW, hr);
    const { power } = this.history;
    if (power.length === 0) this.powerW = powerW;
    else if (closed) {
      const known = power.last(smoothedS).filter((watts) => watts !== null);
      if (known.length > 0) this.powerW = Math.round(known.reduce((sum, watts) => sum + watts) / known.length);
    }
  }
}
