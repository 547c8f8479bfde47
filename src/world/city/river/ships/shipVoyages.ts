import { seededRandom } from "../../../../core/random";
import { isClearOf } from "../../../landscape/groundUse";
import type { CitySite, WorldLayout } from "../../../records";
import { riverBridgeKinds } from "../riverBridgeKinds";
import { boatTrip } from "./boatTrip";
import { emptyPlace, laneAt, laneLength, type LanePlace, type ShipLane, shipLane, siteLane } from "./shipLane";
import { type Shuttle, shuttleAt } from "./shuttle";

export type ShipKind = "fracht" | "ausflug" | "motor";

/** Lengths from bow to stern. */
export const lengthM: Readonly<Record<ShipKind, number>> = { fracht: 112, ausflug: 65, motor: 8 };

/**
 * Ships on the river: metres to the left of the river's middle, whether they first go along the lane or against it, and
 * their speed. Low graphics only show the first two.
 */
const shipTrips = [
  { art: "fracht", spur: -30, dir: -1, v: 3.4 },
  { art: "ausflug", spur: -30, dir: -1, v: 3.4 },
  { art: "fracht", spur: 22, dir: 1, v: 2.4 },
  { art: "motor", spur: -12, dir: 1, v: 7 },
] as const satisfies readonly { art: ShipKind; spur: number; dir: 1 | -1; v: number }[];

export interface ShipVoyage {
  art: ShipKind;
  /** Full speed in metres a second. */
  v: number;
  /** Writes the ship's place at this time into `out`. */
  at: (timeS: number, out: LanePlace) => LanePlace;
}

interface CityShuttle extends Shuttle {
  art: ShipKind;
}

/**
 * Distance that large ships keep from the middle of a bridge's road, as they don't fit under it: the widest bridge
 * reaches 50 m to one side, which leaves 60 m.
 */
const fromBridgeM = 110;
const fromShipsM = 20;
/** Distance from the road beyond which nobody would see ships. */
const seenM = 600;
const shortestRunM = 150;

const cruiseM = 240;

/** The ship that goes up and down at a site; `ordinal` counts from 1. */
export function cruisingShuttle(world: Pick<WorldLayout, "field">, site: CitySite, ordinal: number): CityShuttle {
  const lane = siteLane(world, site, cruiseM + lengthM.fracht / 2);
  const art = ordinal % 2 === 0 ? "fracht" : "ausflug";
  return {
    art,
    halfM: lengthM[art] / 2,
    lane,
    middle: laneLength(lane) / 2,
    reach: cruiseM,
    offset: 0,
    v: 3.5,
    phase: 1.7 * ordinal,
  };
}

const cruisingShuttles = (world: WorldLayout) =>
  world.scenery
    .citySites()
    .filter(({ kind }) => kind === "ship")
    .map((site, i) => cruisingShuttle(world, site, i + 1));

const voyageOf = (shuttle: CityShuttle): ShipVoyage => ({
  art: shuttle.art,
  v: shuttle.v,
  at: (timeS, out) => shuttleAt(shuttle, timeS, out),
});

/** Voyages of the ships that go up and down at their sites. */
export const cruisingVoyages = (world: WorldLayout): ShipVoyage[] => cruisingShuttles(world).map(voyageOf);

/** The first `count` of the trips, as far as the river has room for them. */
export function shipVoyages(world: WorldLayout, count: number): ShipVoyage[] {
  const lane = shipLane(world);
  if (!lane) return [];
  const random = seededRandom(world.def.seed + 50);
  const cruising = cruisingShuttles(world);
  const stretches = freeStretches(world, lane, cruising);
  const shuttles: CityShuttle[] = [];
  const boats: ShipVoyage[] = [];
  shipTrips.slice(0, count).forEach(({ art, spur, dir, v }, trip) => {
    const start = 0.37 * trip + 0.1 * random();
    if (art === "motor") {
      boats.push({ art, v, at: boatTrip(lane, spur, dir * v, start * laneLength(lane), [...cruising, ...shuttles]) });
      return;
    }
    const stretch = stretches[trip];
    const reach = stretch ? (stretch[1] - stretch[0] - lengthM[art]) / 2 : 0;
    if (reach < shortestRunM / 2) return;
    const phase = 2 * Math.PI * start + (dir < 0 ? Math.PI : 0);
    shuttles.push({
      art,
      halfM: lengthM[art] / 2,
      lane,
      middle: (stretch[0] + stretch[1]) / 2,
      reach,
      offset: spur,
      v,
      phase,
    });
  });
  return [...shuttles.map(voyageOf), ...boats];
}

/**
 * Parts of the river near the road, away from its bridges and from the ships that go up and down at their sites, in the
 * lane's order.
 */
function freeStretches(
  { route, scenery }: Pick<WorldLayout, "route" | "scenery">,
  lane: ShipLane,
  cruising: readonly Shuttle[],
): [from: number, to: number][] {
  const road = Array.from({ length: Math.ceil(route.length / 50) }, (_, k) => route.pointAt(50 * k));
  const taken = [
    ...scenery
      .citySites()
      .filter(({ kind }) => riverBridgeKinds.includes(kind))
      .map(({ x, z }) => ({ x, z, r: fromBridgeM })),
    ...cruising.map(({ lane: own, middle, reach, halfM }) => ({
      ...laneAt(own, middle, 0, emptyPlace()),
      r: reach + halfM + fromShipsM,
    })),
  ];
  const stretches: [number, number][] = [];
  let from: number | undefined;
  for (let k = 0; k <= lane.s.length; k++) {
    const [x, z] = [lane.xs[k], lane.zs[k]];
    const isOpen =
      k < lane.s.length &&
      isClearOf(taken, { x, z }, 0) &&
      road.some((point) => Math.hypot(point.x - x, point.z - z) < seenM);
    if (isOpen) {
      from ??= lane.s[k];
    } else if (from !== undefined) {
      if (lane.s[k - 1] - from >= lengthM.fracht + shortestRunM) stretches.push([from, lane.s[k - 1]]);
      from = undefined;
    }
  }
  return stretches;
}
