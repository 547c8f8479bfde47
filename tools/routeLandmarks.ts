import type { WorldLayout } from "../src/world/records";
import { builtKinds } from "../src/world/scenery/landmarks/siting/builtKinds";
import type { PlacedLandmark } from "../src/world/scenery/landmarks/siting/placedLandmark";

/** Where riders pass each landmark, in the order in which they do. */
export function landmarkReport({ route }: WorldLayout, landmarks: readonly PlacedLandmark[]): string[] {
  const built: readonly string[] = builtKinds;
  return landmarks.toSorted((one, other) => one.at - other.at).map(({ kind, at, lat, y }) => {
    const aside = lat === 0 ? "on the road" : `${Math.round(Math.abs(lat))} m to the ${lat < 0 ? "left" : "right"}`;
    const above = Math.round(y - route.altAt(at));
    const height = above === 0 ? "" : `, ${Math.abs(above)} m ${above > 0 ? "above" : "below"} it`;
    return `  landmark: ${kind} at km ${(at / 1000).toFixed(2)}, ${aside}${height}${built.includes(kind) ? "" : " (no model yet)"}`;
  });
}
