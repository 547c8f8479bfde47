import type { LandmarkKind, LandmarkSpot, LayoutInput } from "../records";
import { besideRoute } from "../routes/besideRoute";

/** Radius in metres that each landmark keeps clear around it. */
export const landmarkSizes: Readonly<Record<LandmarkKind, number>> = {
  lighthouse: 10,
  castle: 18,
  tower: 9,
  church: 14,
  pier: 14,
  cabin: 9,
  fountain: 9,
  market: 12,
  pylons: 6,
  rockArch: 16,
  duck: 10,
  snowmen: 10,
  gnome: 6,
  stoneCircle: 13,
  summitCross: 6,
  seaSerpent: 14,
  ufo: 9,
  dinoBones: 14,
  cropCircle: 30,
  strawMan: 5,
};

const mastSpacingM = 115;
/** Number of masts to each side of the middle one. */
const masts = 5;

export function landmarkSpots({ def, route, field, grid }: LayoutInput): LandmarkSpot[] {
  const mastsAt = (at: number, lat: number) => {
    const found: { x: number; z: number; yaw: number }[] = [];
    for (let k = -masts; k <= masts; k++) {
      const mastAt = at + k * mastSpacingM;
      if (!route.loop && (mastAt < 0 || mastAt > route.length)) continue;
      const { x, z, dirX, dirZ } = besideRoute(route, mastAt, lat);
      if (grid.dRoadAt(x, z) >= 12 && field.waterAt(x, z) === undefined)
        found.push({ x, z, yaw: Math.atan2(dirX, dirZ) });
    }
    return found;
  };
  return def.landmarks.map((mark) => {
    const at = route.wrap(mark.at * route.length);
    const lat = mark.side * mark.offset;
    const road = route.pointAt(at);
    const { x, z } = besideRoute(route, at, lat);
    const facesRoad = Math.abs(lat) > 0.5;
    return {
      kind: mark.kind,
      x,
      z,
      at,
      lat,
      r: landmarkSizes[mark.kind],
      yaw: facesRoad ? Math.atan2(road.x - x, road.z - z) : Math.atan2(road.dirX, road.dirZ),
      masts: mark.kind === "pylons" ? mastsAt(at, lat) : [],
    };
  });
}

/** How far from its place a landmark can be met. */
export function landmarkReachOf({ kind, r }: LandmarkSpot): number {
  if (kind === "pylons") return masts * mastSpacingM + 60;
  return kind === "pier" ? 90 : r + 30;
}
