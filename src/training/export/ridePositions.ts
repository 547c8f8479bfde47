import { routeList, type GeoPoint } from "../../world/routes/routeList";
import type { RideRecord } from "../records";

const metresPerDegree = 111_320;

export const geoAnchors: ReadonlyMap<string, GeoPoint> = new Map(routeList.map(({ id, geoAnchor }) => [id, geoAnchor]));

/**
 * Finds where on the globe a route lies. In a ride's `routeId`, the course's version, the laps and the way taken may
 * follow the route's own id.
 */
function anchorOf(routeId: string): GeoPoint | undefined {
  const [id] = [...geoAnchors.keys()]
    .filter((key) => routeId === key || routeId.startsWith(`${key}-`))
    .toSorted((a, b) => b.length - a.length);
  return geoAnchors.get(id);
}

/** Returns a position for each sample, null where it has none; null for a ride without a place on the globe. */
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

/** Converts degrees to the unit of FIT files, of which a full circle has 2^32. */
export const toSemicircles = (degrees: number): number => Math.round((degrees * 2 ** 31) / 180);
