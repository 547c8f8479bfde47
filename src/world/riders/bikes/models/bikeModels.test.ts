import { Quaternion, type SkinnedMesh, Vector3 } from "three";
import { expect, it, vi } from "vitest";
import { type Model, type ModelNode, readScene, smallBox as box } from "../../../../../tests/tools/smallModels";
import { linearColour } from "../../../../core/colour";
import { applyBikePose } from "../bikeParts";
import type { BikeParts } from "../bikeRecords";
import { BikeModelFiles } from "./bikeModelFiles";
import { buildBikeNow } from "./buildBike";

const nodes: ModelNode[] = [
  { name: "rad", extras: { lenkwinkel: "66" } },
  { name: "hinterrad", below: "rad", at: [0, 0.3, -0.5] },
  { name: "lenkung", below: "rad", at: [0, 0.8, 0.4] },
  { name: "vorderrad", below: "lenkung", at: [0, -0.5, 0.1] },
  { name: "kurbel", below: "rad", at: [0, 0.3, 0] },
  { name: "pedal_l", below: "kurbel", at: [0.1, 0.17, 0] },
  { name: "pedal_r", below: "kurbel", at: [-0.1, -0.17, 0] },
  { name: "anker_sattel", below: "rad", at: [0, 0.9, 0] },
  { name: "anker_griff_l", below: "rad", at: [0.2, 1, 0.4] },
];
/** A saddle, its post, the tube around it, a bar and a wheel. */
const meshes = [
  box("gummi", [0, 0.9, 0.1], "rad"),
  box("metall", [0, 0.8, 0], "rad"),
  box("rahmen", [0, 0.7, 0], "rad"),
  box("kunststoff", [0.2, 0.2, 0], "lenkung"),
  box("gummi", [0, 0.3, 0], "vorderrad"),
];
const small: Model = { nodes, meshes, plainPositions: true };

/** Files by name, in place of those that ship with the program. */
async function loaded(files: Record<string, Model | string>) {
  const load = vi.fn(async (path: string) => {
    const file = files[path.replace("models/", "")];
    if (file === undefined) throw new Error("404");
    return readScene(file);
  });
  const models = new BikeModelFiles(load);
  await Promise.all([models.loadBikeModels(), models.loadBikeModels()]);
  return { models, load };
}

/** Middles of the boxes, by material and from the rear to the front. */
function boxes({ root }: BikeParts): Record<string, number[][]> {
  const point = new Vector3();
  return Object.fromEntries(
    (root.children as SkinnedMesh[]).map((mesh) => {
      mesh.skeleton.update();
      const { count } = mesh.geometry.attributes.position;
      return [
        mesh.name,
        Array.from({ length: count / 24 }, (_, i) => {
          const middle = new Vector3();
          for (let k = 0; k < 24; k++) middle.add(mesh.getVertexPosition(24 * i + k, point));
          return middle
            .divideScalar(24)
            .toArray()
            .map((value) => Math.round(1000 * value) / 1000 + 0);
        }).sort((a, b) => a[2] - b[2]),
      ];
    }),
  );
}

it("lifts saddle and post to the rider's height, and leaves the frame where it is", async () => {
  const { models } = await loaded({ bike_gravel: small });
  const bike = buildBikeNow("gravel", { color: 0xff0000, detail: "high", saddleHeight: 0.7 }, models);
  expect(boxes(bike)).toEqual({
    "bike-rubber": [
      [0, 1, 0.1],
      [0, 0.6, 0.5],
    ],
    "bike-metal": [[0, 0.9, 0]],
    "bike-paint": [[0, 0.7, 0]],
    "bike-carbon": [[0.2, 1, 0.4]],
  });
  expect(bike.anchors.saddle.toArray()).toEqual([0, expect.closeTo(1), 0]);
  const { color } = (bike.root.getObjectByName("bike-paint") as SkinnedMesh).geometry.attributes;
  expect([color.getX(0), color.getY(0)]).toEqual([expect.closeTo(0.5 * linearColour(0xff0000)[0], 3), 0]);
  // The model itself is as before.
  expect(
    boxes(buildBikeNow("gravel", { color: 0, detail: "high", saddleHeight: 0.601 }, models))["bike-metal"],
  ).toEqual([[0, 0.8, 0]]);
});

it("turns bar and front wheel about the steering axis, of 73° when the file has no number for it", async () => {
  const { models } = await loaded({ bike_gravel: small });
  const bike = buildBikeNow("gravel", { color: 0, detail: "low" }, models);
  const { origin, dir } = bike.anchors.steerAxis;
  expect((Math.atan2(dir.y, -dir.z) * 180) / Math.PI).toBeCloseTo(73);
  applyBikePose(bike, { crank: 0, wheel: 0, steer: 0.6 });
  const turned = (x: number, y: number, z: number) =>
    new Vector3(x, y, z)
      .sub(origin)
      .applyQuaternion(new Quaternion().setFromAxisAngle(dir, 0.6))
      .add(origin)
      .toArray()
      .map((value) => expect.closeTo(value, 2) as number);
  expect(boxes(bike)["bike-low"].slice(-2)).toEqual([turned(0.2, 1, 0.4), turned(0, 0.6, 0.5)]);
  expect(bike.root.userData.fixedBar).toBeUndefined();
});

it("keeps the bar still on a bike without a steering pivot", async () => {
  const still = nodes
    .filter(({ name }) => name !== "lenkung")
    .map((node) => (node.name === "vorderrad" ? { ...node, below: "rad", at: [0, 0.3, 0.5] as const } : node));
  const { models } = await loaded({
    bike_gravel: { nodes: still, meshes: meshes.filter(({ below }) => below !== "lenkung"), plainPositions: true },
  });
  const bike = buildBikeNow("gravel", { color: 0, detail: "low" }, models);
  const before = boxes(bike);
  applyBikePose(bike, { crank: 0, wheel: 0, steer: 0.6 });
  expect([boxes(bike), bike.root.userData.fixedBar]).toEqual([before, true]);
});

it("takes the next finer level for one that is missing", async () => {
  const only = (material: string): Model => ({ ...small, meshes: [box(material, [0, 0.5, 0], "rad")] });
  const { models } = await loaded({
    bike_aero: only("metall"),
    bike_aero_lod1: only("gummi"),
    bike_beach: only("metall"),
    bike_beach_lod2: only("gummi"),
  });
  const materials = (type: "aero" | "beach") =>
    ["high", "medium"].map((detail) => Object.keys(boxes(buildBikeNow(type, { color: 0, detail }, models))).join());
  expect([materials("aero"), materials("beach")]).toEqual([
    ["bike-metal", "bike-rubber"],
    ["bike-metal", "bike-metal"],
  ]);
});

it.each([
  { what: "a page", file: "<!doctype html><title>Tarnwell</title>" },
  { what: "a bike without pedals", file: { ...small, nodes: nodes.filter(({ name }) => !name.startsWith("pedal")) } },
  { what: "half a file", file: "glTF" },
])("rides the road bike when there is $what in place of a model", async ({ file }) => {
  const { models, load } = await loaded({ bike_gravel: file });
  expect(load.mock.calls.filter(([path]) => path === "models/bike_gravel")).toHaveLength(1);
  expect(models.bike("gravel")).toBeUndefined();
  expect(buildBikeNow("gravel", { color: 0, detail: "low" }, models).anchors.pedalAxis.toArray()).toEqual([
    0, 0.27, -0.09,
  ]);
});

it("puts a helmet on a head, in its rider's colour and with a visor that darkens towards the brow", async () => {
  const helmet: Model = {
    nodes: [{ name: "helm" }],
    plainPositions: true,
    meshes: [
      box("schale", [0, 0.1, 0], "helm"),
      box("visier", [0, 0, 0.1], "helm"),
      box("riemen", [0, -0.1, 0], "helm"),
    ],
  };
  const { models } = await loaded({
    helmet_road: helmet,
    helmet_road_lod1: { ...helmet, meshes: helmet.meshes.slice(0, 1) },
  });
  expect([models.hasHelmetModel("full"), models.hasHelmetModel("lod1")]).toEqual([true, false]);
  const { shell, visor } = models.helmetFromModel("full", 0xffffff, new Vector3(0, 1.7, 0), new Vector3(1, 2, 1))!;
  expect(shell.attributes.position.count).toBe(48);
  expect(shell.attributes.color.getX(0)).toBe(1);
  const greys = Array.from({ length: 24 }, (_, i) => [
    Math.round(100 * visor.attributes.position.getY(i)),
    visor.attributes.color.getX(i),
  ]);
  expect(new Map(greys as [number, number][])).toEqual(
    new Map([
      [172, expect.closeTo(0.04)],
      [168, expect.closeTo(0.16)],
    ]),
  );
});
