import type { RiderFigure } from "../../records";
import type { BikeCacheStats } from "../../riders/bikes/cache/bikeBuildCache";
import { bikeLevelFor, bikeLevels } from "../../riders/bikes/cache/bikeLevels";

/** What decides how finely somebody's bike is drawn. */
export interface BikeRider {
  readonly figure: RiderFigure;
  readonly kind: string;
  /**
   * As far away as the bike looks: metres to a camera that sees 60° from top to bottom, fewer through one that brings
   * things closer. Infinite while hidden.
   */
  readonly awayM: number;
  /** Whether the bike is one of the few that may be drawn in full detail. */
  isFine: boolean;
}

const shadowM = 30;

/** Draws the nearest bikes finely and the others plainly. */
export class BikeRanks {
  /** Kept in order of distance from frame to frame, so that there is hardly anything to move. */
  readonly #riders: BikeRider[] = [];
  #longestSwitchMs = 0;

  add(rider: BikeRider): void {
    this.#riders.push(rider);
  }

  remove(rider: BikeRider): void {
    this.#riders.splice(this.#riders.indexOf(rider), 1);
  }

  choose({ figure, awayM, isFine }: BikeRider): void {
    const { bikeLevel } = figure;
    if (!bikeLevel) return;
    const wanted = bikeLevelFor(awayM, bikeLevel, isFine);
    if (wanted === bikeLevel) return;
    const startMs = performance.now();
    if (figure.setBikeLevel?.(wanted))
      this.#longestSwitchMs = Math.max(this.#longestSwitchMs, performance.now() - startMs);
  }

  /**
   * Lets the nearest bikes, at most `mostFine`, be drawn finely from the next frame on. Call it after all have moved.
   */
  rank(mostFine: number, hasShadows: boolean): void {
    const riders = this.#riders;
    for (let i = 1; i < riders.length; i++) {
      const rider = riders[i];
      const weight = weightOf(rider);
      let place = i;
      for (; place > 0 && weightOf(riders[place - 1]) > weight; place--) riders[place] = riders[place - 1];
      riders[place] = rider;
    }
    let left = mostFine;
    for (const rider of riders) {
      rider.isFine = left > 0 && weightOf(rider) < Infinity;
      if (rider.isFine) left--;
      rider.figure.setBikeShadow?.(hasShadows && rider.isFine && rider.awayM < shadowM);
    }
  }

  /** One line about all bikes, for developers. */
  line({ templates, queued, maxSliceMs, maxStepMs, maxSyncMs }: Readonly<BikeCacheStats>): string {
    const [medium, low, far] = bikeLevels.map(
      (level) => this.#riders.filter(({ figure, awayM }) => awayM < Infinity && figure.bikeLevel === level).length,
    );
    return `bikes m${medium} l${low} f${far}  tpl ${templates} q${queued}  slice ${maxSliceMs.toFixed(1)} step ${maxStepMs.toFixed(1)} sync ${maxSyncMs.toFixed(0)} switch ${this.#longestSwitchMs.toFixed(2)} ms`;
  }
}

/**
 * Distance by which bikes are ranked. A bike that is drawn finely stays so for a little longer. Ghosts and bikes that
 * have no levels don't count.
 */
function weightOf({ figure: { bikeLevel }, kind, awayM }: BikeRider): number {
  return kind === "ghost" || !bikeLevel ? Infinity : awayM * (bikeLevel === "medium" ? 0.85 : 1);
}
