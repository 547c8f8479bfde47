import { expect, it, onTestFinished, vi } from "vitest";
import { mergeProgress } from "./mergeProgress";
import { cleanLedgerEntry, cleanSegmentBest, cleanSegmentResult, parseProgressRecord } from "./parseProgress";
import { emptyProgress, entryOf, newDeviceId, type LedgerEntry, type ProgressRecord } from "./progressRecord";

const entry = (id: string, more: Partial<LedgerEntry> = {}): LedgerEntry => ({
  id,
  at: 1,
  kind: "world",
  title: "",
  durationS: 60,
  distM: 0,
  ascentM: 0,
  pts: 0,
  done: {},
  ...more,
});
const recordWith = (more: Partial<ProgressRecord>): ProgressRecord => ({ ...emptyProgress("here"), ...more });

it.each([[], 7, "x", null, undefined])("makes an empty record of %s", (stored) => {
  expect(parseProgressRecord(stored, "d")).toEqual({ data: emptyProgress("d"), newer: false });
});

it.each([
  { v: 2, newer: true },
  { v: 1, newer: false },
  { v: 0, newer: false },
  { newer: false },
  { v: "2", newer: false },
])("reads $v", ({ v, newer }) => {
  const { data, newer: isNewer } = parseProgressRecord({ v, ledger: { 1: { kind: "free", pts: 7.4 } } }, "d");
  expect([data.v, data.ledger[1].pts, isNewer]).toEqual([1, 7, newer]);
});

it("keeps what is valid and drops the rest", () => {
  const long = "x".repeat(200);
  expect(cleanLedgerEntry("1", { kind: "bike" })).toBeNull();
  expect(
    cleanLedgerEntry("1", {
      kind: "world",
      title: long,
      marks: 19.6,
      durationS: -5,
      distM: Infinity,
      done: { route: 1, ftp: true, event: "party" },
      segs: [{ key: "k", kind: "kom", timeS: 60, place: 3, of: 2 }, {}],
      jerseys: ["kom", "yellow"],
    }),
  ).toEqual(
    entry("1", {
      at: 0,
      title: long.slice(0, 120),
      marks: 20,
      durationS: 0,
      done: { ftp: true },
      jerseys: ["kom"],
      segs: [{ key: "k", kind: "kom", timeS: 60, prevS: null, best: false, place: 3, of: 3 }],
    }),
  );
  expect(cleanLedgerEntry("1", { kind: "free", marks: 25 })).not.toHaveProperty("marks");
  expect([
    cleanSegmentBest({ courseId: "c", kind: "kom", timeS: 0.05 }),
    cleanSegmentResult({ key: "", kind: "kom", timeS: 5 }),
  ]).toEqual([null, null]);
  const { data } = parseProgressRecord({
    badges: { [long.slice(0, 61)]: {}, a: { rideId: 1 } },
    cosmetics: { chosen: { helmet: long.slice(0, 41), frame: "" } },
  });
  expect([data.badges, data.cosmetics.chosen]).toEqual([{ a: { at: 0 } }, { frame: "" }]);
});

it("keeps all that a ride may have brought", () => {
  const ride: Required<LedgerEntry> = {
    id: "1",
    at: 1,
    kind: "world",
    title: "Spiegelsee",
    durationS: 60,
    distM: 500,
    ascentM: 3,
    pts: 7,
    done: { route: true },
    courseId: "c",
    marks: 2,
    segs: [{ key: "k", kind: "kom", timeS: 60, prevS: 61, best: true, place: 1, of: 2 }],
    jerseys: ["kom"],
  };
  expect(cleanLedgerEntry("1", ride)).toEqual(ride);
});

it("takes keys from elsewhere as plain entries", () => {
  const { data } = parseProgressRecord(JSON.parse('{"ledger":{"__proto__":{"kind":"free","pts":5}}}'), "d");
  const merged = mergeProgress(emptyProgress("here"), data);
  expect(entryOf(merged.ledger, "__proto__")?.pts).toBe(5);
  expect(entryOf(emptyProgress().ledger, "__proto__")).toBeUndefined();
  expect(JSON.stringify(merged)).toContain('"__proto__":{"id"');
});

it("agrees on one of two equal best times, whichever device asks", () => {
  const best = { courseId: "c", kind: "kom" as const, timeS: 60, tries: 1 };
  const [monday, sunday] = [1, 7].map((at) => recordWith({ segments: { a: { ...best, at } } }));
  expect([mergeProgress(monday, sunday), mergeProgress(sunday, monday)].map(({ segments }) => segments.a.at)).toEqual([
    1, 1,
  ]);
});

it("loses nothing when two devices meet", () => {
  const best = { courseId: "c", kind: "kom" as const, at: 1 };
  const local = recordWith({
    updatedAt: 5,
    ledger: { 1: entry("1", { title: "ours" }) },
    badges: { both: { at: 7, rideId: "ours" }, tie: { at: 3, rideId: "ours" } },
    segments: { a: { ...best, timeS: 60, tries: 2 }, b: { ...best, timeS: 60, tries: 1 } },
    cosmetics: { chosen: { helmet: "ours" }, updatedAt: 4 },
  });
  const remote = recordWith({
    deviceId: "there",
    accountId: "kim",
    updatedAt: 3,
    ledger: { 1: entry("1", { title: "theirs" }), 2: entry("2") },
    badges: { both: { at: 6, rideId: "theirs" }, tie: { at: 3, rideId: "theirs" }, new: { at: 9 } },
    segments: {
      a: { ...best, timeS: 60, at: 9, tries: 5 },
      b: { ...best, timeS: 50, tries: 1 },
      c: { ...best, timeS: 9, tries: 1 },
    },
    cosmetics: { chosen: { helmet: "theirs" }, updatedAt: 4 },
  });
  expect(mergeProgress(local, remote)).toEqual({
    v: 1,
    deviceId: "here",
    accountId: "kim",
    updatedAt: 5,
    ledger: { 1: entry("1", { title: "ours" }), 2: entry("2") },
    badges: { both: { at: 6, rideId: "theirs" }, tie: { at: 3, rideId: "ours" }, new: { at: 9 } },
    segments: {
      a: { ...best, timeS: 60, tries: 5 },
      b: { ...best, timeS: 50, tries: 1 },
      c: { ...best, timeS: 9, tries: 1 },
    },
    cosmetics: { chosen: { helmet: "ours" }, updatedAt: 4 },
  });
});

it("names a device also on a page without encryption, where browsers offer less", () => {
  vi.stubGlobal("crypto", {});
  onTestFinished(() => {
    vi.unstubAllGlobals();
  });
  expect(newDeviceId()).not.toBe(newDeviceId());
});
