import { expect, it } from "vitest";
import { RemoteRider } from "../riders/remoteRider";
import { makeRoom } from "./elbowroom";

const lapM = 1000;
const world = {
  loop: true,
  lengthOf: () => lapM,
  pathOf: () => undefined,
  mainOf: (_: number, distM: number) => distM,
};

it("lines friends up beside and behind the rider, and lets them ride their own ways afterwards", () => {
  let nowS = 0;
  const riders = Array.from({ length: 9 }, (_, i) => new RemoteRider(`net:${i}`, `Rider ${i}`, world, () => nowS));
  const tell = (d: number, v: number) => {
    for (const rider of riders) rider.push({ id: rider.id, d, l: 1.9, v, c: 80, p: 200, j: -1 }, 0);
  };
  const pass = (seconds: number, d: number) => {
    for (let i = 0; i < Math.round(20 * seconds); i++) {
      nowS += 0.05;
      for (const rider of riders) rider.update(0.05);
      makeRoom(riders, { id: "net:4", distM: d, lateralM: 1.9, speedMs: d > 0 ? 8 : 0 }, lapM, true);
    }
  };
  const places = () => [
    [0, 1.9],
    ...riders.map(({ snapshot: { distM, lateralM } }) => [distM > lapM / 2 ? distM - lapM : distM, lateralM]),
  ];
  tell(0, 0);
  pass(4, 0);
  const waiting = places();
  for (const [i, [d, l]] of waiting.entries()) {
    expect(Math.abs(l)).toBeLessThan(3.3);
    for (const [e, m] of waiting.slice(0, i))
      expect(Math.abs(d - e) > 2 || Math.abs(l - m) > 0.8, `${d} ${l} and ${e} ${m}`).toBe(true);
  }
  expect(riders.map(({ ridden }) => ridden.distM)).toEqual(riders.map(() => 0));

  tell(40, 8);
  pass(0.2, 40);
  for (let i = 0; i < 20; i++) {
    tell(42 + 2 * i, 8);
    pass(0.25, 42 + 2 * i);
  }
  for (const { ridden, snapshot } of riders) expect(snapshot.distM).toBeCloseTo(ridden.distM, 1);
});

it.each([
  { when: "one passes the other", ada: { fromM: 100, speedMs: 8 }, ben: { fromM: 90, speedMs: 10 }, left: "Ben" },
  { when: "they ride side by side", ada: { fromM: 100, speedMs: 9 }, ben: { fromM: 100.5, speedMs: 9 }, left: "Ada" },
])("shows the same one on the left in both windows, and nobody in anybody: $when", ({ ada, ben, left }) => {
  let nowS = 0;
  const both = [
    { name: "Ada", ...ada },
    { name: "Ben", ...ben },
  ];
  const friends = both.map(({ name }) => new RemoteRider(`net:${name}`, name, world, () => nowS));
  const atM = (i: number) => both[i].fromM + both[i].speedMs * nowS;
  const nearest = [Infinity, Infinity];
  const sides = [0, 0];
  for (let tick = 0; tick <= 200; tick++) {
    nowS = tick / 20;
    for (const [i, friend] of friends.entries()) {
      const own = both[1 - i];
      if (tick % 5 === 0)
        friend.push({ id: friend.name, d: atM(i), l: 1.9, v: both[i].speedMs, c: 80, p: 200, j: -1 }, 0);
      friend.update(0.05);
      if (tick % 5 === 0)
        makeRoom(
          [friend],
          { id: `net:${own.name}`, distM: atM(1 - i), lateralM: 1.9, speedMs: own.speedMs },
          lapM,
          true,
        );
      if (tick < 40 || Math.abs(friend.snapshot.distM - atM(1 - i)) > 1.8) continue;
      const besideM = friend.snapshot.lateralM - 1.9;
      nearest[i] = Math.min(nearest[i], Math.abs(besideM));
      sides[i] = Math.sign(besideM);
    }
  }
  expect(Math.min(...nearest)).toBeGreaterThan(0.6);
  expect(sides).toEqual(left === "Ada" ? [-1, 1] : [1, -1]);
  // Whoever is alone again rides in their own line.
  if (ada.speedMs !== ben.speedMs) for (const { snapshot } of friends) expect(snapshot.lateralM).toBeCloseTo(1.9, 1);
});
