import { type BufferGeometry, Color } from "three";
import { toCreasedNormals } from "three/addons/utils/BufferGeometryUtils.js";

/**
 * Makes blunt edges round and lets colours run into each other, so that a stone doesn't show its triangles. An edge
 * stays where one face is turned from the next by more than `bluntest` radians.
 */
export function softStone(g: BufferGeometry, bluntest = 1.05): BufferGeometry {
  const { position, color } = g.attributes;
  const sums = new Map<string, { colour: Color; count: number }>();
  const own = new Color();
  const places = Array.from({ length: position.count }, (_, i) => {
    const key = [position.getX(i), position.getY(i), position.getZ(i)].map((value) => Math.round(1000 * value)).join();
    const sum = sums.get(key) ?? { colour: new Color(0, 0, 0), count: 0 };
    sums.set(key, sum);
    sum.colour.add(own.fromBufferAttribute(color, i));
    sum.count++;
    return sum;
  });
  for (const [i, { colour, count }] of places.entries())
    color.setXYZ(i, colour.r / count, colour.g / count, colour.b / count);
  return toCreasedNormals(g, bluntest);
}
