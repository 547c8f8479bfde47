import { clamp } from "../../core/numbers";
import type { RoutePath } from "../../world/records";
import { rideLength } from "../../world/routes/routePath";

export const mapBox = { width: 160, height: 100 } as const;
const columns = 160;

/** Returns the SVG path of a route seen from above, fitted into `mapBox`. */
export function routeMapPath(route: RoutePath): { line: string; start: [string, string]; end: [string, string] } {
  const { minX, maxX, minZ, maxZ } = route.bounds();
  const [width, depth] = [maxX - minX, maxZ - minZ];
  const scale = Math.min(142 / Math.max(1, width), 84 / Math.max(1, depth));
  const left = mapBox.width / 2 - (width * scale) / 2;
  const top = mapBox.height / 2 - (depth * scale) / 2;
  const every = Math.max(1, Math.floor(route.count / 160));
  const points = Array.from({ length: Math.ceil(route.count / every) }, (_, i): [string, string] => [
    (left + (route.xs[i * every] - minX) * scale).toFixed(1),
    (top + (route.zs[i * every] - minZ) * scale).toFixed(1),
  ]);
  return {
    line: `M${points.map((point) => point.join(" ")).join("L")}${route.loop ? "Z" : ""}`,
    start: points[0],
    end: points[points.length - 1],
  };
}

/**
 * Returns the SVG path of the elevation profile over all laps. Long routes are sampled more closely, so that no summit
 * falls between two columns.
 */
export function routeProfilePath(route: RoutePath, laps: number, width: number, height: number): string {
  const lengthM = rideLength(route, laps);
  const range = Math.max(30, route.maxAlt - route.minAlt);
  const looks = Math.min(24, Math.max(1, Math.ceil(lengthM / columns / 100)));
  const points = Array.from({ length: columns + 1 }, (_, i) => {
    let alt = -Infinity;
    for (let j = 0; j < looks; j++)
      alt = Math.max(alt, route.altAt(route.wrap(clamp(((i + j / looks - 0.5) * lengthM) / columns, 0, lengthM))));
    return `L${((i / columns) * width).toFixed(1)} ${(height - 2 - ((alt - route.minAlt) / range) * (height - 6)).toFixed(1)}`;
  });
  return `M0 ${height}${points.join("")}L${width} ${height}Z`;
}
