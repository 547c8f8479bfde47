import { Group, type LineSegments } from "three";
import { expect, it } from "vitest";
import { boxSite } from "../../../../../tests/tools/boxModels";
import { StepRunner, type Steps } from "../../../../core/steps";
import { buildWorldLayout } from "../../../landscape/worldLayout";
import type { LandmarkKind } from "../../../records";
import { routeEntryById } from "../../../routes/catalog";
import { groundBeside } from "../../../view/scenery/groundBeside";
import { routeLandmarks } from "../../landmarks/siting/routeLandmarks";
import { SectionPlacer } from "../../placement/sectionPlacer";
import { DecorKit } from "../decorKit";
import { eggSink } from "../eggSink";
import { placeLandmarks } from "./landmarkProps";

const world = buildWorldLayout(routeEntryById("klippenkueste")!);
const groundAt = groundBeside(world, (x, z) => world.grid.heightAt(x, z));
const kit = new DecorKit(boxSite());
const run = (steps: Steps) => new StepRunner(steps).runUntil(Infinity);
const spots = world.scenery.landmarks();
const sectionOf = (kind: LandmarkKind) =>
  world.sections.find(({ landmarks }) => landmarks.some((i) => spots[i].kind === kind))!;

function place(kind: LandmarkKind) {
  const sink = eggSink(new Group());
  const placer = new SectionPlacer({ world, groundAt, shelf: kit, isLow: false }, sectionOf(kind));
  run(placer.takeGround());
  run(placeLandmarks(placer, sink, kit));
  return { placer, sink, named: (name: string) => placer.placed.filter((thing) => thing.name === name) };
}

it("leads a pier from the shore onto the water, above its surface", () => {
  const { named } = place("pier");
  const [{ x, y, z, yaw }] = named("pier_long");
  const level = world.field.waterAt(x, z)!;
  expect(y + kit.size("pier_long")!.y - level).toBeCloseTo(1.1);
  const halfM = kit.size("pier_long")!.z / 2;
  const depth = [-halfM, halfM].map((m) => level - groundAt(x + Math.sin(yaw) * m, z + Math.cos(yaw) * m));
  expect([depth[0] < 0.5, depth[1] > 0.2]).toEqual([true, true]);
  for (const boat of named("fishing_boat")) expect(world.field.waterAt(boat.x, boat.z)).toBeDefined();
});

it("hangs wires between pylons, lowest in the middle", () => {
  const {
    named,
    sink: { group },
  } = place("pylons");
  const pylons = named("power_pylon");
  const {
    geometry: {
      attributes: { position },
    },
  } = group.getObjectByName("wires") as LineSegments;
  expect(position.count).toBe((pylons.length - 1) * 3 * 8 * 2);
  const heights = Array.from({ length: 9 }, (_, i) => position.getY(i === 8 ? 15 : 2 * i));
  const chord = (i: number) => heights[0] + (i / 8) * (heights[8] - heights[0]);
  const sag = heights.map((height, i) => chord(i) - height);
  expect(Math.max(...sag)).toBeCloseTo(sag[4]);
  expect(sag[4]).toBeCloseTo(0.035 * Math.hypot(pylons[1].x - pylons[0].x, pylons[1].z - pylons[0].z), 1);
});

it("gives way to the landmark that the route was given a place for, wherever that stands", () => {
  const lighthouse = spots.find(({ kind }) => kind === "lighthouse")!;
  const own = routeLandmarks("klippenkueste", world).find(({ kind }) => kind === "leuchtturm")!;
  expect(Math.hypot(own.x - lighthouse.x, own.z - lighthouse.z)).toBeGreaterThan(1000);
  expect([place("lighthouse").named("pr_lighthouse"), place("castle").named("castle_keep").length]).toEqual([[], 1]);
});
