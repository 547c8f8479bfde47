import { BoxGeometry, Matrix3, PlaneGeometry } from "three";
import { mergeGeometries } from "three/addons/utils/BufferGeometryUtils.js";
import { expect, it } from "vitest";
import { swellTogether } from "./thinThings";

/** The ways in which a shape's corners swell, by where they are. */
function waysByPlace(shape: Parameters<typeof swellTogether>[0]): Map<string, Set<string>> {
  const { position, aSwell } = swellTogether(shape).attributes;
  const ways = new Map<string, Set<string>>();
  for (let i = 0; i < position.count; i++) {
    const place = [position.getX(i), position.getY(i), position.getZ(i)].join(" ");
    const way = [aSwell.getX(i), aSwell.getY(i), aSwell.getZ(i)].map((share) => share.toFixed(1)).join(" ");
    ways.set(place, (ways.get(place) ?? new Set()).add(way));
  }
  return ways;
}

it("lets a pole's faces swell outwards without a gap between them, and leaves a sheet with two sides where it is", () => {
  const pole = waysByPlace(new BoxGeometry(2, 8, 2).toNonIndexed());
  expect(pole.size).toBe(8);
  for (const [place, ways] of pole) {
    expect(ways.size).toBe(1);
    const [corner, way] = [place, [...ways][0]].map((text) => text.split(" ").map(Number));
    expect(way.map(Math.sign)).toEqual(corner.map(Math.sign));
  }

  const front = new PlaneGeometry().toNonIndexed();
  const back = front.clone();
  back.attributes.normal.applyNormalMatrix(new Matrix3().set(-1, 0, 0, 0, -1, 0, 0, 0, -1));
  const sheet = mergeGeometries([front, back]);
  expect([...waysByPlace(sheet).values()].flatMap((ways) => [...ways])).toEqual(Array(4).fill("0.0 0.0 0.0"));
});
