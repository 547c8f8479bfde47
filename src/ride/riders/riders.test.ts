import { describe, expect, it } from "vitest";
import type { CourseMark, RiderSnapshot } from "../../world/records";
import { BotRider } from "./botRider";
import { botRoster, namesBeside, type BotSpec } from "./botRoster";
import type { BotCommand } from "./botSteering";
import { draftFactor, draftGradeOffset, draftSaving, DraftTrigger, easeDraft } from "./drafting";
import { GhostRider } from "./ghostRider";
import { ghostGap, ghostStateAt, ghostTimeAt } from "./ghostTimes";
import { togetherFactor, wrapGap } from "./loopGaps";
import { emptySnapshot } from "./selfRider";

describe("a draft", () => {
  const at = (distM: number, more: Partial<RiderSnapshot> = {}): RiderSnapshot => ({
    ...emptySnapshot(),
    speedMs: 10,
    distM,
    ...more,
  });
  it.each([
    ["of one good wheel", [at(2)], 1, 0.3],
    ["of two", [at(2), at(2.5)], 1, 0.405],
    ["of four", [at(1), at(2), at(2.5), at(3)], 1, 0.5],
    ["too close", [at(0.3)], 0, 0],
    ["too far", [at(8)], 0, 0],
    ["fading", [at(5.5)], 0.5, 0.15],
    ["half beside", [at(2, { lateralM: 0.7 })], 0.5, 0.15],
    ["behind somebody at walking pace", [at(2, { speedMs: 3 })], 0, 0],
    ["behind a ghost", [at(2, { ghost: true })], 0, 0],
    ["behind somebody who comes the other way", [at(2, { reverse: true })], 0, 0],
  ])("%s", (_, riders, factor, saving) => {
    const own = at(0);
    for (const all of [
      [own, ...riders],
      [...riders.toReversed(), own],
    ]) {
      expect(draftFactor(own, all)).toBeCloseTo(factor, 5);
      expect(draftSaving(own, all)).toBeCloseTo(saving, 5);
    }
  });

  it("is felt in the legs, builds up and fades", () => {
    expect(draftGradeOffset(0.3, 10)).toBeCloseTo(0.72, 2);
    expect(draftGradeOffset(0.8, 10)).toBe(draftGradeOffset(0.5, 10));
    expect([easeDraft(0, 1, 1), easeDraft(1, 0, 0.5)]).toEqual([expect.closeTo(0.632, 3), expect.closeTo(0.368, 3)]);
  });

  it("is announced once, and again only after a while in the wind", () => {
    const trigger = new DraftTrigger();
    const hold = (draft: number, seconds: number) =>
      Array.from({ length: seconds * 10 }, () => trigger.update(draft, 0.1, true)).filter(Boolean).length;
    expect([hold(0.35, 1.1), hold(0.35, 2), hold(0.2, 20), hold(0.5, 5), hold(0.05, 8.2), hold(0.5, 5)]).toEqual([
      0, 1, 0, 0, 0, 1,
    ]);
  });
});

describe("computer riders", () => {
  it("are about as strong as the rider, and called like nobody who rides along", () => {
    expect(botRoster(250, 75, 12).map(({ name, wkg }) => `${name} ${wkg}`)).toEqual([
      "Lena 2.53",
      "Jonas 2.67",
      "Mara 2.8",
      "Tarek 2.64",
      "Kira 2.72",
      "Mats 2.59",
      "Nina 2.72",
      "Felix 2.61",
    ]);
    expect(namesBeside(["Ada", "lena K.", "Tarek", "Paul", ""])).toEqual([
      "Anna",
      "Jonas",
      "Mara",
      "Ben",
      "Kira",
      "Mats",
      "Nina",
      "Felix",
    ]);
    expect([botRoster(400, 40, 2)[1].wkg, botRoster(50, 90, 2)[1].wkg]).toEqual([5, 1.2]);
  });

  const [spec] = botRoster(250, 75, 1);
  const flat = () => 0;
  const free: BotCommand = {
    vDes: Infinity,
    aimLat: 3,
    latLo: 0.5,
    latHi: 3.9,
    blockM: Infinity,
    blockV: Infinity,
    urgent: false,
  };
  function ride(bot: BotRider, seconds: number, command?: Partial<BotCommand>, fromS = 0): RiderSnapshot {
    for (let i = 0; i < seconds * 20; i++) {
      if (command) bot.command({ ...free, ...command });
      bot.update(0.05, fromS + i / 20);
    }
    return bot.snapshot;
  }

  it("ride evenly, freewheel downhill and roll out after the line", () => {
    const bot = new BotRider(spec, flat, 2000);
    expect(ride(bot, 60).speedMs).toBeGreaterThan(8);
    ride(bot, 240, undefined, 60);
    expect(bot.snapshot).toMatchObject({ finished: true, speedMs: 0 });
    expect(bot.snapshot.distM).toBeLessThanOrEqual(2025);
    const downhill = ride(new BotRider({ ...spec, profile: { attack: 0 } }, () => -6, 9000), 20);
    expect([downhill.powerW, downhill.cadenceRpm]).toEqual([0, 0]);
  });

  it("hold a wanted speed, their lane, and never run through the wheel ahead", () => {
    const bot = new BotRider(spec, flat, 1e5);
    expect(ride(bot, 30, { vDes: 7, aimLat: 9 }).speedMs).toBeCloseTo(7, 0);
    expect(bot.snapshot.lateralM).toBeCloseTo(3.9, 1);
    const blockM = bot.snapshot.distM + 0.1;
    expect(ride(bot, 1, { blockM, blockV: 0 })).toMatchObject({ distM: blockM, speedMs: 0 });
  });

  it("fall back from a wheel that they are beside, and never stand still for it", () => {
    const bot = new BotRider(spec, flat, 1e5);
    const fromM = ride(bot, 30, { vDes: 7 }).distM;
    const ridden = [0, 1, 2, 3, 4].map((i) => {
      const beforeM = bot.snapshot.distM;
      return ride(bot, 0.05, { vDes: 7, blockM: fromM - 1 + 0.35 * i, blockV: 7 }).distM - beforeM;
    });
    expect(ridden).toEqual(ridden.map(() => expect.closeTo(0.3, 3)));
  });

  it("sprint for a line at most once a lap, and pay for it", () => {
    const line: CourseMark = { kind: "sprint", startM: 700, endM: 1000, gainM: 0, gradePct: 0 };
    const eager: BotSpec = { ...spec, profile: { sprint: 1, attack: 0 } };
    const bot = new BotRider(eager, flat, 1e5, { lapM: 2000, marks: [line] });
    const laps: number[] = [];
    for (let i = 0; i < 600 * 20; i++) {
      const { distM } = bot.update(0.05, i / 20);
      if (bot.takeSurge()) laps.push(Math.floor(distM / 2000));
    }
    expect(laps.length).toBeGreaterThan(1);
    expect(new Set(laps).size).toBe(laps.length);
    const tired = new BotRider(eager, flat, 1e5);
    expect(tired.maxPower()).toBeCloseTo(1.7 * tired.ftpW, 5);
  });
});

describe("the ghost", () => {
  const samples = [5, 12, 20].map((distanceM, s) => ({ s, distanceM, speedMs: 7, cadenceRpm: 80, powerW: 200 }));
  it("is where the best ride was", () => {
    expect([0.5, 1.5, 3, 9].map((timeS) => ghostStateAt(samples, timeS, emptySnapshot()).distM)).toEqual([
      2.5, 8.5, 20, 20,
    ]);
    expect([ghostTimeAt(samples, 12), ghostTimeAt(samples, 21), ghostTimeAt(samples, 0), ghostTimeAt([], 5)]).toEqual([
      2,
      null,
      0,
      null,
    ]);
    expect(ghostGap(samples, 4, 12)).toEqual({ s: 2, m: 8 });
  });

  it("without a recording is nobody", () => {
    expect(new GhostRider("", [], 100).update(0, 10)).toMatchObject({ visible: false, distM: 0 });
  });
});

it("measures gaps the short way round, and keeps a group together", () => {
  expect([wrapGap(990, 10, 1000, true), wrapGap(10, 990, 1000, true), wrapGap(990, 10, 1000, false)]).toEqual([
    20, -20, -980,
  ]);
  expect([
    togetherFactor([]),
    togetherFactor([30]),
    togetherFactor([-30]),
    togetherFactor([200, 200]),
    togetherFactor([5, NaN]),
  ]).toEqual([1, 1.105, 0.895, 1.6, 1]);
});
