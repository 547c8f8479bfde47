import { lerp } from "../../../core/easing";
import { clamp } from "../../../core/numbers";
import { isBesideHouses } from "../../city/sites/besideHouses";
import { placeBesideRoad } from "../../city/sites/cityPaving";
import type { BuildSite, HeightAt } from "../../landscape/buildSite";
import { roadTopAt } from "../../landscape/groundUse";
import { roadHalfWidthM } from "../../routes/roadProfile";

/** Height of pavements above the road. From the kerb to houses, they rise a little to meet the floors. */
const pavementM = 0.1;
const besideHousesM = 0.2;
const [fromM, toM] = [7, 12];
/** Distance from a road's middle up to the houses. */
const reachM = 16;
/** Depth below the road beyond which ground is a bank, with no pavement above it. */
const deepestM = 0.8;

/** Makes a function for the height of the ground, in cities with the pavements that lie on it beside the roads. */
export function pavedGround({
  groundAt,
  layout,
}: Pick<BuildSite, "groundAt"> & Partial<Pick<BuildSite, "layout">>): HeightAt {
  if (!layout?.def.city) return groundAt;
  const { field } = layout;
  return (x, z) => {
    const y = groundAt(x, z);
    const road = field.near(x, z);
    if (!road || road.d >= reachM) return y;
    if (road.d <= roadHalfWidthM) return Math.max(y, roadTopAt(field, x, z).y);
    if (y <= road.footAlt - deepestM) return y;
    const place = placeBesideRoad(layout, x, z);
    const share =
      place && isBesideHouses(layout, place.d, place.side) ? clamp((road.d - fromM) / (toM - fromM), 0, 1) : 0;
    return Math.max(y, road.footAlt + lerp(pavementM, besideHousesM, share));
  };
}
