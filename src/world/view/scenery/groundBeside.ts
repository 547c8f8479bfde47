import type { HeightAt } from "../../landscape/buildSite";
import type { WorldLayout } from "../../records";
import { roadsideHeight } from "../../road/section/profiles";

/** Distance from a road's middle up to which its verge shows above the land. */
const vergeReachM = 8;

/** What feet, posts and wheels stand on: the land, and near a road its verge, which covers it. */
export function groundBeside({ field }: Pick<WorldLayout, "field">, heightAt: HeightAt): HeightAt {
  return (x, z) => {
    const landM = heightAt(x, z);
    const road = field.near(x, z);
    return road && road.d <= vergeReachM ? Math.max(landM, road.footAlt + roadsideHeight(road.d)) : landM;
  };
}
