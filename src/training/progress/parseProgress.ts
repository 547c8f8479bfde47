import { isPlainObject, membersOf } from "../../account/client/values";
import { roundTo } from "../../core/numbers";
import type { MarkKind } from "../../core/rideEvents";
import { rideKinds, type RideKind } from "../records";
import {
  emptyProgress,
  newDeviceId,
  type DoneFlags,
  type EarnedBadge,
  type LedgerEntry,
  type ProgressRecord,
  type SegmentBest,
  type SegmentResult,
} from "./progressRecord";

// Whatever was stored or sent, the nearest valid record comes out: a field that isn't valid takes its default, an entry
// that isn't is dropped.

type Fields = Readonly<Record<string, unknown>>;

const isNumber = (value: unknown, min = 0, max = Number.MAX_SAFE_INTEGER): value is number =>
  Number.isFinite(value) && (value as number) >= min && (value as number) <= max;
const isText = (value: unknown, most = 200): value is string =>
  typeof value === "string" && value.length >= 1 && value.length <= most;
const numberOr = <T>(value: unknown, otherwise: T, min?: number, max?: number): number | T =>
  isNumber(value, min, max) ? value : otherwise;
const isMarkKind = (value: unknown): value is MarkKind => value === "sprint" || value === "kom";
const isRideKind = (value: unknown): value is RideKind => rideKinds.some((kind) => kind === value);
const isTime = (value: unknown): value is number => isNumber(value, 0.1, 1_000_000);

function cleanEntries<T>(
  value: unknown,
  longestKey: number,
  clean: (key: string, entry: unknown) => T | null,
): Record<string, T> {
  return Object.fromEntries(
    Object.entries(membersOf(value)).flatMap(([key, entry]) => {
      const cleaned = key.length <= longestKey ? clean(key, entry) : null;
      return cleaned === null ? [] : [[key, cleaned]];
    }),
  );
}

export function cleanSegmentBest(value: unknown): SegmentBest | null {
  if (!isPlainObject(value)) return null;
  const { courseId, kind, timeS, at, tries } = value;
  if (!isText(courseId) || !isTime(timeS) || !isMarkKind(kind)) return null;
  return { courseId, kind, timeS, at: numberOr(at, 0), tries: roundTo(numberOr(tries, 1, 1)) };
}

export function cleanSegmentResult(value: unknown): SegmentResult | null {
  if (!isPlainObject(value)) return null;
  const { key, kind, timeS, prevS, best } = value;
  if (!isText(key) || !isTime(timeS) || !isMarkKind(kind)) return null;
  const place = roundTo(numberOr(value.place, 1, 1, 10_000));
  const of = Math.max(place, roundTo(numberOr(value.of, 1, 1, 10_000)));
  return { key, kind, timeS, prevS: isTime(prevS) ? prevS : null, best: best === true, place, of };
}

const doneFlags = { route: true, routeBest: true, workout: true, ftp: true, group: true } satisfies Record<
  Exclude<keyof DoneFlags, "event">,
  true
>;

export function cleanDoneFlags(value: unknown): DoneFlags {
  if (!isPlainObject(value)) return {};
  const { event } = value;
  const flags = Object.keys(doneFlags).filter((flag) => value[flag] === true);
  return {
    ...Object.fromEntries(flags.map((flag) => [flag, true])),
    ...((event === "group" || event === "race") && { event }),
  };
}

export function cleanLedgerEntry(id: string, value: unknown): LedgerEntry | null {
  if (!isPlainObject(value) || !isRideKind(value.kind)) return null;
  const { kind, title, courseId, segs, jerseys } = value;
  const marks = isNumber(value.marks) ? roundTo(value.marks) : -1;
  return {
    id,
    at: numberOr(value.at, 0),
    kind,
    title: typeof title === "string" ? title.slice(0, 120) : "",
    durationS: numberOr(value.durationS, 0, 0, 1_000_000),
    distM: numberOr(value.distM, 0, 0, 10_000_000),
    ascentM: numberOr(value.ascentM, 0, 0, 1_000_000),
    pts: roundTo(numberOr(value.pts, 0, 0, 1_000_000)),
    done: cleanDoneFlags(value.done),
    ...(isText(courseId) && { courseId }),
    ...(marks >= 0 && marks <= 20 && { marks }),
    ...(Array.isArray(segs) && { segs: segs.map(cleanSegmentResult).filter((result) => result !== null) }),
    ...(Array.isArray(jerseys) && { jerseys: jerseys.filter(isMarkKind) }),
  };
}

const cleanBadge = (_: string, value: unknown): EarnedBadge | null =>
  isPlainObject(value)
    ? { at: numberOr(value.at, 0), ...(isText(value.rideId, 80) && { rideId: value.rideId }) }
    : null;

const shortText = (_: string, value: unknown) => (typeof value === "string" && value.length <= 40 ? value : null);

export function normaliseProgress(value: unknown, deviceId: string): ProgressRecord {
  if (!isPlainObject(value)) return emptyProgress(deviceId);
  const cosmetics = membersOf(value.cosmetics);
  return {
    v: 1,
    deviceId: isText(value.deviceId, 80) ? value.deviceId : deviceId,
    accountId: isText(value.accountId, 120) ? value.accountId : null,
    updatedAt: numberOr(value.updatedAt, 0),
    segments: cleanEntries(value.segments, 200, (_, entry) => cleanSegmentBest(entry)),
    ledger: cleanEntries(value.ledger, 80, cleanLedgerEntry),
    badges: cleanEntries(value.badges, 60, cleanBadge),
    cosmetics: { chosen: cleanEntries(cosmetics.chosen, 40, shortText), updatedAt: numberOr(cosmetics.updatedAt, 0) },
  };
}

const currentVersion = 1;
/** Upgrades of a stored record, each from one version to the next. */
const upgrades: readonly ((value: Fields) => Fields)[] = [(value) => value];

/** `newer` means that a newer program wrote it, which this one must not overwrite. */
export function parseProgressRecord(
  value: unknown,
  deviceId = newDeviceId(),
): { data: ProgressRecord; newer: boolean } {
  if (!isPlainObject(value)) return { data: emptyProgress(deviceId), newer: false };
  const version = numberOr(value.v, 0, 0, 1_000_000);
  if (version > currentVersion) return { data: normaliseProgress(value, deviceId), newer: true };
  const upgraded = upgrades.slice(Math.floor(version)).reduce((each, upgrade) => upgrade(each), value);
  return { data: normaliseProgress(upgraded, deviceId), newer: false };
}
