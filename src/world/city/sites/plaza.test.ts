import { expect, it } from "vitest";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { routeEntryById } from "../../routes/catalog";
import {
  clearOfEggSpots,
  onCathedralPlatform,
  plazaFrame,
  plazaHeightAt,
  plazaKeepouts,
  plazaLevel,
  plazaPaving,
  plazaToWorld,
  worldToPlaza,
} from "./plaza";

const city = buildWorldLayout(routeEntryById("domrunde")!);
const frame = plazaFrame(city)!;
const { lat } = frame;

it("the cathedral stands on a platform above its square", () => {
  expect([frame.y, plazaLevel(city)!]).toEqual([47.52, 48.42].map((level) => expect.closeTo(level, 1)));
  expect(worldToPlaza(frame, ...plazaToWorld(frame, -30, 70))).toEqual([expect.closeTo(-30), expect.closeTo(70)]);
});

it.each([
  { place: "on the platform", along: 0, across: lat, rise: 0.9 },
  { place: "at its edge", along: 0, across: lat - 64, rise: 0.9 },
  { place: "1 m up the front steps", along: 0, across: lat - 65.7, rise: 0.45 },
  { place: "on the edge of the first step", along: 0, across: lat - 66.7, rise: 0.15 },
  { place: "before the steps", along: 0, across: lat - 66.8, rise: 0 },
  { place: "up the west steps", along: -104.1, across: lat, rise: 0.9 },
  { place: "beside the west steps", along: -106, across: lat + 55, rise: 0 },
  { place: "where the platform's corner is cut off", along: -103, across: lat - 63, rise: 0 },
  { place: "in the brick museum", along: -160, across: 120, rise: 0 },
  { place: "in the concrete museum", along: -317, across: 129, rise: undefined },
  { place: "behind the deep part", along: 0, across: 176.1, rise: undefined },
  { place: "behind the west part", along: -150, across: 151, rise: undefined },
  { place: "on the road", along: 0, across: 0, rise: undefined },
])("somebody stands $place: $rise m above the square", ({ along, across, rise }) => {
  const height = plazaHeightAt(city, ...plazaToWorld(frame, along, across));
  expect(height).toEqual(rise === undefined ? undefined : expect.closeTo(frame.y + rise, 6));
});

it("museums and churches keep houses off, paving and hidden scenes keep other things off", () => {
  expect(plazaKeepouts(city).map(({ r, ohneHaeuser }) => [r, ohneHaeuser])).toEqual([
    [50, true],
    [58, false],
    [52, true],
    [46, false],
    [9, true],
  ]);
  expect([
    clearOfEggSpots(frame, 7780 - frame.at, 24 + 6.9, 1),
    clearOfEggSpots(frame, 7780 - frame.at, 24 + 7.1, 1),
  ]).toEqual([false, true]);
  const paving = plazaPaving(city);
  for (const [along, across] of [
    [-215, 8],
    [92, 176],
    [-110, 150],
    [-104, 176],
    [0, 90],
  ]) {
    const [x, z] = plazaToWorld(frame, along, across);
    expect(paving.some((circle) => Math.hypot(circle.x - x, circle.z - z) <= circle.r)).toBe(true);
  }
  expect(onCathedralPlatform(frame, -103, lat - 63)).toBe(false);
});

it("a world without a cathedral has no square", () => {
  const country = buildWorldLayout(routeEntryById("rebenhang")!);
  expect([
    plazaFrame(country),
    plazaLevel(country),
    plazaHeightAt(country, 0, 0),
    plazaKeepouts(country),
    plazaPaving(country),
  ]).toEqual([null, undefined, undefined, [], []]);
});
