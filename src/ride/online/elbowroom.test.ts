import { expect, it } from "vitest";
import { RemoteRider } from "../riders/remoteRider";
import { makeRoom } from "./elbowroom";

const lapM = 1000;
const world = { loop: true, lengthOf: () => lapM, pathOf: () => undefined, mainOf: (_: number, distM: number) => distM };

it("lines friends up beside and behind the rider, and lets them ride their own ways afterwards", () => {
  let nowS = 0;
  const riders = Array.from({ length: 9 }, (_, i) => new RemoteRider(`net:${i}`, `Rider ${i}`, world, () => nowS));
  const tell = (d: number, v: number) => { for (const rider of riders) rider.push({ id: rider.id, d, l: 1.9, v, c: 80, p: 200, j: -1 }, 0); };
  const pass = (seconds: number, d: number) => {
    for (const end = nowS + seconds; nowS < end; nowS += 0.1) {
      for (const rider of riders) rider.update(0.1);
      makeRoom(riders, { distM: d, lateralM: 1.9 }, lapM, true);
    }
  };
  const places = () => [[0, 1.9], ...riders.map(({ snapshot: { distM, lateralM } }) => [distM > lapM / 2 ? distM - lapM : distM, lateralM])];
  tell(0, 0);
  pass(4, 0);
  const waiting = places();
  for (const [i, [d, l]] of waiting.entries()) {
    expect(Math.abs(l)).toBeLessThan(3.3);
    for (const [e, m] of waiting.slice(0, i)) expect(Math.abs(d - e) > 2 || Math.abs(l - m) > 0.8, `${d} ${l} and ${e} ${m}`).toBe(true);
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
