import type { Steps } from "../../../core/steps";
import {
  around,
  deepWaterAt,
  evenGround,
  feetOf,
  houseCircle,
  isClearOf,
  isDryAndLevel,
} from "../../landscape/groundUse";
import type { Circle, Place, VillageHouse, WorldLayout } from "../../records";
import { apartAlong } from "../../routes/loopDistance";
import { cropPlotAt } from "../../terrain/cropLattice";
import { gravelWay } from "../decor/troddenEarth";
import { landmarkKeepouts } from "../landmarks/siting/landmarkKeepouts";
import { placeBeside } from "../placement/housePlot";
import { villageHomes } from "../villages/homes";
import { forestEdgeValue } from "./forestEdge";
import { eyeCatcherModels } from "./natureGroups";
import { type NatureSite, vergeM } from "./natureSite";

export interface EyeCatcherSpot {
  name: string;
  /** Route distance. */
  d: number;
  x: number;
  z: number;
  r: number;
}

const shares = [0.08, 0.92] as const;
const everyM = 40;
const straightM = 250;
const straightest = 0.9;
const besideM = [7, 13, 21] as const;
const villageM = 600;
const houseM = 60;
const steepest = 0.2;
const levelM = 0.9;
const aboveWaterM = 0.8;
const edgeOfWoods = -0.1;
const shoreM = { from: 8, to: 50, every: 3, deep: 0.2 };

const found = new WeakMap<WorldLayout, EyeCatcherSpot | "nowhere">();

/**
 * Finds where a world shows what its region is known for: beside its straightest stretch that has room. Undefined where
 * it has nothing to show.
 */
export function* eyeCatcherSpot(world: WorldLayout): Steps<EyeCatcherSpot | undefined> {
  let spot = found.get(world);
  if (!spot) found.set(world, (spot = (yield* search(world)) ?? "nowhere"));
  return spot === "nowhere" ? undefined : spot;
}

function* search(world: WorldLayout): Steps<EyeCatcherSpot | undefined> {
  const { def, route, scenery, theme } = world;
  const model = eyeCatcherModels[theme.id];
  if (!model || def.city) return undefined;
  const { name, r } = model;
  const stretches = straightStretches(world);
  yield;
  for (const d of stretches) {
    const near = def.villages.flatMap(({ at }, i) =>
      apartAlong(route, at * route.length, d) < villageM ? villageHomes(world, i) : [],
    );
    const houses = near.flatMap((village) => village.houses);
    const taken = [
      ...scenery.landmarks().flatMap((landmark) => feetOf(landmark, 2)),
      ...landmarkKeepouts(world),
      ...near.flatMap(({ square }) => square ?? []),
    ];
    let best: { x: number; z: number; awayM: number } | undefined;
    for (const side of [1, -1]) {
      const { x: roadX, z: roadZ, dirX, dirZ } = route.pointAt(d);
      const out: Place = [-dirZ * side, dirX * side];
      for (const furtherM of besideM) {
        // Pauses, as ground that nobody has asked for yet takes its time.
        yield;
        const lateralM = vergeM + r + furtherM;
        const [x, z] = [roadX + out[0] * lateralM, roadZ + out[1] * lateralM];
        const themeM = isOpenGround(world, x, z, r, houses, taken)
          ? themeDistance(world, [x, z], out, r, houses)
          : undefined;
        if (themeM === undefined) continue;
        const awayM = lateralM / 40 + themeM;
        if (!best || awayM < best.awayM) best = { x, z, awayM };
      }
    }
    if (best) return { name, d, x: best.x, z: best.z, r };
  }
  return undefined;
}

/**
 * Route distances of straight stretches: the straightest first, and of equally straight ones, the nearest to the middle
 * of the route.
 */
function straightStretches({ route }: WorldLayout): number[] {
  const stretches: { d: number; straight: number }[] = [];
  for (let d = shares[0] * route.length; d <= shares[1] * route.length; d += everyM) {
    const [here, before] = [route.pointAt(d), route.pointAt(route.wrap(d - straightM))];
    const dot = here.dirX * before.dirX + here.dirZ * before.dirZ;
    if (dot >= straightest) stretches.push({ d, straight: Math.round(dot / 0.02) });
  }
  const middleM = route.length / 2;
  return stretches
    .toSorted((a, b) => b.straight - a.straight || Math.abs(a.d - middleM) - Math.abs(b.d - middleM))
    .map(({ d }) => d);
}

/** Whether a place is level, dry and free. */
function isOpenGround(
  world: WorldLayout,
  x: number,
  z: number,
  r: number,
  houses: readonly VillageHouse[],
  taken: readonly Circle[],
): boolean {
  const { grid } = world;
  const places = around(x, z, r);
  return (
    grid.dRoadAt(x, z) >= vergeM + r + 4 &&
    grid.slopeAt(x, z) <= steepest &&
    evenGround(world, places, levelM) !== undefined &&
    places.every((place) => isDryAndLevel(world, ...place, { aboveWaterM })) &&
    isClearOf(taken, { x, z }, r + 6) &&
    isClearOf(
      houses.map((house) => houseCircle(house, 3, 0.7)),
      { x, z },
      r,
    )
  );
}

/** How far a place is from what belongs to its region: lake, village or vines. Undefined where that is too far. */
function themeDistance(
  world: WorldLayout,
  [x, z]: Place,
  [outX, outZ]: Place,
  r: number,
  houses: readonly VillageHouse[],
): number | undefined {
  const {
    theme: { id, fields },
    def: { seed },
    lakes,
  } = world;
  if (id === "winter") {
    const nearestM = Math.min(...houses.map((house) => Math.hypot(house.x - x, house.z - z)));
    return nearestM < houseM ? nearestM / 60 : undefined;
  }
  if (forestEdgeValue(world, x, z) > edgeOfWoods) return undefined;
  if (id === "lake") {
    if (!lakes.some((lake) => Math.hypot(lake.x - x, lake.z - z) < 1.25 * lake.r + 50)) return undefined;
    for (let m = shoreM.from; m <= shoreM.to; m += shoreM.every) {
      if (deepWaterAt(world, x + outX * m, z + outZ * m, shoreM.deep) !== undefined) return m / 30;
    }
    return undefined;
  }
  if (id === "vineyard" && fields) {
    const kindAt = (atX: number, atZ: number) => fields.crops[cropPlotAt(fields, seed, atX, atZ).crop].kind;
    // Only pasture has room: grain leaves as little as vines.
    if (
      kindAt(x + outX * (r + 9), z + outZ * (r + 9)) !== "vines" ||
      around(x, z, r).some((place) => kindAt(...place) !== "pasture")
    )
      return undefined;
  }
  return 0;
}

/**
 * Offsets from the spot to try, in metres away from the road and along it: what grows there may leave room beside it
 * only.
 */
const offsets: readonly Place[] = [
  [0, 0],
  [0, 8],
  [0, -8],
  [4, 0],
  [4, 10],
  [4, -10],
  [-3, 14],
  [-3, -14],
  [8, 0],
  [2, 14],
  [2, -14],
];

/** Puts up the region's sight once in each world, if its model is there. */
export function* placeEyeCatcher(site: NatureSite): Steps {
  const {
    placer,
    placer: {
      world: { route },
      section: { a, b },
    },
  } = site;
  const spot = yield* eyeCatcherSpot(placer.world);
  const entry = site.of("blickfang").find(({ name }) => name === spot?.name);
  if (!spot || !entry || spot.d < a || spot.d >= b) return;
  const { d, r } = spot;
  const { x: roadX, z: roadZ, dirX, dirZ } = route.pointAt(d);
  const side = (spot.z - roadZ) * dirX - (spot.x - roadX) * dirZ < 0 ? -1 : 1;
  for (const [outM, alongM] of offsets) {
    const [x, z] = [spot.x - dirZ * side * outM + dirX * alongM, spot.z + dirX * side * outM + dirZ * alongM];
    yield;
    if (!placer.ground.isFreeAtRace(x, z, r, vergeM + r + 3) || placer.ground.isTaken(x, z, 0.6 * r)) continue;
    const yaw = placer.ground.faceRoad(x, z);
    const isBuilding = eyeCatcherModels[placer.world.theme.id]?.isBuilding;
    const isPlaced = isBuilding ? site.build(entry, [x, z], yaw) : site.lie(entry, [x, z], yaw, -0.1);
    if (!isPlaced) return;
    placer.ground.mark(x, z, r + 3);
    const front = { x, z, yaw };
    const doorM = placer.shelf.size(entry.name)!.z / 2 + 0.8;
    site.tread(front, doorM, r / 2);
    if (isBuilding) welcome(site, front, doorM);
    return;
  }
}

/** The way from the road to the building's door. It begins on the road's shoulder, as its end fades. */
const way = { halfM: 0.9, ontoShoulderM: 1.4 };
/** Things in front of the building: metres along its x axis, and ahead of its door. */
const forecourt: readonly (readonly [name: string, alongM: number, aheadM: number])[] = [
  ["na_weinfass_bank", -3.1, 1.6],
  ["na_weinfass_bank", 2.9, 1.9],
  ["na_weinfass", 4.6, 0.2],
  ["na_weinfass", -4.9, 0.3],
  ["na_traubenkisten", -5.2, 1.5],
];

/** Lays a way from the road to the door, and puts up what stands before it where wine is made. */
function welcome(
  { placer, sink: { decal, group } }: NatureSite,
  front: { x: number; z: number; yaw: number },
  doorM: number,
): void {
  const toRoadM = placer.world.grid.dRoadAt(front.x, front.z) - vergeM + way.ontoShoulderM;
  decal.push(
    gravelWay(placer, [placeBeside(front, 0, doorM - 0.6), placeBeside(front, 0, toRoadM)], way.halfM, group.position),
  );
  for (const [name, alongM, aheadM] of forecourt) {
    const [x, z] = placeBeside(front, alongM, doorM + aheadM);
    if (placer.ground.isFreeAtRace(x, z, 0.7, vergeM + 1)) placer.put(name, x, z, front.yaw);
  }
}
