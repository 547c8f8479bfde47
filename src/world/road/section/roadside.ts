import { clamp } from "../../../core/numbers";
import type { Side } from "../../records";
import { besideRoute } from "../../routes/besideRoute";
import { isAtRace } from "../../routes/eventSpots";
import { junctionMarks } from "../../routes/junctionMarks";
import { keyRuns } from "../../routes/keyRuns";
import { apartAlong } from "../../routes/loopDistance";
import { streetEndM, villageStreetM } from "../../routes/villageReach";
import { isWalledIn, retainingWallAt } from "../../scenery/landmarks/siting/roadStructures";
import { roadsideHeight } from "./profiles";
import { bendAt, isBridge, isInSection, isOpen, type RoadSection } from "./roadSection";
import type { Stand } from "./stands";

export interface GuardRail {
  a: number;
  b: number;
  side: Side;
}

const sides: readonly Side[] = [-1, 1];
const back = Math.PI;
const walledLat = 5.9;
/**
 * Metres between the places where the need for a rail is checked, and by which rails go on beyond both ends of what
 * they guard.
 */
const [railStepM, railMoreM] = [4, 6];

/**
 * Finds the guard rails. They stand on the outer side of the road's bend, however slight: where it is sharp, and where
 * the ground falls away, unless a wall or parapet is there. In a street, people slow down and want to reach their
 * doors: no bend alone is worth a rail there. Rails may begin and end in other sections.
 */
export function guardRails(section: RoadSection): GuardRail[] {
  const {
    world,
    world: { grid },
    route,
    from,
    to,
    isCity,
    link,
  } = section;
  const sideAt = (d: number): Side | undefined => {
    const bend = bendAt(route, d);
    const outer: Side = bend > 0 ? -1 : 1;
    if (
      route.inTunnel(d) ||
      isOpen(section, d, outer) ||
      isBridge(section, d, 0) ||
      (!link && retainingWallAt(world, d, outer))
    )
      return undefined;
    if (Math.abs(bend) > 1 / 140 && !isCity && !isStreet(section, d)) return outer;
    const { x, z, alt } = besideRoute(route, d, outer * 9.1);
    return alt - grid.heightAt(x, z) > 2.5 ? outer : undefined;
  };
  // Looks a little further: of some rails, only the last metres beyond what they guard lie in the section.
  return keyRuns(
    from - railMoreM - railStepM,
    to + railMoreM,
    railStepM,
    0,
    route.loop ? route.length : route.length - 2,
    sideAt,
  )
    .filter(({ a, b }) => b - a > 20)
    .map(({ a, b, key }) => ({ a: a - railMoreM, b: b + railMoreM, side: key }));
}

function isStreet({ world: { def }, route, link }: RoadSection, d: number): boolean {
  return (
    !link &&
    def.villages.some(
      (village) => apartAlong(route, d, village.at * route.length) < villageStreetM(village) + streetEndM,
    )
  );
}

/** Metres over which both ends of a rail run down into the ground, so that nobody rides into an open end. */
const rampM = 4;
const buriedM = 0.95;

/** Metres by which a rail is lowered at a route distance. */
export const railDropM = ({ a, b }: GuardRail, d: number): number =>
  buriedM * clamp(1 - Math.min(d - a, b - d) / rampM, 0, 1);

/** Finds the places of a rail's posts. None stands where the rail lies in the ground. */
export function railPosts(section: RoadSection, rail: GuardRail): Stand[] {
  const { a, b, side } = rail;
  const posts: Stand[] = [];
  const last = Math.min(section.route.length, b);
  for (let d = Math.max(0, a); d <= last; d += 4)
    if (isInSection(section, d) && railDropM(rail, d) < 0.5 * buriedM)
      posts.push({ d, lat: side * 5.72, h: -0.2, turnRad: 0 });
  return posts;
}

/**
 * Finds the places of the posts along the road's edges, every 50 m. Where barriers stand along a race, there are none.
 */
export function delineators(section: RoadSection, rails: readonly GuardRail[]): Stand[] {
  const { world, route, from, to, style, link } = section;
  const stands: Stand[] = [];
  if (!style.delineators) return stands;
  for (let d = Math.ceil((from - 25) / 50) * 50 + 25; d < Math.min(to + 1, route.length - 5); d += 50) {
    if (!isInSection(section, d) || route.inTunnel(d) || isBridge(section, d, 5) || (!link && isAtRace(world, d)))
      continue;
    for (const side of sides) {
      if (isOpen(section, d, side) || rails.some((rail) => rail.side === side && rail.a <= d && d <= rail.b)) continue;
      stands.push({ d, lat: side * 6, h: -0.12, turnRad: side < 0 ? back : 0 });
    }
  }
  return stands;
}

/** Finds the places of warning signs: one before each series of hairpins. */
export function curveWarnings(section: RoadSection): Stand[] {
  const { route, from, to } = section;
  const announces = (d: number) => (Math.abs(bendAt(route, d + 70)) > 1 / 60 && !route.inTunnel(d) ? true : undefined);
  const isAnnounced = (d: number) => {
    for (let before = d - 12; before >= Math.max(d - 260, 60); before -= 6) if (announces(before)) return true;
    return false;
  };
  return keyRuns(from, to, 6, 60, route.length - 60, announces, 600)
    .filter(({ a }) => isInSection(section, a) && !isAnnounced(a) && !isOpen(section, a, 1))
    .map(({ a }) => signAt(section, a, 6.8));
}

/** Finds the places of chevron signs: every 18 m along the outside of a hairpin. */
export function chevrons(section: RoadSection): Stand[] {
  const { route, from, to } = section;
  const stands: Stand[] = [];
  for (let k = Math.ceil(Math.max(60, from) / 18); 18 * k < Math.min(to, route.length - 60); k++) {
    const d = 18 * k;
    const bend = bendAt(route, d);
    const outer: Side = bend > 0 ? -1 : 1;
    if (Math.abs(bend) > 1 / 45 && !isOpen(section, d, outer)) stands.push(signAt(section, d, outer * 6.6));
  }
  return stands;
}

export function kmStones(section: RoadSection): Stand[] {
  const { route, from, to, link, isCity } = section;
  const stands: Stand[] = [];
  if (link || isCity) return stands;
  for (let d = Math.max(1, Math.ceil(from / 1000)) * 1000; d < Math.min(to + 1, route.length - 20); d += 1000) {
    if (isInSection(section, d) && !isOpen(section, d, 1) && !route.inTunnel(d))
      stands.push({ ...signAt(section, d, 6.2), turnRad: Math.PI / 2 });
  }
  return stands;
}

/** Finds the places of the signs for exits: 40 m before each one, on its side. */
export function forkSigns(section: RoadSection): { side: Side; stand: Stand }[] {
  return section.forks
    .filter(({ kind }) => kind === "exit")
    .map(({ junction, side }) => ({
      side,
      stand: signAt(section, section.world.junctions[junction].atM - 40, side * 6.8),
    }))
    .filter(({ stand }) => isInSection(section, stand.d));
}

/** Finds the places of the signs for crossings: 260 m before each one, with the ways that it offers. */
export function crossingSigns(section: RoadSection): { left: boolean; right: boolean; stand: Stand }[] {
  if (section.link) return [];
  return junctionMarks(section.world)
    .map(({ atM, left, right }) => ({ left, right, stand: signAt(section, atM - 260, 7) }))
    .filter(
      ({ stand: { d } }) => d >= 0 && isInSection(section, d) && !isOpen(section, d, 1) && !section.route.inTunnel(d),
    );
}

/** Returns the place of a sign. Within a gallery, it stands before the wall. */
function signAt({ world, link }: RoadSection, d: number, beside: number): Stand {
  const lat = !link && isWalledIn(world, d) ? clamp(beside, -walledLat, walledLat) : beside;
  return { d, lat, h: roadsideHeight(lat) - 0.05, turnRad: back };
}
