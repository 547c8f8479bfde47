import type { BufferGeometry, Group, LOD } from "three";
import type { Steps } from "../../../../core/steps";
import type { SightData } from "../../../landscape/buildSite";
import { churchGroup } from "../../../scenery/stone/churchGroup";
import { churchMaterials } from "../../../scenery/stone/churchMaterials";
import { stoneCellSpec } from "../../../scenery/stone/stoneCells";
import { StoneMeshBuilder } from "../../../scenery/stone/stoneMeshBuilder";
import { type DetailLevel, twoLevelLod } from "../../mesh/atlasMeshes";
import { cathedralBody } from "./cathedralBody";
import { cathedralContext, choirX, crossing, transeptZ } from "./cathedralContext";
import { towerX, towerZ } from "./cathedralTower";

export interface CathedralOptions {
  /** Whether to build the platform that it stands on. */
  platte?: boolean;
  /** Distance in metres from which its simple model is shown. */
  dist?: number;
}

/** The city's landmark at both levels of detail. Its owner frees it with `disposeGeometries`. */
export function* buildCathedral({ platte = true, dist = 700 }: CathedralOptions = {}): Steps<LOD> {
  const lod = yield* twoLevelLod("city-dom", (level) => cathedralLevel(level, { platte }), dist);
  (lod.userData as SightData).sight = sightShape();
  return lod;
}

export function* cathedralLevel(
  level: DetailLevel,
  { platte = true }: Pick<CathedralOptions, "platte"> = {},
): Steps<Group> {
  yield* churchMaterials();
  const context = cathedralContext(level);
  yield* cathedralBody(context, platte);
  yield;
  return yield* churchGroup(`dom-${level}`, context.b, context.ow);
}

/** Simple shape of its great masses, by which the camera knows whether they hide a rider. */
function sightShape(): BufferGeometry {
  const b = new StoneMeshBuilder(1);
  const plain = stoneCellSpec("PLAIN", 1);
  b.box(towerX, 0, -22.5, choirX + 18, 19.5, 22.5, 0, plain);
  b.box(towerX, 19.5, -7.5, choirX + 7.5, 55, 7.5, 0, plain);
  b.box(crossing.aisleFrom, 0, -transeptZ, crossing.aisleTo, 45, transeptZ, 0, plain);
  for (const z of [-towerZ, towerZ]) b.box(towerX - 13, 0, z - 13, towerX + 13, 110, z + 13, 0, plain);
  return b.toGeometry();
}
