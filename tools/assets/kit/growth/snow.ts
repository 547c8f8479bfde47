import { addVertex, emptyMesh, type Mesh, pointOf } from "../mesh";
import type { Part } from "../model";
import { noise3 } from "../noise";
import { cross, minus, unit } from "../vectors";

const snow = [0xb4c4d8, 0xdde7f1, 0xf6f9fc];

/** Lays snow on what looks up. `cover` 0 to 1 is how much of that is white, `steepest` how far up a triangle has to look, -1 to 1. */
export function snowed(parts: readonly Part[], cover: number, steepest = 0.35, patchM = 0.7): Part[] {
  const white = emptyMesh();
  const bare = parts.map((part): Part => {
    const rest = emptyMesh();
    const { indices, positions, normals, shades } = part.mesh;
    for (let i = 0; i < indices.length; i += 3) {
      const corners = indices.slice(i, i + 3);
      const [a, b, c] = corners.map((corner) => pointOf(positions, corner));
      const face = unit(cross(minus(b, a), minus(c, a)));
      const [x, y, z] = [0, 1, 2].map((axis) => (a[axis] + b[axis] + c[axis]) / 3 / patchM);
      const isWhite = face[1] > steepest && noise3(x, y, z, 7) < 0.15 + 0.7 * cover;
      const into: Mesh = isWhite ? white : rest;
      into.indices.push(...corners.map((corner) => addVertex(into, pointOf(positions, corner), pointOf(normals, corner),
        isWhite ? 0.45 + 0.5 * face[1] * noise3(a[0] * 3, a[1] * 3, a[2] * 3) + 0.2 * shades[corner] : shades[corner])));
    }
    return { ...part, mesh: rest };
  });
  return [...bare, { material: "schnee", mesh: white, paint: { ramp: snow } }];
}
