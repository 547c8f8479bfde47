import { addVertex, emptyMesh, type Mesh } from "../../kit/mesh";
import type { Shape } from "../../kit/shapes";
import { type Point, unit } from "../../kit/vectors";

const [middleX, middleY] = [0.0318, 1.6965];
const halfWidth = 0.0142;

/** What shows between the lids, as a thin sheet on the eyeballs of `face`. */
export function openEyes(face: Shape, [columns, rows]: readonly [columns: number, rows: number]): Mesh {
  const mesh = emptyMesh();
  for (const side of [1, -1]) {
    const first = mesh.shades.length;
    for (let column = 0; column <= columns; column++) {
      const across = -Math.cos(Math.PI * column / columns);
      const [bottom, top] = lids(across);
      for (let row = 0; row <= rows; row++) {
        const x = side * (middleX + across * halfWidth);
        const y = middleY + bottom + (top - bottom) * row / rows;
        addVertex(mesh, [x, y, frontOf(face, x, y) + 0.0005], unit([(x - side * middleX) * 40, (y - middleY) * 50, 1]));
      }
    }
    for (let column = 0; column < columns; column++) {
      for (let row = 0; row < rows; row++) {
        const at = first + column * (rows + 1) + row;
        const [right, up] = [at + rows + 1, at + 1];
        mesh.indices.push(...side > 0 ? [at, right, up, up, right, right + 1] : [at, up, right, up, right + 1, right]);
      }
    }
  }
  return mesh;
}

/** Heights of the lower and the upper lid; `across` is −1 at the nose and 1 at the outer corner, which lies a little higher. */
function lids(across: number): [number, number] {
  const open = Math.max(0, 1 - across * across);
  return [-0.004 * open ** 0.75 + 0.0006 * across, 0.0054 * open ** 0.62 + 0.0006 * across];
}

// The eye in the skin's picture: around this place, so much larger than a picture of one metre.
const [fieldU, fieldV, zoom] = [0.92, 0.079, 4.6];
export const eyeCoordinates = ([x, y]: Point): [number, number] => [fieldU + (Math.abs(x) - middleX) * zoom, fieldV - (y - middleY) * zoom];

/** Metres from the middle of the eye, and from the upper lid, for a place in the picture. */
export function eyeSpotAt(u: number, v: number): { x: number; y: number; toLid: number } {
  const [x, y] = [(u - fieldU) / zoom, (fieldV - v) / zoom];
  return { x, y, toLid: lids(Math.min(1, Math.max(-1, x / halfWidth)))[1] - y };
}

/** The foremost place of a shape behind a point of the picture plane. */
function frontOf(shape: Shape, x: number, y: number): number {
  let z = 0.13;
  for (let step = 0; step < 40; step++) z -= shape(x, y, z) * 0.8;
  return z;
}
