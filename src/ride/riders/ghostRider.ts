import type { RiderSnapshot, RiderSource } from "../../world/records";
import { ghostStateAt, type GhostSample } from "./ghostTimes";

/** Rides the best ride once more. */
export class GhostRider implements RiderSource {
  readonly id = "ghost";
  readonly kind = "ghost";
  readonly snapshot: RiderSnapshot;

  constructor(readonly name: string, readonly samples: readonly GhostSample[], private readonly totalM: number, lateralM = 1) {
    this.snapshot = { distM: 0, lateralM, speedMs: 0, cadenceRpm: 0, powerW: 0, finished: false, visible: samples.length > 0, ghost: true };
  }

  update(_stepS: number, rideTimeS: number): RiderSnapshot {
    const { distM, speedMs, cadenceRpm, powerW } = ghostStateAt(this.samples, rideTimeS);
    return Object.assign(this.snapshot, { distM: Math.min(this.totalM, distM), speedMs, cadenceRpm, powerW, finished: distM >= this.totalM - 0.5 });
  }
}
