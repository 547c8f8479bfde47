import { BufferAttribute, BufferGeometry, Float32BufferAttribute } from "three";
import type { Piece } from "./jointedShape";
import type { Paint } from "./paints";

/** Triangles of one colour, as numbers of their vertices. */
export interface PaintedCell {
  paint: Paint;
  corners: readonly number[];
}

/** Cuts a surface into one piece for each colour: colours that meet stay apart, light runs on smoothly. */
export function cutByPaint(positions: readonly number[], cells: readonly PaintedCell[]): Piece[] {
  const whole = new BufferGeometry()
    .setAttribute("position", new Float32BufferAttribute(positions, 3))
    .setIndex(cells.flatMap(({ corners }) => corners));
  whole.computeVertexNormals();
  const paints = new Set(cells.map(({ paint }) => paint));
  return Array.from(paints, (paint) => ({
    geometry: cutOut(
      whole,
      cells.flatMap((cell) => (cell.paint === paint ? cell.corners : [])),
    ),
    paint,
  }));
}

/** Some triangles of a geometry with the vertices that they need. */
function cutOut(whole: BufferGeometry, index: readonly number[]): BufferGeometry {
  const used = [...new Set(index)];
  const places = new Map(used.map((vertex, place) => [vertex, place]));
  const part = new BufferGeometry().setIndex(index.map((vertex) => places.get(vertex)!));
  for (const name of ["position", "normal"]) {
    const from = whole.attributes[name];
    const values = new Float32Array(3 * used.length);
    for (const [place, vertex] of used.entries())
      values.set([from.getX(vertex), from.getY(vertex), from.getZ(vertex)], 3 * place);
    part.setAttribute(name, new BufferAttribute(values, 3));
  }
  return part;
}
