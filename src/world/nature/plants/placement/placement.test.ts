import { expect, it } from "vitest";
import { whole } from "../../../../core/steps";
import { rowPlaces, vineRows } from "../../../landscape/cropRows";
import type { CropFields, WorldLayout } from "../../../records";
import {
  cropPlotAt,
  CropLattice,
  terraceBendEachM,
  terraceBendM,
  terraceCorners,
  terracePlotM,
  terraceSeed,
} from "../../../terrain/cropLattice";
import { clearSteepRock } from "./bareRock";
import { spreadBushes } from "./bushGroups";
import { fellCrowded, gatherGroves, keepPlantedPoplars } from "./groves";
import { dropNearLandmarks, inTriangle } from "./landmarkViews";
import { clearRaceGrounds } from "./raceGrounds";
import { fitRocksToGround } from "./rocksOnGround";
import { furnishShores } from "./shores";
import { splitByModel } from "./splitByModel";
import { dropLoneVines, finishVineRows } from "./vineRowEnds";

const rock = (x: number, scale = 1) => [x, 0, 1, 0, scale, 0.5];

it.each([
  { ground: "level", levels: [0, 0, 0], slope: 0, y: -0.3 },
  { ground: "a coarse level that lies a little lower", levels: [0, 0, -0.66], slope: 0, y: -0.96 },
  { ground: "a coarse level that lies much lower", levels: [0, 0, -0.67], slope: 0, y: undefined },
  { ground: "a slope", levels: [0, 0, 0], slope: 0.5, y: -0.853 },
  { ground: "a slope that it would roll down", levels: [0, 0, 0], slope: 0.7, y: undefined },
])("a rock on $ground", ({ levels, slope, y }) => {
  const heightAt = (x: number) => slope * (x - 1);
  const kept = fitRocksToGround(
    Float32Array.from(rock(1)),
    1.3,
    heightAt,
    (x, _, step) => heightAt(x) + levels[[4, 8, 16].indexOf(step)],
  );
  expect(kept.length > 0 ? kept[1] : undefined).toEqual(y === undefined ? undefined : expect.closeTo(y, 3));
});

it("leaves dry cliffs bare, and what would hang above the coarse ground of the distance", () => {
  const items = Float32Array.from([...rock(1), ...rock(40), ...rock(80)]);
  const heightAt = (x: number) => (x > 30 && x < 50 ? 0.6 * x : 0);
  const kept = clearSteepRock(items, heightAt, (x, _, step) => (x > 60 && step === 16 ? -2 : heightAt(x)));
  expect([...kept]).toEqual([...Float32Array.from(rock(1))]);
  expect(
    clearSteepRock(
      kept,
      () => 0,
      () => 0,
    ),
  ).toBe(kept);
});

it("lets no vines grow where a race has its crowd", () => {
  const world = {
    route: { length: 380, loop: true, ds: 2 },
    grid: { dRoadAt: (_: number, z: number) => z },
    field: { nearestIdx: (x: number) => x / 2 },
  } as unknown as WorldLayout;
  const vines = ([x, z]: readonly [number, number]) => [x, 0, z, 0, 1, 0.5];
  const [behindCrowd, beyond, alongRoad] = [
    [370, 12],
    [370, 40],
    [200, 12],
  ] as const;
  expect([...clearRaceGrounds(Float32Array.from([behindCrowd, beyond, alongRoad].flatMap(vines)), world)]).toEqual([
    ...Float32Array.from([beyond, alongRoad].flatMap(vines)),
  ]);
});

it("finds each corner where plots of a steep vineyard meet once, as the ground draws them", () => {
  const [width, length] = terracePlotM;
  const fields: CropFields = {
    width: 70,
    length: 110,
    angle: 23,
    margin: 3,
    crops: [{ kind: "vines", weight: 1, soil: 0, row: 0, spacing: 2.6 }],
  };
  const plots = new CropLattice({ ...fields, width, length }, 5 + terraceSeed);
  const tiles = [-256, -128, 0, 128].flatMap((minX) => [
    ...terraceCorners(fields, 5, { minX, maxX: minX + 128, minZ: 0, maxZ: 512 }),
  ]);
  expect(Math.abs(tiles.length / ((512 * 512) / width / length) - 1)).toBeLessThan(0.1);
  const bend = (m: number) => terraceBendM * Math.sin(m / terraceBendEachM);
  for (const { x, z } of tiles) {
    const around = [
      [2, 2],
      [2, -2],
      [-2, 2],
      [-2, -2],
    ].map(([u, v]) => {
      const { i, j } = plots.at(x + bend(z) + u * plots.ca - v * plots.sa, z + bend(x) + u * plots.sa + v * plots.ca);
      return `${i} ${j}`;
    });
    expect(new Set(around).size).toBeGreaterThan(2);
  }
});

it("fills rows of vines up to a field's edge and into its corners, and keeps them off the road", () => {
  const fields: CropFields = {
    width: 70,
    length: 110,
    angle: 23,
    margin: 3,
    crops: [{ kind: "vines", weight: 1, soil: 0, row: 0, spacing: 2.6 }],
  };
  // A road that cuts fields across their rows.
  const roadAt = (x: number, z: number) => Math.abs(0.8 * x - 0.6 * z);
  const world = {
    theme: { fields },
    def: { seed: 5 },
    grid: { dRoadAt: roadAt, heightAt: () => 0 },
  } as unknown as WorldLayout;
  const box = { minX: 0, maxX: 128, minZ: 0, maxZ: 200 };
  const planted: number[] = [];
  whole(
    rowPlaces(fields, box, vineRows(fields)!, 5, ({ x, z, alongV, yaw }) => {
      const plot = cropPlotAt(fields, 5, x, z);
      if (roadAt(x, z) > 10.4 && plot.edge > 3.6 && plot.alongV === alongV) planted.push(x, 0, z, yaw, 1, 0.5);
    }),
  );
  /** Square metres of striped soil beside the road that have no vine near them. */
  const bareM2 = (vines: Float32Array) => {
    const places = Array.from({ length: vines.length / 6 }, (_, i) => [vines[6 * i], vines[6 * i + 2]]).filter(
      ([x, z]) => roadAt(x, z) < 34,
    );
    let sum = 0;
    for (let x = box.minX + 6; x < box.maxX - 6; x++) {
      for (let z = box.minZ + 6; z < box.maxZ - 6; z++) {
        if (roadAt(x, z) < 11 || roadAt(x, z) > 30 || cropPlotAt(fields, 5, x, z).edge < 3.6) continue;
        if (!places.some(([vineX, vineZ]) => (vineX - x) ** 2 + (vineZ - z) ** 2 < 2.4 ** 2)) sum++;
      }
    }
    return sum;
  };
  const finished = finishVineRows(Float32Array.from(planted), world, box);
  expect(bareM2(Float32Array.from(planted))).toBeGreaterThan(10);
  expect(bareM2(finished)).toBeLessThan(2);
  expect(finished.filter((x, i) => i % 6 === 0 && roadAt(x, finished[i + 2]) < 10.4)).toHaveLength(0);
});

it("leaves no lone block of vines between the road and a wood", () => {
  const vines = (x: number, z: number, count: number) =>
    Array.from({ length: count }, (_, i) => [x, 0, z + 3.6 * i, 0, 1, 0.5]).flat();
  const [block, row, beforeNextTile] = [vines(20, 20, 4), vines(60, 20, 5), vines(126, 60, 1)];
  const kept = dropLoneVines(Float32Array.from([...block, ...row, ...beforeNextTile]), {
    minX: 0,
    maxX: 128,
    minZ: 0,
    maxZ: 128,
  });
  expect([...kept]).toEqual([...Float32Array.from([...row, ...beforeNextTile])]);
});

it("draws models by their weight, and smaller ones where a tree would reach onto the road", () => {
  const items = Float32Array.from(Array.from({ length: 2000 }, (_, i) => rock(3 * i)).flat());
  const models = [
    { radius: 4, weight: 3, size: 1 },
    { radius: 1, weight: 1, size: 0.5 },
  ];
  const counts = (roadM: number) => splitByModel(items, models, 7, () => roadM).map(({ length }) => length / 6);
  const [many, few] = counts(100);
  expect([many + few, many / 2000]).toEqual([2000, expect.closeTo(0.75, 1)]);
  expect([counts(9), counts(5.5)]).toEqual([
    [0, 2000],
    [0, 0],
  ]);
  expect(splitByModel(items, models, 7, () => 9)[1][4]).toBe(0.5);
  const [shared, ...others] = splitByModel(
    items,
    models.map((model) => ({ ...model, list: 0 })),
    7,
    () => 100,
  );
  expect([shared.length / 6, others]).toEqual([2000, []]);
});

it("fells what would hide a landmark, and only that", () => {
  const [xs, zs] = [
    [0, 100, 50],
    [0, 0, 60],
  ];
  const view = { xs, zs, box: { minX: 0, maxX: 100, minZ: 0, maxZ: 60 } };
  expect(
    [
      [50, 10],
      [0, 0],
      [5, 40],
    ].map(([x, z]) => inTriangle(x, z, xs, zs)),
  ).toEqual([true, true, false]);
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
  const standing = Object.entries(groves).flatMap(([kind, items]) =>
    Array.from({ length: items.length / 6 }, (_, i) => [`${items[6 * i]} ${items[6 * i + 2]}`, kind] as const),
  );
  const kinds = new Map(standing);
  expect([standing.length, kinds.size]).toEqual([places.length, places.length]);
  const alike =
    places.filter(([x, , z]) => kinds.get(`${x} ${z}`) === kinds.get(`${x + 8} ${z}`)).length / places.length;
  expect(alike).toBeGreaterThan(0.75);
  expect(groves.pine.length / scattered.pine.length).toBeCloseTo(1, 0);
  expect(gatherGroves({ ...scattered, broadleaf: new Float32Array() }, 7).pine).toBe(scattered.pine);
});

it("leaves poplars where somebody planted them, and no tree within a larger one", () => {
  const none = new Float32Array();
  const scattered = {
    pine: none,
    broadleaf: Float32Array.from([...rock(0), ...rock(9)]),
    poplar: Float32Array.from([...rock(2, 0.9), ...rock(30), ...rock(60)]),
  };
  const placesOf = (items: Float32Array) => [...items].filter((_, i) => i % 6 === 0);
  const { broadleaf, poplar } = fellCrowded(keepPlantedPoplars(scattered, (x) => x < 40));
  expect([placesOf(broadleaf), placesOf(poplar)]).toEqual([[0, 9, 60], [30]]);
});

it("lets reeds stand in shallow water only, on its bed, and keeps the rocks that lie elsewhere", () => {
  // The shore lies at x = 0, and the land's list has reeds on both sides of it.
  const bed = (x: number) => -0.1 * x;
  const reeds = Float32Array.from([-8, -4, 0, 4, 20].flatMap((x) => [x, -0.2, 3 * x, 0, 1, 0.5]));
  const { reed, rock: rocks } = furnishShores(reeds, Float32Array.from(rock(40)), bed);
  const places = Array.from({ length: reed.length / 6 }, (_, i) => reed.subarray(6 * i, 6 * i + 2));
  expect(places.length).toBeGreaterThan(10);
  expect(places.filter(([x, y]) => x < -1.2 || x > 6.5 || Math.abs(y - bed(x) + 0.05) > 0.001)).toEqual([]);
  expect(rocks[0]).toBe(40);
  expect(rocks.length).toBeGreaterThan(6);
});

it("lets lower bushes lean against each one in the open, but not on the road beside it", () => {
  const alone = Array.from({ length: 40 }, (_, i) => [20 * i, 0, 1, 0, 1.4, 0.5]);
  const grown = spreadBushes(
    Float32Array.from(alone.flat()),
    7,
    (x) => 0.01 * x,
    (_, z) => z < 1.5,
  );
  const added = Array.from({ length: grown.length / 6 - alone.length }, (_, i) => [
    ...grown.subarray(6 * (alone.length + i), 6 * (alone.length + i + 1)),
  ]);
  expect(added.length).toBeGreaterThan(20);
  const wrong = added.filter(([x, y, z, , scale]) => {
    const awayM = Math.hypot(x - 20 * Math.round(x / 20), z - 1);
    return z >= 1.5 || scale >= 1.4 || awayM > 2.2 || Math.abs(y - 0.01 * x + 0.15) > 0.001;
  });
  expect(wrong).toEqual([]);
});
