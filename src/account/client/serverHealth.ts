import type { ServerFigures, Space } from "./adminStats";

export type HealthLevel = "ok" | "warn" | "bad";

/** `value` is the used share: 1 is all of it, only the load can be above. */
export interface HealthGrade {
  value: number;
  level: HealthLevel;
}

export interface ServerHealth {
  load: HealthGrade;
  memory: HealthGrade;
  /** Null where the system doesn't tell how full its disk is. */
  disk: HealthGrade | null;
  overall: HealthLevel;
}

export const adminPollMs = 30_000;

export function gradeServerHealth({ load: [lastMinute], cpus, mem, disk }: ServerFigures): ServerHealth {
  const grades = {
    load: grade(lastMinute / Math.max(1, cpus), 0.7, 1),
    memory: grade(usedShare(mem), 0.75, 0.9),
    disk: disk && grade(usedShare(disk), 0.8, 0.9),
  };
  const levels = Object.values(grades).map((each) => each?.level);
  return { ...grades, overall: (["bad", "warn"] as const).find((level) => levels.includes(level)) ?? "ok" };
}

function grade(value: number, warnAbove: number, badAbove: number): HealthGrade {
  return { value, level: value > badAbove ? "bad" : value > warnAbove ? "warn" : "ok" };
}

const usedShare = ({ total, free }: Space) => 1 - free / total;

export function byteSize(bytes: number): { value: number; unit: "GB" | "MB" } {
  const gigabytes = bytes / 1024 ** 3;
  return gigabytes >= 1
    ? { value: Math.round(gigabytes * 10) / 10, unit: "GB" }
    : { value: Math.round(bytes / 1024 ** 2), unit: "MB" };
}

export function splitUptime(seconds: number): { days: number; hours: number; minutes: number } {
  const s = Math.floor(Math.max(0, seconds));
  return { days: Math.floor(s / 86_400), hours: Math.floor((s % 86_400) / 3600), minutes: Math.floor((s % 3600) / 60) };
}
