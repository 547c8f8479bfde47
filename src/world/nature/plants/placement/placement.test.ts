import { expect, it } from "vitest";
import type { WorldLayout } from "../../../records";
import { clearSteepRock } from "./bareRock";
import { fellCrowded, gatherGroves, keepPlantedPoplars } from "./groves";
import { dropNearLandmarks, inTriangle } from "./landmarkViews";
import { clearRaceGrounds } from "./raceGrounds";
import { fitRocksToGround } from "./rocksOnGround";
import { furnishShores } from "./shores";
import { splitByModel } from "./splitByModel";

const rock = (x: number, scale = 1) => [x, 0, 1, 0, scale, 0.5];

it.each([
  { ground: "level", levels: [0, 0, 0], slope: 0, y: -0.3 },
  { ground: "a coarse level that lies a little lower", levels: [0, 0, -0.66], slope: 0, y: -0.96 },
  { ground: "a coarse level that lies much lower", levels: [0, 0, -0.67], slope: 0, y: undefined },
  { ground: "a slope", levels: [0, 0, 0], slope: 1, y: -1.405 },
  { ground: "a cliff", levels: [0, 0, 0], slope: 3, y: undefined },
])("a rock on $ground", ({ levels, slope, y }) => {
  const heightAt = (x: number) => slope * (x - 1);
  const kept = fitRocksToGround(Float32Array.from(rock(1)), 1.3, heightAt, (x, _, step) => heightAt(x) + levels[[4, 8, 16].indexOf(step)]);
  expect(kept.length > 0 ? kept[1] : undefined).toEqual(y === undefined ? undefined : expect.closeTo(y, 3));
});

it("leaves dry cliffs bare, and what would hang above the coarse ground of the distance", () => {
  const items = Float32Array.from([...rock(1), ...rock(40), ...rock(80)]);
  const heightAt = (x: number) => x > 30 && x < 50 ? 0.6 * x : 0;
  const kept = clearSteepRock(items, heightAt, (x, _, step) => x > 60 && step === 16 ? -2 : heightAt(x));
  expect([...kept]).toEqual([...Float32Array.from(rock(1))]);
  expect(clearSteepRock(kept, () => 0, () => 0)).toBe(kept);
});

it("lets no vines grow where a race has its crowd", () => {
  const world = { route: { length: 380, loop: true, ds: 2 }, grid: { dRoadAt: (_: number, z: number) => z }, field: { nearestIdx: (x: number) => x / 2 } } as unknown as WorldLayout;
  const vines = ([x, z]: readonly [number, number]) => [x, 0, z, 0, 1, 0.5];
  const [behindCrowd, beyond, alongRoad] = [[370, 12], [370, 40], [200, 12]] as const;
  expect([...clearRaceGrounds(Float32Array.from([behindCrowd, beyond, alongRoad].flatMap(vines)), world)]).toEqual([...Float32Array.from([beyond, alongRoad].flatMap(vines))]);
});

it("draws models by their weight, and smaller ones where a tree would reach onto the road", () => {
  const items = Float32Array.from(Array.from({ length: 2000 }, (_, i) => rock(3 * i)).flat());
  const models = [{ radius: 4, weight: 3, size: 1 }, { radius: 1, weight: 1, size: 0.5 }];
  const counts = (roadM: number) => splitByModel(items, models, 7, () => roadM).map(({ length }) => length / 6);
  const [many, few] = counts(100);
  expect([many + few, many / 2000]).toEqual([2000, expect.closeTo(0.75, 1)]);
  expect([counts(9), counts(5.5)]).toEqual([[0, 2000], [0, 0]]);
  expect(splitByModel(items, models, 7, () => 9)[1][4]).toBe(0.5);
  const [shared, ...others] = splitByModel(items, models.map((model) => ({ ...model, list: 0 })), 7, () => 100);
  expect([shared.length / 6, others]).toEqual([2000, []]);
});

it("fells what would hide a landmark, and only that", () => {
  const [xs, zs] = [[0, 100, 50], [0, 0, 60]];
  const view = { xs, zs, box: { minX: 0, maxX: 100, minZ: 0, maxZ: 60 } };
  expect([[50, 10], [0, 0], [5, 40]].map(([x, z]) => inTriangle(x, z, xs, zs))).toEqual([true, true, false]);
  const items = Float32Array.from([...rock(50), ...rock(120)]);
  expect([...dropNearLandmarks(items, [view], 0, 0)]).toEqual([...Float32Array.from(rock(120))]);
  expect(dropNearLandmarks(items, [view], 3, 0)).toBe(items);
});

it("gathers trees of one kind, and leaves each in its place", () => {
  const kindAt = (i: number) => (["pine", "broadleaf"] as const)[i % 10 < 3 ? 0 : 1];
  const places = Array.from({ length: 6400 }, (_, i) => [8 * (i % 80), 0, 8 * Math.floor(i / 80), 0, 1, 0.5]);
  const of = (kind: string) => Float32Array.from(places.filter((_, i) => kindAt(i) === kind).flat());
  const scattered = { pine: of("pine"), broadleaf: of("broadleaf"), poplar: new Float32Array() };
  const groves = gatherGroves(scattered, 7);
  const standing = Object.entries(groves).flatMap(([kind, items]) => Array.from({ length: items.length / 6 }, (_, i) => [`${items[6 * i]} ${items[6 * i + 2]}`, kind] as const));
  const kinds = new Map(standing);
  expect([standing.length, kinds.size]).toEqual([places.length, places.length]);
  const alike = places.filter(([x, , z]) => kinds.get(`${x} ${z}`) === kinds.get(`${x + 8} ${z}`)).length / places.length;
  expect(alike).toBeGreaterThan(0.75);
  expect(groves.pine.length / scattered.pine.length).toBeCloseTo(1, 0);
  expect(gatherGroves({ ...scattered, broadleaf: new Float32Array() }, 7).pine).toBe(scattered.pine);
});

it("leaves poplars where somebody planted them, and no tree within a larger one", () => {
  const none = new Float32Array();
  const scattered = { pine: none, broadleaf: Float32Array.from([...rock(0), ...rock(9)]), poplar: Float32Array.from([...rock(2, 0.9), ...rock(30), ...rock(60)]) };
  const placesOf = (items: Float32Array) => [...items].filter((_, i) => i % 6 === 0);
  const { broadleaf, poplar } = fellCrowded(keepPlantedPoplars(scattered, (x) => x < 40));
  expect([placesOf(broadleaf), placesOf(poplar)]).toEqual([[0, 9, 60], [30]]);
});

it("lets reeds stand in shallow water only, on its bed, and keeps the rocks that lie elsewhere", () => {
  // The shore lies at x = 0, and land gives reeds on both of its sides.
  const bed = (x: number) => -0.1 * x;
  const reeds = Float32Array.from([-8, -4, 0, 4, 20].flatMap((x) => [x, -0.2, 3 * x, 0, 1, 0.5]));
  const { reed, rock: rocks } = furnishShores(reeds, Float32Array.from(rock(40)), bed);
  const places = Array.from({ length: reed.length / 6 }, (_, i) => reed.subarray(6 * i, 6 * i + 2));
  expect(places.length).toBeGreaterThan(10);
  expect(places.filter(([x, y]) => x < -1.2 || x > 6.5 || Math.abs(y - bed(x) + 0.05) > 0.001)).toEqual([]);
  expect(rocks[0]).toBe(40);
  expect(rocks.length).toBeGreaterThan(6);
});
