import { oncePer } from "../../../core/oncePer";
import { seesOver } from "../../landscape/groundUse";
import { inTriangle, landmarkSightTriangles } from "../../nature/plants/placement/landmarkViews";
import type { Place } from "../../records";
import type { SectionPlacer } from "./sectionPlacer";

/** Riders look at a thing from this far before it on the road, and from this height. */
const aheadM = 25;
const eyeM = 2;
/** Height of the grass along roads. */
const grassM = 0.6;
const treeM = 1;
const shares = [0.3, 0.4, 0.5, 0.6, 0.7, 0.8, 0.9] as const;

/**
 * Whether riders who come along the road see something `tallM` tall: neither the edge of higher ground nor a tree hides
 * it.
 */
export function isInSight(
  placer: SectionPlacer,
  atM: number,
  [x, z]: Place,
  tallM: number,
  footY = placer.groundAt(x, z),
): boolean {
  const { route } = placer.world;
  const { alt, ...eye } = route.pointAt(route.wrap(atM - aheadM));
  const way = [
    { ...eye, y: alt + eyeM },
    { x, y: footY + tallM, z },
  ] as const;
  const treesAt = (atX: number, atZ: number) => (placer.ground.isAmongPlants(atX, atZ, treeM) ? Infinity : -Infinity);
  return seesOver(placer.groundAt, ...way, grassM, shares) && seesOver(treesAt, ...way, 0, shares);
}

const viewsOf = oncePer(landmarkSightTriangles);

/** Whether something tall would stand between riders and a great sight: no tree grows there either. */
export function hidesSight({ world }: SectionPlacer, x: number, z: number): boolean {
  return viewsOf(world).some(({ xs, zs }) => inTriangle(x, z, xs, zs));
}
