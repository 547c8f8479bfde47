import {
  BoxGeometry,
  BufferAttribute,
  Color,
  Group,
  InstancedMesh,
  Matrix4,
  type Mesh,
  MeshBasicMaterial,
  Vector3,
} from "three";
import { describe, expect, it } from "vitest";
import { boxModels, boxSite } from "../../../../tests/tools/boxModels";
import { bytesPerCall } from "../../../../tests/tools/bytesPerCall";
import { whole } from "../../../core/steps";
import { buildWorldLayout } from "../../landscape/worldLayout";
import type { WorldLayout, WorldSection } from "../../records";
import { inTriangle, landmarkSightTriangles } from "../../nature/plants/placement/landmarkViews";
import { routeEntryById } from "../../routes/catalog";
import { groundBeside } from "../../view/scenery/groundBeside";
import { splitTurbineModel } from "../buildings/splitTurbine";
import { placementGroups } from "../catalog/placementGroups";
import { DecorKit } from "../decor/decorKit";
import { eggSink } from "../decor/eggSink";
import { type DecorStep, placeDecor } from "../decor/placeDecor";
import { placeFarms } from "../decor/steps/farms";
import { routePlace } from "../../routes/routePlace";
import { routeLandmarks } from "../landmarks/siting/routeLandmarks";
import { ModelShelf } from "../placement/modelShelf";
import { SectionPlacer } from "../placement/sectionPlacer";
import { addCirclingAnimals, placeBirds } from "./birds";
import { placeFarmYards, placeLoneTowers } from "./farmYards";
import { plotAt } from "./fields";
import { placeOrchards, placeScarecrows, placeTractors } from "./fieldWork";
import { placeBales, placeSheaves } from "./hay";
import { placeLogPiles } from "./logPiles";
import { placeMills, placeSplitTurbine } from "./mills";
import { placeRoadsidePieces, placeRoadsideProps } from "./restingPlaces";

const kit = new DecorKit(boxSite());
const steps: readonly DecorStep[] = [
  placeLogPiles,
  placeSheaves,
  placeRoadsidePieces,
  placeRoadsideProps,
  placeBales,
  placeScarecrows,
  placeOrchards,
  placeFarmYards,
  placeTractors,
  placeLoneTowers,
  placeMills,
  placeBirds,
];

const worlds = new Map(
  ["weitblick", "falkenjoch-runde"].map((id) => [id, dressed(buildWorldLayout(routeEntryById(id)!))]),
);

function dressed(world: WorldLayout) {
  const groundAt = groundBeside(world, (x, z) => world.grid.heightAt(x, z));
  const dress = (section: WorldSection, isLow = false) => {
    const placer = new SectionPlacer({ world, groundAt, shelf: kit, isLow }, section);
    const sink = eggSink(new Group());
    for (const work of [placer.takeGround(), placeFarms(placer, sink)]) while (!work.next().done);
    placer.placed.length = 0;
    for (const step of steps) for (const work = step(placer, sink, kit); !work.next().done;);
    return { placer, things: [...placer.placed, ...placer.animals] };
  };
  // Each section is dressed three times in a row: a world keeps only the plants that it was asked for last.
  const sections = world.sections.slice(0, 30).map((section) => ({
    ...dress(section),
    again: dress(section).things,
    onPlainMachines: dress(section, true).things,
  }));
  return { world, groundAt, sections, things: sections.flatMap((section) => section.things) };
}

describe.each([...worlds])("the open country of %s", (_, { world, groundAt, sections, things }) => {
  it("has its things on dry ground off the road, each in its own section", () => {
    expect(things.length).toBeGreaterThan(200);
    for (const {
      placer: {
        section: { a, b },
      },
      things: own,
    } of sections) {
      for (const { name, x, y, z } of own) {
        const { d } = routePlace(world, x, z)!;
        expect([
          name,
          world.grid.dRoadAt(x, z) > 6.5,
          groundAt(x, z) > (world.field.waterAt(x, z) ?? -Infinity),
          d > a - 30 && d < b + 30,
        ]).toEqual([name, true, true, true]);
        expect(Math.abs(y - groundAt(x, z))).toBeLessThan(/grain|tower|mill|silo|green|tunnel/.test(name) ? 3 : 0.7);
      }
    }
  });

  it("gathers what stands at the roadside, and leaves the rest of the road alone", () => {
    const gathered = sections
      .map(({ placer: { placed } }) =>
        placed
          .filter(({ name }) => /picnic|sign|wegweiser|beehives|baumstaemme|stump/.test(name))
          .map(({ x, z }) => routePlace(world, x, z)!),
      )
      .filter((places) => places.length > 1);
    expect(gathered.length).toBeGreaterThan(8);
    for (const places of gathered) {
      expect(Math.max(...places.map(({ d }) => d)) - Math.min(...places.map(({ d }) => d))).toBeLessThan(25);
      expect(new Set(places.map(({ lat }) => Math.sign(lat))).size).toBe(1);
    }
  });

  it("is the same every time, and has less of everything on plain machines", () => {
    expect(sections.flatMap(({ again }) => again)).toEqual(things);
    expect(sections.flatMap(({ onPlainMachines }) => onPlainMachines).length).toBeLessThan(0.9 * things.length);
  });
});

it("leaves bales where grain was mown, and drives tractors along the rows", () => {
  const { sections } = worlds.get("weitblick")!;
  const found = { bales: 0, tractors: 0 };
  for (const { placer } of sections) {
    for (const { name, x, z, yaw } of placer.placed) {
      if (/bale|hay_(round|wrapped|square)/.test(name)) {
        expect(placer.world.grid.dRoadAt(x, z)).toBeGreaterThan(70);
        found.bales++;
      }
      if (/tractor|trailer/.test(name) && placer.farms.length === 0) {
        expect(Math.sin(yaw - plotAt(placer, x, z)!.yaw)).toBeCloseTo(0, 6);
        found.tractors++;
      }
    }
  }
  expect(found.bales).toBeGreaterThan(40);
  expect(found.tractors).toBeGreaterThan(0);
});

it("piles up logs of one kind where the other's model is missing", () => {
  const { world, groundAt } = worlds.get("falkenjoch-runde")!;
  const shelf = new ModelShelf(new Map([...boxModels()].filter(([name]) => name !== "wood_log")));
  const piles = world.sections.slice(0, 12).flatMap((section) => {
    const placer = new SectionPlacer({ world, groundAt, shelf, isLow: false }, section);
    for (const work of [placer.takeGround(), placeLogPiles(placer)]) while (!work.next().done);
    return placer.placed;
  });
  expect(new Set(piles.map(({ name }) => name))).toEqual(new Set(["log_pile"]));
});

it("lets no fruit trees blossom where leaves turn", () => {
  const world = buildWorldLayout(routeEntryById("buchenhoehen")!);
  const rows = world.sections.flatMap((section) => {
    const placer = new SectionPlacer(
      { world, groundAt: world.grid.heightAt.bind(world.grid), shelf: kit, isLow: false },
      section,
    );
    for (const work of [placer.takeGround(), placeOrchards(placer)]) while (!work.next().done);
    return placer.placed;
  });
  expect(new Set(rows.map(({ name }) => name))).toEqual(new Set(["fa_orchard_row"]));
});

const material = new MeshBasicMaterial();
const part = (name: string, x: number, y: number) => {
  const geometry = new BoxGeometry(2, 2, 1).translate(x, y, 0).toNonIndexed();
  return {
    geometry: geometry.setAttribute(
      "color",
      new BufferAttribute(new Float32Array(3 * geometry.attributes.position.count), 3),
    ),
    color: new Color(),
    name,
  };
};

it("turns a mill's rotor clockwise around its hub, and leaves the tower standing", () => {
  const parts = splitTurbineModel(
    { name: "mill", size: new Vector3(4, 10, 1), parts: [part("stein", 0, 1), part("rotor", 1, 9)] },
    10,
  )!;
  const sink = eggSink(new Group());
  sink.group.position.set(100, 0, 100);
  placeSplitTurbine(sink, { material } as unknown as DecorKit, parts, [110, 50, 100], 0);
  const [rotor] = sink.group.children as Mesh[];
  const tipAt = (timeS: number) => {
    sink.animators[0](timeS);
    return new Vector3(0, 1, 0).applyMatrix4(rotor.matrix);
  };
  const [before, after] = [tipAt(10), tipAt(10.2)];
  const hub = new Vector3().setFromMatrixPosition(rotor.matrix);
  expect(hub.toArray()).toEqual([11, 59, 0]);
  // Seen from the front, x is to the right and y is up.
  expect(before.sub(hub).cross(after.sub(hub)).z).toBeLessThan(-0.05);
  expect(sink.still).toHaveLength(1);
});

it("lets birds look where they fly, and leaves no garbage", () => {
  const sink = eggSink(new Group());
  addCirclingAnimals(
    sink,
    new InstancedMesh(new BoxGeometry(), material, 12),
    Array.from({ length: 12 }, (_, k) => ({ at: [40 * k, 30, 7 * k], radiusM: 20, phase: k })),
  );
  const [birds] = sink.group.children as InstancedMesh[];
  const bird = new Matrix4();
  const at = (timeS: number) => {
    sink.animators[0](timeS);
    birds.getMatrixAt(7, bird);
    return new Vector3().setFromMatrixPosition(bird);
  };
  const way = at(5.01).sub(at(5)).normalize();
  const ahead = new Vector3().setFromMatrixColumn(bird, 2);
  expect(way.dot(ahead)).toBeGreaterThan(0.99);
  let timeS = 0;
  expect(
    bytesPerCall(() => {
      timeS += 1 / 60;
      for (let i = 0; i < sink.animators.length; i++) sink.animators[i](timeS);
    }),
  ).toBeLessThan(300);
});

it("puts no silo between riders and a great mill", () => {
  const { world, groundAt } = worlds.get("weitblick")!;
  const { at } = routeLandmarks("weitblick", world).find(({ kind }) => kind === "windmuehle")!;
  const towers = world.sections
    .filter(({ a, b }) => b > at - 400 && a < at + 100)
    .flatMap((section) => {
      const placer = new SectionPlacer({ world, groundAt, shelf: kit, isLow: false }, section);
      whole(placeDecor(placer, eggSink(new Group()), kit));
      return placer.placed.filter(({ name }) =>
        placementGroups("farmland")
          .get("farmTower")!
          .some((tower) => tower.name === name),
      );
    });
  const views = landmarkSightTriangles(world);
  expect(towers.filter(({ x, z }) => views.some(({ xs, zs }) => inTriangle(x, z, xs, zs)))).toEqual([]);
});
