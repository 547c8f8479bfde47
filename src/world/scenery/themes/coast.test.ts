import { Group } from "three";
import { expect, it } from "vitest";
import { boxModels } from "../../../../tests/tools/boxModels";
import { StepRunner, type Steps } from "../../../core/steps";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { routeEntryById } from "../../routes/catalog";
import { loopDistance } from "../../routes/loopDistance";
import { groundBeside } from "../../view/scenery/groundBeside";
import { eggSink } from "../decor/eggSink";
import { ModelShelf } from "../placement/modelShelf";
import type { Placed } from "../placement/placed";
import { SectionPlacer } from "../placement/sectionPlacer";
import { placeThemeProps } from "./placeThemeProps";

const world = buildWorldLayout(routeEntryById("klippenkueste")!);
const { route, grid, field, def } = world;
const groundAt = groundBeside(world, (x, z) => grid.heightAt(x, z));
const shelf = new ModelShelf(boxModels());
const run = (steps: Steps) => new StepRunner(steps).runUntil(Infinity);

const things = world.sections.flatMap((section): (Placed & { atM: number })[] => {
  const placer = new SectionPlacer({ world, groundAt, shelf, isLow: false }, section);
  run(placer.takeGround());
  run(placeThemeProps(placer, eggSink(new Group())));
  return placer.placed.map((thing) => ({ ...thing, atM: field.nearestIdx(thing.x, thing.z) * route.ds }));
});
const fromVillageM = (atM: number) =>
  Math.min(...def.villages.map(({ at }) => loopDistance(at * route.length, atM, route.length)));
const named = (pattern: RegExp) => things.filter(({ name }) => pattern.test(name));

it("shows one wreck, on a beach that riders see, far from all villages", () => {
  const [wreck, ...others] = named(/wrack/);
  expect(others).toEqual([]);
  expect(grid.dRoadAt(wreck.x, wreck.z)).toBeLessThan(60);
  expect(fromVillageM(wreck.atM)).toBeGreaterThan(600);
});

it("gives beaches their scenes: umbrellas near villages, boats at the fishers' huts", () => {
  const umbrellas = named(/schirm/);
  expect(umbrellas.length).toBeGreaterThan(20);
  for (const { atM } of umbrellas) expect(fromVillageM(atM)).toBeLessThan(450);
  const huts = named(/fischerhuette/);
  expect(huts.length).toBeGreaterThan(1);
  for (const hut of huts)
    expect(named(/kanu|kajak/).some(({ x, z }) => Math.hypot(x - hut.x, z - hut.z) < 25)).toBe(true);
});

it("keeps all of a beach dry and off the road", () => {
  for (const { name, x, z } of named(
    /schirm|liege|pavillon|sandburg|duenengras|treibholz|aeste|kanu|kajak|fischer|fass|kiste/,
  )) {
    expect([name, groundAt(x, z) > (field.waterAt(x, z) ?? -Infinity), grid.dRoadAt(x, z) > 7]).toEqual([
      name,
      true,
      true,
    ]);
  }
});
