import { expect, it } from "vitest";
import { clearSkyColour, horizonColour, sunDirection, type UpperSky } from "./skyLight";

/** A sky whose texels are 2° wide. */
function sky(colourAt: (degreesUp: number, degreesAround: number) => readonly number[]): UpperSky {
  const [width, rows] = [180, 45];
  const texels = Array.from({ length: width * rows }, (_, i) => [
    ...colourAt(89 - 2 * Math.floor(i / width), 2 * (i % width) - 179),
    1,
  ]).flat();
  return { width, rows, texels: Float32Array.from(texels) };
}

it.each([
  { place: "over +x", up: 40, around: 0 },
  { place: "over +z", up: 10, around: 90 },
  { place: "behind the seam of the picture", up: 20, around: 180 },
])("finds the middle of a sun that stands $place", ({ up, around }) => {
  const away = (degrees: number) => Math.abs(((degrees - around + 540) % 360) - 180);
  const { x, y, z } = sunDirection(
    sky((atUp, atAround) => (Math.abs(atUp - up) <= 3 && away(atAround) <= 3 ? [90, 80, 70] : [1, 1, 2])),
  );
  expect((Math.asin(y) * 180) / Math.PI).toBeCloseTo(up, 0);
  expect(Math.cos(Math.atan2(z, x) - (around * Math.PI) / 180)).toBeCloseTo(1, 3);
});

it("takes the colour of the haze above the horizon, not of what is higher", () => {
  const colour = horizonColour(sky((up) => (up < 4 ? [0.5, 0.25, 0.125] : [9, 9, 9])));
  expect(colour.map((part) => Math.round(part * 1000))).toEqual([500, 250, 125]);
});

it("looks between the clouds for the colour of clear air", () => {
  const colour = clearSkyColour(
    sky((up, around) => (up < 6 || up > 10 ? [0, 0, 0] : Math.abs(around) % 5 < 2 ? [3, 3, 3] : [0.25, 0.5, 1])),
  );
  expect(colour.map((part) => Math.round(part * 1000))).toEqual([250, 500, 1000]);
});
