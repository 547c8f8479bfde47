import type { RiderSnapshot, RiderSource } from "../../world/records";
import { emptySnapshot } from "./selfRider";
import { ghostStateAt, type GhostSample } from "./ghostTimes";

/** Rides the best ride once more. */
export class GhostRider implements RiderSource {
  readonly id = "ghost";
  readonly kind = "ghost";
  readonly snapshot: RiderSnapshot;

  constructor(
    readonly name: string,
    readonly samples: readonly GhostSample[],
    private readonly totalM: number,
    lateralM = 1,
  ) {
    this.snapshot = Object.assign(emptySnapshot(), { lateralM, visible: samples.length > 0, ghost: true });
  }

  update(_stepS: number, rideTimeS: number): RiderSnapshot {
    const snapshot = ghostStateAt(this.samples, rideTimeS, this.snapshot);
    snapshot.finished = snapshot.distM >= this.totalM - 0.5;
    snapshot.distM = Math.min(this.totalM, snapshot.distM);
    return snapshot;
  }
}
