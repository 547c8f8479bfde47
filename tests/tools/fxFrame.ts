import type { FxFrameState, RiderSnapshots } from "../../src/world/records";

/** A frame of a ride in which nothing happens. */
export const plainFxFrame = (riders: RiderSnapshots): FxFrameState => ({
  time: 0,
  dt: 0.1,
  phase: "ride",
  selfId: "self",
  riders,
  mainM: 0,
  exitM: null,
  standing: false,
  countdown: 0,
  rideT: 0,
  powerW: 200,
  cadenceRpm: 90,
  draft: 0,
  gear: 3,
  rings: 0,
  charges: 0,
  boostActive: false,
  lap: 1,
  laps: 1,
  ghostS: null,
  finish: null,
  volume: 1,
  wet: 0,
  snow: 0,
});
