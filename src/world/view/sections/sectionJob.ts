import type { Box3, Object3D } from "three";
import { settled, type Steps, withPatience } from "../../../core/steps";
import type { LampKit, SectionBuilder, SectionPiece } from "../../landscape/buildSite";
import type { WorldLayout, WorldSection } from "../../records";
import { buildRoadSection } from "../../road/buildRoadSection";
import type { RoadKit } from "../../road/roadKit";
import { tileM } from "../../space/cells";
import type { SightTester } from "../camera/sightTester";
import { pieceBounds } from "./pieceBounds";

/** What builds the parts of a section. */
export interface SectionKits {
  road: RoadKit;
  buildings: SectionBuilder;
  /** What stands beside the road: a city's streets, or the decor of the country. */
  decor: SectionBuilder;
  lamps: LampKit;
  /** Learns what may stand between the camera and the rider. */
  sight: Pick<SightTester, "prepare" | "work">;
  /** Resolves when a group can be drawn without a wait; nothing to wait for outside of cities. */
  compileFirst: (group: Object3D) => Promise<unknown> | null;
}

export interface SectionPieces {
  road: SectionPiece | null;
  buildings: SectionPiece | null;
  decor: SectionPiece | null;
  lamps: SectionPiece | null;
}

export type PutPiece = (part: keyof SectionPieces, piece: SectionPiece, bounds: Box3) => void;

const tileMarginM = 90;
/**
 * Time limit for the work on one part. A street of the city takes a slow phone 10 s: only what would never end is given
 * up.
 */
const patienceMs = 60_000;

/** Builds all of one section, each part handed on as soon as it stands. Every pause lets a frame be drawn. */
export function* sectionJob(world: WorldLayout, section: WorldSection, kits: SectionKits, put: PutPiece): Steps {
  const { a, b, villages, link } = section;
  const { compileFirst } = kits;

  /** Builds one part and hands it on. If it fails or never ends, the section lacks this part alone. */
  function* place(
    part: keyof SectionPieces,
    build: () => Steps<SectionPiece | null>,
    compile?: SectionKits["compileFirst"],
  ): Steps<SectionPiece | null> {
    let unplaced: SectionPiece | null = null;
    try {
      const piece = (unplaced = yield* withPatience(build(), patienceMs));
      if (!piece) return null;
      // By its name, the camera knows what may hide the rider.
      piece.group.name ||= part;
      const compiling = compile?.(piece.group);
      if (compiling) yield* settled(compiling);
      const bounds = yield* pieceBounds(piece.group);
      put(part, piece, bounds);
      unplaced = null;
      yield;
      yield* kits.sight.prepare(piece.group, bounds);
      return piece;
    } catch (error) {
      console.error(`Section ${section.i} stays without its ${part}`, error);
      return null;
    } finally {
      unplaced?.dispose();
    }
  }

  yield* place(
    "road",
    () => buildRoadSection(world, kits.road, a, b, villages, link === undefined ? undefined : world.links[link]),
    compileFirst,
  );
  if (link !== undefined) return;
  yield* place("buildings", () => kits.buildings.section(section));

  // Finds out what grows there tile by tile, so that the decor needn't do it in one go.
  const { minX, maxX, minZ, maxZ } = section.box;
  for (let ix = Math.floor((minX - tileMarginM) / tileM); ix <= Math.floor((maxX + tileMarginM) / tileM); ix++) {
    for (let iz = Math.floor((minZ - tileMarginM) / tileM); iz <= Math.floor((maxZ + tileMarginM) / tileM); iz++) {
      yield* world.scenery.tileSteps(ix, iz);
    }
  }
  const decor = yield* place("decor", () => kits.decor.section(section), compileFirst);
  if (!decor) return;
  yield* place("lamps", () => kits.lamps.ofGroup(decor.group));
}
