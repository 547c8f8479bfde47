import { Group } from "three";
import { expect, it } from "vitest";
import { boxSite } from "../../../../tests/tools/boxModels";
import { whole } from "../../../core/steps";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { routeEntryById } from "../../routes/catalog";
import { groundBeside } from "../../view/scenery/groundBeside";
import { DecorKit } from "../decor/decorKit";
import { eggSink } from "../decor/eggSink";
import { placeDecor } from "../decor/placeDecor";
import { routeLandmarks } from "../landmarks/siting/routeLandmarks";
import type { Placed } from "../placement/placed";
import { type FarmSpot, SectionPlacer } from "../placement/sectionPlacer";
import { summitDistance } from "./themeFeature";

const kit = new DecorKit(boxSite());

function furnish(id: string, [fromM, toM]: readonly [number, number], isLow = false) {
  const world = buildWorldLayout(routeEntryById(id)!);
  const groundAt = groundBeside(world, (x, z) => world.grid.heightAt(x, z));
  const placers = world.sections
    .filter(({ a, b }) => a < toM && b > fromM)
    .map((section) => {
      const placer = new SectionPlacer({ world, groundAt, shelf: kit, isLow }, section);
      whole(placeDecor(placer, eggSink(new Group()), kit));
      return placer;
    });
  const things = placers.flatMap(({ placed, afloat, animals }): Placed[] => [...placed, ...afloat, ...animals]);
  const named = (pattern: RegExp) => things.filter(({ name }) => pattern.test(name));
  return {
    world,
    groundAt,
    placers,
    things,
    named,
    distanceOf: ({ x, z }: Placed) => world.field.nearestIdx(x, z) * world.route.ds,
  };
}
const apartM = (a: FarmSpot, b: FarmSpot) => Math.hypot(a.x - b.x, a.z - b.z);

it.each([
  [false, ["nb_lok", "nb_kohlewagen", "nb_wagen"]],
  [true, ["nb_lok"]],
])("stops one train on its rails in the desert (plain: %s)", (isLow, cars) => {
  const { named, distanceOf, world, groundAt } = furnish("rotfels", [13_000, 19_000], isLow);
  const train = named(/lok|kohlewagen|nb_wagen/);
  expect(train.map(({ name }) => name)).toEqual(cars);
  expect(Math.abs(distanceOf(train[0]) - 15_386)).toBeLessThan(300);
  const tracks = named(/gleis/);
  for (const [i, car] of train.entries()) {
    const rails = tracks.find((track) => apartM(track, car) < kit.size("nb_gleis")!.x / 2)!;
    expect(car.y - rails.y).toBeCloseTo(kit.size("nb_gleis")!.y, 1);
    if (i > 0)
      expect(apartM(car, train[i - 1])).toBeGreaterThan((kit.size(car.name)!.z + kit.size(train[i - 1].name)!.z) / 2);
    expect(world.grid.dRoadAt(car.x, car.z)).toBeGreaterThan(18);
  }
  for (const { x, y, z } of tracks) expect(Math.abs(y - groundAt(x, z))).toBeLessThan(1.1);
  // Plants of the desert grow in groups.
  const plants = named(/kaktus|aloe|sukkulente|saguaro|opuntie|yucca|josua/);
  expect(plants.length).toBeGreaterThan(20);
  if (!isLow)
    expect(
      plants.filter((plant) => plants.some((other) => other !== plant && apartM(plant, other) < 12)).length /
        plants.length,
    ).toBeGreaterThan(0.8);
});

it("hangs balloons over the fields, and gives farms their life", () => {
  const { named, placers, groundAt } = furnish("weitblick", [65_000, 78_000]);
  const balloons = named(/ballon/);
  expect(balloons).toHaveLength(3);
  for (const { x, y, z } of balloons) expect(y - groundAt(x, z)).toBeGreaterThan(29);
  const farms = placers.flatMap((placer) => placer.farms);
  expect(farms.length).toBeGreaterThan(1);
  for (const farm of farms) {
    const inYard = (pattern: RegExp) => named(pattern).filter((thing) => apartM(thing, farm) < 40).length;
    expect([inYard(/coop|huehnerstall/), inYard(/hofgefluegel|an_chicken/) > 0]).toEqual([1, true]);
  }
});

it("shows a chalet with bench and woodpile below the pass, and one cross on its top", () => {
  const { named, distanceOf, world } = furnish("falkenjoch-runde", [23_000, 30_000]);
  const [chalet, ...others] = named(/chalet/);
  expect([others.length, Math.round(distanceOf(chalet) / 1000)]).toEqual([0, 28]);
  const beside = (thing: Placed, pattern: RegExp, reachM: number) =>
    named(pattern).some((other) => apartM(thing, other) < reachM);
  expect([beside(chalet, /bank/, 12), beside(chalet, /holzstoss/, 12)]).toEqual([true, true]);
  const crossesM = [
    ...named(/gipfelkreuz/).map(distanceOf),
    ...routeLandmarks(world.def.id, world)
      .filter(({ kind }) => kind === "steinkreuz")
      .map(({ at }) => at),
  ];
  expect(crossesM.filter((atM) => Math.abs(atM - summitDistance(world.route)) < 100)).toHaveLength(1);
});
