import { clamp } from "../../core/numbers";

/** From the plainest picture to the richest. */
export const tiers = ["low", "medium", "high", "ultra"] as const;
export type Tier = (typeof tiers)[number];
/** Levels of older settings, which know only three. */
export type QualityLevel = 0 | 1 | 2;

export const tierIndex = (tier: string): number => tiers.indexOf(tier as Tier);
export const tierAt = (index: number): Tier => tiers[clamp(Math.round(index), 0, tiers.length - 1)];
export const lowerTier = (a: Tier, b: Tier): Tier => tierAt(Math.min(tierIndex(a), tierIndex(b)));

export function tierSteps(tier: Tier, highest: Tier): { canDown: boolean; canUp: boolean } {
  return { canDown: tierIndex(tier) > 0, canUp: tierIndex(tier) < tierIndex(highest) };
}

const levels: Readonly<Record<Tier, QualityLevel>> = { low: 0, medium: 1, high: 2, ultra: 2 };

export const qualityLevelOfTier = (tier: Tier): QualityLevel => levels[tier];

export function tierOfQualityLevel(level: QualityLevel): Tier {
  return tierAt(level);
}

/** Megapixels that a tier may draw. */
export const tierPixelBudget: Readonly<Record<Tier, number>> = { low: 2, medium: 3, high: 4, ultra: 6 };

/** Lowers a pixel ratio until the picture stays within the budget, but not below 0.5. */
export function capPixelRatio(ratio: number, width: number, height: number, budgetMp: number): number {
  const megapixels = (width * height * ratio ** 2) / 1e6;
  return megapixels > budgetMp ? Math.max(0.5, ratio * Math.sqrt(budgetMp / megapixels)) : ratio;
}

/** Chooses the tier: by the rider's settings, or by what the machine can do where both are automatic. */
export function resolveTier(quality: QualityLevel | "auto", graphics: Tier | "auto", detected: Tier): Tier {
  if (quality === "auto") return graphics === "auto" ? detected : graphics;
  return quality === 2 && graphics === "ultra" ? "ultra" : tierOfQualityLevel(quality);
}
