import type { Mesh } from "../../kit/mesh";
import { pointOf } from "../../kit/mesh";
import type { Point } from "../../kit/vectors";

// The skin's texture: head and neck unrolled at its top left, open eyes at its top right, the rest of the body below.
// Coordinates run from the top left, 0 to 1.
const unrolled = { u: 0.41, halfWidth: 0.4, topM: 1.86, heightM: 0.42, height: 0.62 };
/** Fields of the texture: smallest u and v, largest u and v. */
export const faceField = [0, 0, 0.839, unrolled.height] as const;
export const eyeField = [0.84, 0, 1, 0.158] as const;
const bodyField = { u: 0.02, width: 0.96, v: 0.67, height: 0.31 };

const headCoordinates = ([x, y, z]: Point, turns = 0): [number, number] => [
  unrolled.u + unrolled.halfWidth * (Math.atan2(x, z + 0.02) / Math.PI + 2 * turns),
  ((unrolled.topM - y) / unrolled.heightM) * unrolled.height,
];
const bodyCoordinates = ([x, y]: Point): [number, number] => [
  bodyField.u + bodyField.width * (x / 1.84 + 0.5),
  bodyField.v + bodyField.height * (1 - y / 1.6),
];

/** The angle around the neck, 0 at the nose, and the height of a place in the face field. */
export const unrolledAt = (u: number, v: number) => ({
  angle: ((u - unrolled.u) / unrolled.halfWidth) * Math.PI,
  y: unrolled.topM - (v / unrolled.height) * unrolled.heightM,
});

/**
 * Gives the mesh its texture coordinates. Vertices on the border of two fields, and on the seam of the unrolled head,
 * are there twice.
 */
export function spread(mesh: Readonly<Mesh>): { mesh: Mesh; coordinates: number[] } {
  const result: Mesh = { positions: [], normals: [], indices: [], shades: [] };
  const coordinates: number[] = [];
  const known = new Map<string, number>();
  for (let i = 0; i < mesh.indices.length; i += 3) {
    const corners = mesh.indices.slice(i, i + 3);
    const places = corners.map((vertex) => pointOf(mesh.positions, vertex));
    const isHead = places.every(([x, y]) => y > 1.5 && Math.abs(x) < 0.14);
    const meets =
      isHead && places.some(([x, , z]) => x < 0 && z < -0.02) && places.some(([x, , z]) => x >= 0 && z < -0.02);
    corners.forEach((vertex, corner) => {
      const turns = meets && places[corner][0] < 0 ? 1 : 0;
      const key = `${vertex} ${isHead} ${turns}`;
      let copy = known.get(key);
      if (copy === undefined) {
        copy = result.shades.push(mesh.shades[vertex]) - 1;
        known.set(key, copy);
        result.positions.push(...places[corner]);
        result.normals.push(...pointOf(mesh.normals, vertex));
        coordinates.push(...(isHead ? headCoordinates(places[corner], turns) : bodyCoordinates(places[corner])));
      }
      result.indices.push(copy);
    });
  }
  return { mesh: result, coordinates };
}
