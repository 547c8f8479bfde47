import { Box3, Raycaster, Vector3, type Group, type Mesh } from "three";
import { expect, it } from "vitest";
import { whole } from "../../../../core/steps";
import type { PlacedLandmark } from "../siting/placedLandmark";
import type { LandmarkBuilder, LandmarkLevel } from "./landmarkBuilder";
import { buildPassSign } from "./passSign";
import { buildRockArch } from "./rockArch";
import { buildStoneCross } from "./stoneCross";
import { buildViewpoint } from "./viewpoint";

/** Ground that falls away from the road. */
const groundAt = (_x: number, z: number) => Math.min(0, 0.4 * (z + 1));
const placement: PlacedLandmark = { kind: "passschild", x: 0, y: 1642, z: 0, yaw: 0, at: 0, lat: 0, r: 1 };

function modelOf(build: LandmarkBuilder, level: LandmarkLevel): Group {
  return whole(build({ placement, level, groundAt }));
}

it.each([
  { name: "pass sign", build: buildPassSign, topM: 3.5, footZ: 0 },
  { name: "stone cross", build: buildStoneCross, topM: 5.2, footZ: -0.75 },
  { name: "viewpoint", build: buildViewpoint, topM: 4, footZ: -7.2 },
  { name: "rock arch", build: buildRockArch, topM: 28, footZ: -8 },
])("has a $name that is as high from afar as from nearby, and stands in the slope", ({ build, topM, footZ }) => {
  const [low, high] = (["low", "high"] as const).map((level) => new Box3().setFromObject(modelOf(build, level), true));
  expect(Math.abs(high.max.y - topM)).toBeLessThan(1.2);
  expect(Math.abs(low.max.y - high.max.y)).toBeLessThan(0.5);
  for (const { min } of [low, high]) expect(min.y).toBeLessThan(groundAt(0, footZ));
});

it("closes the rock on all sides, and leaves a gate in it", () => {
  const rock = modelOf(buildRockArch, "high").children[0] as Mesh;
  const hits = (x: number, y: number, toZ: 1 | -1) =>
    new Raycaster(new Vector3(x, y, -30 * toZ), new Vector3(0, 0, toZ)).intersectObject(rock).length;
  expect([4, 10, 16].map((y) => hits(0, y, 1))).toEqual([0, 0, 0]);
  // Faces that look away aren't hit: a hole, or a face turned round, would show here.
  for (let y = 3; y < 20; y += 0.7)
    for (const x of [-17, 16])
      for (const toZ of [1, -1] as const)
        expect(hits(x * Math.sqrt(1 - (y / 29) ** 2), y, toZ), `at ${x}, ${y}`).toBeGreaterThan(0);
});
