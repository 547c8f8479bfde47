import { Box3, type Mesh, Raycaster, Vector3 } from "three";
import { afterAll, beforeAll, expect, it } from "vitest";
import { whole } from "../../../../../core/steps";
import { disposeGeometries } from "../../../../mesh/disposeGeometries";
import { disposeLandmarkMaterials, prepareLandmarkMaterials } from "../../kit/landmarkMaterials";
import type { LandmarkLevel } from "../landmarkBuilder";
import { buildCastle } from "./buildCastle";

const placement = { kind: "burg", x: 0, y: 0, z: 0, yaw: 0, at: 0, lat: 0, r: 31 } as const;
/** Ground that falls towards the road and to one side, as on the castle's hill. */
const slope = (x: number, z: number) => Math.min(0, -0.2 * z - 0.15 * x);

const castle = (level: LandmarkLevel) => whole(buildCastle({ placement, level, groundAt: slope }));

beforeAll(() => {
  disposeGeometries(whole(prepareLandmarkMaterials()));
});
afterAll(disposeLandmarkMaterials);

it("has the same outline from afar as from nearby", () => {
  const [high, low] = (["high", "low"] as const).map((level) => new Box3().setFromObject(castle(level), true));
  expect(low.max.distanceTo(high.max)).toBeLessThan(0.5);
  // Only x and z count: the undersides are hidden in the ground.
  expect(Math.hypot(low.min.x - high.min.x, low.min.z - high.min.z)).toBeLessThan(0.5);
});

it("has a way to the gate, from the ground to the courtyard, without a step", () => {
  const stone = castle("high").children.reduce((one, other) =>
    (one as Mesh).geometry.attributes.position.count > (other as Mesh).geometry.attributes.position.count ? one : other,
  );
  const heightAt = (x: number, z: number) =>
    Math.max(
      slope(x, z),
      new Raycaster(new Vector3(x, 1.9, z), new Vector3(0, -1, 0)).intersectObject(stone)[0]?.point.y ?? -Infinity,
    );
  const way = [
    ...Array.from({ length: 40 }, (_, i) => [-39 + i, 30]),
    ...Array.from({ length: 14 }, (_, i) => [0, 30 - i]),
  ];
  const heights = way.map(([x, z]) => heightAt(x, z));
  for (let i = 1; i < heights.length; i++)
    expect(Math.abs(heights[i] - heights[i - 1]), `at ${way[i].join()}`).toBeLessThan(0.45);
  expect(heights.at(-1)).toBeCloseTo(0.27, 1);
});
