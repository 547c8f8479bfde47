import { BufferAttribute, BufferGeometry } from "three";

/** Some triangles of a geometry with the vertices that they need. Colours that meet there stay apart, light runs on smoothly. */
export function cutOut(whole: BufferGeometry, index: readonly number[]): BufferGeometry {
  const used = [...new Set(index)];
  const places = new Map(used.map((vertex, place) => [vertex, place]));
  const part = new BufferGeometry().setIndex(index.map((vertex) => places.get(vertex)!));
  for (const name of ["position", "normal"]) {
    const from = whole.attributes[name];
    const values = new Float32Array(3 * used.length);
    for (const [place, vertex] of used.entries()) values.set([from.getX(vertex), from.getY(vertex), from.getZ(vertex)], 3 * place);
    part.setAttribute(name, new BufferAttribute(values, 3));
  }
  return part;
}
