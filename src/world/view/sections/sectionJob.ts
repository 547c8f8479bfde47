import type { Object3D } from "three";
import { type Steps, waiting } from "../../../core/steps";
import type { PropSpot, VillageHouse, WorldLayout, WorldSection } from "../../records";
import { buildRoadSection } from "../../road/buildRoadSection";
import type { RoadKit } from "../../road/roadKit";
import type { BuildingKit, DecorKit, HeightAt, Kit, LampKit, SectionPiece, WorldProviders } from "../providers";

export interface SectionKits {
  providers: WorldProviders;
  road: RoadKit;
  buildings: BuildingKit;
  decor: DecorKit;
  /** Made when the first street of a city is built. */
  city: () => Kit;
  lamps: LampKit;
  heightAt: HeightAt;
  /** For what stands on the road's own shoulder. */
  groundAt: HeightAt;
  /** Resolves when a group can be drawn without a wait; nothing to wait for outside of cities. */
  compileFirst: (group: Object3D) => Promise<unknown> | null;
}

export interface SectionPieces { road: SectionPiece | null; buildings: SectionPiece | null; decor: SectionPiece | null; lamps: SectionPiece | null }

const tileM = 128;
const tileMarginM = 90;

/** Builds all of one section, each part handed on as soon as it stands. Every pause lets a frame be drawn. */
export function* sectionJob(world: WorldLayout, section: WorldSection, kits: SectionKits, put: (part: keyof SectionPieces, piece: SectionPiece) => void): Steps {
  const { providers } = kits;
  const { a, b, villages, link } = section;
  const road = yield* buildRoadSection(world, kits.road, a, b, villages, link === undefined ? undefined : world.links[link]);
  yield* ready(road, kits);
  put("road", road);
  yield;
  if (link !== undefined) return;

  const { houses, windmills, boats } = yield* thingsOf(world, section, kits.decor);
  const buildings = yield* providers.buildVillageBuildings(kits.buildings, houses, windmills, boats, world.def.seed + 101 * section.i);
  if (buildings) put("buildings", buildings);
  yield;

  // Tile by tile, so that the decor finds them laid out.
  const { minX, maxX, minZ, maxZ } = section.box;
  for (let ix = Math.floor((minX - tileMarginM) / tileM); ix <= Math.floor((maxX + tileMarginM) / tileM); ix++) {
    for (let iz = Math.floor((minZ - tileMarginM) / tileM); iz <= Math.floor((maxZ + tileMarginM) / tileM); iz++) {
      world.scenery.tile(ix, iz);
      yield;
    }
  }
  const decor = yield* world.def.city
    ? providers.buildCitySection(world, section, kits.city(), kits.heightAt)
    : providers.buildDecorSection(world, section, kits.decor, kits.heightAt);
  if (!decor) return;
  yield* ready(decor, kits);
  put("decor", decor);
  yield;
  const lamps = providers.buildLampGroup(kits.lamps, decor.group, kits.groundAt);
  if (lamps) put("lamps", lamps);
}

/** Waits for shaders; whoever is closed meanwhile frees what was waiting. */
function* ready(piece: SectionPiece, { compileFirst }: SectionKits): Steps {
  const compiling = compileFirst(piece.group);
  if (!compiling) return;
  let isDone = false;
  const finish = () => { isDone = true; };
  compiling.then(finish, finish);
  let isHandedOn = false;
  try {
    while (!isDone) yield waiting;
    isHandedOn = true;
  } finally {
    if (!isHandedOn) piece.dispose();
  }
}

function* thingsOf({ def, theme, scenery }: WorldLayout, section: WorldSection, decor: DecorKit): Steps<{ houses: VillageHouse[]; windmills: PropSpot[]; boats: PropSpot[] }> {
  const houses: VillageHouse[] = [];
  for (const village of section.villages) {
    houses.push(...scenery.houses(village).filter((house) => def.city !== undefined || !decor.houseModel(theme.id, house)));
    yield;
  }
  const windmills = section.windGroups.flatMap((group) => [...scenery.windmills(group)]);
  yield;
  const boats = theme.water.ice ? [] : section.lakes.flatMap((lake) => [...scenery.lakeBoats(lake)]);
  yield;
  return { houses, windmills, boats };
}
