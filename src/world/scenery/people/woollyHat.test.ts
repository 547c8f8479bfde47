import { Color, SphereGeometry, Vector3 } from "three";
import { expect, it } from "vitest";
import type { ModelPart, WorldModel } from "../../files/models/worldModel";
import { withWoollyHat } from "./woollyHat";

function part(name: string): ModelPart {
  const geometry = new SphereGeometry(0.09, 12, 8).translate(0, 1.7, 0).toNonIndexed();
  return {
    name,
    color: new Color(0.1, 0.1, 0.1),
    geometry: geometry.setAttribute("color", geometry.attributes.normal.clone()),
  };
}

const heightsOf = ({ geometry }: ModelPart) => {
  geometry.computeBoundingBox();
  return [geometry.boundingBox!.min.y, geometry.boundingBox!.max.y];
};

it("makes a hat of the hair on top of a head, a little thicker, and leaves a cap alone", () => {
  const bare: WorldModel = { name: "somebody", size: new Vector3(0.5, 1.8, 0.3), parts: [part("skin"), part("hair")] };
  const { parts } = withWoollyHat(bare);
  expect(parts.map(({ name }) => name)).toEqual(["skin", "hair", "wool"]);
  const [[lowest, hairTop], [rim, top]] = parts.slice(1).map(heightsOf);
  expect(lowest).toBeCloseTo(1.61);
  expect(hairTop).toBeLessThan(1.71);
  expect(rim).toBeGreaterThan(1.63);
  expect(top).toBeCloseTo(1.802);
  const capped = { ...bare, parts: [...bare.parts, part("hat")] };
  expect(withWoollyHat(capped)).toBe(capped);
});
