import { BufferAttribute, BufferGeometry, type Matrix4, Vector3 } from "three";
import { boxCorners } from "../../mesh/solids";
import type { ModelSize } from "./modelShelf";

/** Least height and width of things that can stand between a camera and a rider. */
const leastHeightM = 2.5;
const leastWidthM = 1.5;
/** Share of its height up to which a thing fills its box: a house does so only up to its eaves. */
const filled = 0.75;
const sides = [
  [0, 1, 3, 2],
  [4, 6, 7, 5],
  [0, 4, 5, 1],
  [2, 3, 7, 6],
  [0, 2, 6, 4],
  [1, 5, 7, 3],
].flatMap(([a, b, c, d]) => [a, b, c, a, c, d]);

/**
 * Plain boxes by which the camera tells whether things hide the rider, in place of thousands of triangles. Null if
 * nothing is large enough.
 */
export function sightBoxes(things: readonly { place: Matrix4; size: ModelSize }[]): BufferGeometry | null {
  const bulky = things.filter(({ size: { x, y, z } }) => y >= leastHeightM && Math.min(x, z) >= leastWidthM);
  if (bulky.length === 0) return null;
  const positions = new Float32Array(24 * bulky.length);
  const point = new Vector3();
  bulky.forEach(({ place, size: { x, y, z } }, i) => {
    boxCorners(-x / 2, 0, -z / 2, x / 2, filled * y, z / 2).forEach((corner, k) =>
      point
        .set(...corner)
        .applyMatrix4(place)
        .toArray(positions, 24 * i + 3 * k),
    );
  });
  return new BufferGeometry()
    .setAttribute("position", new BufferAttribute(positions, 3))
    .setIndex(bulky.flatMap((_, i) => sides.map((corner) => 8 * i + corner)));
}
