import { clamp } from "../../../../core/numbers";
import type { Tier } from "../../../quality/tiers";
import type { WaterVariant } from "../records";

export const waterLayersForTier = (tier: Tier): number => ({ low: 1, medium: 2, high: 3, ultra: 3 })[tier];

/** Pixels of the mirror for each of the picture, along one side. 0 means no mirror. */
export const mirrorScaleForTier = (tier: Tier): number => ({ low: 0, medium: 0, high: 0.45, ultra: 0.6 })[tier];

/** Materials with the same key share a program. */
export const waterCacheKey = ({ kind, layers, mirror, lamps }: WaterVariant): string =>
  `li-water-${kind}-${layers}${mirror ? "-m" : ""}${lamps ? "-l" : ""}`;

export function waterDefines({ kind, layers, mirror, lamps }: WaterVariant): string {
  const isLit = lamps && kind === "river";
  const flags = {
    W_RIVER: kind === "river",
    W_SEA: kind === "sea",
    W_STILL: kind === "lake" || kind === "pond",
    W_MIRROR: mirror,
    W_LAMPS: isLit && !mirror,
    W_COLUMNS: isLit && mirror,
  };
  return [
    `#define W_LAYERS ${clamp(Math.round(layers), 1, 3)}`,
    ...Object.entries(flags)
      .filter(([, isOn]) => isOn)
      .map(([name]) => `#define ${name}`),
  ].join("\n");
}
