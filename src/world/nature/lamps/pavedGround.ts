import { lerp } from "../../../core/easing";
import { clamp } from "../../../core/numbers";
import { isBesideHouses } from "../../city/sites/besideHouses";
import { placeBesideRoad } from "../../city/sites/cityPaving";
import type { BuildSite, HeightAt } from "../../landscape/buildSite";
import type { WorldLayout } from "../../records";
import { roadHalfWidthM, roadProfileHeight } from "../../routes/roadProfile";

/** Above the road: from the kerb, pavements rise a little to meet the floors of houses. */
const pavementM = 0.1;
const besideHousesM = 0.2;
const [fromM, toM] = [7, 12];
/** From a road's middle to the houses. */
const reachM = 16;
/** Ground that lies deeper is a bank, with no pavement above it. */
const deepestM = 0.8;

/** A road covers the one that it joins with its shoulder as well, and the light below a lamp bends only every 1.6 m. */
const besideRoadM = 2;

/** The ground, in cities with the pavements that lie on it beside the roads. Where two roads join, the higher one covers the other. */
export function pavedGround({ groundAt, layout }: Pick<BuildSite, "groundAt"> & Partial<Pick<BuildSite, "layout">>): HeightAt {
  if (!layout?.def.city) return groundAt;
  const { field } = layout;
  return (x, z) => {
    const y = groundAt(x, z);
    const road = field.near(x, z);
    if (!road || road.d >= reachM) return y;
    if (road.d <= roadHalfWidthM) return Math.max(y, highestRoadAt(layout, x, z));
    if (y <= road.footAlt - deepestM) return y;
    const place = placeBesideRoad(layout, x, z);
    const share = place && isBesideHouses(layout, place.d, place.side) ? clamp((road.d - fromM) / (toM - fromM), 0, 1) : 0;
    return Math.max(y, road.footAlt + lerp(pavementM, besideHousesM, share));
  };
}

function highestRoadAt({ field }: WorldLayout, x: number, z: number): number {
  return field.roads.reduce((highest, { route, index }) => {
    const hit = index.nearest(x, z, roadHalfWidthM + besideRoadM);
    return hit ? Math.max(highest, route.altAt((hit.i + hit.t) * route.ds) + roadProfileHeight(Math.min(hit.d, roadHalfWidthM))) : highest;
  }, -Infinity);
}
