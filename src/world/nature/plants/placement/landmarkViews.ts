import { lerp } from "../../../../core/easing";
import type { Box, Felling, ScatterKind, WorldLayout } from "../../../records";
import { isCuriosity } from "../../../routes/landmarks";
import type { PlacedLandmark } from "../../../scenery/landmarks/siting/placedLandmark";
import { routeLandmarks } from "../../../scenery/landmarks/siting/routeLandmarks";
import { routeSurprises } from "../../../scenery/landmarks/siting/routeSurprises";
import { tileM } from "../../../space/cells";
import { itemSize } from "../layer/vegetationLayer";

/** Triangle in which no plants may hide a landmark: from two places on the road to behind the landmark. */
export interface LandmarkView {
  xs: readonly number[];
  zs: readonly number[];
  box: Box;
  /** For landmarks far from the road: bushes and rocks may stay, as they hide nothing there. */
  isFar?: boolean;
}

/** Metres before a sight from where on riders look out for it. */
export const aheadM = 160;
/** A sight far from the road is in view only while it is this many times further ahead than aside. */
const inView = 2;
/** Share of the way from the road to a far sight in which trees may stay: they hide it for a moment only. */
const passingBy = 0.25;
/**
 * Landmarks that keep no circle free but a shape of their own. `r` is half the width that one sees of them, `fromM` the
 * metres before them from where they are seen. A weir lies between woods, and shows from its bridge.
 */
const wideSights: Readonly<Partial<Record<PlacedLandmark["kind"], { r: number; fromM: number }>>> = {
  fischerhafen: { r: 20, fromM: aheadM },
  wehr: { r: 14, fromM: 35 },
};

/** Finds the triangles where trees would hide a landmark from riders who come towards it. */
export function landmarkSightTriangles(world: WorldLayout): LandmarkView[] {
  const { route, def, scenery } = world;
  const curiosities = scenery.landmarks().filter(({ kind }) => isCuriosity(kind));
  const landmarks = routeLandmarks(def.id, world).map((landmark) => ({
    fromM: aheadM,
    ...landmark,
    ...wideSights[landmark.kind],
  }));
  const others = [...curiosities, ...routeSurprises(world)].map((sight) => ({ fromM: aheadM, ...sight }));
  // Sights right beside the road need no view of their own: one sees them along it.
  return [...landmarks, ...others]
    .filter(({ r, lat }) => r > 0 && Math.abs(lat) >= r + 12)
    .flatMap(({ x, z, at, lat, r, fromM }) => {
      const from = route.pointAt(route.wrap(at - fromM));
      const to = route.pointAt(route.wrap(at + 30));
      const [dx, dz] = [x - (from.x + to.x) / 2, z - (from.z + to.z) / 2];
      const length = Math.hypot(dx, dz) || 1;
      const behind = { x: x + (dx / length) * 1.5 * r, z: z + (dz / length) * 1.5 * r };
      const views = [viewOver([from, to, behind])];
      if (fromM >= aheadM && inView * Math.abs(lat) > fromM) {
        const early = route.pointAt(route.wrap(at - inView * Math.abs(lat)));
        views.push({
          ...viewOver([
            ...[early, from].map((road) => ({ x: lerp(road.x, x, passingBy), z: lerp(road.z, z, passingBy) })),
            behind,
          ]),
          isFar: true,
        });
      }
      return views;
    });
}

export function viewOver(corners: readonly { x: number; z: number }[]): LandmarkView {
  const [xs, zs] = [corners.map(({ x }) => x), corners.map(({ z }) => z)];
  return {
    xs,
    zs,
    box: { minX: Math.min(...xs), maxX: Math.max(...xs), minZ: Math.min(...zs), maxZ: Math.max(...zs) },
  };
}

/** Whether a place lies in a triangle or on its edge. */
export function inTriangle(x: number, z: number, xs: readonly number[], zs: readonly number[]): boolean {
  const sides = [0, 1, 2].map((i) => (xs[(i + 1) % 3] - xs[i]) * (z - zs[i]) - (zs[(i + 1) % 3] - zs[i]) * (x - xs[i]));
  return sides.every((side) => side >= 0) || sides.every((side) => side <= 0);
}

const lowKinds: readonly ScatterKind[] = ["bush", "rock"];
const hidesLandmarks: readonly ScatterKind[] = ["broadleaf", "pine", "poplar", ...lowKinds];

/**
 * Returns a function that clears the views of a world's landmarks. The views are found with the first tile: before
 * that, surprises along the route have no places.
 */
export function landmarkFelling(world: WorldLayout): Felling {
  let views: readonly LandmarkView[] | undefined;
  return (kind, plants, ix, iz) => {
    if (!hidesLandmarks.includes(kind)) return plants;
    views ??= landmarkSightTriangles(world);
    return dropNearLandmarks(plants, lowKinds.includes(kind) ? views.filter(({ isFar }) => !isFar) : views, ix, iz);
  };
}

/** Takes away the plants of a tile that stand in a view. Returns the same list if there are none. */
export function dropNearLandmarks(
  items: Float32Array,
  views: readonly LandmarkView[],
  ix: number,
  iz: number,
): Float32Array {
  const near = views.filter(
    ({ box }) =>
      box.minX <= (ix + 1) * tileM && box.maxX >= ix * tileM && box.minZ <= (iz + 1) * tileM && box.maxZ >= iz * tileM,
  );
  if (near.length === 0 || items.length === 0) return items;
  const kept: number[] = [];
  for (let at = 0; at < items.length; at += itemSize) {
    if (!near.some(({ xs, zs }) => inTriangle(items[at], items[at + 2], xs, zs)))
      kept.push(...items.subarray(at, at + itemSize));
  }
  return kept.length === items.length ? items : Float32Array.from(kept);
}
