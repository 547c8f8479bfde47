import { lerp } from "../../../../core/easing";
import type { Point } from "../../../mesh/polygons";
import { capFace, ringFaces } from "../../../mesh/solids";
import type { FacetMeshBuilder, FacetOptions } from "../../mesh/facetMeshBuilder";

/** A place on the middle of a deck, and the level direction to its right. */
export interface DeckStation {
  at: Point;
  right: readonly [x: number, z: number];
}

/** Both ends of a straight and level deck along x. */
export const straightDeck = (from: number, to: number): DeckStation[] =>
  [from, to].map((x) => ({ at: [x, 0, 0], right: [0, 1] }));

export function besideDeck({ at, right }: DeckStation, rightM: number, aboveM: number): Point {
  return [at[0] + right[0] * rightM, at[1] + aboveM, at[2] + right[1] * rightM];
}

/** Where the deck is at an x of its frame. Only for decks that run towards higher x. */
export function stationAt(stations: readonly DeckStation[], x: number): DeckStation {
  const next = stations.findIndex(({ at }, k) => k > 0 && (at[0] >= x || k === stations.length - 1));
  const [a, b] = [stations[next - 1], stations[next]];
  const share = (x - a.at[0]) / (b.at[0] - a.at[0]);
  const between = (from: number, to: number) => lerp(from, to, share);
  return {
    at: [x, between(a.at[1], b.at[1]), between(a.at[2], b.at[2])],
    right: [between(a.right[0], b.right[0]), between(a.right[1], b.right[1])],
  };
}

/** Points of a convex outline, seen along a deck. */
export type CrossSection = readonly (readonly [rightM: number, aboveM: number])[];

/** Adds a body along a deck, closed at both ends. Its outline must have the same number of points at each station. */
export function addAlongDeck(
  builder: FacetMeshBuilder,
  stations: readonly DeckStation[],
  sectionAt: (station: number) => CrossSection,
  colour: number,
  options?: FacetOptions,
): void {
  const { length } = sectionAt(0);
  const sides = ringFaces(length, false);
  for (let k = 1; k < stations.length; k++) {
    const points = [k - 1, k].flatMap((station) =>
      sectionAt(station).map(([rightM, aboveM]) => besideDeck(stations[station], rightM, aboveM)),
    );
    const faces = [
      ...sides,
      ...(k === 1 ? [capFace(0, length)] : []),
      ...(k === stations.length - 1 ? [capFace(length, length)] : []),
    ];
    builder.hull(points, faces, colour, options);
  }
}
