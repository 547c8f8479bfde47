import { expect, it } from "vitest";
import { cityEggSoundSpots } from "../../world/city/sites/eggs";
import { buildWorldLayout } from "../../world/landscape/worldLayout";
import { routeEntryById } from "../../world/routes/catalog";
import { ApproachGate, bellDistanceGain, hourStrike, pealStrokes } from "./cathedral";
import { partyCutoff, placeGain, placeKinds, placePosition, PlaceTrigger } from "./places";

it("strikes the real hour once, twelve times at noon and midnight", () => {
  const at = (hours: number, minutes = 0) => hourStrike(new Date(2026, 4, 3, hours, minutes, 10));
  expect([at(15).count, at(0).count, at(12).count, at(15, 1).count]).toEqual([3, 12, 12, 0]);
  expect(at(15).key).not.toBe(at(16).key);
});

it("carries bells far, and lets them peal once for each approach", () => {
  expect([200, 1600, 3000, NaN].map((m) => Number((2 * bellDistanceGain(m)).toFixed(2)))).toEqual([2, 0.9, 0.44, 0.44]);
  const gate = new ApproachGate(320, 900);
  expect([1000, 319, 600, 300, 901, 319, NaN].map((m) => gate.update(m))).toEqual([
    false,
    true,
    false,
    false,
    false,
    true,
    false,
  ]);
  const strokes = pealStrokes(3);
  expect(Math.max(...strokes.map(({ atS }) => atS))).toBeLessThan(24);
  expect(Math.max(...strokes.map(({ gain }) => gain))).toBeLessThanOrEqual(0.75);
});

it("notices a rider at a place, and not again too soon", () => {
  const pigeons = new PlaceTrigger("tauben");
  const steps: [number, number][] = [
    [22, 0],
    [20, 1],
    [10, 2],
    [30, 3],
    [20, 40],
    [30, 41],
    [20, 50],
  ];
  expect(steps.map(([m, atS]) => pigeons.update(m, 60, atS))).toEqual([false, true, false, false, false, false, true]);
  expect([19, 40, 60].map((m) => placeGain(m, 60))).toEqual([1, 0.5, 0]);
  expect(partyCutoff(1)).toBe(1580);
});

it("keeps a place where it was when it can't say where it is", () => {
  const place = { kind: "party", x: 1, z: 2, r: 60 } as const;
  expect(placePosition({ ...place, pos: () => ({ x: NaN, z: 0 }) }, 1)).toMatchObject({ x: 1, z: 2 });
  expect(
    placePosition(
      {
        ...place,
        pos: () => {
          throw new Error("sunk");
        },
      },
      1,
    ),
  ).toMatchObject({ x: 1, z: 2 });
});

it("greets riders from each of its places while they stay on the road", () => {
  const world = buildWorldLayout(routeEntryById("domrunde")!);
  const greeting = cityEggSoundSpots(world).filter(({ kind, x, z, r }) =>
    new PlaceTrigger(kind).update(world.index.nearest(x, z, r)!.d - (placeKinds[kind].edgeM ?? 0), r, 0),
  );
  expect(greeting.map(({ kind }) => kind)).toEqual(["karneval", "brauhaus", "musik", "tauben", "party"]);
});
