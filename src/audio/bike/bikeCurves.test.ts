import { expect, it, test } from "vitest";
import {
  bikeLayerLevels,
  blendSurface,
  brakeLevels,
  chainLevel,
  isCoasting,
  jointGapS,
  ratchetHz,
  rollLevel,
  shiftShape,
  shouldEngage,
  wetLevel,
  whistleLevel,
  type BikeLayerLevels,
  type SurfaceMix,
} from "./bikeCurves";

const on = (surface: keyof SurfaceMix): SurfaceMix => ({
  asphalt: 0,
  gravel: 0,
  cobble: 0,
  wood: 0,
  metal: 0,
  [surface]: 1,
});
const levels = (v: number, mix: SurfaceMix, wet = 0) => bikeLayerLevels(v, mix, wet, {} as BikeLayerLevels);

test.each([
  ["the freewheel at 8 m/s", ratchetHz(8), 91.43],
  ["nearly standing", rollLevel(0.49), 0],
  ["a moist road", wetLevel(12.6, 1), 0.34],
  ["no whistle below 9 m/s", whistleLevel(9, 0), 0],
  ["a chain out of the saddle", chainLevel(90, 250, 250, true), 0.039],
  ["between two wheels over a joint", jointGapS(8), 0.125],
  ["cobbles", levels(9.8, on("cobble")).cobble, 0.7],
  ["no tyre hiss on gravel", levels(9.8, on("gravel")).grain, 0],
  ["wet rims don't squeal", brakeLevels(1, 10, 0.7, { scrape: 0, squeal: 0, squealHz: 0 }).squeal, 0],
  ["dry ones do", brakeLevels(1, 10, 0, { scrape: 0, squeal: 0, squealHz: 0 }).squeal, 0.014],
  ["a broken speed", rollLevel(NaN), 0],
])("%s", (_, value, expected) => {
  expect(value).toBeCloseTo(expected, 2);
});

it("shifts down under load late, hard and with a long rattle", () => {
  const { lagS, rattle, clunk } = shiftShape(false, 1);
  expect([lagS, rattle, clunk].map((x) => Number(x.toFixed(3)))).toEqual([0.1, 6, 0.58]);
});

it("clicks when the drive takes hold after a real rest only", () => {
  expect(isCoasting(8, 0, 0)).toBe(true);
  expect([0.3, 0.5].map((coastS) => shouldEngage(true, false, 8, coastS))).toEqual([false, true]);
});

it("rolls over the border of two surfaces within a second", () => {
  const mix = on("asphalt");
  for (let i = 0; i < 13; i++) blendSurface(mix, "cobble", 1 / 60);
  expect(mix.cobble).toBeCloseTo(0.63, 1);
  for (let i = 0; i < 60; i++) blendSurface(mix, "cobble", 1 / 60);
  expect(mix.cobble).toBeGreaterThan(0.98);
  expect(Object.values(mix).reduce((sum, share) => sum + share)).toBeCloseTo(1);
});
