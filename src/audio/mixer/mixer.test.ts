import { expect, it, test } from "vitest";
import { approach } from "../../core/easing";
import { distanceGain, duckEnvelope, groupGain, panFor, randomInterval } from "./curves";
import { ParamGate } from "./paramGate";

test.each([
  ["the land, while somebody speaks", groupGain("ambient", 0.7, 1, false), 0.1516],
  ["effects in a pause", groupGain("fx", 1, 0, true), 0],
  ["a broken volume", groupGain("fx", NaN, 0, false), 0],
  ["near", distanceGain(2, 3, 40), 1],
  ["farther", distanceGain(30, 3, 40), 0.1],
  ["nearly gone", distanceGain(36, 3, 40), (3 / 36) * 0.5],
  ["gone", distanceGain(40, 3, 40), 0],
  ["shortest gap", randomInterval(2, 0.05, 0), 0.05],
  ["longest gap", randomInterval(2, 0.05, 1), 6],
  ["to the side", panFor(3, 6), 0.5],
  ["half-way back from a message", duckEnvelope(1.45, 0, 1), 0.5],
  ["no way left without time", approach(1, 3, 0.1, 0), 3],
])("%s", (_, value, expected) => {
  expect(value).toBeCloseTo(expected, 4);
});

it("lets through what can be heard, and silence always", () => {
  const gate = new ParamGate(0.001, 0.02);
  expect(
    [
      [0.5, 0],
      [0.505, 1],
      [0.52, 1.01],
      [0.6, 1.04],
      [NaN, 2],
      [0.0005, 3],
      [0, 4],
      [0, 5],
    ].map(([value, atS]) => gate.want(value, atS)),
  ).toEqual([true, false, true, false, false, true, true, false]);
});
