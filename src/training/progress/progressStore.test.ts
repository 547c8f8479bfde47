import { afterEach, expect, it } from "vitest";
import { rideSaved } from "../record/rideHistory";
import { summarizeRide } from "../record/samples";
import type { RideKind } from "../records";
import { awardSavedRides, ledgerEntryOfRide } from "./awardSavedRides";
import { riderLook } from "./cosmetics";
import { mergeProgress } from "./mergeProgress";
import { levelFloor, levelInfo, pointsBreakdown } from "./points";
import type { LedgerEntry, SegmentResult } from "./progressRecord";
import { progressStats } from "./progressStats";
import { ProgressStore, type UnlockEvent } from "./progressStore";

const entry = (id: string, more: Partial<LedgerEntry> = {}) => ({
  id,
  at: Number(id),
  kind: "free" as RideKind,
  title: "",
  durationS: 60,
  distM: 0,
  ascentM: 0,
  done: {},
  ...more,
});
const mark = (more: Partial<SegmentResult> = {}): SegmentResult => ({
  key: "c/kom",
  kind: "kom",
  timeS: 50,
  prevS: null,
  best: true,
  place: 1,
  of: 1,
  ...more,
});

function openStore(stored: unknown = null, nowMs = 1000) {
  const storage = { text: stored === null ? null : JSON.stringify(stored), writes: 0 };
  const store = new ProgressStore(
    {
      load: () => storage.text,
      save: (text) => {
        storage.text = text;
        storage.writes++;
      },
    },
    () => nowMs,
  );
  const unlocks: UnlockEvent[] = [];
  store.unlocked.on((event) => unlocks.push(event));
  return { store, storage, unlocks };
}

it("counts a ride's points by what it achieved", () => {
  const ride = entry("1", {
    distM: 23_460,
    segs: [mark(), mark({ prevS: 60 })],
    jerseys: ["kom"],
    done: { route: true, routeBest: true, group: true },
  });
  expect(pointsBreakdown(ride)).toEqual({
    total: 379,
    parts: [
      { key: "km", points: 234 },
      { key: "seg", points: 40 },
      { key: "segBest", points: 30 },
      { key: "jersey", points: 25 },
      { key: "route", points: 50 },
    ],
  });
  expect([99, 100].map((distM) => pointsBreakdown(entry("1", { distM })).total)).toEqual([0, 1]);
});

it.each([
  [149, { level: 1, frac: 149 / 150 }],
  [150, { level: 2, frac: 0 }],
  [2510, { level: 6, next: levelFloor(7) }],
  [NaN, { level: 1, points: 0 }],
  [188_399, { level: 59 }],
  [250_000, { level: 60, next: null, frac: 1, floor: 188_400 }],
])("%d points", (points, info) => {
  expect(levelInfo(points)).toMatchObject(info);
});

it("awards a ride once, badges before the level, with a single write", () => {
  const { store, storage, unlocks } = openStore();
  const award = store.award(entry("7", { distM: 110_000, done: { ftp: true } }));
  expect(award).toMatchObject({ points: 1200, before: { level: 1 }, after: { level: 4 } });
  expect(unlocks.map((event) => (event.type === "badge" ? event.badge.id : event.level))).toEqual([
    "first-ride",
    "ftp-test",
    "km-100",
    4,
  ]);
  expect([store.award(entry("7")), store.award(entry("8", { durationS: 59 })), store.points, storage.writes]).toEqual([
    null,
    null,
    1200,
    1,
  ]);
  expect(openStore(JSON.parse(storage.text!)).store.data.badges["km-100"]).toEqual({ at: 7, rideId: "7" });
});

it("leaves alone what a newer program wrote", () => {
  const { store, storage } = openStore({ v: 2, ledger: { 1: { kind: "free", pts: 600 } } });
  const before = storage.text;
  expect([store.frozen, store.award(entry("2")) !== null, store.choose("jerseyPattern", "jersey-stripes")]).toEqual([
    true,
    true,
    true,
  ]);
  store.adopt(store.data);
  expect([storage.text, store.hasRide("2"), store.hasRide("constructor")]).toEqual([before, true, false]);
});

it("lets riders wear what their level reached", () => {
  const { store } = openStore({ ledger: { 1: { kind: "free", pts: levelFloor(39) } } });
  expect([
    store.choose("jerseyColor", "jersey-gold"),
    store.choose("helmet", "frame-gold"),
    store.choose("helmet", "helmet-gold"),
  ]).toEqual([false, false, true]);
  expect(riderLook({ ...store.data.cosmetics.chosen, jerseyColor: "jersey-gold" }, 39)).toEqual({
    colors: { helmet: 0xffc93a },
    pattern: "plain",
  });
  expect(riderLook({ jerseyColor: "jersey-gold" }, 40).colors).toEqual({ jersey: 0xffc93a });
  expect([store.choose("helmet", null), store.data.cosmetics]).toEqual([true, { chosen: {}, updatedAt: 1000 }]);
});

it("lets the last choice win on all devices, also after one by a clock that was ahead", () => {
  const nowMs = 1_800_000_000_000;
  const ahead = {
    ledger: { 1: { kind: "free", pts: levelFloor(39) } },
    cosmetics: { chosen: { helmet: "helmet-gold" }, updatedAt: nowMs + 7_200_000 },
  };
  const [idle, first, second] = [0, 0, 10_000].map((laterMs) => openStore(ahead, nowMs + laterMs).store);
  first.choose("helmet", null);
  expect(mergeProgress(idle.data, first.data).cosmetics.chosen).toEqual({});
  // The second device hasn't heard of the first one's choice.
  second.choose("jerseyPattern", "jersey-stripes");
  for (const [ours, theirs] of [
    [first, second],
    [second, first],
  ])
    expect(mergeProgress(ours.data, theirs.data).cosmetics).toEqual(second.data.cosmetics);
});

it("keeps the best time, and counts every try", () => {
  const { store, storage } = openStore();
  const ride = (timeS: number) => store.recordSegment("c/kom", "c", "kom", timeS, 5);
  expect([ride(60), ride(61), ride(50), ride(0), ride(NaN)]).toEqual([
    { prevS: null, best: true },
    { prevS: 60, best: false },
    { prevS: 60, best: true },
    { prevS: null, best: false },
    { prevS: null, best: false },
  ]);
  expect([store.segmentBest("c/kom"), storage.writes]).toEqual([
    { courseId: "c", kind: "kom", timeS: 50, at: 5, tries: 3 },
    3,
  ]);
});

it("counts variants of a route as one, but their marks apart", () => {
  const world = (id: string, courseId: string) => ({
    ...entry(id, { kind: "world", courseId, marks: 2, done: { route: true } }),
    pts: 0,
  });
  const best = (courseId: string) => ({ courseId, kind: "kom" as const, timeS: 9, at: 0, tries: 1 });
  const ledger = { 1: world("1", "see-s2"), 2: world("2", "see-s3"), 3: world("3", "see-s2") };
  expect(
    progressStats({ ledger, segments: { a: best("see-s2"), b: best("see-s2"), c: best("see-s3") } }),
  ).toMatchObject({ rides: 3, routesDone: 1, routesAllMarks: 1 });
});

it.each([
  { routeId: "pyramide", plannedS: 3600, durationS: 3240, done: { workout: true } },
  { routeId: "pyramide", plannedS: 3600, durationS: 3239, done: {} },
  { routeId: "zone-2-30", plannedS: null, durationS: 1800, done: {} },
  { routeId: "hr-control", plannedS: null, durationS: 1199, done: {} },
  { routeId: "hr-control", plannedS: null, durationS: 1200, done: { workout: true } },
  { routeId: "FTP-20", plannedS: null, durationS: 300, done: { ftp: true } },
  { routeId: "ftp-ramp", plannedS: null, durationS: 299, done: {} },
])("sees in $durationS s of $routeId: $done", ({ routeId, plannedS, durationS, done }) => {
  const ride = {
    ...summarizeRide({ id: "1", kind: "workout", title: "", startedAt: 1, ftpW: 200, routeId }, []),
    durationS,
  };
  expect(ledgerEntryOfRide(ride, plannedS).done).toEqual(done);
});

let uninstall = () => {};
afterEach(() => uninstall());

it("awards stored rides, but none that was awarded at its finish", () => {
  const { store } = openStore();
  const ride = {
    ...summarizeRide({ id: "1", kind: "workout", title: "", startedAt: 1, ftpW: 200, routeId: "w" }, []),
    durationS: 600,
  };
  uninstall = awardSavedRides(() => 600, store);
  awardSavedRides(() => 600, store)();
  store.award(entry("2"));
  rideSaved.emit(ride);
  rideSaved.emit({ ...ride, id: "2" });
  uninstall();
  rideSaved.emit({ ...ride, id: "3" });
  expect([store.ride("1")?.done, store.ride("2")?.done, store.hasRide("3")]).toEqual([{ workout: true }, {}, false]);
});

it("keeps what another tab has earned", () => {
  const { store, storage } = openStore();
  store.award(entry("1"));
  const other = new ProgressStore({
    load: () => storage.text,
    save: (text) => {
      storage.text = text;
    },
  });
  other.award(entry("2"));
  store.reload();
  store.award(entry("3"));
  expect(Object.keys((JSON.parse(storage.text!) as { ledger: object }).ledger)).toEqual(["1", "2", "3"]);
});
