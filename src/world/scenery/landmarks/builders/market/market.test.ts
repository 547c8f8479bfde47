import { Box3, Raycaster, Vector3 } from "three";
import { afterAll, beforeAll, expect, it } from "vitest";
import { whole } from "../../../../../core/steps";
import { disposeGeometries } from "../../../../mesh/disposeGeometries";
import { disposeLandmarkMaterials, prepareLandmarkMaterials } from "../../kit/landmarkMaterials";
import { buildMarketSquare } from "./buildMarketSquare";

const placement = { kind: "marktplatz", x: 0, y: 0, z: 0, yaw: 0, at: 0, lat: 0, r: 30 } as const;
const slope = (_x: number, z: number) => Math.min(0, -0.04 * z);

beforeAll(() => {
  disposeGeometries(whole(prepareLandmarkMaterials()));
});
afterAll(disposeLandmarkMaterials);

it("is as large from afar as from nearby, and has steps from the grass up to the church door", () => {
  const [high, low] = (["high", "low"] as const).map((level) =>
    whole(buildMarketSquare({ placement, level, groundAt: slope })),
  );
  const [near, far] = [high, low].map((model) => new Box3().setFromObject(model, true));
  expect(far.max.distanceTo(near.max)).toBeLessThan(0.5);
  const heightAt = (z: number) =>
    Math.max(
      slope(0, z),
      new Raycaster(new Vector3(1, 1.9, z), new Vector3(0, -1, 0)).intersectObject(high.children[0])[0]?.point.y ??
        -Infinity,
    );
  const heights = [24, 23, 22, 21.5, 21.2, 20.9, 20.5, 20.2, 19, 17, 5, 3.2, 2.8, 2.4].map(heightAt);
  for (let i = 1; i < heights.length; i++) expect(Math.abs(heights[i] - heights[i - 1])).toBeLessThan(0.3);
  expect(heights.at(-1)).toBeCloseTo(0.4, 2);
});
