import { Vector3 } from "three";

/**
 * Where a rider's body meets the bike, in the bike's space. `hoods`, `drops` and `tuck` are places of the left wrist.
 */
export interface BikeFit {
  bb: Vector3;
  crank: number;
  pedalX: number;
  hip: Vector3;
  sit: Vector3;
  stand: Vector3;
  hoods: Vector3;
  drops: Vector3;
  tuck: Vector3;
}

/** Fits a rider to the classic bike: a new record, or the given one again. */
export function resetBikeFit(fit?: BikeFit): BikeFit {
  return Object.assign(fit ?? {}, {
    bb: new Vector3(0, 0.275, -0.08),
    crank: 0.17,
    pedalX: 0.12,
    hip: new Vector3(0, 1.07, -0.25),
    sit: new Vector3(0, 0.97, -0.25),
    stand: new Vector3(0, 1.17, -0.05),
    hoods: new Vector3(0.2, 0.95, 0.455),
    drops: new Vector3(0.2, 0.8, 0.475),
    tuck: new Vector3(0.13, 0.91, 0.42),
  });
}
