import { Group } from "three";
import { expect, it } from "vitest";
import { boxModels } from "../tests/tools/boxModels";
import { StepRunner } from "../src/core/steps";
import { buildWorldLayout } from "../src/world/landscape/worldLayout";
import type { Place } from "../src/world/records";
import { routeCatalog, routeEntryById } from "../src/world/routes/catalog";
import { DecorKit } from "../src/world/scenery/decor/decorKit";
import { eggSink } from "../src/world/scenery/decor/eggSink";
import { placeDecor } from "../src/world/scenery/decor/placeDecor";
import { SectionPlacer } from "../src/world/scenery/placement/sectionPlacer";
import { groundBeside } from "../src/world/view/scenery/groundBeside";
import { entangled, groundFaults, standingOf } from "./decorFaults";
import { routeDecor } from "./routeDecor";

/** Laying out the plants between which things stand takes its time. `npm run routes` looks at every section. */
const most = 20;
const everyNth = 4;

it.each(routeCatalog.filter(({ city }) => !city).map(({ id }) => id))("has nothing on a road, in water, in a wall, in the air or in something else beside %s", (id) => {
  const world = buildWorldLayout(routeEntryById(id)!);
  // The start, villages and sights, and some of the country between them.
  const chosen = world.sections.filter(({ i, villages, landmarks }) => villages.length > 0 || landmarks.length > 0 || i % everyNth === 0);
  const things = routeDecor(world, chosen.filter((_, k) => k % Math.ceil(chosen.length / most) === 0));
  expect(things.length).toBeGreaterThan(500);
  expect(things.flatMap(({ name, atM, faults }) => faults.map((fault) => `${name} at km ${(atM / 1000).toFixed(2)} stands ${fault}`))).toEqual([]);
});

it("finds what stands wrong", () => {
  const world = buildWorldLayout(routeEntryById("buchenhoehen")!);
  const groundAt = groundBeside(world, (x, z) => world.grid.heightAt(x, z));
  const section = world.sections.find(({ villages, ponds }) => villages.length > 0 && ponds.length > 0) ?? world.sections.find(({ villages }) => villages.length > 0)!;
  const placer = new SectionPlacer({ world, groundAt, shelf: new DecorKit({ models: boxModels() }), isLow: false }, section);
  new StepRunner(placeDecor(placer, eggSink(new Group()), placer.shelf as DecorKit)).runUntil(Infinity);
  const faultsAt = ([x, z]: Place, upM = 0) => groundFaults(standingOf({ name: "bench", x, y: groundAt(x, z) + upM, z, yaw: 0, scale: 1 }, "thing", placer));
  const { road, placed } = placer;
  const wall = road.things.find(({ a, b }) => b - a > 5)!;
  const tile = world.scenery.tile(Math.floor(placed[0].x / 128), Math.floor(placed[0].z / 128)).layers;
  const [treeX, , treeZ] = [...tile.pine, ...tile.broadleaf];
  const free = placer.side(section.a + 500, 60);
  expect([
    faultsAt(placer.side(section.a + 300, 3)), faultsAt(placer.side((wall.a + wall.b) / 2, (wall.left + wall.right) / 2)), faultsAt([treeX, treeZ]), faultsAt(free, 1), faultsAt(free, -1),
  ].map((faults) => faults.join())).toEqual(["on a road", "in what belongs to the road", "in a plant", "in the air", "in the ground"]);
  const [one] = placed.map((thing) => standingOf(thing, "thing", placer));
  expect([...entangled([one, { ...one, kind: "animal" }])]).toHaveLength(1);
});
