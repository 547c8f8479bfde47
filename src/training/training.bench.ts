import { bench } from "../../tests/tools/bench";
import { bytesPerCall } from "../../tests/tools/bytesPerCall";
import type { CourseMark } from "../world/records";
import { bestPowers } from "./analysis/power";
import { analyzeRide } from "./analysis/rideAnalysis";
import { writeFitActivity } from "./export/fitActivity";
import { writeTcx } from "./export/tcx";
import { ProgressStore } from "./progress/progressStore";
import { SegmentSession } from "./progress/segmentSession";
import { summarizeRide } from "./record/samples";

const fiveHoursS = 18_000;

bench("a ride of five hours", ({ time }) => {
  const ride = summarizeRide(
    { id: "1", kind: "world", title: "", startedAt: 0, ftpW: 240, routeId: "domrunde" },
    Array.from({ length: fiveHoursS }, (_, s) => ({
      xM: s % 900,
      zM: s % 700,
      s,
      powerW: 150 + ((s * 7) % 180),
      cadenceRpm: 80 + (s % 20),
      heartRateBpm: 120 + (s % 40),
      speedMs: 8.33,
      distanceM: s * 8.3,
      gradePct: 1,
      altM: s % 300,
      gear: 9,
    })),
  );
  const watts = ride.samples.map(({ powerW }) => powerW);
  time("best powers", () => bestPowers(watts));
  time("analysis", () => analyzeRide(ride, 240, 185));
  time("FIT file", () => writeFitActivity(ride, { ftpW: 240 }));
  time("TCX file", () => writeTcx(ride));
});

bench("the race over a course's marks", ({ count, time }) => {
  const marks: CourseMark[] = [
    { kind: "sprint", startM: 100, endM: 400, gainM: 0, gradePct: 0 },
    { kind: "kom", startM: 500, endM: 900, gainM: 30, gradePct: 7 },
  ];
  const session = new SegmentSession("see", marks, 5000, false, new ProgressStore({ load: () => null, save() {} }));
  const riders = Array.from({ length: 9 }, (_, i) => ({ id: i === 0 ? "self" : `bot${i}`, name: "", mainM: 1000.5 }));
  let rideS = 0.5;
  const frame = () => {
    rideS += 0.016;
    for (const rider of riders) rider.mainM += 0.001;
    session.update(rideS, riders);
  };
  // The JavaScript engine allocates one number for each rider.
  count("bytes per frame of nine riders, no mark crossed", bytesPerCall(frame), 300);

  const ledger = Object.fromEntries(
    Array.from({ length: 2000 }, (_, i) => [
      `${i}`,
      {
        kind: "world",
        title: "Falkenjoch",
        durationS: 3600,
        distM: 30_000,
        ascentM: 400,
        pts: 300,
        done: { route: true },
        marks: 2,
        segs: marks.map(({ kind }) => ({
          key: `see/${kind}`,
          kind,
          timeS: 60,
          prevS: 61,
          best: true,
          place: 1,
          of: 5,
        })),
      },
    ]),
  );
  const store = new ProgressStore({ load: () => JSON.stringify({ v: 1, ledger }), save() {} });
  time("writing 2,000 rides after a mark", () => store.recordSegment("see/kom", "see", "kom", 60));
});
