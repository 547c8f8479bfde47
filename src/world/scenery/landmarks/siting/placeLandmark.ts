import type { SiteCandidate } from "./findSite";
import type { RouteLandmarkKind } from "./placedLandmark";
import type { SitingContext } from "./sitingContext";

/**
 * What a landmark's base height is taken from: the highest or lowest ground below it, or the ground at its door,
 * `doorM` metres in front of its middle.
 */
export type BaseHeight = "hi" | "lo" | { doorM: number };

/** Puts a landmark on a site that was found, with its front to the road. */
export function placeLandmark(
  context: SitingContext,
  kind: RouteLandmarkKind,
  site: SiteCandidate | undefined,
  r: number,
  base: BaseHeight,
): void {
  if (!site) return;
  const { x, z, d, lat } = site;
  const road = context.sitePoint(d, 0);
  const yaw = Math.atan2(road.x - x, road.z - z);
  const y =
    typeof base === "string"
      ? context.ringHeights(x, z, 0.7 * r)[base]
      : context.coarseHeightAt(x + Math.sin(yaw) * base.doorM, z + Math.cos(yaw) * base.doorM);
  context.placed.push({ kind, x, y, z, yaw, at: d, lat, r });
}
