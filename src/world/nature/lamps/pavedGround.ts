import { lerp } from "../../../core/easing";
import { clamp } from "../../../core/numbers";
import { isBesideHouses } from "../../city/sites/cityPaving";
import type { BuildSite, HeightAt } from "../../landscape/buildSite";
import { roadHalfWidthM } from "../../routes/roadProfile";

/** Above the road: from the kerb, pavements rise a little to meet the floors of houses. */
const pavementM = 0.1;
const besideHousesM = 0.2;
const [fromM, toM] = [7, 12];
/** From a road's middle to the houses. */
const reachM = 16;
/** Ground that lies deeper is a bank, with no pavement above it. */
const deepestM = 0.8;

/** The ground, in cities with the pavements that lie on it beside the roads. */
export function pavedGround({ groundAt, layout }: Pick<BuildSite, "groundAt"> & Partial<Pick<BuildSite, "layout">>): HeightAt {
  if (!layout?.def.city) return groundAt;
  const { field } = layout;
  return (x, z) => {
    const y = groundAt(x, z);
    const { nearD, foot } = field.base(x, z);
    if (nearD <= roadHalfWidthM || nearD >= reachM || y <= foot - deepestM) return y;
    const share = isBesideHouses(layout, x, z) ? clamp((nearD - fromM) / (toM - fromM), 0, 1) : 0;
    return Math.max(y, foot + lerp(pavementM, besideHousesM, share));
  };
}
