import { Box3, Group, type LOD, type Mesh, type Object3D } from "three";
import { afterAll, expect, it } from "vitest";
import { whole } from "../../../core/steps";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { qualityPreset } from "../../quality/preset";
import type { Tier } from "../../quality/tiers";
import { routeEntryById } from "../../routes/catalog";
import { disposeChurchMaterials } from "../../scenery/stone/churchMaterials";
import { StoneMeshBuilder } from "../../scenery/stone/stoneMeshBuilder";
import { CityKit } from "../kit";
import { AtlasMeshBuilder } from "../mesh/atlasMeshBuilder";
import type { CityExtrasContext } from "../records";
import { streetBlocks } from "../sites/streetBlocks";
import { clearOfEggSpots, clearOfRoads, plazaFrame, plazaHeightAt, plazaToWorld, worldToPlaza } from "../sites/plaza";
import { buildCathedral } from "./cathedral/buildCathedral";
import { gablet } from "./gothic/gablet";
import { buildCityChurches } from "./plaza/buildCityChurches";
import { plazaEdgeWall } from "./plaza/paving";
import { clearOfFurniture, plazaPlaces } from "./plaza/plazaPlaces";
import { buildGrossStMartin, buildStAposteln, buildStKunibert } from "./romanesque/buildChurch";

const city = buildWorldLayout(routeEntryById("domrunde")!);
const frame = plazaFrame(city)!;
const heightAt = (x: number, z: number) => city.grid.heightAt(x, z);

afterAll(() => {
  disposeChurchMaterials();
});

const sizeOf = (object: Object3D) => new Box3().setFromObject(object);
const trianglesOf = (object: Object3D) => {
  let triangles = 0;
  object.traverse((part) => {
    triangles += ((part as Mesh).geometry?.index?.count ?? 0) / 3;
  });
  return triangles;
};

it("the cathedral is as high and as long from afar as from nearby, and much simpler", () => {
  const { levels } = whole(buildCathedral({ dist: 500 }));
  expect(levels.map(({ distance }) => distance)).toEqual([0, 500]);
  const [high, low] = levels.map(({ object }) => object);
  for (const level of [high, low]) {
    const { min, max } = sizeOf(level);
    expect([min.x, max.x, min.y, max.y]).toEqual([-104, 86, -2.5, 157.4].map((edge) => expect.closeTo(edge, 3)));
  }
  expect(trianglesOf(low)).toBeLessThan(trianglesOf(high) / 8);
  const [bare] = whole(buildCathedral({ platte: false })).levels;
  expect(sizeOf(bare.object).max.y).toBeCloseTo(157.4, 3);
  expect(sizeOf(bare.object).min.x).toBeGreaterThan(-75);
});

it("a gablet has as many crockets as there is room for", () => {
  const trianglesFor = (h: number) => {
    const stone = new StoneMeshBuilder(1);
    gablet(stone, new StoneMeshBuilder(2), [0, 0], [4, 0], 0, h, 0xffffff, true);
    return stone.triangles;
  };
  const crocket = (trianglesFor(4.9) - trianglesFor(3)) / 2;
  // One on each edge of the small one, four on each edge of the large one.
  expect(trianglesFor(8) - trianglesFor(3)).toBe(6 * crocket);
});

it.each([
  { build: buildGrossStMartin, topM: 77.4, simpleTopM: 75 },
  { build: buildStAposteln, topM: 69, simpleTopM: 67 },
  { build: buildStKunibert, topM: 66, simpleTopM: 64 },
])("a church ends $topM m above the ground, from afar without its cross", ({ build, topM, simpleTopM }) => {
  const [high, low] = [build("high"), build("low")];
  expect([sizeOf(high).max.y, sizeOf(low).max.y]).toEqual([expect.closeTo(topM, 1), expect.closeTo(simpleTopM, 3)]);
  expect(high.children.map(({ name }) => name)).toEqual([`${high.name}-stein`]);
});

it("nothing on the square stands on a road, in the air or in the way of hidden scenes", () => {
  const { trees, lamps, people, bollards } = plazaPlaces(city, frame, heightAt);
  expect([trees, lamps, people, bollards].map((list) => list.length > 8)).toEqual([true, true, true, true]);
  for (const { x, y, z } of [...trees, ...lamps, ...people]) {
    const [along, across] = worldToPlaza(frame, x, z);
    expect([clearOfEggSpots(frame, along, across, 0.5), clearOfRoads(city, frame, along, across)]).toEqual([
      true,
      true,
    ]);
    expect(Math.abs(y - (plazaHeightAt(city, x, z) ?? heightAt(x, z)))).toBeLessThan(0.03);
  }
});

it("the square before the museum has flowers, banners and a fountain, with nobody and no tree in them", () => {
  const { beds, banners, fountains, trees, lamps, people } = plazaPlaces(city, frame, heightAt);
  expect([beds, banners, fountains].map(({ length }) => length)).toEqual([6, 5, 1]);
  expect(
    [...trees, ...lamps, ...people].filter(({ x, z }) => !clearOfFurniture(...worldToPlaza(frame, x, z), 0.35)),
  ).toEqual([]);
  expect(people.filter(({ x, z }) => trees.some((tree) => Math.hypot(tree.x - x, tree.z - z) < 1.7))).toEqual([]);
  const throughGlass = people
    .map(({ x, z }) => worldToPlaza(frame, x, z))
    .filter(([along, across]) => along < -128 && across > 99.75);
  expect(throughGlass).toEqual([]);
});

it("nobody below the square looks through the walls that hold it", () => {
  const builder = new AtlasMeshBuilder();
  plazaEdgeWall(builder, () => -1);
  const { position, normal } = builder.toGeometry().toNonIndexed().attributes;
  const beside = (first: number, outM: number) => {
    const [along, across] = (["getX", "getZ"] as const).map((axis) =>
      [0, 1, 2].reduce((sum, i) => sum + position[axis](first + i) / 3, outM * normal[axis](first)),
    );
    return plazaHeightAt(city, ...plazaToWorld(frame, along, across));
  };
  for (let first = 0; first < position.count; first += 3)
    expect([beside(first, -3), beside(first, 3)]).toEqual([frame.y, undefined]);
});

it("no house stands on the cathedral's square or before the old town's church", () => {
  const church = city.scenery.citySites().find(({ kind }) => kind === "grossStMartin")!;
  const [beforeChurch, atSquare] = [
    [church.at - 12, church.at + 12],
    [frame.at - 210, frame.at + 90],
  ].map(([from, to]) => streetBlocks(city, from, to));
  expect(beforeChurch.filter(({ side }) => side < 0)).toEqual([]);
  expect(atSquare.filter(({ side }) => side > 0)).toEqual([]);
  expect(
    [beforeChurch, streetBlocks(city, church.at + 20, church.at + 60), atSquare].map((blocks) => blocks.length > 0),
  ).toEqual([false, true, true]);
});

function sectionWith(atM: number, tier: Tier) {
  const kit = new CityKit({ preset: qualityPreset(tier, false) });
  const group = new Group();
  const context: CityExtrasContext = {
    w: city,
    sec: city.sections.find(({ a, b }) => a <= atM && atM < b)!,
    heightAt,
    kit,
    group,
    disposables: [],
    movers: [],
    roaming: { group, movers: new Set() },
    late: () => false,
  };
  whole(buildCityChurches(context));
  const names = new Set<string>();
  group.traverse(({ name }) => {
    names.add(name);
  });
  return { kit, group, context, names };
}

it.each([
  {
    tier: "high",
    atM: frame.at,
    has: [
      "city-st-kunibert",
      "city-domumfeld-platz",
      "city-domumfeld-menschen",
      "city-domumfeld-moebel",
      "city-domumfeld-baeume",
    ],
    hasNot: ["city-st-aposteln"],
  },
  {
    tier: "low",
    atM: frame.at,
    has: ["city-domumfeld-laternen", "city-domumfeld-baeume"],
    hasNot: ["city-domumfeld-menschen", "city-domumfeld-moebel"],
  },
  { tier: "high", atM: 2150, has: ["city-st-aposteln"], hasNot: ["city-domumfeld", "city-st-kunibert"] },
  { tier: "high", atM: 4500, has: [], hasNot: ["city-st-aposteln", "city-domumfeld", "city-st-kunibert"] },
] as const)("at $atM m, with $tier graphics, stand $has", ({ tier, atM, has, hasNot }) => {
  const { kit, names, group, context } = sectionWith(atM, tier);
  expect([has.filter((name) => !names.has(name)), hasNot.filter((name) => names.has(name))]).toEqual([[], []]);
  // The middle of the square's small things lies near the road, from which they are seen.
  const small = group.getObjectByName("city-domumfeld-klein") as LOD | undefined;
  if (small) expect(Math.hypot(small.position.x - frame.x, small.position.z - frame.z)).toBeLessThan(200);
  for (const one of context.disposables) one.dispose();
  kit.dispose();
});
