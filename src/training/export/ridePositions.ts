import { routeList, type GeoPoint } from "../../world/routes/routeList";
import type { RideRecord } from "../records";

const metresPerDegree = 111_320;

export const geoAnchors: ReadonlyMap<string, GeoPoint> = new Map(routeList.map(({ id, geoAnchor }) => [id, geoAnchor]));

/** The ride's course may carry its variant and its laps behind the route's own name. */
function anchorOf(routeId: string): GeoPoint | undefined {
  const [id] = [...geoAnchors.keys()]
    .filter((key) => routeId === key || routeId.startsWith(`${key}-`))
    .toSorted((a, b) => b.length - a.length);
  return geoAnchors.get(id);
}

/** One for each sample, null where it has none; null for a ride that was nowhere. */
export function ridePositions({ kind, routeId, samples }: RideRecord): (GeoPoint | null)[] | null {
  const anchor = kind === "world" && routeId !== undefined ? anchorOf(routeId) : undefined;
  if (!anchor) return null;
  const { lat, lon } = anchor;
  const metresPerLon = metresPerDegree * Math.cos((lat * Math.PI) / 180);
  const points = samples.map(({ xM, zM }) =>
    Number.isFinite(xM) && Number.isFinite(zM)
      ? { lat: lat - zM! / metresPerDegree, lon: lon + xM! / metresPerLon }
      : null,
  );
  return points.some((point) => point !== null) ? points : null;
}

/** The whole circle is 2^32. */
export const toSemicircles = (degrees: number): number => Math.round((degrees * 2 ** 31) / 180);
