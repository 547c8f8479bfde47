import type { Junction, Lap, LapPiece, RoutePath, Span, WorldLayout } from "../records";
import { RoutePath as Path } from "./routePath";

/** The roads of a world from which laps are composed. */
export type LapWorld = Pick<WorldLayout, "route" | "junctions" | "links">;

type Detour = Pick<Junction, "id" | "atM" | "joinM" | "linkM">;

/** Laps composed so far, by the list of junctions: all worlds of one route share that. */
const knownLaps = new WeakMap<readonly Junction[], { byIds: Map<string, Lap>; byRoute: Map<RoutePath, Lap> }>();

function lapsOver(junctions: readonly Junction[]) {
  const known = knownLaps.get(junctions) ?? { byIds: new Map<string, Lap>(), byRoute: new Map<RoutePath, Lap>() };
  knownLaps.set(junctions, known);
  return known;
}

/**
 * Composes the lap that takes these junctions. It is made once, and everybody gets the same record. Throws when the
 * junctions don't follow one another.
 */
export function composeLap(world: LapWorld, ids: readonly number[]): Lap {
  if (!lapFits(world, ids)) throw new Error(`Abzweige ${ids.join(",")} passen nicht in eine Runde`);
  const { route, junctions, links } = world;
  const known = lapsOver(junctions);
  const found = known.byIds.get(ids.join(","));
  if (found) return found;

  const pieces = lapPieceList(
    route,
    ids.map((id) => junctions[id]),
  );
  const joined =
    ids.length === 0
      ? route
      : ids.length === 1
        ? junctions[ids[0]].route
        : joinLapRoute(`${route.id}-k${ids.map((id) => id + 1).join("-")}`, route, pieces, (id) => links[id].route);
  const lap: Lap = { ids: [...ids], route: joined, pieces };
  known.byIds.set(ids.join(","), lap);
  if (ids.length > 0) known.byRoute.set(joined, lap);
  return lap;
}

export function lapFits({ junctions }: LapWorld, ids: readonly number[]): boolean {
  let freeFromM = 0;
  return (
    new Set(ids).size === ids.length &&
    ids.every((id) => {
      const junction = junctions.at(id);
      if (!junction || junction.id !== id || junction.atM < freeFromM) return false;
      freeFromM = junction.joinM;
      return true;
    })
  );
}

/** Finds the lap to which a road belongs; undefined for the main route, too. */
export function lapOfRoute(world: LapWorld, route: RoutePath): Lap | undefined {
  const known = lapsOver(world.junctions).byRoute.get(route);
  if (known) return known;
  const own = world.junctions.find((junction) => junction.route === route);
  return own && composeLap(world, [own.id]);
}

export function lapPieceList(main: RoutePath, detours: readonly Detour[]): LapPiece[] {
  const pieces: LapPiece[] = [];
  let from = 0;
  let at = 0;
  const add = (link: number, a: number, b: number) => {
    if (b > a || link >= 0) pieces.push({ link, a, b, at });
    at += b - a;
  };
  for (const { id, atM, joinM, linkM } of detours) {
    add(-1, from, atM);
    add(id, 0, linkM);
    from = joinM;
  }
  add(-1, from, main.length);
  return pieces;
}

/** Strings stretches of the main road and whole links together. */
export function joinLapRoute(
  id: string,
  main: RoutePath,
  pieces: readonly LapPiece[],
  linkRoute: (link: number) => RoutePath,
): RoutePath {
  const { ds, count } = main;
  const parts = pieces.map(({ link, a, b }) =>
    link < 0
      ? { road: main, from: Math.round(a / ds), to: Math.min(Math.round(b / ds), count - 1) + 1 }
      : { road: linkRoute(link), from: 1, to: linkRoute(link).count - 1 },
  );
  const joined = (values: "xs" | "zs" | "alts") => {
    const all = new Float64Array(parts.reduce((sum, { from, to }) => sum + to - from, 0));
    let at = 0;
    for (const { road, from, to } of parts) {
      all.set(road[values].subarray(from, to), at);
      at += to - from;
    }
    return all;
  };
  const tunnels = pieces
    .filter(({ link }) => link < 0)
    .flatMap(({ a, b, at }) =>
      main.tunnels
        .filter(([start, end]) => start >= a && end <= b)
        .map(([start, end]): Span => [start + at - a, end + at - a]),
    );
  return new Path({ id, loop: true, ds, xs: joined("xs"), zs: joined("zs"), alts: joined("alts"), tunnels });
}

/** Where a distance of the lap lies on the main route; null on a link. */
export function mainEq(lap: Lap, distanceM: number): number | null {
  const { link, a, at } = pieceAt(lap, distanceM);
  return link < 0 ? a + Math.max(0, distanceM - at) : null;
}

/** Where the link under a rider left the main road; null on the main road. */
export function exitMain({ junctions }: LapWorld, lap: Lap, distanceM: number): number | null {
  const { link } = pieceAt(lap, distanceM);
  return link < 0 ? null : junctions[link].atM;
}

/** The roads under a stretch of a ride on `route`, or on the main route. Distances go on counting from lap to lap. */
export function lapPieces(world: LapWorld, route: RoutePath | undefined, from: number, to: number): LapPiece[] {
  const { pieces, route: lapRoute } = (route && lapOfRoute(world, route)) ?? composeLap(world, []);
  const { loop, length } = lapRoute;
  const start = loop ? from : Math.max(0, from);
  const end = loop ? to : Math.min(length, to);
  const found: LapPiece[] = [];
  if (end <= start) return found;
  for (let lap = loop ? Math.floor(start / length) : 0; lap <= (loop ? Math.floor(end / length) : 0); lap++) {
    for (const { link, a, b, at } of pieces) {
      const low = Math.max(at, start - lap * length);
      const high = Math.min(at + b - a, end - lap * length);
      if (high > low) found.push({ link, a: a + low - at, b: a + high - at, at: lap * length + low });
    }
  }
  return found;
}

function pieceAt({ pieces }: Lap, distanceM: number): LapPiece {
  return pieces.find(({ a, b, at }) => distanceM < at + b - a) ?? pieces[pieces.length - 1];
}
