import type { HeightAt } from "../../landscape/buildSite";
import type { WorldLayout } from "../../records";
import { roadsideHeight } from "../../road/section/profiles";

/** From a road's middle, as far as its verge shows above the land. */
const vergeReachM = 8;

/** What feet, posts and wheels stand on: the land, and near a road its verge, which covers it. */
export function groundBeside({ field }: Pick<WorldLayout, "field">, heightAt: HeightAt): HeightAt {
  return (x, z) => {
    const landM = heightAt(x, z);
    const { nearD, foot } = field.base(x, z);
    return nearD <= vergeReachM ? Math.max(landM, foot + roadsideHeight(nearD)) : landM;
  };
}
