import { expect, it } from "vitest";
import type { RideMoment } from "../../core/feedback/rideMoment";
import type { CourseMark } from "../../world/records";
import { markGap } from "./courseMarks";
import { ProgressStore } from "./progressStore";
import { SegmentRace, type SegmentRider } from "./segmentRace";
import { SegmentSession } from "./segmentSession";

const sprint: CourseMark = { kind: "sprint", startM: 100, endM: 400, gainM: 0, gradePct: 0 };
const climb: CourseMark = { kind: "kom", startM: 500, endM: 900, gainM: 30, gradePct: 7 };
const course = [climb, sprint, { ...climb, startM: 950, endM: 990 }];
const openStore = () => new ProgressStore({ load: () => null, save() {} });
const moment: RideMoment = { id: 1, kind: "sprint", title: "", sub: "" };
const ride = { id: "1", startedAt: 1, title: "Runde", durationS: 600 };

/** Everybody at their own steady speed, ten times a second; computer riders start `aheadM` further on. */
function race(
  session: { update: (rideS: number, riders: SegmentRider[]) => unknown },
  speeds: Record<string, number>,
  seconds: number,
  aheadM = 0,
): void {
  for (let tenth = 0; tenth <= seconds * 10; tenth++) {
    session.update(
      tenth / 10,
      Object.entries(speeds).map(([id, speedMs]) => ({
        id,
        name: id,
        mainM: (tenth / 10) * speedMs + (id === "self" ? 0 : aheadM),
      })),
    );
  }
}

it("celebrates a faster sprint than ever, among others", () => {
  const store = openStore();
  store.recordSegment("see/sprint", "see", "sprint", 42.5);
  const session = new SegmentSession("see", course, 5000, false, store);
  race(session, { self: 300 / 41.2, bot1: 7, bot2: 7.1 }, 30, 60);
  expect(session.live(30)).toMatchObject({ kind: "sprint", bestS: 42.5, lengthM: 300 });
  race(session, { self: 300 / 41.2, bot1: 7, bot2: 7.1 }, 60, 60);
  expect(session.live(60)).toBeNull();
  expect(session.enrich({ ...moment, kind: "kom" }).sub).toBe("");
  const told = session.enrich(moment);
  expect(told).toMatchObject({ id: 1, kind: "segBest", title: "Neue Bestzeit!", pts: 50, mark: "sprint" });
  expect(told.sub).toBe("Sprintwertung\u00a0· 0:41,2\u00a0· -1,3 s\u00a0· Platz 1 von 3");
  expect(session.enrich(moment)).toBe(moment);
  const award = session.finish({ ride, distM: 0, ascentM: 0, done: { route: true, group: false } });
  expect(award).toMatchObject({
    points: 20 + 30 + 25 + 50,
    segs: [{ prevS: 42.5, best: true, place: 1, of: 3 }],
    holders: [{ kind: "sprint", id: "self", me: true }],
  });
  expect(store.ride("1")).toMatchObject({ courseId: "see", marks: 3, jerseys: ["sprint"], done: { route: true } });
  expect(session.finish({ ride, distM: 0, ascentM: 0, done: {} })).toBeNull();
});

it("says how far off a slower time is, and which place it took", () => {
  const store = openStore();
  store.recordSegment("see/sprint", "see", "sprint", 30);
  const session = new SegmentSession("see", course, 5000, false, store);
  race(session, { bot: 10, self: 7.5 }, 60);
  expect(session.enrich(moment)).toMatchObject({
    kind: "sprint",
    title: "Sprintwertung",
    pts: 20,
    sub: "0:40,0\u00a0· +10,0 s zur Bestzeit\u00a0· Platz 2 von 2",
  });
  expect(store.segmentBest("see/sprint")).toMatchObject({ timeS: 30, tries: 2 });
});

it.each([
  { timeS: 22.44, otherS: 22.05, gap: "+0,3 s" },
  { timeS: 22.05, otherS: 22.44, gap: "-0,3 s" },
  { timeS: 22.11, otherS: 22.13, gap: "-0,0 s" },
])("compares $timeS s with $otherS s as both are shown: $gap", ({ timeS, otherS, gap }) => {
  expect(markGap(timeS, otherS)).toBe(gap);
});

it("gives a lonely rider a first time on every lap, but no jersey", () => {
  const session = new SegmentSession("see", [sprint], 1000, true, openStore());
  race(session, { self: 10 }, 250);
  expect(session.enrich(moment).sub).toBe("0:30,0\u00a0· +0,0 s zur Bestzeit");
  expect(session.results().map(({ best }) => best)).toEqual([true, false, false]);
  expect(session.jerseys.get("self")).toEqual(["sprint"]);
  expect(session.finish({ ride, distM: 0, ascentM: 0, done: {} })?.parts).toEqual([{ key: "seg", points: 60 }]);
});

it.each([
  { bestS: null, told: ["Erste Zeit", "-5,0 s zur Bestzeit", "+2,3 s zur Bestzeit"] },
  { bestS: 40, told: ["-10,0 s zur Bestzeit", "-15,0 s zur Bestzeit", "-12,7 s zur Bestzeit"] },
])(
  "has one first time at most in a ride that stays together, and no new best; best so far: $bestS s",
  ({ bestS, told }) => {
    const store = openStore();
    if (bestS !== null) store.recordSegment("see/sprint", "see", "sprint", bestS);
    const session = new SegmentSession("see", [sprint], 5000, false, store, false);
    const heard = [10, 12, 11].map((speedMs) => {
      race(session, { self: speedMs }, 45);
      return session.enrich(moment);
    });
    expect(heard.map(({ sub }) => sub.split("\u00a0· ")[1])).toEqual(told);
    expect(heard.map(({ pts }) => pts)).toEqual([20, 20, 20]);
    expect(store.segmentBest("see/sprint")?.timeS ?? null).toBe(bestS);
  },
);

it.each([
  { backM: 3, timeS: 31 },
  { backM: 6, timeS: null },
])("forgives a step back of $backM m: $timeS s", ({ backM, timeS }) => {
  const running = new SegmentRace("see", [sprint], 5000, false);
  const results = Array.from({ length: 60 }, (_, s) =>
    running.update(s, [{ id: "a", name: "a", mainM: s < 20 ? s * 10 : (s - 1) * 10 - (s === 20 ? backM : 0) }]),
  ).flat();
  expect(results.map((result) => Math.round(result.timeS))).toEqual(timeS === null ? [] : [timeS]);
});

it("lets equal times share a place, and the earlier mark keep its leader", () => {
  const running = new SegmentRace("see", course, 5000, false);
  race(running, { a: 10, b: 10, c: 5 }, 200);
  expect(["a", "b", "c"].map((id) => running.place("see/sprint", id)?.place)).toEqual([1, 1, 3]);
  expect(running.marks.map(({ key }) => key)).toEqual(["see/kom", "see/sprint", "see/kom2"]);
  expect(running.jerseys.get("a")).toEqual(["kom", "sprint"]);
});

it("leaves a friend who lost the connection the jersey, and one place", () => {
  const running = new SegmentRace("see", course, 5000, false);
  race(running, { a: 9, b1: 10 }, 50);
  running.rename("b1", "b2");
  expect([running.jerseys.get("b2"), running.holders.get("sprint")?.id]).toEqual([["sprint"], "b2"]);
  // Slower than before: the first time counts.
  race(running, { b2: 8 }, 60);
  expect(running.standings("see/sprint").map(({ id, timeS }) => [id, Math.round(timeS)])).toEqual([
    ["b2", 30],
    ["a", 33],
  ]);
});
