import { Box3, type BufferGeometry, Mesh, Vector3 } from "three";
import { expect, it } from "vitest";
import { buildBikeNow } from "./models/buildBike";
import { markSlenderParts } from "./slenderParts";

it("finds the 48 spokes of a bike, and its chain", () => {
  const {
    root,
    anchors: { frontAxle, rearAxle },
  } = buildBikeNow("road", { color: 0xff5a2e, detail: "high" });
  markSlenderParts(root);
  const radii: number[] = [];
  const chain = new Box3();
  const place = new Vector3();
  root.traverse((part) => {
    if (!(part instanceof Mesh)) return;
    const { aSlenderM, position } = (part.geometry as BufferGeometry).attributes;
    for (let i = 0; aSlenderM && i < aSlenderM.count; i++) {
      if (aSlenderM.getX(i) === 0) continue;
      place.fromBufferAttribute(position, i);
      if (aSlenderM.getX(i) < 0) {
        chain.expandByPoint(place);
        continue;
      }
      radii.push(aSlenderM.getX(i));
      expect(Math.min(place.distanceTo(frontAxle), place.distanceTo(rearAxle))).toBeLessThan(0.28);
    }
  });
  // Six corners at each end.
  expect(radii).toHaveLength(48 * 12);
  expect(Math.max(...radii)).toBeLessThan(0.002);
  // From the cassette to the chainring, as thin as a link.
  expect(chain.getSize(place).toArray()).toEqual([
    expect.closeTo(0.015, 2),
    expect.closeTo(0.22, 1),
    expect.closeTo(0.55, 1),
  ]);
});
