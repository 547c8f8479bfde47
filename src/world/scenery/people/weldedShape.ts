import { BufferAttribute, BufferGeometry } from "three";
import { oncePer } from "../../../core/oncePer";
import type { WorldModel } from "../../files/models/worldModel";

export interface WeldedShape {
  geometry: BufferGeometry;
  /** Which vertices the triangles use. */
  corners: Uint16Array;
}

/**
 * Joins corners that lie in one place of one part and look the same way into one vertex. Returns the first corner of
 * each vertex, and the vertex of each corner.
 */
const weldOf = oncePer(({ parts }: WorldModel) => {
  const known = new Map<string, number>();
  const firsts: number[] = [];
  const corners: number[] = [];
  for (const [
    part,
    {
      geometry: {
        attributes: { position, normal },
      },
    },
  ] of parts.entries()) {
    for (let i = 0; i < position.count; i++) {
      const key = `${part} ${position.getX(i)} ${position.getY(i)} ${position.getZ(i)} ${normal.getX(i)} ${normal.getY(i)} ${normal.getZ(i)}`;
      let vertex = known.get(key);
      if (vertex === undefined) {
        known.set(key, (vertex = firsts.length));
        firsts.push(corners.length);
      }
      corners.push(vertex);
    }
  }
  return { firsts, corners: new Uint16Array(corners) };
});

/**
 * Joins a shape's corners into vertices that triangles share, so that it needs only a fifth of the memory. Colours run
 * smoothly from one vertex to the next. `shape` is made of the model's parts, in their order, and is used up.
 */
export function welded(model: WorldModel, shape: BufferGeometry): WeldedShape {
  const { firsts, corners } = weldOf(model);
  const geometry = new BufferGeometry();
  for (const name of ["position", "normal"]) {
    const from = shape.attributes[name];
    const values = new Float32Array(3 * firsts.length);
    for (const [vertex, first] of firsts.entries())
      for (let k = 0; k < 3; k++) values[3 * vertex + k] = from.getComponent(first, k);
    geometry.setAttribute(name, new BufferAttribute(values, 3));
  }
  const { color, aSurf } = shape.attributes;
  const colours = new Float32Array(3 * firsts.length);
  const counts = new Uint16Array(firsts.length);
  for (const [i, vertex] of corners.entries()) {
    counts[vertex]++;
    for (let k = 0; k < 3; k++)
      colours[3 * vertex + k] += (color.getComponent(i, k) - colours[3 * vertex + k]) / counts[vertex];
  }
  geometry.setAttribute("color", new BufferAttribute(colours, 3)).setAttribute(
    "aSurf",
    new BufferAttribute(
      Uint8Array.from(firsts, (first) => aSurf.getX(first)),
      1,
    ),
  );
  shape.dispose();
  return { geometry, corners };
}
