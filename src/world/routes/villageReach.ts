import type { Circle, VillageSpec, WorldLayout } from "../records";
import { roadHalfWidthM } from "./roadProfile";

/** Along the road to both sides of a village's middle: that far there are lamps, people and all else that belongs to a street. */
export const villageStreetM = ({ houses }: VillageSpec): number => 70 + 9 * houses;

/** Beyond a village's last lamp, up to behind its signposts. */
export const streetEndM = 16;

/** Metres of road along which a village spreads. */
export function villageSpread({ houses }: VillageSpec): number {
  return 60 + 22 * houses;
}

/** To both sides of a village's middle, people walk beside the road. */
export const footpathReachM = (village: VillageSpec): number => villageSpread(village) / 2 + 12;

/** From a village's middle to behind its farthest building. */
export function villageReachOf(village: VillageSpec): number {
  return villageSpread(village) / 2 + roadHalfWidthM + 12 + 34 + 8 + 20;
}

/** Around the middle of each village, up to so far beyond its last houses. Usually, their gardens end there. */
export function villageCircles({ def, route }: Pick<WorldLayout, "def" | "route">, besideHousesM = 20): Circle[] {
  return def.villages.map((village) => {
    const { x, z } = route.pointAt(village.at * route.length);
    return { x, z, r: villageSpread(village) / 2 + besideHousesM };
  });
}
