import { BufferAttribute, BufferGeometry, type Vector3 } from "three";
import type { LinearColour } from "../../../core/colour";
import { type SurfaceKind, surfaceKinds } from "../../files/models/surfaceKinds";

const aboveM = 0.05;

/** A corner of what lies on the ground. `cover` tells how much of the ground it hides, 0 to 1. */
export interface GroundSpot { x: number; y: number; z: number; colour: Readonly<LinearColour>; cover: number }

/** Their grain makes bare earth, grass, and a floor of stones. */
export const groundGrain = { earth: surfaceKinds.putz, grass: surfaceKinds.rinde, stones: surfaceKinds.stein } as const;

/** Something flat that follows the land, for the sink's decals: rows of corners, each row to the left of the next. */
export function groundPatch(rows: readonly (readonly GroundSpot[])[], origin: Readonly<Vector3>, grain: SurfaceKind): BufferGeometry {
  const corners = rows.slice(1).flatMap((row, i) => row.slice(1).flatMap((_, k) => [[i, k], [i, k + 1], [i + 1, k + 1], [i, k], [i + 1, k + 1], [i + 1, k]]));
  const list = (numbers: (spot: GroundSpot) => readonly number[], size: number) =>
    new BufferAttribute(Float32Array.from(corners.flatMap(([i, k]) => numbers(rows[i][k]))), size);
  return new BufferGeometry()
    .setAttribute("position", list(({ x, y, z }) => [x - origin.x, y + aboveM - origin.y, z - origin.z], 3))
    .setAttribute("normal", list(() => [0, 1, 0], 3))
    .setAttribute("color", list(({ colour, cover }) => [...colour, cover], 4))
    .setAttribute("aSurf", new BufferAttribute(new Uint8Array(corners.length).fill(grain), 1));
}
