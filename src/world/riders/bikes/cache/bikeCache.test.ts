import { DirectionalLight, Group, PerspectiveCamera, Scene, type SkinnedMesh, Vector3 } from "three";
import { expect, it, vi } from "vitest";
import { countingRenderer, held } from "../../../../../tests/tools/countingRenderer";
import type { BikeLevel } from "../../../records";
import { bikeMaterials } from "../bikeMaterials";
import { applyBikePose } from "../bikeParts";
import type { BikeParts } from "../bikeRecords";
import { bikeSamples } from "../jointedBike";
import { buildBikeSteps } from "../models/buildBike";
import { BikeBuildCache } from "./bikeBuildCache";
import { bikeLevelFor } from "./bikeLevels";
import { BikeLod } from "./bikeLod";

const red = { color: 0xc8281e, saddleHeight: 0.7 };
const emptied = (cache: BikeBuildCache) => {
  while (cache.stats.queued > 0) cache.pump(1000);
};

it.each<[from: BikeLevel, awayM: number, isFine: boolean, to: BikeLevel]>([
  ["low", 15, true, "low"],
  ["low", 13, true, "medium"],
  ["medium", 18, true, "medium"],
  ["medium", 19, true, "low"],
  ["medium", 5, false, "low"],
  ["medium", 37, true, "far"],
  ["low", 30, false, "low"],
  ["far", 30, false, "far"],
  ["far", 27, false, "low"],
  ["low", 37, false, "far"],
])("from %s at %i m (fine: %s) to %s", (from, awayM, isFine, to) => {
  expect(bikeLevelFor(awayM, from, isFine)).toBe(to);
});

it("shows a finer level only once it is built, and builds each bike once", () => {
  const build = vi.fn(buildBikeSteps);
  const cache = new BikeBuildCache({ schedule: null, build });
  const [parent, prepare] = [new Group(), vi.fn()];
  const bikes = [red, { ...red, type: "road" as const }].map((look) => new BikeLod(cache, look, parent, prepare));
  expect(bikes.map((bike) => [bike.show("medium"), bike.level])).toEqual([
    [undefined, "low"],
    [undefined, "low"],
  ]);
  cache.pump(0);
  expect(bikes[0].show("medium")).toBeUndefined();
  emptied(cache);
  for (const bike of bikes) expect(bike.show("medium")).toBe(bike.active);
  expect(build.mock.calls.map(([, { detail }]) => detail)).toEqual(["low", "medium"]);
  expect(parent.children.map(({ visible }) => visible)).toEqual([false, false, true, true]);
  expect(prepare).toHaveBeenCalledTimes(4);
  for (const bike of bikes) bike.dispose();
  expect(parent.children).toEqual([]);
});

it("keeps the level that is shown when a build fails, and tries no second time", () => {
  const errors = vi.spyOn(console, "error").mockImplementation(() => {});
  const build = vi.fn(function* (...args: Parameters<typeof buildBikeSteps>) {
    yield;
    if (args[1].detail === "medium") throw new Error("broken");
    return yield* buildBikeSteps(...args);
  });
  const cache = new BikeBuildCache({ schedule: null, build });
  const bike = new BikeLod(cache, red, new Group(), () => {});
  for (let frame = 0; frame < 3; frame++) {
    emptied(cache);
    expect(bike.show("medium")).toBeUndefined();
  }
  expect([bike.level, bike.show("far") === bike.active, build.mock.calls.length]).toEqual(["low", true, 2]);
  expect(errors).toHaveBeenCalledOnce();
  errors.mockRestore();
});

it("lets only the cranks turn on a bike far away", () => {
  const cache = new BikeBuildCache({ schedule: null });
  cache.request(red, "far");
  emptied(cache);
  const [low, far] = (["low", "far"] as const).map((level) => cache.take(red, level)!);
  /** How many vertices a pose moves, besides those of the crankset and its pedals. */
  const moved = (bike: BikeParts, pose: Parameters<typeof applyBikePose>[1]) => {
    const mesh = bike.root.children[0] as SkinnedMesh;
    const places = () => {
      mesh.skeleton.update();
      return Array.from({ length: mesh.geometry.attributes.position.count }, (_, vertex) =>
        mesh.getVertexPosition(vertex, new Vector3()),
      );
    };
    applyBikePose(bike, { crank: 0, wheel: 0 });
    const before = places();
    applyBikePose(bike, pose);
    return places().filter((place, vertex) => place.distanceTo(before[vertex]) > 0.001).length;
  };
  expect(moved(low, { crank: 0, wheel: 1, steer: 0.3 })).toBeGreaterThan(100);
  expect(moved(far, { crank: 0, wheel: 1, steer: 0.3 })).toBe(0);
  expect(moved(far, { crank: 1, wheel: 0 })).toBeGreaterThan(50);
});

it("frees the oldest bike that nobody rides, and in the end all", () => {
  const renderer = countingRenderer();
  const scene = new Group();
  const cache = new BikeBuildCache({ schedule: null, maxEntries: 2 });
  const take = (color: number) => cache.take({ color }, "low", true)!;
  const [first, second, third] = [1, 2, 3].map(take);
  expect(cache.size).toBe(3);
  scene.add(first.root, second.root, third.root);
  const camera = new PerspectiveCamera();
  camera.position.set(0, 0.5, 4);
  renderer.render(scene, camera);
  expect(renderer.info.render.calls).toBe(3);
  cache.release(second);
  cache.release(second);
  expect([cache.size, cache.stats.templates, scene.children.length]).toEqual([2, 2, 2]);
  cache.dispose();
  expect(held(renderer)).toMatchObject({ geometries: 0, textures: 0 });
  expect(() => new BikeLod(cache, red, scene, () => {})).toThrow("Rad nicht verfügbar");
});

it("links no shader when somebody joins, whose bikes are prepared by a hidden sample", () => {
  const renderer = countingRenderer();
  renderer.shadowMap.enabled = true;
  const [scene, sun, camera] = [new Scene(), new DirectionalLight(), new PerspectiveCamera()];
  sun.castShadow = true;
  camera.position.set(0, 0.5, 4);
  const samples = bikeSamples(Object.values(bikeMaterials));
  scene.add(sun, samples.root);
  renderer.compile(scene, camera);
  const prepared = renderer.info.programs!.length;
  expect(prepared).toBeLessThan(4);

  const cache = new BikeBuildCache({ schedule: null });
  const bike = new BikeLod(cache, red, scene, () => {});
  emptied(cache);
  for (const level of ["low", "medium", "far"] as const) {
    bike.show(level);
    renderer.render(scene, camera);
  }
  expect(renderer.info.programs).toHaveLength(prepared);
  cache.dispose();
  samples.dispose();
});

it("builds in idle time, and not when there is hardly any", () => {
  const runs: ((budgetMs: number) => void)[] = [];
  const callOff = vi.fn();
  const cache = new BikeBuildCache({
    schedule: (run) => {
      runs.push(run);
      return callOff;
    },
    build: function* (...args) {
      return yield* buildBikeSteps(...args);
    },
  });
  cache.request(red, "low");
  cache.request(red, "low");
  cache.request(red, "medium");
  expect(runs).toHaveLength(1);
  runs[0](0.2);
  expect(cache.stats.maxStepMs).toBe(0);
  runs[1](Infinity);
  expect([cache.stats.templates, cache.stats.queued, runs.length]).toEqual([2, 0, 2]);
  cache.request(red, "far");
  cache.dispose();
  expect(callOff).toHaveBeenCalledOnce();
  runs[2](5);
  expect(cache.stats.templates).toBe(0);
});
