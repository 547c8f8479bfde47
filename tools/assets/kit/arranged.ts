import { type Matrix4, Vector3 } from "three";
import type { Part } from "./model";

/** Moves the finished parts of a thing to another place. */
export function arranged(parts: readonly Part[], place: Matrix4): Part[] {
  const point = new Vector3();
  const each = (numbers: readonly number[], move: () => Vector3) =>
    numbers.flatMap((_, i) => (i % 3 ? [] : (point.fromArray(numbers, i), move().toArray())));
  return parts.map((part) => ({
    ...part,
    mesh: {
      ...part.mesh,
      positions: each(part.mesh.positions, () => point.applyMatrix4(place)),
      normals: each(part.mesh.normals, () => point.transformDirection(place)),
    },
  }));
}
