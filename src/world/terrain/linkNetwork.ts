import type { Circle, RouteEntry, RouteIndex, RouteNetwork, RoutePath, TerrainField } from "../records";

const networks = new WeakMap<RouteEntry, RouteNetwork>();

/** The same roads for every ride on a route: later calls with the same entry give what the first one found. */
export function linkNetworkFor(
  def: RouteEntry, _route: RoutePath, _index: RouteIndex, _field: TerrainField, _lakes: readonly Circle[], _ponds: readonly Circle[],
): RouteNetwork {
  const network = networks.get(def) ?? buildLinkNetwork();
  networks.set(def, network);
  return network;
}

/** Finds no road yet. */
function buildLinkNetwork(): RouteNetwork {
  return { junctions: [], links: [], forks: [] };
}
