import { type Mesh, Vector3 } from "three";
import { expect, it } from "vitest";
import type { RoutePoint } from "../records";
import { DraftFlowLines } from "./draftLines/draftFlowLines";
import { SpeedLines } from "./pickups/speedLines";

/** Head and tail of the first streak in the world. */
function ends(mesh: Mesh): [head: number[], tail: number[]] {
  mesh.updateMatrixWorld();
  const { position } = mesh.geometry.attributes;
  const at = (corner: number) =>
    new Vector3()
      .fromBufferAttribute(position, corner)
      .add(new Vector3().fromBufferAttribute(position, corner + 1))
      .multiplyScalar(0.5)
      .applyMatrix4(mesh.matrixWorld)
      .toArray()
      .map((value) => Math.round(100 * value) / 100);
  return [at(0), at(2)];
}

it("lets air stream from the leader back to the rider, and fade when they are gone", () => {
  const flow = new DraftFlowLines(() => 0.5);
  const lines = flow.lines as Mesh;
  const leader = new Vector3(10, 1.975, 20);
  const eye = new Vector3(-5, 3, 20);
  // The road leads eastwards, and the streak is halfway on its way from 0.35 to 6.95 m behind the leader.
  for (let i = 0; i < 60; i++) flow.update(0.1, 0, 1, leader, 1, 0, 6, eye);
  expect(ends(lines)).toEqual([
    [6.35, 3, 20],
    [5.75, 3, 20],
  ]);
  expect(lines.visible).toBe(true);
  flow.update(0.1, 0, 1, null, 1, 0, 6, eye);
  expect(lines.visible).toBe(false);
  flow.dispose();
});

it("shows no air right before the eye, as for a camera between leader and rider", () => {
  const flow = new DraftFlowLines(() => 0.5);
  const { color } = (flow.lines as Mesh).geometry.attributes;
  const leader = new Vector3(10, 2, 20);
  const brightFrom = (x: number, z: number) => {
    for (let i = 0; i < 60; i++) flow.update(0.1, 0, 1, leader, 1, 0, 6, new Vector3(x, 3, z));
    return color.getX(0);
  };
  // The first streak is at 6.35 m eastwards.
  const usual = brightFrom(-5, 20);
  expect(usual).toBeGreaterThan(0.1);
  expect([brightFrom(6.35, 21.5), brightFrom(6.35, 26) / usual]).toEqual([0, 1]);
  expect(brightFrom(9.5, 20)).toBeGreaterThan(0);
  flow.dispose();
});

it("lets air rush past a boosted rider, 12 m/s faster than they ride", () => {
  const speed = new SpeedLines(() => 0);
  const lines = speed.lines as Mesh;
  const at: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 1, alt: 100, grade: 0 };
  speed.update(0.1, false, 10, at);
  expect(lines.visible).toBe(false);
  speed.update(0.1, true, 10, at);
  expect(ends(lines)).toEqual([
    [2.5, 100.3, 9.6],
    [2.5, 100.3, 7],
  ]);
  speed.dispose();
});
