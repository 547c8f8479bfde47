import { afterEach, beforeEach, describe, expect, it } from "vitest";
import { bytesPerCall } from "../../../tests/tools/bytesPerCall";
import { rideEvents } from "../../core/rideEvents";
import type { RiderSnapshot } from "../../world/records";
import { Footway } from "../../world/road/footway";
import { buildWorldLayout } from "../../world/landscape/worldLayout";
import { routeEntryById } from "../../world/routes/catalog";
import { JoggerTraffic } from "./joggerTraffic";
import { OncomingTraffic } from "./oncomingTraffic";
import { RideTraffic } from "./rideTraffic";

const lapM = 5000;
/** Nobody is on the road but those whom the test puts there. */
const alone = { seed: 1, density: 0 };

describe("cyclists who come the other way", () => {
  it.each([
    { selfLat: -2.5, lat: -4, way: "on the rider's left" },
    { selfLat: -3.5, lat: -2, way: "on the right, where the left has no room" },
    { selfLat: 1.9, lat: -2.2, way: "in their own line, when nobody is in it" },
    { selfLat: 1e9, lat: -2.2, way: "in their own line, when the rider is on a side road" },
  ])("pass a rider at $selfLat m $way", ({ selfLat, lat }) => {
    const traffic = new OncomingTraffic(alone);
    traffic.place(1070, -2.2, 8);
    let misses = 0;
    for (let i = 0; i < 150 && traffic.snaps[0].distM > 1000; i++) {
      traffic.update(0.05, 1000, selfLat, lapM, true);
      misses += traffic.events.length;
    }
    expect([traffic.snaps[0].lateralM, misses]).toEqual([expect.closeTo(lat, 0), 0]);
    expect(Math.abs(traffic.snaps[0].lateralM - lat)).toBeLessThan(0.13);
  });

  it("are missed closely once, however long they stay near", () => {
    const traffic = new OncomingTraffic(alone);
    const id = traffic.place(1002, -2.2, 8)!;
    const events = [];
    for (let i = 0; i < 40; i++) {
      traffic.update(0.02, 1000, -2.2, lapM, true);
      events.push(...traffic.events.map((event) => event.id));
    }
    expect(events).toEqual([id]);
  });

  it("come along with a rider who begins a new count of laps, and are gone 150 m behind", () => {
    const traffic = new OncomingTraffic(alone);
    traffic.update(0, 4990, 1.9, lapM, true);
    traffic.place(5100, -2.2, 8);
    traffic.update(0, -10, 1.9, lapM, true);
    expect(traffic.snaps[0].distM).toBeCloseTo(100);
    traffic.update(0, 240, 1.9, lapM, true);
    expect(traffic.active).toBe(1);
    traffic.update(0, 251, 1.9, lapM, true);
    expect([traffic.active, traffic.snaps[0].visible]).toEqual([0, false]);
  });

  it("don't appear before the eyes of a rider who nears the end of a road", () => {
    const traffic = new OncomingTraffic({ seed: 3 });
    for (let i = 0; i < 600; i++) traffic.update(0.5, lapM - 200, 1.9, lapM, false);
    expect(traffic.active).toBe(0);
  });
});

describe("a jogger", () => {
  it.each([
    { aheadM: 10, speed: 0, where: "waits beside the road", room: Infinity, lat: 6.3 },
    { aheadM: 20, speed: 0.5, where: "slows down", room: Infinity, lat: 6.3 },
    { aheadM: 10, speed: 0, where: "waits before a parapet", room: 5.2, lat: 5.2 },
    { aheadM: 20, speed: 1, selfLat: 1e9, where: "runs on when the rider is on a side road", room: 5, lat: 5 },
  ])("$where with a rider on the road's edge $aheadM m behind", ({ aheadM, speed, room, lat, selfLat = 4 }) => {
    const traffic = new JoggerTraffic({ ...alone, roomAt: () => room });
    traffic.place(1000, 1, true, 3);
    const [snap] = traffic.snaps;
    for (let i = 0; i < 100; i++) traffic.update(0.05, snap.distM - aheadM, selfLat, lapM, true);
    expect([snap.speedMs, snap.lateralM]).toEqual([expect.closeTo(3 * speed, 1), expect.closeTo(lat, 2)]);
  });
});

it.each(["domrunde", "falkenjoch-runde"])(
  "in an hour on %s, nobody near the rider goes through anybody else or through a wall",
  (id) => {
    const layout = buildWorldLayout(routeEntryById(id)!);
    const traffic = new RideTraffic({
      layout,
      view: { scene: null, camera: null },
      level: 0,
      vibrate() {},
      toast() {},
    });
    const { joggers } = traffic;
    const cyclists = traffic.guests.map(({ rider: { snapshot } }) => snapshot);
    const footway = new Footway(layout);
    const faults: string[] = [];
    const touch = (a: RiderSnapshot, b: RiderSnapshot, lengthM: number) =>
      a !== b &&
      a.visible &&
      b.visible &&
      Math.abs(a.distM - b.distM) < lengthM &&
      Math.abs(a.lateralM - b.lateralM) < 0.5;
    let met = 0;
    for (let s = 0; s < 3600; s += 0.05) {
      const selfM = 9 * s;
      const wasAhead = cyclists.map(({ visible, distM }) => visible && distM > selfM);
      // Now and then the rider is on the wrong side.
      traffic.update(0.05, selfM, s % 300 < 20 ? -2.5 : 1.9);
      met += cyclists.filter(({ visible, distM }, i) => visible && wasAhead[i] && distM <= selfM + 0.45).length;
      const near = (one: RiderSnapshot) => Math.abs(one.distM - selfM) < 200;
      for (const one of cyclists.filter(near))
        if (cyclists.some((other) => touch(one, other, 1.7))) faults.push(`cyclists ${s.toFixed(1)}`);
      for (const one of joggers.filter(near)) {
        if (joggers.some((other) => touch(one, other, 0.5))) faults.push(`joggers ${s.toFixed(1)}`);
        // Joggers turn in 4 m before a wall.
        const isBesideWall = [-3.9, 3.9].every(
          (m) => footway.roomAt(one.distM + m, one.lateralM < 0 ? -1 : 1) < Infinity,
        );
        if (one.visible && isBesideWall && Math.abs(one.lateralM) > 5.3) faults.push(`wall ${s.toFixed(1)}`);
      }
    }
    expect(faults.slice(0, 10)).toEqual([]);
    expect(met).toBeGreaterThan(150);
  },
);

describe("a ride's traffic", () => {
  const warnings: unknown[] = [];
  const open = () =>
    new RideTraffic({
      layout: buildWorldLayout(routeEntryById("spiegelsee")!),
      view: { scene: null, camera: null },
      level: 0,
      vibrate: (ms) => warnings.push(ms),
      toast: (text) => warnings.push(text),
    });
  let stop = () => {};
  beforeEach(() => {
    stop = rideEvents.on((event) => warnings.push(event));
  });
  afterEach(() => stop());

  it("warns a rider who swerves into it, once for a whole group", () => {
    const traffic = open();
    const snaps = traffic.guests.map(({ rider: { snapshot } }) => snapshot);
    let selfM = 0;
    const nearest = () => snaps.find(({ visible, distM }) => visible && distM > selfM && distM < selfM + 2.5);
    for (; !nearest(); selfM += 0.45) traffic.update(0.05, selfM, 1.9);
    expect(warnings.splice(0)).toEqual([]);
    for (let i = 0; i < 20; i++, selfM += 0.45) traffic.update(0.05, selfM, nearest()?.lateralM ?? -2.4);
    const told = warnings.splice(0);
    expect(told).toContainEqual({ kind: "dodge", strength: 1 });
    expect(told.filter((one) => typeof one !== "object")).toEqual([300, "Vorsicht, Gegenverkehr!"]);
  });

  it("lets nobody appear or vanish before the eyes of a rider who comes back from a side road", () => {
    const traffic = open();
    const snaps = traffic.guests.map(({ rider: { snapshot } }) => snapshot);
    for (const backM of [300, 600, 3000]) {
      for (let i = 0; i < 400; i++) traffic.update(0.1, 1000, 1.9);
      for (let i = 0; i < 400; i++) traffic.update(0.1, null, 1.9);
      const selfM = 1000 + backM;
      const inSight = () => snaps.map(({ visible, distM }) => visible && distM > selfM - 100 && distM < selfM + 450);
      const before = inSight();
      traffic.update(0, selfM, 1.9);
      expect(inSight()).toEqual(before);
      expect(snaps.some(({ visible, distM }) => visible && distM > selfM)).toBe(true);
      for (let i = 0; i < 3000; i++) traffic.update(0.1, selfM + i, 1.9);
    }
  });
});

it("leaves little garbage in a warm frame, with everybody on the road", () => {
  const oncoming = new OncomingTraffic({ ...alone, pool: 8, gradeAt: () => 1, cornerLimitAt: () => 20 });
  const joggers = new JoggerTraffic({ ...alone, pool: 6 });
  for (let i = 0; i < 8; i++) oncoming.place(1000 + 10 * i, -2, 8);
  for (let i = 0; i < 6; i++) joggers.place(1000 + 10 * i, 1, true, 3);
  // The rider's position moves along with the first one, so that nobody gets too far away and is removed.
  const frame = () => {
    const snaps = oncoming.update(0.016, oncoming.snaps[0].distM - 20, 1.9, 1e9, true);
    joggers.update(0.016, joggers.snaps[0].distM, 1.9, 1e9, true, snaps);
  };
  expect(bytesPerCall(frame)).toBeLessThan(1500);
});
