import type { Matrix4 } from "three";
import type { Steps } from "../../core/steps";
import type { JunctionLink, WorldLayout } from "../records";
import { besideRoute } from "../routes/besideRoute";
import { buildMarkings } from "./markings/buildMarkings";
import { type MarkingRun, markingRuns } from "./markings/markingRuns";
import type { RoadKit } from "./roadKit";
import { roadStyle, roadStyleFor } from "./roadStyles";
import { addFence, addFencePosts, addFieldWall, addVillageWall } from "./section/borders";
import { addBridges } from "./section/bridges";
import { cityLift } from "./section/cityLift";
import { roadEdges } from "./section/roadEdges";
import { addLeaningHills } from "./section/leaningHills";
import { guardRails } from "./section/roadside";
import { addGuardRails, addSigns } from "./section/roadsideMeshes";
import { bendAt, isInSection, type RoadSection, roadSection } from "./section/roadSection";
import { roadSurface } from "./section/roadSurface";
import { type RoadPiece, SectionMeshes } from "./section/sectionMeshes";
import { addStartArch } from "./section/startArch";
import { addTunnels } from "./section/tunnels";
import { warmGround, warmUp } from "./section/warmUp";
import { fieldBorderKind, fieldBorders, pastureBlocks, pastureFence, villageWalls } from "./section/walls";

export { type RoadPiece } from "./section/sectionMeshes";

/**
 * Builds the road of one section with all that belongs to it, from `from` to `to` along the main route or along the
 * link. `villages` are those whose walls it builds. The same section always comes out the same. Given up early, it
 * frees what it has made.
 */
export function* buildRoadSection(
  world: WorldLayout,
  kit: RoadKit,
  from: number,
  to: number,
  villages: readonly number[],
  link?: JunctionLink,
): Steps<RoadPiece> {
  const isCity = !link && world.def.city !== undefined;
  const style = roadStyleFor(world.theme.id, world.def.city !== undefined);
  yield* warmUp(world, from, to, link);
  const section = roadSection({ world, from, to, link, isCity, style: link ? roadStyle("verbinder") : style });
  const meshes = new SectionMeshes(section.start);
  let isDone = false;
  try {
    yield;
    yield* kit.prepare(style, world.theme, world.def.seed);
    yield* addRoad(section, kit, meshes);
    if (!link) yield* addBorders(section, kit, meshes, villages);
    yield* meshes.merge([kit.metal, kit.postMetal, kit.vcol, kit.reflect, kit.woodMat, kit.postWood]);
    isDone = true;
    return meshes;
  } finally {
    if (!isDone) meshes.dispose();
  }
}

function* addRoad(section: RoadSection, kit: RoadKit, meshes: SectionMeshes): Steps {
  const { route, start } = section;
  const { paving, asphalt } = yield* roadSurface(section, kit, meshes);
  yield;
  yield* roadEdges(
    section,
    kit,
    meshes,
    section.isCity && paving ? { paving, lift: yield* cityLift(section) } : undefined,
  );
  const paint = buildMarkings(
    route,
    asphalt.map(([a0, b0]) => ({ a0, b0, runs: linesOn(section, a0, b0) })),
    finishLines(section),
    start,
  );
  if (paint) meshes.add(paint, kit.paint, false);
  yield;
  const rails = guardRails(section);
  yield;
  addGuardRails(section, kit, meshes, rails);
  yield;
  addSigns(section, kit, meshes, rails);
  yield;
  if (!section.link) addStartArch(section, kit, meshes);
  addBridges(section, kit, meshes);
  yield;
  yield* addTunnels(section, kit, meshes);
  if (!section.link) yield* addLeaningHills(section, kit, meshes);
  yield;
}

function linesOn({ route, style, forks }: RoadSection, a: number, b: number): MarkingRun[] {
  return markingRuns({ route, a, b, style, forks, curv: (d) => bendAt(route, d) });
}

function finishLines(section: RoadSection): { d: number }[] {
  const { route, link, isLast } = section;
  if (link) return [];
  if (route.loop) return isLast ? [{ d: route.length }] : [];
  return [6, route.length - 0.5].filter((d) => isInSection(section, d)).map((d) => ({ d }));
}

/** Walls and fences beside the road. */
function* addBorders(section: RoadSection, kit: RoadKit, meshes: SectionMeshes, villages: readonly number[]): Steps {
  const { world, route } = section;
  for (const village of villages) {
    for (const wall of villageWalls(section, village)) {
      addVillageWall(section, kit, meshes, wall);
      yield;
    }
  }
  const posts: Matrix4[] = [];
  for (const { block, start } of pastureBlocks(section)) {
    const fence = pastureFence(section, block);
    if (!fence) continue;
    for (let d = start; d <= start + 220; d += 60)
      yield* warmGround(world, besideRoute(route, d, -12.6), besideRoute(route, d, 12.6));
    posts.push(...addFence(section, kit, meshes, fence));
    yield;
  }
  const isVineyard = fieldBorderKind(section) === "vines";
  for (const side of [-1, 1] as const) {
    for (const border of fieldBorders(section, side)) {
      if (isVineyard) yield* addFieldWall(section, kit, meshes, border);
      else posts.push(...addFence(section, kit, meshes, border));
    }
    yield;
  }
  addFencePosts(section, kit, meshes, posts);
  yield;
}
