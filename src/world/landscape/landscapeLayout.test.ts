import { expect, it } from "vitest";
import { hillyLand, hillyLoop } from "../../../tests/tools/hillyWorld";
import type { CityRow, LandmarkSpec, LapShare, RouteEntry, VillageSpec } from "../records";
import { cityLook } from "../routes/themes";
import { LandscapeLayout } from "./landscapeLayout";
import { villageReachOf } from "../routes/villageReach";

const village: VillageSpec = { at: 0.1, side: 1, houses: 9, church: true };
const landmark = (kind: LandmarkSpec["kind"], at: number, offset: number): LandmarkSpec => ({
  kind,
  at,
  side: 1,
  offset,
});

/** A flat town of given rows. */
function city(rows: readonly (CityRow & LapShare)[], more: Partial<RouteEntry> = {}): LandscapeLayout {
  const route = hillyLoop({
    elevation: [
      [0, 50],
      [0.5, 50.5],
    ],
  });
  return new LandscapeLayout(
    hillyLand("lake", { look: cityLook, city: { sites: [], rows }, ...more }, { shape: cityLook.shape }, route),
  );
}
const row: CityRow & LapShare = { side: 1, front: 12, depth: 14, style: "block", from: 0, to: 0.2 };

it("a village keeps its houses apart, off the road and out of the castle", () => {
  const layout = new LandscapeLayout(
    hillyLand("hills", { villages: [{ ...village, houses: 30 }, village], landmarks: [landmark("castle", 0.1, 40)] }),
  );
  const houses = layout.houses(0);
  const castle = layout.landmarks()[0];
  expect(houses.length).toBeGreaterThan(20);
  expect(houses.map(({ kind }) => kind === "church")).toEqual(houses.map((_, n) => n === 0));
  for (const house of houses) {
    const half = Math.max(house.w, house.d) / 2;
    expect(layout.inp.grid.dRoadAt(house.x, house.z)).toBeGreaterThan(4.6 + half);
    expect(Math.hypot(house.x - castle.x, house.z - castle.z)).toBeGreaterThan(castle.r + half);
    const nearest = Math.min(
      ...houses.filter((other) => other !== house).map((other) => Math.hypot(other.x - house.x, other.z - house.z)),
    );
    expect(nearest).toBeGreaterThan(2 * half);
  }
  // The order in which villages are asked for changes nothing.
  expect(new LandscapeLayout(layout.inp).houses(1)).toEqual(layout.houses(1));
  expect(villageReachOf(village)).toBeCloseTo(207.6, 9);
  const middle = layout.inp.route.pointAt(1000);
  expect(layout.houses(1).every(({ x, z }) => Math.hypot(x - middle.x, z - middle.z) < 207.6)).toBe(true);
});

it("landmarks face the road, and a power line leaves out masts in its way", () => {
  const pond = hillyLoop().pointAt(1115);
  const inp = hillyLand(
    "hills",
    { landmarks: [landmark("tower", 0.5, 60), landmark("fountain", 0.25, 0), landmark("pylons", 0.1, 60)] },
    { ponds: [{ x: pond.x - pond.dirZ * 60, z: pond.z + pond.dirX * 60, r: 12, depth: 1 }] },
  );
  const layout = new LandscapeLayout(inp);
  const [tower, fountain, pylons] = layout.landmarks();
  const road = inp.route.pointAt(5000);
  expect(tower).toMatchObject({ at: expect.closeTo(5000, 6), lat: 60, r: 9, masts: [] });
  expect([tower.x + 60 * Math.sin(tower.yaw), tower.z + 60 * Math.cos(tower.yaw)]).toEqual([
    expect.closeTo(road.x, 6),
    expect.closeTo(road.z, 6),
  ]);
  const ahead = inp.route.pointAt(2500);
  expect([Math.sin(fountain.yaw), Math.cos(fountain.yaw)]).toEqual([
    expect.closeTo(ahead.dirX, 6),
    expect.closeTo(ahead.dirZ, 6),
  ]);
  expect(pylons.masts).toHaveLength(10);
  expect(layout.landmarksIn({ minX: tower.x, maxX: tower.x, minZ: tower.z, maxZ: tower.z })).toContain(0);
});

it("turbines stand in the open, boats on deep water", () => {
  const lake = { x: 600, z: 0, r: 300, depth: 8, level: 97 };
  const inp = hillyLand("coast", {}, { lakes: [lake] });
  const layout = new LandscapeLayout({
    ...inp,
    lakes: [{ ...lake, at: 0, boats: 5, sea: false }],
    windGroups: [
      { at: 3000, count: 6, side: 0, spread: 900 },
      { at: 3000, count: 2, side: 1, spread: 0 },
    ],
  });
  const mills = layout.windmills(0);
  expect(mills.length).toBeGreaterThan(2);
  for (const { x, z } of mills) expect(inp.grid.dRoadAt(x, z)).toBeGreaterThanOrEqual(120);
  expect(layout.windmills(1).every(({ x, z }) => Math.hypot(x, z) < 10_000 / 2 / Math.PI)).toBe(true);
  expect(layout.lakeBoats(0)).toHaveLength(5);
  for (const { x, y, z } of layout.lakeBoats(0)) expect([y, inp.field.heightAt(x, z) < 96]).toEqual([97, true]);
  expect(layout.legacyBoats()).toEqual([]);
});

it("a city's rows give sorted houses, except at a village, in a river or too far out", () => {
  const open = city([row]);
  const blocks = open.cityBlocks();
  expect(blocks.length).toBeGreaterThan(60);
  expect(blocks.map(({ at }) => at)).toEqual(blocks.map(({ at }) => at).sort((a, b) => a - b));
  expect(blocks.every(({ x, z }) => open.inp.grid.dRoadAt(x, z) > 12)).toBe(true);
  expect([open.cityBlocksIn(500, 1000), open.cityBlocksIn(1000, 500)]).toEqual([
    blocks.filter(({ at }) => at >= 500 && at < 1000),
    [],
  ]);
  expect(city([{ ...row, front: 61.4 }]).cityBlocks().length).toBeGreaterThan(50);
  expect(city([{ ...row, front: 61.6 }]).cityBlocks()).toEqual([]);
  const between = city([row], { villages: [village] }).cityBlocks();
  expect(between.filter(({ at }) => Math.abs(at - 1000) < 170)).toEqual([]);
  expect(between.length).toBeGreaterThan(30);
});

it("who stops building a city halfway leaves it to the next", () => {
  const all = city([row, { ...row, side: -1, style: "altstadt" }]).cityBlocks();
  const layout = city([row, { ...row, side: -1, style: "altstadt" }]);
  for (const _ of layout.cityBlockSteps()) break;
  const steps = layout.cityBlockSteps();
  steps.next();
  steps.return();
  expect(layout.cityBlocks()).toEqual(all);
  expect([...layout.cityBlockSteps()]).toEqual([]);
});

it("zones change the rules of their stretch, also across the start", () => {
  const zones = [
    { from: 0.9, to: 0.1, scatter: { forestCover: 0.9 } },
    { from: 0.4, to: 0.6, scatter: { rocks: 0.5 } },
  ];
  const layout = new LandscapeLayout(hillyLand("hills", { zones }));
  const { inp } = layout;
  const at = (share: number) => {
    const { x, z } = inp.route.pointAt(share * inp.route.length);
    return layout.rulesAt(x, z, 3, 4);
  };
  const { scatter } = inp.theme;
  expect([0.95, 0.05, 0.5, 0.25].map(at)).toEqual([
    { ...scatter, forestCover: 0.9 },
    { ...scatter, forestCover: 0.9 },
    { ...scatter, rocks: 0.5 },
    scatter,
  ]);
  expect(layout.rulesAt(9000, 9000, 3, 4)).toBe(scatter);
  // The border is frayed: both rules apply somewhere around it.
  const border = inp.route.pointAt(4000);
  expect(new Set(Array.from({ length: 50 }, (_, n) => layout.rulesAt(border.x, border.z, n, 0).rocks)).size).toBe(2);
});
