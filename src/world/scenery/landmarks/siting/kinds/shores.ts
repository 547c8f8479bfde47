import type { Steps } from "../../../../../core/steps";
import type { Side } from "../../../../records";
import { evenly, findSite, type SiteArea } from "../findSite";
import { placeLandmark } from "../placeLandmark";
import type { PlacedLandmark } from "../placedLandmark";
import { siteIsClear } from "../siteIsClear";
import type { SitingContext } from "../sitingContext";

const bothSides: readonly Side[] = [1, -1];
/** Waters below this altitude are the sea. */
const seaLevelM = 10;
const eighthRad = Math.PI / 4;

/** Puts the lighthouse high above the sea, near its edge. */
export function* siteLighthouse(context: SitingContext): Steps {
  const {
    world: { lakes, route },
  } = context;
  const areas = lakes
    .filter(({ level, at }) => level < seaLevelM && route.altAt(at) >= level + 30)
    .map(({ at, level, x: lakeX, z: lakeZ }): SiteArea => ({
      from: at - 700,
      to: at + 700,
      step: 50,
      sides: [-1, 1],
      lats: evenly(40, 150, 22),
      score(x, z) {
        const above = context.fineHeightAt(x, z) - level;
        if (above < 25 || !context.flatnessAt(x, z, 7.7, 6)) return undefined;
        let shoreM = Infinity;
        const lookAlong = (rad: number) => {
          for (let out = 14; out <= 90 && out < shoreM; out += 4) {
            if (context.isDeep(x + out * Math.cos(rad), z + out * Math.sin(rad), -0.5)) shoreM = out;
          }
        };
        lookAlong(Math.atan2(lakeZ - z, lakeX - x));
        if (shoreM === Infinity) return undefined;
        for (let k = 0; k < 8; k++) lookAlong(k * eighthRad);
        return 0.5 * above - shoreM;
      },
    }));
  placeLandmark(context, "leuchtturm", yield* findSite(context, areas, 11), 11, { doorM: 5.5 });
}

/** A straight line from a place on the road to one side, and how far along it the water's edge lies. */
interface Shore {
  d: number;
  side: Side;
  x: number;
  z: number;
  ux: number;
  uz: number;
  edgeM: number;
}

/** Finds the shore with the lowest sum of `costM` and distance from the road, among those that fit. */
function* bestShore(
  context: SitingContext,
  tries: Iterable<{ d: number; side: Side; costM: number }>,
  from: number,
  to: number,
  depthM: number,
  fits: (shore: Shore) => boolean,
): Steps<Shore | undefined> {
  let best: Shore | undefined;
  let bestScore = -Infinity;
  for (const { d, side, costM } of tries) {
    // Not even a shore at `from` would be better.
    if (-costM - from <= bestScore) continue;
    yield;
    const way = context.acrossFrom(d, side);
    const edgeM = context.firstHitAlong(way, from, to, (x, z) => context.isDeep(x, z, depthM));
    if (edgeM === undefined || -costM - edgeM <= bestScore) continue;
    const shore = { ...way, d, side, edgeM };
    if (!fits(shore)) continue;
    best = shore;
    bestScore = -costM - edgeM;
  }
  return best;
}

const alongRoad = (middle: number, reachM: number, step: number, perM: number) =>
  evenly(middle - reachM, middle + reachM, step).flatMap((d) =>
    bothSides.map((side) => ({ d, side, costM: perM * Math.abs(d - middle) })),
  );

const outAt = ({ x, z, ux, uz }: Shore, outM: number): [x: number, z: number] => [x + ux * outM, z + uz * outM];

const moleM = 70;

/** Puts a mole from the beach of a fishing village out into the sea. */
export function* siteHarbourMole(context: SitingContext): Steps {
  const {
    length,
    placed,
    world: { def, lakes, route },
  } = context;
  const bays = def.villages.flatMap(({ at }) => {
    const lake = lakes.find((bay) => bay.level < seaLevelM && Math.abs(bay.at - at * length) <= 400);
    return lake ? [{ v: at * length, level: lake.level }] : [];
  });
  const shore = yield* bestShore(
    context,
    bays.flatMap(({ v }) => alongRoad(v, 700, 20, 0.05)),
    20,
    220,
    0.4,
    (found) =>
      evenly(found.edgeM + 8, found.edgeM + 68, 6).every((outM) => context.isDeep(...outAt(found, outM), 1)) &&
      siteIsClear(context, ...outAt(found, found.edgeM + 35), 35, { isWet: true, roadM: 16.6 }),
  );
  if (!shore) return;
  const { d, side, ux, uz, edgeM } = shore;
  const [x, z] = outAt(shore, edgeM - 3);
  const y = context.world.field.waterAt(...outAt(shore, edgeM)) ?? bays[0].level;
  placed.push({
    kind: "hafenmole",
    x,
    y,
    z,
    yaw: Math.atan2(ux, uz),
    at: route.wrap(d),
    lat: side * edgeM,
    r: 0,
    p: { len: moleM },
  });
}

const rinkR = 18;
const rinkFromShoreM = 12;
const rinkCorners = [
  [-17, -4.5],
  [17, -4.5],
  [-17, 4.5],
  [17, 4.5],
  [0, 0],
];

/** Puts a curling rink on the ice of a lake, near the road. */
export function* siteCurlingRink(context: SitingContext): Steps {
  const {
    placed,
    world: { lakes, route },
  } = context;
  const tries = lakes.flatMap((lake) =>
    evenly(lake.at - 500, lake.at + 500, 15).map((d) => {
      const { x, z, ux, uz } = context.acrossFrom(d, 1);
      return { d, side: (lake.x - x) * ux + (lake.z - z) * uz < 0 ? -1 : 1, costM: 0 } as const;
    }),
  );
  const shore = yield* bestShore(context, tries, 20, 200, 0.3, (found) => {
    const { ux, uz, edgeM } = found;
    const [x, z] = outAt(found, edgeM + rinkFromShoreM);
    return (
      rinkCorners.every(([along, out]) => context.isDeep(x + uz * along + ux * out, z - ux * along + uz * out, 0.3)) &&
      siteIsClear(context, x, z, rinkR, { isWet: true, roadM: 18.6 })
    );
  });
  if (!shore) return;
  const lat = shore.edgeM + rinkFromShoreM;
  const [x, z] = outAt(shore, lat);
  placed.push(
    facingRoad(context, "eisstockbahn", shore, { x, z, at: route.wrap(shore.d), lat: shore.side * lat, r: rinkR }),
  );
}

const pierApartM = 150;

/** Puts a quay on the shore of a lake, in or near a village. */
export function* siteFishingHarbour(context: SitingContext): Steps {
  const {
    length,
    placed,
    world: { def, route, scenery },
  } = context;
  const tries = def.villages.flatMap(({ at }) => alongRoad(at * length, 900, 15, 0.03));
  const shore = yield* bestShore(context, tries, 24, 160, 0.3, (found) => {
    const { ux, uz, edgeM } = found;
    const isRoomy = [6, 20, 36].every((out) =>
      [-20, -10, 0, 10, 20].every((along) => {
        const [x, z] = outAt(found, edgeM + out);
        return context.isDeep(x + uz * along, z - ux * along, 0.8);
      }),
    );
    const [x, z] = outAt(found, edgeM);
    return (
      isRoomy &&
      siteIsClear(context, ...outAt(found, edgeM - 6), 16, { isWet: true, roadM: 12.6 }) &&
      !scenery.landmarks().some((spot) => spot.kind === "pier" && Math.hypot(spot.x - x, spot.z - z) < pierApartM)
    );
  });
  if (!shore) return;
  const [x, z] = outAt(shore, shore.edgeM);
  placed.push(
    facingRoad(context, "fischerhafen", shore, { x, z, at: route.wrap(shore.d), lat: shore.side * shore.edgeM, r: 0 }),
  );
}

function facingRoad(
  { world: { field } }: SitingContext,
  kind: PlacedLandmark["kind"],
  { ux, uz }: Shore,
  place: Pick<PlacedLandmark, "x" | "z" | "at" | "lat" | "r">,
): PlacedLandmark {
  return { ...place, kind, y: field.waterAt(place.x, place.z) ?? 0, yaw: Math.atan2(-ux, -uz) };
}
