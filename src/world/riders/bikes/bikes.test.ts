import { type BufferGeometry, Mesh, type Object3D, PerspectiveCamera, Vector3 } from "three";
import { expect, it } from "vitest";
import { countingRenderer, held } from "../../../../tests/tools/countingRenderer";
import { StepRunner } from "../../../core/steps";
import { at, steerAxis, steerPivot } from "./bikeGeometry";
import { bikeMaterials } from "./bikeMaterials";
import { applyBikePose, disposeBikeInstance } from "./bikeParts";
import type { BikeLook, BikeParts } from "./bikeRecords";
import { bikeColours } from "./detail";
import { insertBreaks, resampleLoop } from "./paths";
import { toothedRing } from "./rings";
import { buildProceduralBike } from "./road/buildProceduralBike";
import { chainCircles, chainPath } from "./road/chain";
import { sweepTube } from "./sweepTube";

function build(look: Partial<BikeLook> & { detail: string }): BikeParts {
  const runner = new StepRunner(buildProceduralBike({ color: 0xc8281e, ...look }));
  runner.runUntil(Infinity);
  return runner.result!;
}

const meshesOf = (root: Object3D) => {
  const meshes: Mesh[] = [];
  root.traverse((part) => {
    if (part instanceof Mesh) meshes.push(part);
  });
  return meshes;
};

/**
 * Volume of the solid that the triangles enclose: below zero when they face inwards, and wrong when there is a hole.
 */
function volume({ attributes: { position }, index }: BufferGeometry): number {
  const [a, b, c] = [0, 1, 2].map(() => new Vector3());
  let sum = 0;
  for (let i = 0; i < index!.count; i += 3) {
    [a, b, c].forEach((corner, k) => corner.fromBufferAttribute(position, index!.getX(i + k)));
    sum += a.dot(b.cross(c)) / 6;
  }
  return sum;
}

it.each([
  { way: "along the bike", to: at(0, 0, 2), n: 2, area: Math.PI },
  { way: "against it", to: at(0, 0, -2), n: 2, area: Math.PI },
  { way: "along the side that its width is measured by", to: at(2, 0, 0), n: 2, area: Math.PI },
  { way: "with a squarer section", to: at(0, 2, 0), n: 20, area: 3.96 },
])("closes a tube $way", ({ to, n, area }) => {
  const tube = sweepTube([at(0, 0, 0), to], { radial: 96, n, w: 0.3, d: 0.2, color: 0, caps: true });
  expect(volume(tube) / (2 * 0.3 * 0.2)).toBeCloseTo(area, 1);
});

it("changes colour at once where it is told to", () => {
  const path = [at(0, 0, 0), at(0, 0, 1)];
  expect(insertBreaks(path, [0, 0.5]).map(({ z }) => z)).toEqual([
    0,
    expect.closeTo(0.0004),
    expect.closeTo(0.4996),
    expect.closeTo(0.5004),
    1,
  ]);
});

it("gives a cog a second colour only when it has one", () => {
  const vertices = (toothColour: number) =>
    toothedRing(12, 0, 0.002, 0.01, -1, false, 0x111111, toothColour).attributes.position.count;
  expect([vertices(0x111111), vertices(0x222222)]).toEqual([4 * 24, 5 * 24]);
});

it("lays the chain around all wheels in even links", () => {
  const { pts, step } = resampleLoop(chainPath(chainCircles), 110);
  for (const [k, { z, y }] of pts.entries()) {
    const next = pts[(k + 1) % pts.length];
    expect(Math.hypot(next.z - z, next.y - y)).toBeGreaterThan(0.97 * step);
    for (const circle of chainCircles)
      expect(Math.hypot(z - circle.z, y - circle.y)).toBeGreaterThan(circle.radius - 0.001);
  }
});

it.each([
  { detail: "low", calls: 7, triangles: 3000 },
  { detail: "anything", calls: 7, triangles: 3000 },
  { detail: "medium", calls: 20, triangles: 20_000 },
  { detail: "high", calls: 22, triangles: 140_000 },
])("builds a $detail bike as few meshes", ({ detail, calls, triangles }) => {
  const bike = build({ detail });
  const meshes = meshesOf(bike.root);
  expect(meshes.length).toBeLessThanOrEqual(calls);
  expect(bike.triangles).toBeLessThan(triangles);
  expect(
    meshes.every(
      ({ material, castShadow }) => (material === bikeMaterials.low) === (calls === 7) && castShadow === calls > 7,
    ),
  ).toBe(true);
  for (const { geometry } of meshes) expect(geometry.attributes.position.array.every(Number.isFinite)).toBe(true);
  disposeBikeInstance(bike);
});

it("steers fork and front wheel about the head tube, and nothing else", () => {
  const bike = build({ detail: "low" });
  const lowest = (node: Object3D) => {
    bike.root.updateMatrixWorld(true);
    return new Vector3().setFromMatrixPosition(node.matrixWorld);
  };
  const [front, rear] = [lowest(bike.wheelF), lowest(bike.wheelR)];
  expect(front.toArray()).toEqual([0, 0.34, 0.495].map((value) => expect.closeTo(value)));
  applyBikePose(bike, { crank: 1, wheel: 2, steer: 0.5 });
  const turned = front.clone().sub(steerPivot).applyAxisAngle(steerAxis, 0.5).add(steerPivot);
  expect(lowest(bike.wheelF).distanceTo(turned)).toBeLessThan(1e-6);
  expect(lowest(bike.wheelR)).toEqual(rear);
  expect(bike.pedalL.rotation.x + bike.crank.rotation.x).toBe(0);
  disposeBikeInstance(bike);
});

it.each([
  [0.3, 0.54],
  [1.2, 0.84],
  [undefined, 0.725],
])("with a saddle height of %s builds it at %s", (saddleHeight, built) => {
  const { anchors, root } = build({ detail: "low", saddleHeight });
  expect(anchors.saddle.distanceTo(anchors.pedalAxis)).toBeCloseTo(built);
  disposeBikeInstance({ root });
});

it("picks an accent that stands out, unless it is given one", () => {
  expect([0xf4f4f4, 0x1f2226].map((color) => bikeColours({ color }).accent)).toEqual([0x16181c, 0xf2f2f2]);
  expect(bikeColours({ color: 0xf4f4f4, accent: 0xf4f4f4 }).accent).toBe(0xf4f4f4);
});

it("leaves nothing on the graphics card", () => {
  const renderer = countingRenderer();
  const bike = build({ detail: "high" });
  const camera = new PerspectiveCamera();
  camera.position.set(0, 1, 4);
  renderer.render(bike.root, camera);
  expect(held(renderer).geometries).toBeGreaterThan(15);
  disposeBikeInstance(bike);
  for (const material of Object.values(bikeMaterials)) material.dispose();
  expect(held(renderer)).toEqual({ geometries: 0, textures: 0, programs: 0 });
});
