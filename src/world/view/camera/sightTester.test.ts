import { BoxGeometry, Group, InstancedMesh, Matrix4, Mesh, MeshBasicMaterial, Object3D, Scene } from "three";
import { expect, it, vi } from "vitest";
import { StepRunner } from "../../../core/steps";
import type { SightData } from "../../landscape/buildSite";
import { vec } from "./cameraRecords";
import { SightTester } from "./sightTester";

const paint = new MeshBasicMaterial();
const glass = new MeshBasicMaterial({ transparent: true });
/** A wall on the ground, 9.5 m ahead of whoever looks. */
const wall = (heightM: number, material = paint) =>
  new Mesh(new BoxGeometry(1, heightM, 20).translate(10, heightM / 2, 0), material);
const as = <T extends Object3D>(object: T, sight: SightData["sight"]): T =>
  Object.assign(object, { userData: { sight } });
const trunk = new BoxGeometry(1, 8, 1).translate(14, 4, 0);

function sceneWith(object: Object3D, name = "decor"): Scene {
  const scene = new Scene().add(Object.assign(new Group(), { name }).add(object)) as Scene;
  scene.updateMatrixWorld(true);
  return scene;
}

function testerOf(scene: Scene): SightTester {
  const sight = new SightTester(scene);
  new StepRunner(sight.prepareScene()).runUntil(Infinity);
  return sight;
}

const look = (sight: SightTester) => sight.hit(vec(0, 1.2, 0), vec(20, 1.6, 0));

it.each([
  { what: "a wall", object: wall(2.6), hitM: 9.5 },
  { what: "a low wall", object: wall(2.4), hitM: Infinity },
  { what: "glass", object: wall(4, glass), hitM: Infinity },
  { what: "the ground", object: wall(4), group: "terrain", hitM: Infinity },
  { what: "a tree with a trunk to stand for it", object: as(wall(8), trunk), hitM: 13.5 },
  {
    what: "a group with a trunk to stand for all in it",
    object: as(new Group().add(wall(8), wall(4)), trunk),
    hitM: 13.5,
  },
  { what: "a group that never hides anybody", object: as(new Group().add(wall(8)), null), hitM: Infinity },
])("looks for $what", ({ object, group, hitM }) => {
  expect(look(testerOf(sceneWith(object, group)))).toBeCloseTo(hitM, 1);
});

it("meets the one tall tree of a hedge", () => {
  const trees = new InstancedMesh(new BoxGeometry(1, 1, 1), paint, 40);
  for (let i = 0; i < 40; i++) {
    const tall = i === 15 ? 6 : 2;
    trees.setMatrixAt(i, new Matrix4().makeScale(1, tall, 1).setPosition(i, tall / 2, 0));
  }
  const sight = testerOf(sceneWith(trees, "vegetation"));
  expect(sight.hit(vec(-1, 1, 0), vec(39, 1, 0))).toBeCloseTo(15.5, 1);
  expect(sight.hit(vec(0, 1, 0), vec(0, 1, 0))).toBe(Infinity);
});

it("looks through what nobody has prepared, and learns it when there is time", () => {
  const near = wall(4);
  const far = wall(4).translateX(500);
  for (const { geometry } of [near, far]) geometry.computeBoundingSphere();
  const sight = new SightTester(sceneWith(new Group().add(near, far)));
  const sorts = vi.spyOn(far.geometry, "getAttribute");
  expect(look(sight)).toBe(Infinity);
  sight.work(0);
  expect(look(sight)).toBe(Infinity);
  sight.work(Infinity);
  expect(look(sight)).toBeCloseTo(9.5, 1);
  expect(sorts).not.toHaveBeenCalled();
});

it("sees on a ride through a wood, question by question, what somebody sees who just came", () => {
  const trees = new InstancedMesh(new BoxGeometry(0.6, 6, 0.6).translate(0, 3, 0), paint, 60);
  const place = new Matrix4();
  const plant = (shiftM: number) => {
    for (let i = 0; i < trees.count; i++)
      trees.setMatrixAt(i, place.setPosition((i + shiftM) % trees.count, 0, 2.5 * Math.sin(1.7 * (i + shiftM))));
    trees.instanceMatrix.needsUpdate = true;
  };
  plant(0);
  const scene = sceneWith(trees, "vegetation");
  const riding = testerOf(scene);
  const seen: number[] = [];
  const expected: number[] = [];
  for (let x = 0; x < 30; x += 0.17) {
    // The same trees, in another order.
    if (Math.round(100 * x) % 500 === 0) plant(x);
    for (const behindM of [6, 5.8]) {
      const line = [vec(x + behindM, 1.2, 0), vec(x, 2, 0.3 * Math.sin(x))] as const;
      seen.push(riding.hit(...line));
      expected.push(testerOf(scene).hit(...line));
    }
  }
  expect(seen).toEqual(expected);
  expect(new Set(expected).size).toBeGreaterThan(20);
});
