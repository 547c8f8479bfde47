import type { Steps } from "../../../core/steps";
import type {
  Circle,
  JunctionLink,
  RouteEntry,
  RouteFork,
  RouteIndex,
  RouteNetwork,
  RoutePath,
  TerrainField,
} from "../../records";
import { roadHalfWidthM } from "../../routes/roadProfile";
import { RoutePath as Path } from "../../routes/routePath";
import { findExtraLinks } from "./extraLinks";
import { makeJunction } from "./junctions";
import { linkLand } from "./linkLand";
import { findShortcuts } from "./shortcuts";
import { findSideSpurs, type SideSpur } from "./spurs";

const networks = new WeakMap<RouteEntry, RouteNetwork>();

/**
 * Finds the roads beside the main one. They are the same for every ride on a route: later calls with the same entry
 * give what the first one found.
 */
export function* linkNetworkFor(def: RouteEntry, ...ground: GroundOfRoute): Steps<RouteNetwork> {
  const network = networks.get(def) ?? (yield* buildLinkNetwork(def, ...ground));
  // Somebody else may have been faster.
  if (!networks.has(def)) networks.set(def, network);
  return networks.get(def)!;
}

type GroundOfRoute = [
  route: RoutePath,
  index: RouteIndex,
  field: TerrainField,
  lakes: readonly Circle[],
  ponds: readonly Circle[],
];

/** Finds the roads that leave the main one, on ground that doesn't know of them yet. An open route has none. */
export function* buildLinkNetwork(def: RouteEntry, ...ground: GroundOfRoute): Steps<RouteNetwork> {
  const [route] = ground;
  if (!route.loop) return { junctions: [], links: [], forks: [] };
  const land = linkLand(def, ...ground);
  const found = def.lake ? [] : yield* findExtraLinks(land, yield* findShortcuts(land));
  const junctions = found.map((link, id) => makeJunction(route, id, link));
  yield;
  const spurs = def.city ? [] : findSideSpurs(land, found);
  return {
    junctions: junctions.map(({ junction }) => junction),
    links: [...junctions.map(({ link }) => link), ...spurs.map((spur, n) => spurLink(route, spur, n))],
    forks: [...junctions.flatMap(({ forks }) => forks), ...spurs.map(spurFork)],
  };
}

function spurLink({ id, ds }: RoutePath, { xs, zs, alts, exitM }: SideSpur, n: number): JunctionLink {
  const route = new Path({ id: `${id}-n${n + 1}`, loop: false, ds, xs, zs, alts });
  return { junction: -1, route, exitM, joinFromM: route.length + 1 };
}

function spurFork({ start, side }: SideSpur): RouteFork {
  const half = roadHalfWidthM + 9;
  return { junction: -1, a: start - half, b: start + half, side, kind: "side" };
}
