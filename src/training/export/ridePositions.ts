import type { RideRecord } from "../records";

export interface GeoPoint { lat: number; lon: number }

const metresPerDegree = 111_320;

/** Where the worlds lie on the globe, in degrees: in the open sea, so that nobody's map mistakes them for a real road. */
export const geoAnchors: ReadonlyMap<string, GeoPoint> = new Map([
  ["spiegelsee", { lat: -28, lon: -27 }],
  ["raureif", { lat: -28, lon: -25 }],
  ["rebenhang", { lat: -28, lon: -23 }],
  ["buchenhoehen", { lat: -30, lon: -27 }],
  ["falkenjoch-runde", { lat: -30, lon: -25 }],
  ["klippenkueste", { lat: -30, lon: -23 }],
  ["rotfels", { lat: -32, lon: -27 }],
  ["weitblick", { lat: -32, lon: -25 }],
  ["domrunde", { lat: -32, lon: -23 }],
]);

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
  const metresPerLon = metresPerDegree * Math.cos(lat * Math.PI / 180);
  const points = samples.map(({ xM, zM }) => Number.isFinite(xM) && Number.isFinite(zM)
    ? { lat: lat - zM! / metresPerDegree, lon: lon + xM! / metresPerLon } : null);
  return points.some((point) => point !== null) ? points : null;
}

/** The whole circle is 2^32. */
export const toSemicircles = (degrees: number): number => Math.round(degrees * 2 ** 31 / 180);
