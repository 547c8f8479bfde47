import { Group, type InstancedMesh, type Mesh, type Object3D, Vector3 } from "three";
import { expect, it, vi } from "vitest";
import { boxModels, boxSite } from "../../../../tests/tools/boxModels";
import { StepRunner, type Steps } from "../../../core/steps";
import type { WorldModel } from "../../files/models/worldModel";
import type { SectionPiece, WorldModels } from "../../landscape/buildSite";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { routeEntryById } from "../../routes/catalog";
import { groundBeside } from "../../view/scenery/groundBeside";
import { HerdShapes } from "../herds/herdShapes";
import { houseModel } from "../placement/houseModel";
import { ModelShelf } from "../placement/modelShelf";
import { SectionPlacer } from "../placement/sectionPlacer";
import { buildDecorSection } from "./buildDecorSection";
import { DecorKit } from "./decorKit";
import { eggSink } from "./eggSink";
import { placeKmStones } from "./steps/kmStones";
import { placeModelHouses } from "./steps/modelHouses";
import { placeVillageLamps } from "./steps/villageLamps";

const world = buildWorldLayout(routeEntryById("buchenhoehen")!);
const groundAt = groundBeside(world, (x, z) => world.grid.heightAt(x, z));
const run = <T>(steps: Steps<T>): T => {
  const runner = new StepRunner(steps);
  runner.runUntil(Infinity);
  return runner.result!;
};
const village = world.sections.find(({ villages }) => villages.length > 0 && world.def.villages[villages[0]].at > 0.1)!;
const build = (models: WorldModels, eye = new Vector3()) => {
  const kit = new DecorKit(boxSite(models));
  return run(buildDecorSection(world, village, kit, groundAt, { shapes: new HerdShapes(kit, () => false), eye }));
};
const shapes = ({ group }: SectionPiece) => {
  const found: [string, number][] = [];
  group.traverse((object: Object3D) => {
    if ("geometry" in object)
      found.push([object.name, (object as InstancedMesh).count ?? (object as Mesh).geometry.attributes.position.count]);
  });
  return found;
};

it("lights and settles a village, the same each time", () => {
  const models = boxModels();
  const first = build(models);
  expect(shapes(first).find(([name]) => /lamp|light/.test(name))?.[1]).toBeGreaterThan(5);
  expect(shapes(build(models))).toEqual(shapes(first));
  expect(first.group.children.every(({ matrixAutoUpdate }) => !matrixAutoUpdate)).toBe(true);
});

it("draws low things only where they can be made out, and lamps everywhere", () => {
  const eye = new Vector3(1e5, 0, 0);
  const { group, update } = build(boxModels(), eye);
  const lamps = group.children.filter(({ name }) => /lamp|light/.test(name));
  const hidden = group.children.filter((child): child is InstancedMesh => !child.visible);
  expect([hidden.length > 0, lamps.every(({ visible }) => visible)]).toEqual([true, true]);
  eye.addVectors(group.position, hidden[0].boundingSphere!.center);
  update!(0.02);
  expect(hidden[0].visible).toBe(true);
});

it("goes without what has no file, and without a step that fails", () => {
  // What the program builds itself is still there: paths to its houses, and washing on the line.
  expect(shapes(build(new Map())).map(([name]) => name)).toEqual(["eggs", "eggs-decal"]);
  const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
  const faulty = vi.spyOn(SectionPlacer.prototype, "isRoadsideFree").mockImplementationOnce(() => {
    throw new Error("no");
  });
  expect(shapes(build(boxModels())).length).toBeGreaterThan(0);
  expect(warn).toHaveBeenCalledOnce();
  faulty.mockRestore();
  warn.mockRestore();
});

it("gives each house to the program or to a model, also when its file arrives between the two", () => {
  const houses = village.villages.flatMap((i) => world.scenery.houses(i));
  const models = new Map<string, WorldModel>();
  const shelf = new ModelShelf(models);
  const built = houses.filter((house) => !houseModel(shelf, world.theme, house));
  expect(built).toHaveLength(houses.length);
  for (const [name, model] of boxModels()) models.set(name, model);
  const placer = new SectionPlacer({ world, groundAt, shelf, isLow: false }, village);
  run(placeModelHouses(placer, eggSink(new Group())));
  expect(placer.placed.filter(({ name }) => !/mailbox/.test(name))).toEqual([]);
  expect(houses.some((house) => houseModel(new ModelShelf(boxModels()), world.theme, house))).toBe(true);
});

it("sets no second stone at a kilometre when its file arrives late", () => {
  const stones = (models: WorldModels) => {
    const placer = new SectionPlacer(
      { world, groundAt, shelf: new ModelShelf(models), isLow: false },
      world.sections[2],
    );
    run(placer.takeGround());
    run(placeKmStones(placer));
    return placer.placed.length;
  };
  const late = new Map<string, WorldModel>();
  const before = stones(late);
  for (const [name, model] of boxModels()) late.set(name, model);
  expect([before, stones(late), stones(boxModels())]).toEqual([0, 0, 1]);
});

it("puts nothing onto a road, into a village's wall or into a race", () => {
  const shelf = new ModelShelf(boxModels());
  for (const section of world.sections) {
    const placer = new SectionPlacer({ world, groundAt, shelf, isLow: false }, section);
    run(placer.takeGround());
    run(placeVillageLamps(placer));
    for (const { name, x, z } of placer.placed) {
      const roadM = world.grid.dRoadAt(x, z);
      const depthM = shelf.size(name)!.z;
      expect([name, roadM + depthM / 2 < 7.2, roadM > 5.6, placer.ground.isInEvent(x, z)]).toEqual([
        name,
        true,
        true,
        false,
      ]);
    }
  }
});
