import { type BufferGeometry, Mesh, Vector3 } from "three";
import { expect, it } from "vitest";
import { buildBikeNow } from "./models/buildBike";
import { markSlenderParts } from "./slenderParts";

it("finds the 48 spokes of a bike and nothing else", () => {
  const { root, anchors: { frontAxle, rearAxle } } = buildBikeNow("road", { color: 0xFF5A2E, detail: "high" });
  markSlenderParts(root);
  const radii: number[] = [];
  const place = new Vector3();
  root.traverse((part) => {
    if (!(part instanceof Mesh)) return;
    const { aSlenderM, position } = (part.geometry as BufferGeometry).attributes;
    for (let i = 0; aSlenderM && i < aSlenderM.count; i++) {
      if (aSlenderM.getX(i) === 0) continue;
      radii.push(aSlenderM.getX(i));
      place.fromBufferAttribute(position, i);
      expect(Math.min(place.distanceTo(frontAxle), place.distanceTo(rearAxle))).toBeLessThan(0.28);
    }
  });
  // Six corners at each end.
  expect(radii).toHaveLength(48 * 12);
  expect(Math.max(...radii)).toBeLessThan(0.002);
});
