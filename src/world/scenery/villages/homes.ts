import { oncePer } from "../../../core/oncePer";
import type { Steps } from "../../../core/steps";
import { houseCircle } from "../../landscape/groundUse";
import type { Circle, VillageHouse, WorldLayout } from "../../records";
import { apartAlong, countedOn } from "../../routes/loopDistance";
import { alongPath, type Lane, laneHalfM, villageLanes } from "./lanes";
import { neighbours } from "./neighbours";
import type { VillageSquare } from "./squares";
import { type StreetYard, streetYards } from "./streetYards";
import { takenGround } from "./takenGround";

/** The houses of a village, and the ways and yards that belong to them. */
export interface VillageHomes {
  /** First the houses of the landscape, then their neighbours along the street. */
  houses: readonly VillageHouse[];
  lanes: readonly Lane[];
  yards: readonly StreetYard[];
  /** The school of a village without a church. A bell hangs on its roof. */
  school?: VillageHouse;
  square?: VillageSquare;
}

/** The school is the first house along the street whose eaves are higher than this, or the first of all if none are. */
const tallM = 5;
const knownHomes = oncePer<WorldLayout, VillageHomes[]>(() => []);
export const villageHomes = (world: WorldLayout, village: number): VillageHomes =>
  (knownHomes(world)[village] ??= homesOf(world, village));

function homesOf(world: WorldLayout, village: number): VillageHomes {
  const first = world.scenery.houses(village);
  if (world.def.city) return { houses: first, lanes: [], yards: streetYards(world, village, first, []) };
  const taken = takenGround(world, village);
  const ofLandscape = villageLanes(world, first, first, taken);
  const { houses: others, square } = neighbours(world, village, ofLandscape, taken);
  const houses = [...first, ...others];
  const lanes = [...ofLandscape, ...villageLanes(world, others, houses, square ? [...taken, square] : taken)];
  const school = world.def.villages[village].church ? undefined : (others.find(({ h }) => h > tallM) ?? others.at(0));
  return { houses, school, square, lanes, yards: streetYards(world, village, houses, lanes) };
}

/** Half of a drive's width where it leaves the street, with room to turn. */
const driveHalfM = 1.6;
const asideM = [0, 2, -2, 4, -4, 6, -6];

/**
 * Finds where something stands in nobody's drive, as near as possible to `atM` along a village's street. `halfM` is
 * half its width. Returns `atM` itself if there is no such place within 6 m.
 */
export function besideDrives(world: WorldLayout, village: number, atM: number, side: number, halfM: number): number {
  const { route } = world;
  const drives = villageHomes(world, village).lanes.filter((lane) => lane.side === side);
  const isFree = (m: number) =>
    drives.every((drive) => apartAlong(route, drive.atM, route.wrap(atM + m)) > driveHalfM + halfM);
  return atM + (asideM.find(isFree) ?? 0);
}

/** Whether something that stands at the road has a yard behind it. `halfM` is half its width. */
export function isBeforeYard(world: WorldLayout, village: number, atM: number, side: number, halfM: number): boolean {
  return villageHomes(world, village).yards.some(
    ({ a, b, ...yard }) =>
      yard.side === side && Math.abs(countedOn(world.route, atM, a) - (a + b) / 2) < (b - a) / 2 + halfM,
  );
}

/**
 * Where no plant may grow: below houses that the landscape doesn't know, around wells and fountains, and on the ways to
 * all doors.
 */
export function* villageKeepouts(world: WorldLayout): Steps<Circle[]> {
  const taken: Circle[] = [];
  if (world.def.city) return taken;
  for (const village of world.def.villages.keys()) {
    const ofLandscape = world.scenery.houses(village).length;
    yield;
    const { houses, lanes, square } = villageHomes(world, village);
    taken.push(
      ...(square ? [square] : []),
      ...houses.slice(ofLandscape).map((house) => houseCircle(house, 1)),
      ...lanes.flatMap(({ path }) => alongPath(path, 4)).map(([x, z]) => ({ x, z, r: laneHalfM + 1 })),
    );
    yield;
  }
  return taken;
}
