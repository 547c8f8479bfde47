import { clamp, finiteOr, roundTo } from "../../core/numbers";
import { isImprovement, type LedgerEntry } from "./progressRecord";

export const pointValues = {
  perKm: 10,
  segment: 20,
  segmentBest: 30,
  jersey: 25,
  route: 50,
  event: 75,
  workout: 100,
  ftp: 100,
} as const;

export type PointsKey = "km" | "seg" | "segBest" | "jersey" | "route" | "event" | "workout" | "ftp";
export interface PointsPart {
  key: PointsKey;
  points: number;
}

/** Returns a ride's points, in all and by what they are for. */
export function pointsBreakdown({ distM, segs = [], jerseys = [], done }: Omit<LedgerEntry, "pts">): {
  total: number;
  parts: PointsPart[];
} {
  const improved = segs.filter(isImprovement);
  const all: Record<PointsKey, number> = {
    // Only whole hundreds of metres count.
    km: (Math.floor(Math.max(0, distM) / 100) * pointValues.perKm) / 10,
    seg: segs.length * pointValues.segment,
    segBest: improved.length * pointValues.segmentBest,
    jersey: jerseys.length * pointValues.jersey,
    route: done.route ? pointValues.route : 0,
    event: done.event ? pointValues.event : 0,
    workout: done.workout ? pointValues.workout : 0,
    ftp: done.ftp ? pointValues.ftp : 0,
  };
  const parts = (Object.entries(all) as [PointsKey, number][])
    .filter(([, points]) => points > 0)
    .map(([key, points]) => ({ key, points: roundTo(points) }));
  return { total: parts.reduce((sum, { points }) => sum + points, 0), parts };
}

export const highestLevel = 60;

export interface LevelInfo {
  level: number;
  points: number;
  /** Points at which the level begins. */
  floor: number;
  /** Points at which the next level begins; null at the highest one. */
  next: number | null;
  /** How far the rider is through the level, 0 to 1. */
  frac: number;
}

export function levelFloor(level: number): number {
  return roundTo((150 * (clamp(Math.floor(level), 1, highestLevel) - 1) ** 1.75) / 10) * 10;
}

export function levelInfo(allPoints: number): LevelInfo {
  const points = Math.floor(Math.max(0, finiteOr(allPoints, 0)));
  let level = 1;
  while (level < highestLevel && levelFloor(level + 1) <= points) level++;
  const floor = levelFloor(level);
  const next = level < highestLevel ? levelFloor(level + 1) : null;
  return { level, points, floor, next, frac: next === null ? 1 : (points - floor) / (next - floor) };
}

/** How far the rider is through the level, in percent. */
export const levelPercent = ({ frac }: LevelInfo): number => roundTo(frac * 100);
