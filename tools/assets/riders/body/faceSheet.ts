import { addVertex, emptyMesh, type Mesh } from "../../kit/mesh";
import { frontOf, type Shape } from "../../kit/shapes";
import { unit } from "../../kit/vectors";

interface Outline {
  /** Middle of the outline, on the left half of the face. */
  x: number;
  y: number;
  halfWidth: number;
  /** Heights of its lower and upper edge; `across` is −1 at the nose and 1 at the outer end. */
  edges: (across: number) => readonly [bottom: number, top: number];
  /** How far the sheet stands out from the skin. */
  raisedM: number;
}

/** A thin sheet on both halves of a face: open eyes, brows, lips. */
export function onFace(
  face: Shape,
  { x: middleX, y: middleY, halfWidth, edges, raisedM }: Outline,
  [columns, rows]: readonly [columns: number, rows: number],
): Mesh {
  const mesh = emptyMesh();
  for (const side of [1, -1]) {
    const first = mesh.shades.length;
    for (let column = 0; column <= columns; column++) {
      const across = -Math.cos((Math.PI * column) / columns);
      const [bottom, top] = edges(across);
      for (let row = 0; row <= rows; row++) {
        const x = side * (middleX + across * halfWidth);
        const y = middleY + bottom + ((top - bottom) * row) / rows;
        addVertex(
          mesh,
          [x, y, frontOf(face, x, y) + raisedM],
          unit([(x - side * middleX) * 40, (y - middleY) * 50, 1]),
        );
      }
    }
    for (let column = 0; column < columns; column++) {
      for (let row = 0; row < rows; row++) {
        const at = first + column * (rows + 1) + row;
        const [right, up] = [at + rows + 1, at + 1];
        mesh.indices.push(
          ...(side > 0 ? [at, right, up, up, right, right + 1] : [at, up, right, up, right + 1, right]),
        );
      }
    }
  }
  return mesh;
}
