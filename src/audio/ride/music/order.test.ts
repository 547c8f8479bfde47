import { expect, it } from "vitest";
import { seededRandom } from "../../../core/random";
import { crossfadeS, fadeCurve, nearEnd, ShuffleOrder } from "./order";

it("plays every piece in each round, and none twice in a row", () => {
  const order = new ShuffleOrder(3, seededRandom(4));
  const heard = Array.from({ length: 60 }, () => order.next());
  for (let round = 0; round < 20; round++)
    expect(heard.slice(3 * round, 3 * round + 3).sort((a, b) => a - b)).toEqual([0, 1, 2]);
  expect(heard.some((piece, i) => piece === heard[i + 1])).toBe(false);
  expect(new ShuffleOrder(0).next()).toBe(-1);
});

it("blends short pieces for a third of their length, as loud as one", () => {
  expect([97.22, 9, 0].map((lengthS) => crossfadeS(lengthS))).toEqual([4, 3, 0]);
  expect([63.1, 63.3].map((positionS) => nearEnd(positionS, 97.22 - 4))).toEqual([false, true]);
  const [up, down] = [fadeCurve(10, true), fadeCurve(10, false)];
  for (let i = 0; i <= 10; i++) expect(up[i].gain ** 2 + down[i].gain ** 2).toBeCloseTo(1);
});
