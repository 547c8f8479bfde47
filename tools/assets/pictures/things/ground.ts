import { addVertex, emptyMesh, type Mesh } from "../../kit/mesh";
import { cross, minus, type Point, unit } from "../../kit/vectors";
import type { View } from "../draw/camera";
import type { Land } from "./road";

const nearM = 0.6;
const farM = 6000;
const rows = 420;
const columns = 420;

/** The ground before a viewer, finer the nearer it is. `halfDegrees`: half the angle that it covers. */
export function ground(land: Land, { at, to }: View, halfDegrees: number): Mesh {
  const mesh = emptyMesh();
  const heading = Math.atan2(to[0] - at[0], to[2] - at[2]);
  const points: Point[] = [];
  for (let row = 0; row <= rows; row++) {
    const distance = nearM * (farM / nearM) ** (row / rows);
    for (let column = 0; column <= columns; column++) {
      const angle = heading + (((column / columns) * 2 - 1) * halfDegrees * Math.PI) / 180;
      const [x, z] = [at[0] + Math.sin(angle) * distance, at[2] + Math.cos(angle) * distance];
      points.push([x, land(x, z), z]);
    }
  }
  const width = columns + 1;
  points.forEach((point, i) => {
    const [row, column] = [Math.floor(i / width), i % width];
    const alongRow = minus(
      points[row * width + Math.min(column + 1, columns)],
      points[row * width + Math.max(column - 1, 0)],
    );
    const away = minus(points[Math.min(row + 1, rows) * width + column], points[Math.max(row - 1, 0) * width + column]);
    addVertex(mesh, point, unit(cross(away, alongRow)));
    if (row < rows && column < columns) mesh.indices.push(i, i + width, i + 1, i + 1, i + width, i + width + 1);
  });
  return mesh;
}
