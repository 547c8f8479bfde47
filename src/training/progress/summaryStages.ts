import { levelPercent, type LevelInfo } from "./points";

type Award = { before: LevelInfo; after: LevelInfo };

/** When each stage of the summary begins, in ms. The last one stays. */
export const stagesAt = {
  levelUp: [
    { stage: 1, atMs: 350 },
    { stage: 2, atMs: 1450 },
    { stage: 3, atMs: 1950 },
    { stage: 4, atMs: 2010 },
  ],
  sameLevel: [{ stage: 4, atMs: 350 }],
} as const;

export const isLevelUp = ({ before, after }: Award): boolean => after.level > before.level;

/**
 * How far the bar is filled, in percent: with what the rider had, and with what the ride added. A new level fills it
 * up, empties it and begins again.
 */
export function summaryBar(award: Award, stage: number): { base: number; gain: number } {
  const [before, after] = [levelPercent(award.before), levelPercent(award.after)];
  if (!isLevelUp(award)) {
    const base = Math.min(before, after);
    return { base, gain: stage === 0 ? base : after };
  }
  if (stage === 0) return { base: before, gain: before };
  if (stage < 3) return { base: before, gain: 100 };
  return stage === 3 ? { base: 0, gain: 0 } : { base: after, gain: after };
}
