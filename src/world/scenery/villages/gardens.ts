import { oncePer } from "../../../core/oncePer";
import type { Steps } from "../../../core/steps";
import { houseCircle, isClearOf, isDryAndLevel } from "../../landscape/groundUse";
import type { Circle, Footprint, Place, ScatterKind, VillageHouse, WorldLayout } from "../../records";
import { isAtRace } from "../../routes/eventSpots";
import { routePlace } from "../../routes/routePlace";
import { hash3 } from "../../space/random";
import { villageHomes } from "./homes";
import { houseExtent } from "./houseExtent";
import { alongPath, laneHalfM } from "./lanes";
import { takenGround } from "./takenGround";

/** A kind of plant that some houses have beside them, in the first free place of several. */
interface Planting {
  share: number;
  kind: "tree" | "fruit" | "bush";
  scale: readonly [least: number, most: number];
  /** Metres around its stem that are free of other houses, landmarks, yards and plants. */
  roomM: number;
  /** Distance from its stem to its outermost leaves, at scale 1: none grows into a roof. */
  crownM?: number;
  /** Places to try: metres along the road and towards it, from a house's middle. */
  places: (halfWidthM: number, halfDepthM: number, reachM: number) => readonly Place[];
}

const plantings: readonly Planting[] = [
  // A tree behind the house, whose crown stands above the roof.
  {
    share: 0.8,
    kind: "tree",
    scale: [0.9, 1.3],
    roomM: 3.4,
    crownM: 6,
    places: (w, d, reachM) => [
      [0.6 * w, -d - reachM],
      [-0.6 * w, -d - reachM],
      [w + reachM, -d - 2],
      [-w - reachM, -d - 2],
    ],
  },
  {
    share: 0.6,
    kind: "fruit",
    scale: [0.36, 0.5],
    roomM: 2,
    places: (w, d) => [
      [w + 3.6, 0.3 * d],
      [-w - 3.6, 0.3 * d],
      [w + 3.6, -d],
      [-w - 3.6, -d],
    ],
  },
  {
    share: 0.45,
    kind: "fruit",
    scale: [0.3, 0.45],
    roomM: 2,
    places: (w, d) => [
      [w + 8, 0],
      [-w - 8, 0],
      [-w - 7, -d],
      [w + 7, -d],
    ],
  },
  // A bush behind the fence that runs on from the house's front.
  {
    share: 0.7,
    kind: "bush",
    scale: [0.8, 1.25],
    roomM: 0.5,
    places: (w, d) => [
      [w + 0.9, d - 1.4],
      [-w - 0.9, d - 1.4],
    ],
  },
  {
    share: 0.5,
    kind: "bush",
    scale: [0.6, 1.1],
    roomM: 0.5,
    places: (w, d) => [
      [-w - 1, d - 2.6],
      [w + 1, d - 2.8],
    ],
  },
];
const fromRoadM = 9.2;
/**
 * Metres from the road's middle at which gardens begin beside a race. Crowds, tents and grandstands need the ground
 * before them.
 */
const behindRaceM = 28;
const ground = { steepest: 0.45, aboveWaterM: 0.8 };

const yardShare = 0.6;
const yardM = 2.3;

interface Garden {
  yards: Circle[];
  planted: Footprint[];
}

/** The gardens of each village, planted when somebody first asks for them. */
const knownGardens = oncePer<WorldLayout, Garden[]>(() => []);
const gardenOf = (world: WorldLayout, village: number): Garden =>
  (knownGardens(world)[village] ??= plantGarden(world, village));

/** Trees and bushes around the houses of a world's villages, and the yards between them. */
export function* villageGardens(world: WorldLayout): Steps<Footprint[]> {
  const taken: Footprint[] = [];
  if (world.def.city) return taken;
  for (const village of world.def.villages.keys()) {
    const { yards, planted } = gardenOf(world, village);
    taken.push(...yards, ...planted);
    yield;
  }
  return taken;
}

/** Yards beside a village's houses: room for what people do out of doors. */
export const villageYards = (world: WorldLayout, village: number): readonly Circle[] => gardenOf(world, village).yards;

interface Village {
  world: WorldLayout;
  houses: readonly VillageHouse[];
  lanes: readonly Place[];
  taken: readonly Circle[];
}

function plantGarden(world: WorldLayout, number: number): Garden {
  const { houses, lanes, square } = villageHomes(world, number);
  const taken = takenGround(world, number);
  const village: Village = {
    world,
    houses,
    lanes: lanes.flatMap(({ path }) => alongPath(path, 1.5)),
    taken: square ? [...taken, square] : taken,
  };
  const garden: Garden = { yards: [], planted: [] };
  for (const house of houses) {
    const home = routePlace(world, house.x, house.z);
    if (!home || house.kind === "church") continue;
    // Houses of the landscape stand at any angle, and may become models with walls of their own.
    const { alongM, deepM } = houseExtent(world, house, home.d);
    const isTurned = house.origin === "landscape";
    const [w, d] = isTurned ? [Math.max(house.w, house.d), Math.max(house.w, house.d)] : [alongM, deepM];
    const draw = (k: number) => hash3(Math.round(4 * house.x), Math.round(4 * house.z), k);
    const find = (places: readonly Place[], roomM: number, wallM = roomM) =>
      places
        .map((place) => placeAt(world, house, home, place))
        .find(
          (place) =>
            hasRoom(village, house, place, roomM, wallM) &&
            isClearOf([...garden.yards, ...garden.planted], { x: place[0], z: place[1] }, roomM),
        );
    if (house.kind === "house" && draw(30) < yardShare) {
      const yard = find(
        [1, -1].flatMap((side): Place[] => [
          [side * (w / 2 + 1.5 + yardM), 0.2 * d],
          [side * (w / 2 + 1.5 + yardM), -0.3 * d],
        ]),
        yardM,
      );
      if (yard) garden.yards.push({ x: yard[0], z: yard[1], r: yardM });
    }
    for (const [
      i,
      {
        share,
        kind,
        scale: [least, most],
        roomM,
        crownM = 0,
        places,
      },
    ] of plantings.entries()) {
      const key = 31 + 4 * i;
      if (draw(key) > share || (kind === "bush" && isTurned)) continue;
      const mirrored = draw(key + 1) < 0.5 ? -1 : 1;
      const scale = least + (most - least) * draw(key + 3);
      const reachM = crownM * scale;
      const place = find(
        places(w / 2, d / 2, reachM).map(([alongM, aheadM]): Place => [mirrored * alongM, aheadM]),
        roomM,
        Math.max(roomM, reachM),
      );
      if (place)
        garden.planted.push({
          x: place[0],
          z: place[1],
          r: roomM,
          plant: { kind: kindOf(world, kind, draw(key + 2)), scale },
        });
    }
  }
  return garden;
}

/** Turns metres along the road and towards it, from a house's middle, into a place. */
function placeAt(
  { route }: WorldLayout,
  { x, z }: VillageHouse,
  { d, lat }: { d: number; lat: number },
  [alongM, aheadM]: Place,
): Place {
  const { dirX, dirZ } = route.pointAt(d);
  const toRoadM = -Math.sign(lat) * aheadM;
  return [x + dirX * alongM - dirZ * toRoadM, z + dirZ * alongM + dirX * toRoadM];
}

function kindOf({ theme: { scatter, ground } }: WorldLayout, kind: Planting["kind"], draw: number): ScatterKind {
  if (kind === "bush") return "bush";
  return ground.snowLine < 0 || (kind === "tree" && draw < scatter.pine) ? "pine" : "broadleaf";
}

function hasRoom(
  { world, houses, lanes, taken }: Village,
  home: VillageHouse,
  [x, z]: Place,
  roomM: number,
  wallM: number,
): boolean {
  const {
    grid,
    route,
    theme: { scatter },
  } = world;
  const isRace = isAtRace(world, routePlace(world, x, z)?.d ?? 0);
  return (
    grid.dRoadAt(x, z) > (isRace ? behindRaceM : fromRoadM) + roomM / 2 &&
    grid.heightAt(x, z) - route.minAlt < scatter.treeLine &&
    isDryAndLevel(world, x, z, ground) &&
    isClearOf(
      houses.filter((house) => house !== home).map((house) => houseCircle(house, 0, 0.6)),
      { x, z },
      wallM,
    ) &&
    isClearOf(taken, { x, z }, roomM) &&
    lanes.every(([laneX, laneZ]) => Math.hypot(laneX - x, laneZ - z) > laneHalfM + Math.min(roomM, 1.2))
  );
}
