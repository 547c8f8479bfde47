import type { Side, Span, WorldLayout } from "../../../records";
import { arcDistance } from "../../../routes/loopDistance";
import { routeLandmarks } from "./routeLandmarks";

/** Whether a landmark's wall holds up the road there, on that side. */
export function retainingWallAt(world: WorldLayout, distanceM: number, side: Side): boolean {
  const { def, route } = world;
  return routeLandmarks(def.id, world).some(
    ({ kind, lat, at, p }) =>
      kind === "stuetzmauer" &&
      lat * side > 0 &&
      arcDistance(
        route.wrap(distanceM),
        route.wrap(at + (p?.from ?? 0)),
        route.wrap(at + (p?.to ?? 0)),
        route.length,
      ) === 0,
  );
}

/** Where landmarks stand so close to the road that no fence or garden wall has room. */
export function structureSpans(world: WorldLayout): Span[] {
  return routeLandmarks(world.def.id, world).flatMap(({ kind, at, p = {} }): Span[] => {
    switch (kind) {
      case "lawinengalerie":
        return [[at - 45, at + 45]];
      case "tunnelportal":
        return [[at - 20, at + 20]];
      case "stuetzmauer":
        return [[at + (p.from ?? 0), at + (p.to ?? 0)]];
      default:
        return [];
    }
  });
}

/** Where a gallery's roof keeps snow off the road. */
export function roofedSpans(world: WorldLayout): Span[] {
  return routeLandmarks(world.def.id, world).flatMap(({ kind, at, path = [] }): Span[] => {
    const halfM = 2 * (path.length - 1);
    return kind === "lawinengalerie" ? [[at - halfM, at + halfM]] : [];
  });
}

/** Whether the walls of a gallery or portal stand close to both sides of the road there. */
export function isWalledIn(world: WorldLayout, distanceM: number): boolean {
  const { def, route } = world;
  const isWithin = (at: number, reachM: number) =>
    arcDistance(route.wrap(distanceM), route.wrap(at - reachM), route.wrap(at + reachM), route.length) === 0;
  return routeLandmarks(def.id, world).some(
    ({ kind, at }) => (kind === "lawinengalerie" && isWithin(at, 30)) || (kind === "tunnelportal" && isWithin(at, 3)),
  );
}

/** Whether the arches of a landmark carry the road over this span. */
export function isStoneBridge(world: WorldLayout, [from, to]: Span): boolean {
  return routeLandmarks(world.def.id, world).some(({ kind, at }) => kind === "steinbruecke" && from <= at && at <= to);
}
