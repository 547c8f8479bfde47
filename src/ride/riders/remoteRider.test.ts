import { expect, it } from "vitest";
import type { PeerRow } from "../../online/groups/protocol/messages";
import { RemoteRider } from "./remoteRider";

const world = {
  loop: true,
  lengthOf: () => 1000,
  pathOf: () => undefined,
  mainOf: (_: number, distM: number) => distM,
};
const row = (d: number, v = 10, more: Partial<PeerRow> = {}): PeerRow => ({
  id: "a1",
  d,
  l: 1,
  v,
  c: 85,
  p: 200,
  j: -1,
  ...more,
});

function remote() {
  let now = 100;
  const rider = new RemoteRider("net:a1", "Ada", world, () => now);
  const pass = (seconds: number) => {
    for (let i = 0; i < Math.round(seconds * 60); i++) {
      now += 1 / 60;
      rider.update(1 / 60);
    }
    return rider.snapshot;
  };
  return { rider, pass };
}

it("rides on while nothing is heard, then stands, then is gone", () => {
  const { rider, pass } = remote();
  expect(rider.update(0).visible).toBe(false);
  rider.push(row(985), 0);
  expect(pass(1).distM).toBeCloseTo(995, 0);
  expect(pass(2).distM).toBeCloseTo(15, 0);
  expect(pass(1.5)).toMatchObject({ visible: true, distM: expect.closeTo(15, 0) as number, speedMs: 0, cadenceRpm: 0 });
  expect(pass(1).visible).toBe(false);
  rider.push(row(300), 0);
  expect(rider.snapshot).toMatchObject({ visible: true, distM: 300 });

  // At a stop, each row is like the one before.
  rider.push(row(310, 0), 0);
  expect(pass(5.1).visible).toBe(false);
  rider.push(row(310, 0), 0);
  expect(pass(0.1)).toMatchObject({ visible: true, distM: 310 });
});

it("slides back over small faults, and jumps over large ones", () => {
  const { rider, pass } = remote();
  rider.push(row(100), 0);
  pass(1);
  const shownM = rider.snapshot.distM;
  rider.push(row(100.01), 0);
  expect(rider.correctionM).toBeCloseTo(10, 0);
  expect(pass(1 / 60).distM).toBeGreaterThan(shownM - 0.4);
  expect(pass(3).distM).toBeCloseTo(130, 0);
  rider.push(row(400), 0);
  expect(rider.correctionM).toBe(0);
});

it("keeps within a metre of somebody who is heard of late and unevenly, and never surges", () => {
  let now = 0;
  const rider = new RemoteRider("net:a1", "Ada", world, () => now);
  const truth = (t: number) => 9 * t + 12 * Math.sin(t / 6);
  const speed = (t: number) => 9 + 2 * Math.cos(t / 6);
  const underway: { at: number; row: PeerRow }[] = [];
  let worst = 0;
  let hardestMs2 = 0;
  let [lastM, lastMs] = [0, 0];
  for (let frame = 0; frame < 60 * 40; frame++) {
    now = frame / 60;
    if (frame % 15 === 0)
      underway.push({ at: now + 0.16 + 0.03 * Math.sin(frame), row: row(truth(now) % 1000, speed(now)) });
    while (underway.length > 0 && underway[0].at <= now) {
      // This row took a little more or less, but the program knows only the average.
      rider.push(underway.shift()!.row, 0.16);
    }
    rider.update(1 / 60);
    const shownMs = 60 * ((((rider.snapshot.distM - lastM) % 1000) + 1000) % 1000);
    if (now > 2) hardestMs2 = Math.max(hardestMs2, 60 * Math.abs(shownMs - lastMs));
    [lastM, lastMs] = [rider.snapshot.distM, shownMs];
    if (now > 2) worst = Math.max(worst, Math.abs(rider.snapshot.distM - (truth(now) % 1000)) % 999);
  }
  expect(worst).toBeLessThan(1);
  expect(hardestMs2).toBeLessThan(3);
});
