import type { RiderSnapshot, RiderSource } from "../../world/records";

export function emptySnapshot(): RiderSnapshot {
  return { distM: 0, lateralM: 0, speedMs: 0, cadenceRpm: 0, powerW: 0, finished: false, visible: true };
}

/** The one on the real bike. The ride writes the snapshot itself. */
export class SelfRider implements RiderSource {
  readonly id = "self";
  readonly kind = "self";
  readonly snapshot = emptySnapshot();

  constructor(readonly name: string) {}

  update(): RiderSnapshot { return this.snapshot; }
}
