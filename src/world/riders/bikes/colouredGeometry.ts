import { BufferGeometry, Float32BufferAttribute } from "three";
import { linearColour, type LinearColour } from "../../../core/colour";

/** `colours` has one 0xRRGGBB for each vertex. */
export function colouredGeometry(
  positions: readonly number[],
  colours: readonly number[],
  indices: number[],
): BufferGeometry {
  const known = new Map<number, LinearColour>();
  const light = new Float32Array(3 * colours.length);
  for (let i = 0; i < colours.length; i++) {
    const colour = known.get(colours[i]) ?? linearColour(colours[i]);
    known.set(colours[i], colour);
    light.set(colour, 3 * i);
  }
  const geometry = new BufferGeometry()
    .setAttribute("position", new Float32BufferAttribute(positions, 3))
    .setAttribute("color", new Float32BufferAttribute(light, 3))
    .setIndex(indices);
  geometry.computeVertexNormals();
  return geometry;
}

/** Joins two rings of vertices, the second further along the way that the surface is swept. */
export function joinRings(indices: number[], first: number, second: number, count: number): void {
  for (let j = 0; j < count; j++) {
    const next = (j + 1) % count;
    indices.push(first + j, first + next, second + j, first + next, second + next, second + j);
  }
}
