import type { Tier } from "../../src/world/quality/tiers";

/** What one frame of a ride may draw, its shadows included, and how many shader programs the whole ride may need. */
export const frameBudgets: Readonly<Record<Tier, { calls: number; triangles: number; programs: number }>> = {
  low: { calls: 300, triangles: 0.8e6, programs: 100 },
  medium: { calls: 450, triangles: 1.5e6, programs: 150 },
  high: { calls: 700, triangles: 3e6, programs: 220 },
  ultra: { calls: 900, triangles: 5e6, programs: 300 },
};
