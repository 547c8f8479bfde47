import { expect, it } from "vitest";
import { routeEntryById, routePathFor } from "../../world/routes/catalog";
import { botLooks } from "../../world/riders/looks";
import { emptySnapshot, SelfRider } from "../riders/selfRider";
import { RideField, type Guest } from "./rideField";

const route = routePathFor(routeEntryById("domrunde")!);

function withBen() {
  const field = new RideField(
    { addRider() {}, removeRider() {} } as unknown as ConstructorParameters<typeof RideField>[0],
    route,
    1,
  );
  const self = new SelfRider("Ada");
  const ben: Guest = { id: "net:b", kind: "remote", name: "Ben", snapshot: { ...emptySnapshot(), visible: true } };
  for (const rider of [self, ben]) field.join({ rider, look: botLooks[0] });
  return { field, self, ben };
}

it("tells of friends who pass and are passed, but not of one who comes round from half a lap away", () => {
  const { field, self, ben } = withBen();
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

it("ends the slipstream of who stands behind the line", () => {
  const { field, self, ben } = withBen();
  Object.assign(ben.snapshot, { distM: 1002, speedMs: 10 });
  self.snapshot.speedMs = 10;
  for (let i = 0; i < 50; i++) field.ride(0.1, i / 10, 1000);
  expect(field.draft.factor).toBeCloseTo(1, 1);
  self.snapshot.speedMs = 0;
  for (let i = 0; i < 50; i++) field.rollOut(0.1, 5 + i / 10, 1000);
  expect(field.draft.factor).toBeCloseTo(0, 2);
});
