import type { MarkKind } from "../../core/rideEvents";
import type { RideKind } from "../records";
import type { CosmeticSlot } from "./cosmetics";

// The rider's game state around riding. It is stored and synced in exactly this form. Points in time (`at`,
// `updatedAt`) are in ms since 1970. When an older program, open in another tab or on another device, writes the
// record, it drops members that it doesn't know, from all rides and from the account too. If a new member mustn't get
// lost, raise the version: `v` below, wherever the compiler then asks for it, and `currentVersion` in
// `parseProgress.ts`. Older programs then don't overwrite the record. Rides that end in them lose their points in a
// browser where a newer program has run; another device keeps them, and adds them to the account once it is updated.
// That device's entries lack the new member, so `mergeProgress` has to take it from whichever copy has it.

export interface SegmentBest {
  courseId: string;
  kind: MarkKind;
  timeS: number;
  at: number;
  /** How often the mark was ridden. */
  tries: number;
}

/** What a ride achieved. Absent means no. */
export interface DoneFlags {
  /** Rode a world's route to its finish, without a side road. */
  route?: true;
  /** Beat a best time that existed on that route. */
  routeBest?: true;
  workout?: true;
  ftp?: true;
  /** Rode together with others. */
  group?: true;
  /** Finished an event, a ride that starts at a fixed time. */
  event?: "group" | "race";
}

/** One timed ride over a mark, which is a sprint or a climb. */
export interface SegmentResult {
  key: string;
  kind: MarkKind;
  timeS: number;
  /** Rider's best time before this one; null for the first. */
  prevS: number | null;
  /** Whether this is a new best; the first time is one too. */
  best: boolean;
  place: number;
  /** Number of riders among whom `place` counts. */
  of: number;
}

/** Whether a result beats an earlier one. The first time over a mark is a best too, but beats nothing. */
export const isImprovement = ({ best, prevS }: SegmentResult): boolean => best && prevS !== null;

export interface LedgerEntry {
  /** Id of the ride that earned the points. */
  id: string;
  at: number;
  kind: RideKind;
  title: string;
  durationS: number;
  distM: number;
  ascentM: number;
  pts: number;
  done: DoneFlags;
  courseId?: string;
  /** How many marks that course has. */
  marks?: number;
  segs?: SegmentResult[];
  /** Jerseys worn at the finish. */
  jerseys?: MarkKind[];
}

/** What a ride achieved on the marks of its course. */
export type MarksRidden = Pick<LedgerEntry, "courseId" | "marks" | "segs" | "jerseys">;

export interface EarnedBadge {
  at: number;
  rideId?: string;
}

export interface ProgressRecord {
  v: 1;
  deviceId: string;
  accountId: string | null;
  updatedAt: number;
  segments: Record<string, SegmentBest>;
  ledger: Record<string, LedgerEntry>;
  badges: Record<string, EarnedBadge>;
  cosmetics: { chosen: Partial<Record<CosmeticSlot, string>>; updatedAt: number };
}

export function newDeviceId(): string {
  if (typeof globalThis.crypto?.randomUUID === "function") return crypto.randomUUID();
  const random = Array.from({ length: 8 }, () => Math.floor(Math.random() * 36).toString(36)).join("");
  return `d${Date.now().toString(36)}${random}`;
}

export function emptyProgress(deviceId = newDeviceId()): ProgressRecord {
  return {
    v: 1,
    deviceId,
    accountId: null,
    updatedAt: 0,
    segments: {},
    ledger: {},
    badges: {},
    cosmetics: { chosen: {}, updatedAt: 0 },
  };
}

/** Looks up an entry by a key that comes from elsewhere: "constructor" is on every object. */
export const entryOf = <T>(entries: Readonly<Record<string, T>>, key: string): T | undefined =>
  Object.hasOwn(entries, key) ? entries[key] : undefined;
