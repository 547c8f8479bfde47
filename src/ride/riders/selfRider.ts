import type { RiderSnapshot, RiderSource } from "../../world/records";

/**
 * Every rider's snapshot starts as this. With the same fields in the same order, and numbers in all of them, reading
 * them in each frame leaves no garbage.
 */
export function emptySnapshot(): RiderSnapshot {
  return {
    distM: 0,
    lateralM: 0,
    speedMs: 0,
    cadenceRpm: 0,
    powerW: 0,
    finished: false,
    visible: true,
    ghost: false,
    reverse: false,
    path: undefined,
    curveLeanRad: NaN,
    leanRad: 0,
    barRad: 0,
    crankRad: NaN,
    wheelRad: NaN,
    standing: undefined,
    drops: 0,
    tuck: 0,
    headRad: 0,
  };
}

/** The rider on the real bike. The ride writes the snapshot itself. */
export class SelfRider implements RiderSource {
  readonly id = "self";
  readonly kind = "self";
  readonly snapshot = emptySnapshot();

  constructor(readonly name: string) {}

  update(): RiderSnapshot {
    return this.snapshot;
  }
}
