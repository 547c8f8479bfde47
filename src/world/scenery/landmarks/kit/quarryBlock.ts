import { Euler, Matrix4 } from "three";
import { lerp } from "../../../../core/easing";
import { seededRandom } from "../../../../core/random";
import { type Point, placePoints } from "../../../mesh/polygons";
import { boxCorners, boxFaces } from "../../../mesh/solids";
import type { StoneMeshBuilder } from "../../stone/stoneMeshBuilder";
import { landmarkTiles } from "./landmarkPalette";

/**
 * Corners that have been knocked off, by their index in `boxCorners`. They are opposite each other, so that one shows
 * whichever way the block came to lie.
 */
const brokenCorners = [3, 4] as const;

/**
 * A block as it was blasted out of a quarry and tipped into a heap: flat breaks, no right angle. From afar, its corners
 * are whole.
 */
export function quarryBlock(
  b: StoneMeshBuilder,
  at: Point,
  sizeM: number,
  colourAt: (y: number) => number,
  seed: number,
  isHigh: boolean,
): void {
  const random = seededRandom(seed);
  const around = (middle: number, most: number) => middle + most * (2 * random() - 1);
  const half = [around(0.56, 0.1), around(0.4, 0.08), around(0.48, 0.1)].map((share) => share * sizeM);
  const corners = boxCorners(-half[0], -half[1], -half[2], half[0], half[1], half[2]).map(
    (corner) => corner.map((one) => one * around(0.94, 0.2)) as unknown as Point,
  );
  const lying = new Matrix4()
    .makeRotationFromEuler(new Euler(around(0, 0.5), around(0, Math.PI), around(0, 0.5)))
    .setPosition(...at);
  const flat: number[] = [];
  placePoints(flat, corners, lying);
  const placed = corners.map((_, k): Point => [flat[3 * k], flat[3 * k + 1], flat[3 * k + 2]]);
  const broken = isHigh ? brokenCorners : [];
  /** Point where a corner's break meets the edge towards a neighbour. */
  const cut = (corner: number, towards: number): Point => {
    const share = 0.3 + 0.08 * ((corner ^ towards) % 3);
    return [0, 1, 2].map((axis) => lerp(placed[corner][axis], placed[towards][axis], share)) as unknown as Point;
  };
  const faces = boxFaces.map((order) =>
    order.flatMap((corner, i) =>
      (broken as readonly number[]).includes(corner)
        ? [cut(corner, order[(i + 3) % 4]), cut(corner, order[(i + 1) % 4])]
        : [placed[corner]],
    ),
  );
  faces.push(...broken.map((corner) => [1, 2, 4].map((bit) => cut(corner, corner ^ bit))));
  for (const face of faces) {
    const y = face.reduce((sum, point) => sum + point[1], 0) / face.length;
    b.poly(face, colourAt(y), landmarkTiles.rock, { inside: at, vary: 0.05 });
  }
}
