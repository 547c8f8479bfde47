import { BufferAttribute, BufferGeometry, type Vector3 } from "three";
import type { LinearColour } from "../../../core/colour";
import { surfaceKinds } from "../../files/models/surfaceKinds";
import { earthKind, pavingKind } from "../../terrain/surface/photoSurface";

const aboveM = 0.05;

/** A corner of what lies on the ground. `cover` tells how much of the ground it hides, 0 to 1. */
export interface GroundSpot {
  x: number;
  y: number;
  z: number;
  colour: Readonly<LinearColour>;
  cover: number;
}

/** What bare earth, trodden snow, grass and a floor of stones are grained with. */
export const groundGrain = {
  earth: earthKind,
  snow: surfaceKinds.putz,
  grass: surfaceKinds.rinde,
  stones: pavingKind,
} as const;

/**
 * Something flat that follows the land, for the sink's decals: rows of corners, each to the left of the row before it,
 * seen along that row.
 */
export function groundPatch(
  rows: readonly (readonly GroundSpot[])[],
  origin: Readonly<Vector3>,
  grain: (typeof groundGrain)[keyof typeof groundGrain],
): BufferGeometry {
  const corners = rows.slice(1).flatMap((row, i) =>
    row.slice(1).flatMap((_, k) => {
      const [a, b, c, d] = [rows[i][k], rows[i][k + 1], row[k + 1], row[k]];
      return [
        [a, b, c],
        [a, c, d],
      ]
        .filter(isSeen)
        .flat();
    }),
  );
  const list = (numbers: (spot: GroundSpot) => readonly number[], size: number) =>
    new BufferAttribute(Float32Array.from(corners.flatMap(numbers)), size);
  return new BufferGeometry()
    .setAttribute(
      "position",
      list(({ x, y, z }) => [x - origin.x, y + aboveM - origin.y, z - origin.z], 3),
    )
    .setAttribute(
      "normal",
      list(() => [0, 1, 0], 3),
    )
    .setAttribute(
      "color",
      list(({ colour, cover }) => [...colour, cover], 4),
    )
    .setAttribute("aSurf", new BufferAttribute(new Uint8Array(corners.length).fill(grain), 1));
}

/**
 * Whether a triangle is worth drawing. The middle of a round patch is one corner for all of its first row, and what
 * hides nothing needs no triangle.
 */
function isSeen([a, b, c]: readonly GroundSpot[]): boolean {
  const areSame = (one: GroundSpot, other: GroundSpot) => one.x === other.x && one.z === other.z;
  return a.cover + b.cover + c.cover > 0 && !areSame(a, b) && !areSame(b, c) && !areSame(c, a);
}
