import { describe, expect, it } from "vitest";
import type { RiderSnapshot } from "../../world/records";
import { BotRider } from "../riders/botRider";
import { botRoster } from "../riders/botRoster";
import { emptySnapshot } from "../riders/selfRider";
import { effortForGap } from "./packContest";
import { PackDirector, type PackEvent } from "./packDirector";
import { PackNews } from "./packNews";
import { type Member, noRoom, roomAround } from "./room";
import { freeSide } from "./wheels";

const calm = { attack: 0, sprint: 0 };
const makeBots = (count: number, startM = 100) =>
  botRoster(250, 75, count).map(
    (spec) => new BotRider({ ...spec, startM: startM + spec.startM, profile: calm }, () => 0, 1e6),
  );

/** The rider does as `ride` says; everybody else reacts, twenty times a second. */
function race(bots: BotRider[], seconds: number, ride: (self: RiderSnapshot, timeS: number) => void, wind = 0) {
  const pack = new PackDirector(bots, 7, { crossWind: () => wind });
  const self = { ...emptySnapshot(), lateralM: 1.9 };
  const events: (PackEvent & { atS: number })[] = [];
  for (let i = 0; i < seconds * 20; i++) {
    const timeS = i / 20;
    ride(self, timeS);
    events.push(...pack.update(0.05, timeS, self).map((event) => ({ ...event, atS: timeS })));
    for (const bot of bots) bot.update(0.05, timeS);
  }
  return { pack, self, events };
}

it("works towards the rider's pace", () => {
  expect([effortForGap(0.4), effortForGap(5), effortForGap(-5), effortForGap(40), effortForGap(NaN)]).toEqual([
    1, 0.9, 1.1, 1, 1,
  ]);
});

it("tells all that computer riders do, and now and then that friends pass", () => {
  const news = new PackNews();
  const told = (
    [
      ["bot0", 10],
      ["net:ada", 11],
      ["bot0", 12],
      ["net:ben", 22],
      ["net:ada", 23],
    ] as const
  ).map(([id, timeS]) => news.tell({ type: "overtaken", id, name: "Ada" }, timeS) !== null);
  expect(told).toEqual([true, true, true, false, true]);
});

describe("the pack", () => {
  it("chases a rider who gets away, and says when it is back", () => {
    const [bot] = makeBots(1, 100);
    const { events } = race([bot], 80, (self, timeS) => {
      self.speedMs = 7;
      self.distM = 135 + 7 * timeS;
    });
    expect(events.map(({ type }) => type).slice(0, 2)).toEqual(["chase", "caught"]);
  });

  it("tells of passing once, and of nothing in the first seconds", () => {
    const [bot] = makeBots(1);
    const { events } = race([bot], 16, (self, timeS) => {
      self.speedMs = bot.snapshot.speedMs;
      self.distM = bot.snapshot.distM + (timeS < 2 ? 2 : timeS < 4 ? -2 : timeS < 10 ? 2 : timeS < 12 ? -2 : 2);
      self.lateralM = -4;
    });
    expect(events.map(({ type, atS }) => `${type} ${atS}`)).toEqual(["overtaken 10"]);
  });

  it.each([
    { fasterMs: 0.5, besideM: 0, aim: null },
    { fasterMs: 1, besideM: 0, aim: 3.1 },
    { fasterMs: 1, besideM: 0.3, aim: 1 },
    { fasterMs: 1, besideM: 1, aim: null },
  ])("makes room for a rider who comes $fasterMs m/s faster, $besideM m beside: $aim", ({ fasterMs, besideM, aim }) => {
    const own = { ...emptySnapshot(), distM: 100, lateralM: 1.9, speedMs: 9 };
    const self = { ...emptySnapshot(), distM: 97, lateralM: 1.9 + besideM, speedMs: 9 + fasterMs };
    const { fromSelf } = roomAround({ snap: own, nextM: 100 }, [{ snap: self, nextM: 97 }], self, noRoom());
    expect(fromSelf?.lateralM ?? null).toEqual(aim === null ? null : expect.closeTo(aim, 5));
  });

  it.each([
    { lane: -1, lateralM: 0.4 },
    { lane: -1, lateralM: 0.7 },
    { lane: -1, lateralM: 0.9 },
    { lane: -1, lateralM: 1.3 },
    { lane: 1, lateralM: 3 },
    { lane: 1, lateralM: 3.3 },
    { lane: 1, lateralM: 3.7 },
  ] as const)(
    "lets a rider $lateralM m from the middle of the road pass somebody in lane $lane without a touch",
    ({ lane, lateralM }) => {
      const [{ spec }] = makeBots(1);
      const bot = new BotRider({ ...spec, lane, profile: calm }, () => 0, 1e6);
      let closestM = Infinity;
      const { self } = race([bot], 60, (own, timeS) => {
        Object.assign(own, { lateralM, speedMs: bot.snapshot.speedMs + 0.5 });
        own.distM = timeS === 0 ? bot.snapshot.distM - 10 : own.distM + own.speedMs * 0.05;
        if (Math.abs(own.distM - bot.snapshot.distM) < 1.5)
          closestM = Math.min(closestM, Math.abs(lateralM - bot.snapshot.lateralM));
      });
      expect(self.distM).toBeGreaterThan(bot.snapshot.distM);
      expect(closestM).toBeGreaterThan(0.7);
    },
  );

  it.each([
    { fasterMs: 0.1, place: "into the wheel", gapM: [-3.5, -1.8] },
    { fasterMs: -0.1, place: "past", gapM: [2.5, 20] },
  ])("leaves the side of a rider who is $fasterMs m/s faster: $place", ({ fasterMs, gapM: [fromM, toM] }) => {
    const [bot] = makeBots(1);
    const speedMs = bot.ownSpeed(0) + fasterMs;
    bot.snapshot.speedMs = speedMs;
    const { self } = race([bot], 12, (own, timeS) => Object.assign(own, { speedMs, distM: 103 + speedMs * timeS }));
    expect(bot.snapshot.distM - self.distM).toBeGreaterThan(fromM);
    expect(bot.snapshot.distM - self.distM).toBeLessThan(toM);
  });

  it("passes a rider with somebody slower just ahead, and doesn't brake hard in front of them", () => {
    const [strong, slow] = makeBots(2).map(
      ({ spec }, i) =>
        new BotRider(
          {
            ...spec,
            ...[
              { wkg: 4, startM: 97 },
              { wkg: 2.2, startM: 103.5 },
            ][i],
            lane: 1,
            profile: calm,
          },
          () => 0,
          1e6,
        ),
    );
    const speedMs = (strong.snapshot.speedMs = slow.snapshot.speedMs = slow.ownSpeed(0));
    const speeds: number[] = [];
    race([strong, slow], 25, (self, timeS) => {
      Object.assign(self, { speedMs, distM: 100 + speedMs * timeS });
      speeds.push(strong.snapshot.speedMs);
    });
    const lostInHalfASecond = speeds.slice(10).map((after, i) => speeds[i] - after);
    expect(strong.snapshot.distM).toBeGreaterThan(slow.snapshot.distM);
    expect(Math.max(...lostInHalfASecond)).toBeLessThan(0.8);
  });

  it.each([3, 5, 6])("lets a rider past a line of %d without a touch", (count) => {
    const bots = makeBots(count, 0);
    let closestM = Infinity;
    race(bots, 160, (self, timeS) => {
      const riders = bots.map(({ snapshot }) => snapshot);
      const last = riders.toSorted((a, b) => a.distM - b.distM)[0];
      if (timeS < 100)
        Object.assign(self, { distM: last.distM - 15, lateralM: last.lateralM, speedMs: last.speedMs + 1.4 });
      else self.distM += self.speedMs * 0.05;
      for (const { distM, lateralM } of riders)
        if (Math.abs(distM - self.distM) < 1.5) closestM = Math.min(closestM, Math.abs(lateralM - self.lateralM));
    });
    expect(closestM).toBeGreaterThan(0.7);
    expect(closestM).toBeLessThan(2);
  });

  it("gets past a wheel in a side wind, though its own follower rides beside it", () => {
    const [follower, wheel, own] = [
      [96, 1.9],
      [100, 1],
      [98, 1.45],
    ].map(([distM, lateralM]) => ({ ...emptySnapshot(), distM, lateralM }));
    const behind = (snap: RiderSnapshot): Member => ({
      snap: follower,
      nextM: 96,
      tactics: { role: "ride", dodge: 0, dodgeLat: 0, lineLat: 0, wheel: { snap, nextM: 98 } },
    });
    expect([own, wheel].map((snap) => freeSide(own, wheel, [behind(snap)]))).toEqual([
      expect.closeTo(2.15, 5),
      undefined,
    ]);
  });

  it("rides in a line, takes turns in front and never touches", () => {
    const bots = makeBots(6, 0);
    let closest = Infinity;
    const leaders = new Set<string>();
    race(bots, 300, (self, timeS) => {
      self.distM = -500;
      if (timeS < 60) return;
      const riders = bots.map(({ id, snapshot }) => ({ id, ...snapshot })).toSorted((a, b) => b.distM - a.distM);
      leaders.add(riders[0].id);
      for (const [i, a] of riders.entries()) {
        for (const b of riders.slice(i + 1))
          if (Math.abs(a.lateralM - b.lateralM) < 0.4) closest = Math.min(closest, a.distM - b.distM);
      }
    });
    const distances = bots.map(({ snapshot }) => snapshot.distM);
    expect(Math.max(...distances) - Math.min(...distances)).toBeLessThan(60);
    expect(leaders.size).toBeGreaterThan(2);
    expect(closest).toBeGreaterThan(1.5);
  });
});
