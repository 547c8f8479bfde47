import { type Mesh, Vector3 } from "three";
import { expect, it } from "vitest";
import type { RoutePoint } from "../records";
import { DraftFlowLines } from "./draftLines/draftFlowLines";
import { SpeedLines } from "./pickups/speedLines";

/** Head and tail of the first streak in the world. */
function ends(mesh: Mesh): [head: number[], tail: number[]] {
  mesh.updateMatrixWorld();
  const { position } = mesh.geometry.attributes;
  const at = (corner: number) => new Vector3().fromBufferAttribute(position, corner).add(new Vector3().fromBufferAttribute(position, corner + 1)).multiplyScalar(0.5)
    .applyMatrix4(mesh.matrixWorld).toArray().map((value) => Math.round(100 * value) / 100);
  return [at(0), at(2)];
}

it("lets air stream from the leader back to the rider, and fade when they are gone", () => {
  const flow = new DraftFlowLines(() => 0.5);
  const lines = flow.lines as Mesh;
  const leader = new Vector3(10, 1.975, 20);
  // Eastwards, halfway through the way of 0.35 to 6.95 m.
  for (let i = 0; i < 60; i++) flow.update(0.1, 0, 1, leader, 1, 0, 6);
  expect(ends(lines)).toEqual([[6.35, 3, 20], [5.75, 3, 20]]);
  expect(lines.visible).toBe(true);
  flow.update(0.1, 0, 1, null, 1, 0, 6);
  expect(lines.visible).toBe(false);
  flow.dispose();
});

it("lets air rush past a boosted rider, 12 m/s faster than they ride", () => {
  const speed = new SpeedLines(() => 0);
  const lines = speed.lines as Mesh;
  const at: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 1, alt: 100, grade: 0 };
  speed.update(0.1, false, 10, at);
  expect(lines.visible).toBe(false);
  speed.update(0.1, true, 10, at);
  expect(ends(lines)).toEqual([[2.5, 100.3, 9.6], [2.5, 100.3, 7]]);
  speed.dispose();
});
