import type { Object3D } from "three";
import { type Steps, waiting } from "../../../core/steps";
import type { LampKit, SectionBuilder, SectionPiece } from "../../landscape/buildSite";
import type { WorldLayout, WorldSection } from "../../records";
import { buildRoadSection } from "../../road/buildRoadSection";
import type { RoadKit } from "../../road/roadKit";

/** Whoever builds something of a section. */
export interface SectionKits {
  road: RoadKit;
  buildings: SectionBuilder;
  /** What stands beside the road: a city's streets, or the decor of the country. */
  decor: SectionBuilder;
  lamps: LampKit;
  /** Resolves when a group can be drawn without a wait; nothing to wait for outside of cities. */
  compileFirst: (group: Object3D) => Promise<unknown> | null;
}

export interface SectionPieces { road: SectionPiece | null; buildings: SectionPiece | null; decor: SectionPiece | null; lamps: SectionPiece | null }

const tileM = 128;
const tileMarginM = 90;

/** Builds all of one section, each part handed on as soon as it stands. Every pause lets a frame be drawn. */
export function* sectionJob(world: WorldLayout, section: WorldSection, kits: SectionKits, put: (part: keyof SectionPieces, piece: SectionPiece) => void): Steps {
  const { a, b, villages, link } = section;
  const road = yield* buildRoadSection(world, kits.road, a, b, villages, link === undefined ? undefined : world.links[link]);
  yield* ready(road, kits);
  put("road", road);
  yield;
  if (link !== undefined) return;

  const buildings = yield* kits.buildings.section(section);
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
  const decor = yield* kits.decor.section(section);
  if (!decor) return;
  yield* ready(decor, kits);
  put("decor", decor);
  yield;
  const lamps = kits.lamps.ofGroup(decor.group);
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
