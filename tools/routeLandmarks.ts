import type { WorldLayout } from "../src/world/records";
import { listRouteEggs } from "../src/world/scenery/eggs/routeEggs";
import type { PlacedLandmark } from "../src/world/scenery/landmarks/siting/placedLandmark";
import { routePlace } from "../src/world/routes/routePlace";
import { signpostM, signpostSites } from "../src/world/scenery/signposts/signpostSites";

/** Where riders pass each landmark, in the order in which they do. */
export function landmarkReport({ route }: WorldLayout, landmarks: readonly PlacedLandmark[]): string[] {
  return landmarks
    .toSorted((one, other) => one.at - other.at)
    .map(({ kind, at, lat, x, y, z }) => {
      const road = route.pointAt(at);
      // A weir only knows its distance from the road, not the side.
      const side = (z - road.z) * road.dirX < (x - road.x) * road.dirZ ? -1 : 1;
      const above = Math.round(y - route.altAt(at));
      const height = above === 0 ? "" : `, ${Math.abs(above)} m ${above > 0 ? "above" : "below"} it`;
      return `  landmark: ${kind} at km ${(at / 1000).toFixed(2)}, ${aside(side * Math.abs(lat))}${height}`;
    });
}

/** Where riders pass each surprise, in the order in which they do. */
export function surpriseReport(world: WorldLayout): string[] {
  return listRouteEggs(world, () => true)
    .toSorted((one, other) => one.d - other.d)
    .map(
      ({ kind, d, x, z }) =>
        `  surprise: ${kind} at km ${(d / 1000).toFixed(2)}, ${aside(routePlace(world, x, z)?.lat ?? 0)}`,
    );
}

export function signpostReport(world: WorldLayout): string[] {
  const sites = signpostSites(world);
  const unsigned = world.junctions.filter(({ id }) => !sites.some(({ junction }) => junction === id));
  return [
    ...sites.map(
      ({ kind, at, side, lapM }) =>
        `  signpost: ${kind} at km ${(at / 1000).toFixed(2)}, ${aside(side * signpostM)}, lap of ${(lapM / 1000).toFixed(1)} km`,
    ),
    ...unsigned.map(({ kind, atM }) => `  no room for the signpost of the ${kind} at km ${(atM / 1000).toFixed(2)}`),
  ];
}

function aside(lateralM: number): string {
  return lateralM === 0
    ? "on the road"
    : `${Math.round(Math.abs(lateralM))} m to the ${lateralM < 0 ? "left" : "right"}`;
}
