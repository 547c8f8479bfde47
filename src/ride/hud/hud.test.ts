import { afterEach, beforeEach, describe, expect, it } from "vitest";
import { setLanguage } from "../../i18n/translate";
import { RoutePath } from "../../world/routes/routePath";
import { powerScale, plotSpanS, pulseScale, seriesPaths } from "./chartScales";
import { gradeTone, nextClimb } from "./climbs";
import type { RideHudState } from "./hudState";
import { forkTexts, gradeNote, kmText, turnText } from "./hudTexts";
import { LapClock } from "./lapClock";
import { LiveHistory } from "./liveHistory";
import { MapPathCache } from "./mapPaths";
import { NumberRing } from "./numberRing";
import { near, nearProfile } from "./profilePaths";
import { RideTrace } from "./rideTrace";

beforeEach(() => {
  setLanguage("de");
});
afterEach(() => {
  setLanguage("system");
});

/** A straight road, 2 m between its samples. */
function road(lengthM: number, altAt: (m: number) => number, loop = false): RoutePath {
  const at = Array.from({ length: lengthM / 2 + (loop ? 0 : 1) }, (_, i) => i * 2);
  return new RoutePath({
    id: "road",
    loop,
    ds: 2,
    xs: Float64Array.from(at),
    zs: Float64Array.from(at, () => 0),
    alts: Float64Array.from(at, altAt),
  });
}

describe("the history", () => {
  it("repeats the last second over a gap, and starts afresh with a new ride", () => {
    const history = new LiveHistory();
    const closed = [history.add(12, 200, 150), history.add(12.4, 220, null), history.add(15.1, 300, 160)];
    expect([closed, history.power.last(9), history.hr.last(9)]).toEqual([
      [false, false, true],
      [210, 210, 210],
      [150, 150, 150],
    ]);
    history.add(0.2, 100, null);
    expect(history.power.length).toBe(0);
    history.add(700, 100, null);
    expect([history.power.length, history.power.at(599), history.hr.at(0)]).toEqual([600, 100, null]);
  });

  it("shows what the legs do in a pause, and keeps it out of the ride's seconds", () => {
    const trace = new RideTrace();
    const take = (timeS: number, powerW: number, isRiding?: boolean) => {
      trace.take({ timeS, powerW, hr: null, lap: 1 } as RideHudState, isRiding);
      return trace.powerW;
    };
    expect([
      take(0, 90, false),
      take(0.2, 200),
      take(1.2, 200),
      take(1.4, 0, false),
      take(1.4, 40, false),
      take(2.2, 200),
    ]).toEqual([90, 200, 200, 0, 40, 200]);
    expect(trace.history.power.last(9)).toEqual([200, 200]);
  });

  it("keeps the newest, and knows where nothing was measured", () => {
    const ring = new NumberRing(3);
    for (const value of [1, 2, null, 4]) ring.push(value);
    expect([ring.last(9), ring.last(2), ring.last(-1), ring.at(3)]).toEqual([[2, null, 4], [null, 4], [], null]);
  });
});

it("counts each lap from its own start, also when it first looks in mid-ride", () => {
  const clock = new LapClock();
  expect([clock.update(2, 700), clock.update(3, 800), clock.update(3, 830), clock.update(3, 5)]).toEqual([
    700, 0, 30, 0,
  ]);
});

describe("the chart", () => {
  it.each([
    { ftp: 250, most: 290, high: 350, bands: 6 },
    { ftp: 250, most: 900, high: 1000, bands: 7 },
    { ftp: 0, most: 100, high: 300, bands: 0 },
    { ftp: 60, most: 20, high: 100, bands: 7 },
  ])("reaches up to $high W with an FTP of $ftp and a peak of $most", ({ ftp, most, high, bands }) => {
    const scale = powerScale([null, most], ftp);
    expect([scale.low, scale.high, scale.bands.length, scale.reference]).toEqual([0, high, bands, ftp || null]);
    if (bands > 0) expect(scale.bands.at(-1)!.high).toBe(high);
  });

  it("shows the heart rate between rest and the highest", () => {
    const { low, high, bands } = pulseScale([95, null, 150], { restHr: 60, maxHr: 185 });
    expect([low, high, bands.map(({ tone }) => tone)]).toEqual([60, 190, [1, 2, 3, 4, 5]]);
    expect(pulseScale([], { restHr: 60, maxHr: 185 }).low).toBe(60);
  });

  it("ends at the right, breaks where nothing was measured, and grows by the minute", () => {
    const { line, area } = seriesPaths([100, 50, null, 0], 61, { low: 0, high: 100, bands: [], reference: null });
    expect(line).toBe("M570.0 0.0L580.0 50.0M600.0 100.0");
    expect(area.match(/Z/g)).toHaveLength(2);
    expect([0, 59, 61, 290, 600].map((entries) => plotSpanS(entries, 300))).toEqual([60, 60, 120, 300, 300]);
  });
});

describe("the road ahead", () => {
  const hill = road(6000, (m) => (m < 1000 ? 0 : m < 2000 ? (m - 1000) * 0.06 : 60));

  it("tells the next climb, also from within, and none where it ends or lies far away", () => {
    const ahead = nextClimb(hill, 0, 6000)!;
    expect(Math.abs(ahead.inM - 950)).toBeLessThanOrEqual(25);
    expect(Math.abs(ahead.lenM - 1050)).toBeLessThanOrEqual(75);
    expect(ahead.pct).toBeCloseTo(5.8, 0);
    expect(nextClimb(hill, 1500, 6000)).toMatchObject({ inM: 0 });
    expect([nextClimb(hill, 2500, 6000), nextClimb(hill, 0, 800), nextClimb(hill, 0, 6000, 500)]).toEqual([
      null,
      null,
      null,
    ]);
  });

  it.each([
    [{ inM: 1200, lenM: 900, pct: 6.34 }, "6,3 % in 1,2 km"],
    [{ inM: 990, lenM: 900, pct: 6.34 }, "6,3 % in 1.000 m"],
    [{ inM: 130, lenM: 900, pct: 6.34 }, "6,3 % in 130 m"],
    [{ inM: 0, lenM: 480, pct: 6.34 }, "noch 500 m"],
    [null, "Trainer 3,0 %"],
  ])("says of %j: %s", (climb, text) => {
    expect(gradeNote(climb, 2, 3)).toBe(text);
    expect(gradeNote(null, 2, 2.04)).toBe("");
  });

  it("draws nothing before the start and beyond the finish", () => {
    const start = nearProfile(hill, 0, 6000);
    const end = nearProfile(hill, 6000, 6000);
    expect(start.line.startsWith(`M${near.width / 8}.0 `)).toBe(true);
    expect(end.line.endsWith(`L${near.width / 8}.0 ${end.selfY.toFixed(1)}`)).toBe(true);
    expect(start.fills.map(({ tone }) => tone)).toEqual([1, 3]);
    expect([-2, -1.9, 2, 5, 8].map(gradeTone)).toEqual([0, 1, 2, 3, 4]);
  });

  it("fits the map, side roads included", () => {
    const route = road(1000, () => 0);
    const fit = new MapPathCache(route, [road(2000, () => 0)]);
    expect([fit.x(0), fit.x(2000), fit.y(0)]).toEqual([9, 111, 60]);
    expect(fit.path(route)).toMatch(/^M9\.0 60\.0L.*L60\.0 60\.0$/);
  });
});

it.each([
  { inM: 184, dir: 1, sharp: false, text: null },
  { inM: 176, dir: 1, sharp: false, text: { label: "Rechtskurve", m: 180 } },
  { inM: 51, dir: 1, sharp: true, text: { label: "Kehre", m: 50 } },
  { inM: 4, dir: -1, sharp: false, text: { label: "Linkskurve", m: 10 } },
] as const)("announces a bend in $inM m", ({ text, ...turn }) => {
  expect(turnText({ angleDeg: 90, ...turn })).toEqual(text);
});

it.each([
  { kind: "loop", deltaM: 1240, climbM: 3, texts: { name: "Schleife", length: "+1,2 km", climb: "" } },
  { kind: "short", deltaM: -40, climbM: 80, texts: { name: "Abkürzung", length: "0,0 km", climb: "80 Hm" } },
  { kind: "main", deltaM: 0, climbM: 0, texts: { name: "Hauptstrecke", length: "", climb: "" } },
] as const)("describes the way $kind", ({ texts, ...option }) => {
  expect(forkTexts({ dir: 0, junction: 0, lapM: 0, wayM: 0, ...option })).toEqual(texts);
});

it("writes short distances more exactly", () => {
  expect([9994, 10_040].map(kmText)).toEqual(["9,99", "10,0"]);
});
