import { Group, type InstancedMesh, Matrix4, Vector3 } from "three";
import { expect, it } from "vitest";
import { boxSite } from "../../../../tests/tools/boxModels";
import { bytesPerCall } from "../../../../tests/tools/bytesPerCall";
import { StepRunner, whole } from "../../../core/steps";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { routeEntryById } from "../../routes/catalog";
import { groundBeside } from "../../view/scenery/groundBeside";
import { DecorKit } from "../decor/decorKit";
import { eggSink } from "../decor/eggSink";
import { buildFloating } from "../decor/floatingMeshes";
import { placeDecor } from "../decor/placeDecor";
import { SectionPlacer } from "../placement/sectionPlacer";
import { shorelineOf } from "../placement/shoreline";

const world = buildWorldLayout(routeEntryById("spiegelsee")!);
const groundAt = groundBeside(world, (x, z) => world.grid.heightAt(x, z));
const kit = new DecorKit(boxSite());

const all = world.sections.map((section) => {
  const placer = new SectionPlacer({ world, groundAt, shelf: kit, isLow: false }, section);
  new StepRunner(placeDecor(placer, eggSink(new Group()), kit)).runUntil(Infinity);
  return placer;
});

it("leads jetties from the bank onto the water, each with its boat", () => {
  const jetties = all.flatMap(({ placed }) => placed.filter(({ name }) => name === "pr_jetty"));
  expect(jetties.length).toBeGreaterThan(3);
  for (const { x, z, yaw } of jetties) {
    const depthAt = (m: number) => world.field.waterAt(x, z)! - groundAt(x + Math.sin(yaw) * m, z + Math.cos(yaw) * m);
    expect([depthAt(-5) < 0, depthAt(5) > 0.3]).toEqual([true, true]);
    expect(all.some(({ afloat }) => afloat.some((boat) => Math.hypot(boat.x - x, boat.z - z) < 5))).toBe(true);
  }
});

it("keeps what floats and swims on deep water, with room around it", () => {
  for (const { afloat, animals } of all) {
    for (const [i, { x, z, driftM }] of afloat.entries()) {
      expect(world.field.waterAt(x, z)! - groundAt(x, z)).toBeGreaterThan(driftM > 1 ? 1.3 : 0);
      for (const other of afloat.slice(0, i)) expect(Math.hypot(other.x - x, other.z - z)).toBeGreaterThan(10);
    }
    for (const { x, z, swims, name } of animals)
      expect([
        name,
        swims,
        world.field.waterAt(x, z) !== undefined && groundAt(x, z) < world.field.waterAt(x, z)!,
      ]).toEqual([name, swims, swims]);
  }
  expect(all.flatMap(({ animals }) => animals.filter(({ swims }) => swims)).length).toBeGreaterThan(10);
});

it("has boats also where the lake lies further off than any shore of the road", () => {
  expect(all.filter((placer) => !whole(shorelineOf(placer)) && placer.afloat.length > 0).length).toBeGreaterThan(2);
});

it("lets boats drift around their moorings, and leaves next to no garbage", () => {
  const { afloat } = all.find((placer) => placer.afloat.length > 2)!;
  const sink = eggSink(new Group());
  new StepRunner(buildFloating(kit, afloat, sink)).runUntil(Infinity);
  const boats = sink.group.children[0] as InstancedMesh;
  const placeAt = (timeS: number) => {
    for (const move of sink.animators) move(timeS);
    return new Vector3().setFromMatrixPosition(new Matrix4().fromArray(boats.instanceMatrix.array));
  };
  const { x, z, driftM } = afloat.find(({ name }) => name === boats.name)!;
  const [early, late] = [placeAt(0), placeAt(30)];
  expect(early.distanceTo(late)).toBeGreaterThan(0.01);
  expect(Math.hypot(late.x - x, late.z - z)).toBeLessThan(1.5 * driftM);
  let timeS = 0;
  expect(
    bytesPerCall(() => {
      for (const move of sink.animators) move((timeS += 1 / 60));
    }),
  ).toBeLessThan(300);
});
