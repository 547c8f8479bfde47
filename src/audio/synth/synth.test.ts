import { expect, it, test } from "vitest";
import { whole } from "../../core/steps";
import { crowdCheerBuffer } from "./crowdLoop";
import { midiToHz, pentatonicStep, timbrePartials } from "./notes";
import { normalizePeak, whiteNoise } from "./noise";
import { gameReverbImpulse } from "./reverb";
import {
  cobbleBuffer,
  freewheelBuffer,
  gravelBuffer,
  metalDeckBuffer,
  pinkNoiseBuffer,
  tyreGrainBuffer,
  wetRoadBuffer,
  woodDeckBuffer,
} from "./roadLoops";
import { grounds, stoneSteps } from "./stoneLoops";

const peakOf = (data: Float32Array) => data.reduce((most, x) => Math.max(most, Math.abs(x)), 0);

/**
 * The last number is the sample at index 30,000, which must never change: random numbers drawn in another order would
 * make the road sound different.
 */
test.each<[string, () => Float32Array, number, number, number?]>([
  ["pink noise", () => pinkNoiseBuffer(24_000, 3.1, 12), 73_200, 0.9, 0.194],
  ["freewheel", () => freewheelBuffer(48_000, 48, 40, 13), 57_600, 0.95, -0.0234],
  ["tyre", () => tyreGrainBuffer(24_000, 2.1, 16), 50_400, 0.9],
  ["cobbles", () => cobbleBuffer(24_000, 1.9), 45_600, 0.9],
  ["gravel", () => gravelBuffer(24_000, 1.6), 38_400, 0.9],
  ["wet road", () => wetRoadBuffer(24_000, 2.2, 17), 52_800, 0.9, 0.3067],
  ["wooden deck", () => woodDeckBuffer(24_000, 2), 48_000, 0.9, 0.038],
  ["metal deck", () => metalDeckBuffer(24_000, 2), 48_000, 0.9, 0.046],
  ["single stones", () => whole(stoneSteps(24_000, 13, grounds.gravel, 22)), 312_000, 0.9],
  ["seams in asphalt", () => whole(stoneSteps(24_000, 15, grounds.asphalt, 21)), 360_000, 0.9],
  ["crowd", () => crowdCheerBuffer(22_050, 4.2, 21), 92_610, 0.9, -0.0177],
])("%s is always the same, as loud as agreed, and has no step at its seam", (_, make, length, peak, known) => {
  const data = make();
  expect(data).toHaveLength(length);
  expect(peakOf(data)).toBeCloseTo(peak, 5);
  expect(data.every(Number.isFinite)).toBe(true);
  expect(make()).toEqual(data);
  if (known !== undefined) expect(data[30_000]).toBeCloseTo(known, 4);
  const steps = data.map((x, i) => Math.abs(x - data[(i + 1) % length]));
  expect(steps[length - 1]).toBeLessThanOrEqual(peakOf(steps.slice(0, -1)));
});

it("rolls on the tyre that earlier rides know", () => {
  const data = tyreGrainBuffer(24_000, 2.1, 16);
  expect([data[0], data[1000]].map((x) => Number(x.toFixed(3)))).toEqual([-0.06, -0.16]);
});

it("leaves silence silent, and gives each seed its own noise", () => {
  expect(normalizePeak(new Float32Array(3))).toEqual(new Float32Array(3));
  expect(whiteNoise(100, 1, 2)).not.toEqual(whiteNoise(100, 1, 3));
  expect(gameReverbImpulse(8000, 0.1, 0)).not.toEqual(gameReverbImpulse(8000, 0.1, 1));
});

it("knows notes, scales and which parts of a note are too high", () => {
  expect(midiToHz(69)).toBe(440);
  expect([7, -1, 5].map((step) => pentatonicStep(69, step))).toEqual([86, 67, 81]);
  expect(timbrePartials("marimba", 1000).map(({ ratio }) => ratio)).toEqual([1, 1, 4]);
});
