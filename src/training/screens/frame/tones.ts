import { clamp } from "../../../core/numbers";

/** How close the rider is to what was asked for. */
export type TargetTone = "ok" | "low" | "high";

const toleranceShare = 0.05;

export function targetTone(powerW: number, targetW: number): TargetTone {
  const off = targetW > 0 ? (powerW - targetW) / targetW : 0;
  return Math.abs(off) <= toleranceShare + 1e-9 ? "ok" : off < 0 ? "low" : "high";
}

/** Where the gauge's needle stands, from 0 to 1. The target is in the middle. */
export const needleAt = (powerW: number, targetW: number): number => clamp(0.5 + (powerW - targetW) / targetW, 0, 1);
