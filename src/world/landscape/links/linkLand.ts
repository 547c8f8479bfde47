import type { Circle, RouteEntry, RouteIndex, RoutePath, RoutePoint, TerrainField } from "../../records";
import { KeepOuts } from "./keepOuts";

/** A place of the main road, and whether a link may begin or end there. */
export interface LinkPoint extends RoutePoint {
  at: number;
  isUsable: boolean;
}

/** All that the search for links needs to know. */
export interface LinkLand {
  def: RouteEntry;
  route: RoutePath;
  index: RouteIndex;
  field: TerrainField;
  keepOuts: KeepOuts;
  points: readonly LinkPoint[];
  spacingM: number;
}

const steepestPct = 4.5;

export function linkLand(
  def: RouteEntry,
  route: RoutePath,
  index: RouteIndex,
  field: TerrainField,
  lakes: readonly Circle[],
  ponds: readonly Circle[],
): LinkLand {
  const { length, tunnels } = route;
  const keepOuts = new KeepOuts(def, route, field, lakes, ponds);
  const spacingM = Math.max(40, Math.round(length / 1250));
  const points = Array.from({ length: Math.floor(length / spacingM) }, (_, i): LinkPoint => {
    const at = i * spacingM;
    const point = route.pointAt(at);
    const isUsable =
      at >= 400 &&
      at <= length - 400 &&
      !tunnels.some(([from, to]) => at >= from - 150 && at <= to + 150) &&
      [-80, -40, 0, 40, 80].every((step) => Math.abs(route.gradeAt(at + step)) <= steepestPct) &&
      !keepOuts.isBlocked(point.x, point.z, 40);
    return { ...point, at, isUsable };
  });
  return { def, route, index, field, keepOuts, points, spacingM };
}
