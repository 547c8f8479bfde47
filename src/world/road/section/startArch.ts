import { type BufferGeometry, type Material, PlaneGeometry } from "three";
import { boxAt } from "../kit/colouredParts";
import type { RoadKit } from "../roadKit";
import { roadsideHeight } from "./profiles";
import { isInSection, type RoadSection } from "./roadSection";
import type { SectionMeshes } from "./sectionMeshes";
import { standMatrix } from "./stands";

/** Distance from the road's middle to that of each foot. */
export const archFootM = 6.2;

/**
 * Route distances of the arches in a section. A loop has one arch; another route has one for its start and one for its
 * finish.
 */
export function startArches(section: Pick<RoadSection, "route" | "from" | "to" | "isLast">): number[] {
  const { route } = section;
  return (route.loop ? [0] : [6, route.length - 0.5]).filter((d) => isInSection(section, d));
}

export function addStartArch(section: RoadSection, kit: RoadKit, meshes: SectionMeshes): void {
  const { route, start } = section;
  for (const d of startArches(section)) {
    const place = standMatrix(route, start, { d, lat: 0, h: roadsideHeight(6.85) - 0.05, turnRad: 0 });
    for (const [part, material, castShadow] of startArchParts(kit))
      meshes.add(part.applyMatrix4(place), material, castShadow);
  }
}

/** Makes the parts of an arch that stands on the origin, across the z axis. The shapes belong to the caller. */
export function startArchParts({
  archMat,
  darkMat,
  bannerMat,
}: RoadKit): [shape: BufferGeometry, material: Material, castShadow: boolean][] {
  return [
    ...[-archFootM, archFootM].flatMap((x): ReturnType<typeof startArchParts> => [
      [boxAt(0.9, 6.6, 0.9, x, 3.3, 0), archMat, true],
      [boxAt(1.3, 0.5, 1.3, x, 0.25, 0), darkMat, true],
    ]),
    // A little shorter than the arch is wide: otherwise, its ends would flicker in the pillars' sides.
    [boxAt(13.28, 1.5, 0.7, 0, 6.6, 0), darkMat, true],
    ...[0, Math.PI].map((turnRad): ReturnType<typeof startArchParts>[number] => [
      new PlaneGeometry(11.8, 1.25).translate(0, 6.6, 0.36).rotateY(turnRad),
      bannerMat,
      false,
    ]),
  ];
}
