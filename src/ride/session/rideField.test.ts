import { expect, it } from "vitest";
import { routeEntryById, routePathFor } from "../../world/routes/catalog";
import { botLooks } from "../../world/riders/looks";
import { emptySnapshot, SelfRider } from "../riders/selfRider";
import { RideField, type Guest } from "./rideField";

it("tells of friends who pass and are passed, but not of one who comes round from half a lap away", () => {
  const route = routePathFor(routeEntryById("domrunde")!);
  const field = new RideField({ addRider() {}, removeRider() {} } as unknown as ConstructorParameters<typeof RideField>[0], route, 1);
  const self = new SelfRider("Ada");
  const ben: Guest = { id: "net:b", kind: "remote", name: "Ben", snapshot: { ...emptySnapshot(), visible: true } };
  for (const rider of [self, ben]) field.join({ rider, look: botLooks[0] });
  const told = (aheadM: number, timeS: number) => {
    self.snapshot.distM = 1000;
    ben.snapshot.distM = route.wrap(1000 + aheadM);
    return field.ride(0.05, timeS, 1000).map(({ type, name }) => `${type} ${name}`);
  };
  expect(told(-2, 10)).toEqual([]);
  expect(told(1, 11)).toEqual([]);
  expect(told(2, 12)).toEqual(["overtaken Ben"]);
  expect(told(-2, 30)).toEqual(["overtake Ben"]);
  const halfM = route.length / 2;
  expect([told(-halfM + 10, 50), told(-halfM - 10, 51), told(-60, 70), told(60, 90), told(10, 91)].flat()).toEqual([]);
});
