import type {
  Box,
  JunctionLink,
  LandscapeLayout,
  LayoutLake,
  PondSite,
  RoutePath,
  WindGroup,
  WorldLayout,
  WorldSection,
} from "../records";
import { boxAround, boxUnion, expandBox } from "../space/cells";
import { windReachOf } from "./props";

const longestM = 1000;
const marginM = 160;

/** Something that is built with the section at its route distance. */
interface Feature {
  at: number;
  reach: Box;
}

interface Features {
  lakes: readonly LayoutLake[];
  ponds: readonly (PondSite & { at: number })[];
  windGroups: readonly WindGroup[];
  scenery: LandscapeLayout;
}

/** The section that a distance of the main route belongs to. */
export function sectionIndexAt(
  { route, sections }: Pick<WorldLayout, "route" | "sections">,
  distanceM: number,
): number {
  return pieceAt(route, sections.length, distanceM);
}

/** Cuts the main route into equal pieces, each with what stands beside it. */
export function mainSections(route: RoutePath, { lakes, ponds, windGroups, scenery }: Features): WorldSection[] {
  const { villages: towns } = scenery.inp.def;
  const onRoute = (at: number, reachM: number): Feature => {
    const { x, z } = route.pointAt(at);
    return { at, reach: boxAround(x, z, reachM) };
  };
  const villages = towns.map(({ at }, i) => onRoute(at * route.length, scenery.villageReach(i)));
  const winds = windGroups.map((group) => onRoute(group.at, windReachOf(group)));
  const shores = lakes.map(({ at, x, z, r }) => ({ at, reach: boxAround(x, z, 1.3 * r + 40) }));
  const pools = ponds.map(({ at, x, z, r }) => ({ at, reach: boxAround(x, z, r + 40) }));
  const marks = scenery
    .landmarks()
    .map(({ at, x, z }, i) => ({ at, reach: boxAround(x, z, scenery.landmarkReach(i)) }));
  const sites = scenery.citySites().map(({ at, x, z, reach }) => ({ at, reach: boxAround(x, z, reach) }));

  const pieces = cut(route);
  return pieces.map((piece, i) => {
    let { featBox } = piece;
    const own = (features: readonly Feature[]) =>
      features.flatMap(({ at, reach }, feature) => {
        if (pieceAt(route, pieces.length, at) !== i) return [];
        featBox = boxUnion(featBox, reach);
        return [feature];
      });
    const lists = {
      villages: own(villages),
      windGroups: own(winds),
      lakes: own(shores),
      ponds: own(pools),
      landmarks: own(marks),
    };
    own(sites);
    return { ...piece, ...lists, i, featBox };
  });
}

/** Cuts the roads beside the main one into sections. `first` is the number of the first section. */
export function linkSectionsOf(links: readonly JunctionLink[], first: number): WorldSection[] {
  return links
    .flatMap(({ route }, link) => cut(route).map((piece) => ({ ...piece, link })))
    .map((piece, k) => ({ ...piece, i: first + k, villages: [], windGroups: [], lakes: [], ponds: [], landmarks: [] }));
}

function pieceAt(route: RoutePath, pieces: number, distanceM: number): number {
  return Math.min(pieces - 1, Math.max(0, Math.floor(route.wrap(distanceM) / (route.length / pieces))));
}

function cut(route: RoutePath): Pick<WorldSection, "a" | "b" | "box" | "featBox">[] {
  const { length, ds, count, xs, zs } = route;
  const pieces = Math.max(1, Math.ceil(length / longestM));
  const size = length / pieces;
  return Array.from({ length: pieces }, (_, i) => {
    const [a, b] = [i * size, (i + 1) * size];
    const first = Math.floor(a / ds);
    let box = boxAround(xs[first], zs[first], 0);
    for (let k = first + 1; k <= Math.min(count - 1, Math.ceil(b / ds)); k++)
      box = boxUnion(box, boxAround(xs[k], zs[k], 0));
    return { a, b, box, featBox: expandBox(box, marginM) };
  });
}
