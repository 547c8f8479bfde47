import { addVertex, emptyMesh, type Mesh, pointOf } from "../mesh";
import type { Part } from "../model";
import { noise3 } from "../noise";
import type { Ramp } from "../ramp";
import { cross, minus, unit } from "../vectors";

export interface Cover {
  material: string;
  colours: Ramp;
  /** Share of the upward surface that is covered, 0 to 1. */
  share: number;
  /** Least upward part of a triangle's normal with which it can be covered, -1 to 1. */
  steepest: number;
  patchM: number;
}

export const snow: Ramp = [0xb4c4d8, 0xdde7f1, 0xf6f9fc];

export function snowed(parts: readonly Part[], share: number, steepest: number, patchM: number): Part[] {
  return covered(parts, { material: "schnee", colours: snow, share, steepest, patchM });
}

/** Covers what looks up with patches of snow or moss. */
export function covered(parts: readonly Part[], { material, colours, share, steepest, patchM }: Cover): Part[] {
  const cover = emptyMesh();
  const bare = parts.map((part): Part => {
    const rest = emptyMesh();
    const { indices, positions, normals, shades } = part.mesh;
    for (let i = 0; i < indices.length; i += 3) {
      const corners = indices.slice(i, i + 3);
      const [a, b, c] = corners.map((corner) => pointOf(positions, corner));
      const face = unit(cross(minus(b, a), minus(c, a)));
      const [x, y, z] = [0, 1, 2].map((axis) => (a[axis] + b[axis] + c[axis]) / 3 / patchM);
      const isCovered = face[1] > steepest && noise3(x, y, z, 7) < 0.15 + 0.7 * share;
      const into: Mesh = isCovered ? cover : rest;
      into.indices.push(
        ...corners.map((corner) =>
          addVertex(
            into,
            pointOf(positions, corner),
            pointOf(normals, corner),
            isCovered
              ? 0.45 + 0.5 * face[1] * noise3(a[0] * 3, a[1] * 3, a[2] * 3) + 0.2 * shades[corner]
              : shades[corner],
          ),
        ),
      );
    }
    return { ...part, mesh: rest };
  });
  return [...bare, { material, mesh: cover, paint: { ramp: colours } }];
}
