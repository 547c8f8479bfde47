import type { RideHudState } from "./hudState";
import { LapClock } from "./lapClock";
import { LiveHistory } from "./liveHistory";

const smoothedS = 3;

/** What the display remembers of a ride beyond the newest record. */
export class RideTrace {
  /** Calmer than the live value. */
  powerW = 0;
  lapS = 0;
  readonly #laps = new LapClock();

  constructor(readonly history = new LiveHistory()) {}

  take({ timeS, powerW, hr, lap }: RideHudState): void {
    this.lapS = this.#laps.update(lap, timeS);
    const closed = this.history.add(timeS, powerW, hr);
    const { power } = this.history;
    if (power.length === 0) this.powerW = powerW;
    else if (closed) {
      const known = power.last(smoothedS).filter((watts) => watts !== null);
      if (known.length > 0) this.powerW = Math.round(known.reduce((sum, watts) => sum + watts) / known.length);
    }
  }
}
