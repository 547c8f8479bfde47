import type { RoadKit } from "../roadKit";
import { extrudeAlongRoute, type StripVertex } from "./extrude";
import { onSide, railBack, railFace } from "./profiles";
import {
  chevrons,
  crossingSigns,
  curveWarnings,
  delineators,
  forkSigns,
  type GuardRail,
  kmStones,
  railDropM,
  railPosts,
} from "./roadside";
import type { RoadSection } from "./roadSection";
import type { SectionMeshes } from "./sectionMeshes";
import { type Stand, standMatrix } from "./stands";

export function addGuardRails(
  section: RoadSection,
  kit: RoadKit,
  meshes: SectionMeshes,
  rails: readonly GuardRail[],
): void {
  const { route, start, from, to } = section;
  for (const rail of rails) {
    const { a, b, side } = rail;
    const first = Math.max(from, a, 0);
    const last = Math.min(to, b, route.length);
    if (last - first <= 0.5) continue;
    const move = (vertex: StripVertex) => {
      vertex.y -= railDropM(rail, vertex.distanceM);
    };
    for (const face of [railFace, railBack])
      meshes.add(
        extrudeAlongRoute(route, first, last, onSide(face, side), { step: 2, vScale: 4, move }, start),
        kit.metal,
      );
  }
  const posts = rails.flatMap((rail) => railPosts(section, rail));
  meshes.addMany(
    kit.post,
    kit.postMetal,
    posts.map((post) => standMatrix(route, start, post)),
  );
}

export function addSigns(section: RoadSection, kit: RoadKit, meshes: SectionMeshes, rails: readonly GuardRail[]): void {
  const places = (stands: readonly Stand[]) => stands.map((stand) => standMatrix(section.route, section.start, stand));
  const posts = places(delineators(section, rails));
  meshes.addMany(kit.delineator, kit.vcol, posts);
  meshes.addMany(kit.reflector, kit.reflect, posts, false);
  meshes.addMany(kit.warn, kit.vcol, places(curveWarnings(section)));
  meshes.addMany(kit.chevron, kit.vcol, places(chevrons(section)));
  if (kit.hasKmStones) meshes.addMany(kit.kmStone, kit.vcol, places(kmStones(section)));

  const exits = forkSigns(section);
  const crossings = crossingSigns(section);
  for (const [shape, side] of [
    [kit.forkSign[0], -1],
    [kit.forkSign[1], 1],
  ] as const) {
    meshes.addMany(shape, kit.vcol, places(exits.filter((exit) => exit.side === side).map(({ stand }) => stand)));
  }
  for (const [shape, left, right] of [
    [kit.crossSign[0], true, false],
    [kit.crossSign[1], false, true],
    [kit.crossSign[2], true, true],
  ] as const) {
    meshes.addMany(
      shape,
      kit.vcol,
      places(
        crossings.filter((crossing) => crossing.left === left && crossing.right === right).map(({ stand }) => stand),
      ),
    );
  }
}
