import { PlaneGeometry } from "three";
import { boxAt } from "../kit/colouredParts";
import type { RoadKit } from "../roadKit";
import { roadsideHeight } from "./profiles";
import { isInSection, type RoadSection } from "./roadSection";
import type { SectionMeshes } from "./sectionMeshes";
import { standMatrix } from "./stands";

/** A loop has one arch; another route one for its start and one for its finish. */
export function addStartArch(section: RoadSection, kit: RoadKit, meshes: SectionMeshes): void {
  const { route, start } = section;
  for (const d of route.loop ? [0] : [6, route.length - 0.5]) {
    if (!isInSection(section, d)) continue;
    const place = standMatrix(route, start, { d, lat: 0, h: roadsideHeight(6.85) - 0.05, turnRad: 0 });
    for (const x of [-6.2, 6.2]) {
      meshes.add(boxAt(0.9, 6.6, 0.9, x, 3.3, 0).applyMatrix4(place), kit.archMat);
      meshes.add(boxAt(1.3, 0.5, 1.3, x, 0.25, 0).applyMatrix4(place), kit.darkMat);
    }
    meshes.add(boxAt(13.3, 1.5, 0.7, 0, 6.6, 0).applyMatrix4(place), kit.darkMat);
    for (const turnRad of [0, Math.PI]) {
      meshes.add(new PlaneGeometry(11.8, 1.25).translate(0, 6.6, 0.36).rotateY(turnRad).applyMatrix4(place), kit.bannerMat, false);
    }
  }
}
