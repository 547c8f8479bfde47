import { lerp } from "../../../../core/easing";
import type { Point } from "../../../mesh/polygons";
import type { FacetMeshBuilder } from "../../mesh/facetMeshBuilder";

const highM = 1.15;

const raised = ([x, y, z]: Point, byM: number): Point => [x, y + byM, z];

/** Adds a railing along a path at the height of the deck, with posts at equal distances. */
export function railingAlong(
  builder: FacetMeshBuilder,
  path: readonly Point[],
  colour: number,
  spacingM: number,
  isDetailed: boolean,
): void {
  const lengths = path.slice(1).map((to, k) => Math.hypot(to[0] - path[k][0], to[1] - path[k][1], to[2] - path[k][2]));
  for (let k = 1; k < path.length; k++) {
    const rail = (aboveM: number, width: number, height: number, ohneEnden: boolean) =>
      builder.balken(raised(path[k - 1], aboveM), raised(path[k], aboveM), width, height, colour, { ohneEnden });
    rail(highM, 0.08, 0.07, path.length > 2);
    if (!isDetailed) continue;
    rail(0.55, 0.04, 0.04, true);
    rail(0.12, 0.05, 0.08, true);
  }
  const lengthM = lengths.reduce((sum, piece) => sum + piece, 0);
  const posts = Math.max(1, Math.round(lengthM / spacingM));
  let piece = 0;
  let passedM = 0;
  for (let post = 0; post <= posts; post++) {
    const atM = (lengthM * post) / posts;
    while (piece < lengths.length - 1 && atM > passedM + lengths[piece]) passedM += lengths[piece++];
    const share = (atM - passedM) / (lengths[piece] || 1);
    const foot = path[piece].map((from, axis) => lerp(from, path[piece + 1][axis], share)) as unknown as Point;
    builder.balken(foot, raised(foot, highM), 0.06, 0.06, colour, { ohneEnden: true });
  }
}

/** Adds a straight railing along a bridge. */
export function bridgeRailing(
  builder: FacetMeshBuilder,
  x0: number,
  x1: number,
  z: number,
  y: number,
  colour: number,
  spacingM: number,
  isDetailed: boolean,
): void {
  railingAlong(
    builder,
    [
      [x0, y, z],
      [x1, y, z],
    ],
    colour,
    spacingM,
    isDetailed,
  );
}
