import type { VillageSpec } from "../records";
import { roadHalfWidthM } from "./roadProfile";

/** Metres of road along which a village spreads. */
export function villageSpread({ houses }: VillageSpec): number {
  return 60 + 22 * houses;
}

/** From a village's middle to behind its farthest building. */
export function villageReachOf(village: VillageSpec): number {
  return villageSpread(village) / 2 + roadHalfWidthM + 12 + 34 + 8 + 20;
}
