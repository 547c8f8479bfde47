import type { Circle, VillageSpec, WorldLayout } from "../records";
import { roadHalfWidthM } from "./roadProfile";

/**
 * Metres of road to both sides of a village's middle along which there are lamps, people and all else that belongs to a
 * street.
 */
export const villageStreetM = ({ houses }: VillageSpec): number => 70 + 9 * houses;

/** Metres from a village's last lamp to just behind its signposts. */
export const streetEndM = 16;

/** Metres of road along which a village spreads. */
export function villageSpread({ houses }: VillageSpec): number {
  return 60 + 22 * houses;
}

/** Metres of road to both sides of a village's middle along which people walk beside the road. */
export const footpathReachM = (village: VillageSpec): number => villageSpread(village) / 2 + 12;

/** Distance from a village's middle to behind its farthest building. */
export function villageReachOf(village: VillageSpec): number {
  return villageSpread(village) / 2 + roadHalfWidthM + 12 + 34 + 8 + 20;
}

/**
 * Circles around the middle of each village, up to `besideHousesM` beyond its last houses. Usually, their gardens end
 * there.
 */
export function villageCircles({ def, route }: Pick<WorldLayout, "def" | "route">, besideHousesM = 20): Circle[] {
  return def.villages.map((village) => {
    const { x, z } = route.pointAt(village.at * route.length);
    return { x, z, r: villageSpread(village) / 2 + besideHousesM };
  });
}
