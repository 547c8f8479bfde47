import { AmbientLight, PerspectiveCamera, Scene, Vector3 } from "three";
import { expect, it } from "vitest";
import { countingRenderer } from "../../../../tests/tools/countingRenderer";
import { hillyLoop } from "../../../../tests/tools/hillyWorld";
import type { CourseMark } from "../../records";
import { besideRoute } from "../../routes/besideRoute";
import { archLook } from "./archLook";
import { MarkArches } from "./markArches";

const route = hillyLoop();
const { length } = route;
const mark = (startM: number, endM: number): CourseMark => ({ kind: "kom", startM, endM, gainM: 50, gradePct: 5 });

it("shows an arch from 900 m before it to 60 m behind it, also over the lap's end", () => {
  const arches = new MarkArches(route, [mark(100, length / 2)], archLook);
  const [start] = arches.group.children;
  const isSeen = (distanceM: number, isLoop = true) => {
    arches.update(distanceM, length, isLoop, 0, 0);
    return start.visible;
  };
  expect([159, 160, length - 799, length - 800].map((at) => isSeen(at))).toEqual([true, false, true, false]);
  expect(isSeen(length - 799, false)).toBe(false);
  arches.dispose();
});

it("keeps an arch in the land of who turns off the main road", () => {
  const arches = new MarkArches(route, [mark(100, length / 2)], archLook);
  const [start] = arches.group.children;
  const isSeenFrom = (awayM: number) => {
    const { x, z } = besideRoute(route, 100, awayM);
    arches.update(null, length, true, x, z);
    return start.visible;
  };
  expect([isSeenFrom(899), isSeenFrom(901)]).toEqual([true, false]);
  arches.dispose();
});

it("knows where its lamps and its banner are", () => {
  const arches = new MarkArches(route, [], archLook);
  const { x, z, alt } = besideRoute(route, 700, -6.1);
  const lamp = arches.topOf(route, 700, -1, new Vector3());
  expect(lamp.distanceTo(new Vector3(x, alt + 5.75, z))).toBeLessThan(0.001);
  expect(arches.centerOf(route, 700, lamp).y).toBeCloseTo(alt + 4.975);
  arches.dispose();
});

it("draws each arch in two calls and leaves nothing behind", () => {
  const renderer = countingRenderer();
  const arches = new MarkArches(route, [mark(100, 200), mark(300, 400)], archLook);
  const scene = new Scene().add(arches.group, new AmbientLight());
  arches.update(150, length, true, 0, 0);
  for (const arch of arches.group.children)
    arch.traverse((part) => {
      part.frustumCulled = false;
    });
  renderer.render(scene, new PerspectiveCamera());
  expect(renderer.info.render.calls).toBe(8);
  arches.dispose();
  expect({ ...renderer.info.memory, programs: renderer.info.programs?.length }).toEqual({
    geometries: 0,
    textures: 0,
    programs: 0,
  });
});
