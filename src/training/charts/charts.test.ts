import { expect, it } from "vitest";
import {
  estimateTextWidth,
  evenLabelIndices,
  fittingItemCount,
  labelStride,
  niceAxis,
  spacedLabelIndices,
} from "./axis";
import { curvePath, durationAt, logTimeX } from "./powerCurvePath";
import { downsampleMean, seriesPaths, smoothPath, smoothSeries } from "./series";

it.each([
  { lo: 0, hi: 104, axis: { lo: 0, hi: 150, ticks: [0, 50, 100, 150] } },
  { lo: 5, hi: 5, axis: { lo: 5, hi: 6, ticks: [5] } },
  { lo: 0, hi: 832, axis: { lo: 0, hi: 1000, ticks: [0, 250, 500, 750, 1000] } },
  { lo: -12, hi: 41, axis: { lo: -20, hi: 60, ticks: [-20, 0, 20, 40, 60] } },
  { lo: 0, hi: 0.9, axis: { lo: 0, hi: 1, ticks: [0, 0.25, 0.5, 0.75, 1] } },
])("counts from $lo to $hi as people do", ({ lo, hi, axis }) => {
  expect(niceAxis(lo, hi, 4)).toEqual(axis);
});

it("keeps every value in one of the means", () => {
  const values = Array.from({ length: 1000 }, (_, i) => i);
  const drawn = downsampleMean(values, 400);
  expect([drawn.length, drawn[0], drawn[1]]).toEqual([400, 0.5, 3]);
  expect(downsampleMean([null, null, 4, null], 2)).toEqual([null, 4]);
});

it("breaks line and area off where nothing was measured", () => {
  expect(seriesPaths([0, 10, null, 5], 0, 10, 30)).toEqual({
    line: "M0.0 100.0L10.0 0.0M30.0 50.0",
    area: "M0.0 100L0.0 100.0L10.0 0.0L10.0 100ZM30.0 100L30.0 50.0L30.0 100Z",
  });
  expect(seriesPaths([], 0, 0)).toEqual({ line: "", area: "" });
});

it("smooths without losing a day", () => {
  expect(smoothSeries([0, 3, 6, 0], 1)).toEqual([1.5, 3, 3, 3]);
  expect(
    smoothPath([
      [0, 0],
      [6, 6],
      [12, 0],
    ]),
  ).toBe("M0.0 0.0C1.0 1.0 4.0 6.0 6.0 6.0C8.0 6.0 11.0 1.0 12.0 0.0");
});

it("gives seconds as much room as minutes", () => {
  expect([logTimeX(1), logTimeX(3600), durationAt(0), durationAt(logTimeX(280)), durationAt(1000)]).toEqual([
    0, 1000, 1, 300, 3600,
  ]);
  expect(curvePath({ 1: 500, 5: null, 3600: 250 }, 1000)).toBe("M0.0 50.0L1000.0 75.0");
});

it.each([
  { middles: [0, 100, 200, 300], even: [0, 1, 2, 3], spaced: [0, 1, 2, 3] },
  { middles: [0, 40, 80, 120, 160, 200, 240], even: [0, 2, 4, 6], spaced: [0, 2, 4, 6] },
  { middles: [0, 30, 60, 90, 120], even: [0, 2, 4], spaced: [0, 2, 4] },
  { middles: [0, 60, 90], even: [0, 2], spaced: [0, 2] },
  { middles: [0, 10], even: [0, 1], spaced: [0] },
  { middles: [0], even: [0], spaced: [0] },
])("lets no label of 50 px touch another at $middles", ({ middles, even, spaced }) => {
  const widths = middles.map(() => 50);
  expect([evenLabelIndices(middles, widths), spacedLabelIndices(middles, widths)]).toEqual([even, spaced]);
});

it("shows as many bars as have room", () => {
  expect(
    [
      [0, 12],
      [300, 12],
      [100, 12],
      [100, 3],
      [600, 52],
    ].map(([width, count]) => fittingItemCount(width, count)),
  ).toEqual([6, 6, 4, 3, 13]);
  expect([labelStride(46, estimateTextWidth("12.5.", 12)), labelStride(46, 60), labelStride(0, 60)]).toEqual([1, 2, 1]);
});
