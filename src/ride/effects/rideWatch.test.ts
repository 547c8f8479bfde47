import { expect, it } from "vitest";
import { plainFxFrame } from "../../../tests/tools/fxFrame";
import type { CourseMark, FxFrameState, RoutePath } from "../../world/records";
import { emptySnapshot } from "../riders/selfRider";
import type { Happening } from "./happenings";
import { countsForLapBest } from "./lapBests";
import { RideWatch } from "./rideWatch";

const speedMs = 10;
const sprint: CourseMark = { kind: "sprint", startM: 300, endM: 500, gainM: 0, gradePct: 0 };
const egg = (seenM: number) => ({ x: 0, y: 0, z: 0, seenM });

class WatchedRide {
  told: string[] = [];
  happened: Happening[] = [];
  readonly self = { ...emptySnapshot(), speedMs };
  readonly state: FxFrameState = { ...plainFxFrame(new Map([["self", this.self]])), laps: 2 };
  readonly #watch;

  constructor(eggsM = [100, 950], isFair = true) {
    this.#watch = new RideWatch(
      { route: { length: 1000, loop: true }, marks: [sprint], eggs: eggsM.map(egg), bestLapS: null, isFair },
      (happened) => {
        this.happened.push(happened);
        this.told.push(`${happened.type} ${Math.round(this.state.mainM ?? -1)}`);
      },
    );
  }

  frame(change: Partial<FxFrameState>): this {
    this.#watch.frame(Object.assign(this.state, change));
    return this;
  }

  /** Rides along the main road, one frame every `stepM` metres. */
  rideTo(endM: number, stepM = 1, stepS = stepM / speedMs): this {
    for (let m = this.state.mainM ?? 0; m < endM; m += stepM) {
      this.frame({ mainM: m + stepM, rideT: this.state.rideT + stepS, lap: 1 + Math.floor((m + stepM) / 1000) });
    }
    return this;
  }

  typesOf(): string[] {
    return this.happened.map(({ type }) => type);
  }
}

it("greets the rider from an arch two seconds ahead, and times them at the line", () => {
  const ride = new WatchedRide().rideTo(1510);
  expect(ride.told).toEqual([
    "egg 100",
    "startAhead 280",
    "markStart 300",
    "endAhead 480",
    "markEnd 500",
    "egg 950",
    "lap 1000",
    "lastLap 1000",
    "startAhead 1280",
    "markStart 1300",
    "endAhead 1480",
    "markEnd 1500",
  ]);
  const [first, second] = ride.happened.filter((happened) => happened.type === "markEnd");
  expect(first).toMatchObject({ timeS: expect.closeTo(20), gainS: null });
  expect(second).toMatchObject({ gainS: expect.closeTo(0) });
  expect(ride.happened.filter((happened) => happened.type === "egg").map(({ n, of }) => [n, of])).toEqual([
    [1, 2],
    [2, 2],
  ]);
});

it("sees the finish line two seconds ahead, in the last lap only", () => {
  expect(new WatchedRide([]).rideTo(1995).told.filter((told) => told.startsWith("line"))).toEqual(["lineAhead 1980"]);
});

it.each([
  { isFair: true, records: [null, "all", null], counts: [true, true, false] },
  { isFair: false, records: [null, "ride", null], counts: [false, false, false] },
])(
  "a lap in which others may have helped the rider along can only be the fastest of its ride; fair: $isFair",
  ({ isFair, records, counts }) => {
    const ride = new WatchedRide([], isFair);
    ride.state.laps = 4;
    for (const [lap, stepM] of [1, 1.25, 1].entries()) ride.rideTo(1000 * (lap + 1), stepM, 0.1);
    const laps = ride.happened.flatMap((happened) => (happened.type === "lap" ? happened.lap : []));
    expect([laps.map(({ record }) => record), laps.map(countsForLapBest)]).toEqual([records, counts]);
  },
);

it("knows which surprises follow another closely", () => {
  const ride = new WatchedRide([100, 170, 290, 600]).rideTo(700);
  expect(ride.happened.filter((happened) => happened.type === "egg").map(({ isSoonAfter }) => isSoonAfter)).toEqual([
    false,
    true,
    true,
    false,
  ]);
});

it("greets once, however often the rider brakes before the arch", () => {
  const ride = new WatchedRide().rideTo(285);
  for (const slower of [4, 0, 9, 2]) {
    ride.self.speedMs = slower;
    ride.rideTo(ride.state.mainM! + 2);
  }
  expect(ride.typesOf()).toEqual(["egg", "startAhead"]);
});

it.each([
  { exitM: 500, turns: "where it ends", isTimed: true },
  { exitM: 480, turns: "before its end", isTimed: false },
])("a sprint counts for who turns off $turns: $isTimed", ({ exitM, isTimed }) => {
  const ride = new WatchedRide().rideTo(exitM - 1);
  ride.self.path = { length: 900 } as RoutePath;
  for (let i = 0; i < 3; i++) ride.frame({ mainM: null, exitM });
  expect(ride.typesOf().includes("markEnd")).toBe(isTimed);
  expect(ride.typesOf().filter((type) => type === "fork").length).toBe(1);
});

it("counts down once for each number, also after a pause, and tells of a gear only when there was one before", () => {
  const ride = new WatchedRide();
  for (const countdown of [3, 3, 2, 1, 0]) ride.frame({ phase: "countdown", countdown, gear: 3 });
  ride.frame({ phase: "ride" }).frame({ gear: 4 }).frame({ phase: "paused", gear: 5 });
  for (const countdown of [2, 1, 0]) ride.frame({ phase: "countdown", countdown });
  ride.frame({ phase: "ride", rings: 1, charges: 1, boostActive: true }).frame({});
  expect(ride.typesOf()).toEqual([
    "count",
    "count",
    "count",
    "go",
    "shift",
    "count",
    "count",
    "go",
    "ring",
    "charge",
    "boost",
  ]);
});

it("takes the lead from the ghost only for good, and not all the time", () => {
  const ride = new WatchedRide();
  const gaps: [rideT: number, ghostS: number | null][] = [
    [10, -1],
    [15, 1],
    [25, -0.4],
    [26, -0.6],
    [30, 0.4],
    [31, -0.9],
    [40, 0.6],
    [41, -0.6],
    [60, 0.6],
    [72, -0.6],
    [73, null],
    [74, -0.6],
  ];
  const led = gaps.filter(([rideT, ghostS]) => {
    const before = ride.happened.length;
    ride.frame({ rideT, ghostS });
    return ride.happened.length > before;
  });
  expect(led.map(([rideT]) => rideT)).toEqual([26, 72]);
});

it.each([
  { early: true, types: ["end", "points"] },
  { early: false, types: ["end", "points", "finish", "lap"] },
])("ends once; early: $early", ({ early, types }) => {
  const finish = { newBest: true, early, timeS: 90, levelUp: false, badges: 0, points: 40 };
  const ride = new WatchedRide().frame({ phase: "finish" });
  for (let i = 0; i < 3; i++) ride.frame({ finish, rideT: 90 });
  expect(ride.typesOf()).toEqual(types);
});
