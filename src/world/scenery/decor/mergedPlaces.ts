import { BufferAttribute, BufferGeometry, Matrix3, type Matrix4 } from "three";
import type { Steps } from "../../../core/steps";

/** A shape of many triangles without an index, and where it stands. */
export interface Copy {
  geometry: BufferGeometry;
  place: Matrix4;
}

/**
 * Merges copies that stand in their places into one geometry, with a pause after each. With `covers`, its colours have
 * a fourth number: how much they cover. It is 1 for copies whose own colours have only three.
 */
export function* mergedPlaces(copies: readonly Copy[], covers = false): Steps<BufferGeometry> {
  const count = copies.reduce((sum, { geometry }) => sum + geometry.attributes.position.count, 0);
  const positions = new Float32Array(3 * count);
  const normals = new Float32Array(3 * count);
  const channels = covers ? 4 : 3;
  const colours = new Float32Array(channels * count).fill(1);
  const surfaces = new Uint8Array(count);
  const turn = new Matrix3();
  let at = 0;
  for (const {
    geometry: {
      attributes: { position, normal, color, aSurf },
    },
    place,
  } of copies) {
    const { elements: m } = place;
    const { elements: n } = turn.getNormalMatrix(place);
    for (let i = 0; i < position.count; i++) {
      const to = 3 * (at + i);
      const x = position.getX(i);
      const y = position.getY(i);
      const z = position.getZ(i);
      positions[to] = m[0] * x + m[4] * y + m[8] * z + m[12];
      positions[to + 1] = m[1] * x + m[5] * y + m[9] * z + m[13];
      positions[to + 2] = m[2] * x + m[6] * y + m[10] * z + m[14];
      const nx = normal.getX(i);
      const ny = normal.getY(i);
      const nz = normal.getZ(i);
      const [ax, ay, az] = [
        n[0] * nx + n[3] * ny + n[6] * nz,
        n[1] * nx + n[4] * ny + n[7] * nz,
        n[2] * nx + n[5] * ny + n[8] * nz,
      ];
      const share = 1 / (Math.sqrt(ax * ax + ay * ay + az * az) || 1);
      normals[to] = ax * share;
      normals[to + 1] = ay * share;
      normals[to + 2] = az * share;
    }
    if (color.itemSize === channels) colours.set(color.array, channels * at);
    else
      for (let i = 0; i < color.count; i++)
        for (let k = 0; k < 3; k++) colours[channels * (at + i) + k] = color.getComponent(i, k);
    if (aSurf as typeof color | undefined) surfaces.set(aSurf.array, at);
    at += position.count;
    yield;
  }
  const merged = new BufferGeometry()
    .setAttribute("position", new BufferAttribute(positions, 3))
    .setAttribute("normal", new BufferAttribute(normals, 3))
    .setAttribute("color", new BufferAttribute(colours, channels))
    .setAttribute("aSurf", new BufferAttribute(surfaces, 1));
  merged.computeBoundingSphere();
  return merged;
}
