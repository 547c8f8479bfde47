import { expect, it, test } from "vitest";
import { defaultGameConfig } from "../kit/defaultConfig";
import { createFlight } from "./flightRules";

it("lays the same course for a seed everywhere", () => {
  const { rings } = createFlight({ ...defaultGameConfig, difficulty: "easy", seed: 42 });
  expect(rings.slice(0, 3).map(({ x, y }) => [x.toFixed(3), y.toFixed(3)])).toEqual([["138.132", "16.923"], ["217.232", "40.000"], ["302.317", "16.923"]]);
});
