import type { Steps } from "../../../../core/steps";
import type { Place } from "../../../records";
import { roadHalfWidthM, shoulderWidthM } from "../../../routes/roadProfile";
import { villageStreetM } from "../../../routes/villageReach";
import { hash3 } from "../../../space/random";
import { plotAt } from "../../countryside/fields";
import { footprintOf, isInThings } from "../../placement/footprint";
import { isOnPlot, placeBeside } from "../../placement/housePlot";
import type { ModelSize } from "../../placement/modelShelf";
import { beforeWalls } from "../../placement/roadside";
import type { SectionPlacer } from "../../placement/sectionPlacer";
import { loadedEntries, pickEntry, sideBy } from "../../placement/spots";
import { type CivicSite, civicSites } from "../../villages/civicSites";
import { besideDrives, isBeforeYard, villageHomes } from "../../villages/homes";
import { alongPath, laneHalfM } from "../../villages/lanes";
import type { EggSink } from "../eggSink";
import { lawn } from "../lawn";
import { standHouse } from "../standHouse";
import { troddenEarth } from "../troddenEarth";

const shoulderM = roadHalfWidthM + shoulderWidthM;
const busStopM = 7.9;
/** Metres to both sides of a bus stop's middle in which no wall stands before it. */
const openM = 3.6;
/** Ground around a bus stop and up to the road, on which neither posts nor mailboxes stand. */
const before = { w: 4.8, d: 4.4 };
/** Metres along the road up to which a bus stop moves to a gap between walls. */
const gapSearchM = 24;
const gapM = { along: [0, 4, -4, 8, -8], further: [0, 3, 6] } as const;
const isRack = /bike_rack/;
const wheelM = 1.2;
const propsM = { everyM: 48, besideRoad: 7.1 };

type Sink = Pick<EggSink, "still" | "decal" | "group">;

/**
 * What a village has for everybody: town hall, station, bus stop, a park, and bins, racks and flags along its street.
 */
export function* placeVillageLife(placer: SectionPlacer, sink: Sink): Steps {
  const {
    world: { def, route },
    section: { villages },
    random,
  } = placer;
  for (const village of villages) {
    const { at } = def.villages[village];
    const centreM = at * route.length;
    const streetM = villageStreetM(def.villages[village]);
    for (const site of civicSites(placer.world, village)) {
      const [building] = loadedEntries(placer, site.kind);
      if (building) yield* placeCivic(placer, sink, village, building.name, site);
      yield;
    }
    yield* placeBusStop(placer, sink, centreM, streetM);
    placeStreetProps(placer, village, centreM, streetM);
    yield;
    if (random() < 0.6) placePark(placer, centreM, streetM);
    yield;
  }
}

function* placeCivic(placer: SectionPlacer, sink: Sink, village: number, name: string, site: CivicSite): Steps {
  const size = placer.shelf.size(name)!;
  // Many a village does without a station, but hardly without a town hall.
  const place =
    (yield* findRoom(placer, village, size, site)) ??
    (site.kind === "townhall" ? yield* findGap(placer, village, size, site) : undefined);
  if (!place) return;
  const [x, z] = place;
  const yaw = placer.ground.faceRoad(x, z);
  if (!standHouse(placer, sink, name, x, z, yaw)) return;
  placer.ground.mark(x, z, Math.max(size.x, size.z) / 2 + 2);
  const front = { x, z, yaw, w: size.x, d: size.z };
  if (placer.world.theme.fields) sink.decal.unshift(yield* lawn(placer, front, sink.group.position));
  sink.decal.push(
    troddenEarth(
      placer,
      [placeBeside(front, 0, size.z / 2 - 1), placeBeside(front, 0, size.z / 2 + 4)],
      0.45 * size.x,
      sink.group.position,
    ),
  );
}

/** Finds a free place for a building, mostly across the road from the houses. */
function* findRoom(
  placer: SectionPlacer,
  village: number,
  size: ModelSize,
  { side, centreM, spreadM, extraM, salt }: CivicSite,
): Steps<Place | undefined> {
  for (let attempt = 0; attempt < 10; attempt++) {
    yield;
    const atM = centreM + (hash3(village, attempt, salt) - 0.5) * 2 * spreadM;
    const lateralM = shoulderM + extraM + size.z / 2 + 6 * hash3(village, attempt, salt + 1);
    const place = placer.ground.side(atM, (attempt % 3 === 2 ? -side : side) * lateralM);
    if (placer.ground.isFree(...place, Math.max(size.x, size.z) / 2, shoulderM + extraM)) return place;
  }
  return undefined;
}

/** Finds the gap that the neighbours leave for a building: it is narrower than `isFree` can tell from taken ground. */
function* findGap(
  placer: SectionPlacer,
  village: number,
  size: ModelSize,
  { side, centreM, extraM }: CivicSite,
): Steps<Place | undefined> {
  const lanes = villageHomes(placer.world, village).lanes.flatMap(({ path }) => alongPath(path, 1));
  for (const alongM of gapM.along) {
    for (const furtherM of gapM.further) {
      yield;
      const [x, z] = placer.ground.side(centreM + alongM, side * (shoulderM + extraM + size.z / 2 + furtherM));
      const ground = footprintOf({ x, z, yaw: placer.ground.faceRoad(x, z), scale: 1 }, size);
      const hasRoom =
        placer.ground.isFreeAtRace(x, z, Math.max(size.x, size.z) / 2, shoulderM + extraM) &&
        !placer.ground.isInEvent(x, z) &&
        plotAt(placer, x, z)?.kind !== "vines" &&
        !isInThings(placer, ground) &&
        ![...lanes, ...placer.animals.map((animal): Place => [animal.x, animal.z])].some((place) =>
          isOnPlot(ground, place, laneHalfM),
        );
      if (hasRoom) return [x, z];
    }
  }
  return undefined;
}

function* placeBusStop(placer: SectionPlacer, { decal, group }: Sink, centreM: number, streetM: number): Steps {
  const { random } = placer;
  const stop = pickEntry(loadedEntries(placer, "busstop"), random);
  if (!stop) return;
  for (let attempt = 0; attempt < 6; attempt++) {
    const atM = centreM + (random() - 0.5) * streetM;
    const side = sideBy(random());
    for (let away = 0; away <= gapSearchM; away = away > 0 ? -away : 2 - away) {
      const [x, z] = placer.ground.side(atM + away, side * busStopM);
      if (
        !placer.ground.isFree(x, z, 2.2, 6.7) ||
        placer.ground.road.has(x, z, openM, 1) ||
        [-openM, openM].some((m) => placer.ground.isInEvent(...placer.ground.side(atM + away + m, side * busStopM)))
      )
        continue;
      const yaw = placer.ground.faceRoad(x, z);
      if (
        placer.ground.road.has(x, z, before.w / 2, before.d / 2) ||
        placer.placed.some((thing) => isOnPlot({ x, z, yaw, ...before }, [thing.x, thing.z], 0))
      )
        continue;
      placer.put(stop.name, x, z, yaw);
      const front = { x, z, yaw };
      decal.push(
        troddenEarth(placer, [placeBeside(front, -3.2, 0.4), placeBeside(front, 3.2, 0.4)], 1.8, group.position),
      );
      return;
    }
    yield;
  }
}

function placeStreetProps(placer: SectionPlacer, village: number, centreM: number, streetM: number): void {
  const props = loadedEntries(placer, "village");
  for (let placeM = centreM - streetM + 16; placeM <= centreM + streetM; placeM += propsM.everyM) {
    const prop = pickEntry(props, placer.random);
    if (!prop) return;
    const side = sideBy(hash3(Math.round(placeM), village, 5));
    const size = placer.shelf.size(prop.name)!;
    const atM = besideDrives(placer.world, village, placeM, side, size.x / 2);
    const [x, z] = placer.ground.side(atM, side * beforeWalls(propsM.besideRoad, size.z));
    // No bicycle fits between a rack and a wall, or what closes a yard.
    if (
      isRack.test(prop.name) &&
      (placer.ground.road.has(x, z, size.x / 2, wheelM) || isBeforeYard(placer.world, village, atM, side, size.x / 2))
    )
      continue;
    if (placer.isRoadsideFree(atM, x, z, Math.max(0.6, size.x / 2)))
      placer.put(prop.name, x, z, placer.ground.faceRoad(x, z));
  }
}

function placePark(placer: SectionPlacer, centreM: number, streetM: number): void {
  const { random } = placer;
  const parks = loadedEntries(placer, "park");
  for (let attempt = 0; attempt < 8; attempt++) {
    const atM = centreM + (random() - 0.5) * 1.4 * streetM;
    const [x, z] = placer.ground.side(atM, sideBy(random()) * (16.6 + 10 * random()));
    if (!placer.ground.isFree(x, z, 4.5, 12.6)) continue;
    const park = pickEntry(parks, random);
    if (park) placer.put(park.name, x, z, placer.ground.faceRoad(x, z), 1, -0.1, placer.lowGround(x, z, 3));
    return;
  }
}
