import { expect, it } from "vitest";
import type { RideRecord } from "../../training/records";
import type { GhostRider } from "../riders/ghostRider";
import { ghostTimeAt } from "../riders/ghostTimes";
import { ghostRiders } from "./companions";

it.each([
  ["in the middle of a second", 1004, 101],
  ["with its last full second", 1000, 100.6],
  ["not at all", 1030, null],
])("lets a best ride that reached the line %s do the same as a ghost", (_, totalM, timeS) => {
  const samples = Array.from({ length: 100 }, (_, s) => ({
    s,
    distanceM: 10 * (s + 1),
    speedMs: 10,
    cadenceRpm: 85,
    powerW: 200,
  }));
  const [{ rider }] = ghostRiders({ samples } as unknown as RideRecord, totalM);
  const reachedS = ghostTimeAt((rider as GhostRider).samples, totalM);
  expect(reachedS && Math.round(reachedS * 10) / 10).toBe(timeS);
});
