import { describe, expect, it } from "vitest";
import { erodedFbm, gradientNoise, gradientNoiseDeriv, ridgedMulti, rotatedFbm } from "./gradientNoise";
import { hash3, seededRandom } from "./random";
import { smoothMin, terrace } from "../routes/shaping";
import { fbmNoise, ridgedNoise, valueNoise } from "./valueNoise";

/** Many places of a landscape, also west and north of its origin. */
const places = Array.from(
  { length: 20_000 },
  (_, i) => [hash3(i, 1, 0) * 400 - 200, hash3(i, 2, 0) * 400 - 200] as const,
);

// Every route, hill and tree follows from these numbers.
it.each([
  { seed: 1, first: [0.6270739405881613, 0.002735721180215478, 0.5274470399599522] },
  { seed: 0, first: [0.26642920868471265, 0.0003297457005828619, 0.2232720274478197] },
  { seed: 1201, first: [0.13725112099200487, 0.5978652299381793, 0.5235363394021988] },
])("seed $seed always draws the same numbers", ({ seed, first }) => {
  const next = seededRandom(seed);
  expect([next(), next(), next()]).toEqual(first);
});

it.each([
  { of: [0, 0, 0], is: 0 },
  { of: [1, 0, 0], is: 0.5081244609318674 },
  { of: [1, 2, 3], is: 0.3976792402099818 },
  { of: [-1, -1, 5], is: 0.03181120241060853 },
  { of: [2.7, 0, 0], is: hash3(2, 0, 0) },
])("the hash of $of is $is", ({ of: [x, y, z], is }) => {
  expect(hash3(x, y, z)).toBe(is);
});

it.each([
  ["value at a corner", valueNoise(0, 0, 0), -1],
  ["value", valueNoise(0.5, 0.5, 7), 0.2832661427091807],
  ["value north of the origin", valueNoise(1.25, -3.5, 42), -0.010341992025587388],
  ["octaves", fbmNoise(1.5, 2.5, 9), -0.185376282],
  ["ridges", ridgedNoise(1.5, 2.5, 9), 0.586929844],
] as const)("%s", (_, noise, expected) => {
  expect(noise).toBeCloseTo(expected, 9);
});

describe("gradient noise", () => {
  it("stays between −1 and 1 around 0, and differs with the seed", () => {
    const values = places.map(([x, y]) => gradientNoise(x, y, 5));
    expect(Math.max(...values.map(Math.abs))).toBeLessThan(1);
    expect(Math.max(...values)).toBeGreaterThan(0.8);
    expect(values.reduce((sum, value) => sum + value) / values.length).toBeCloseTo(0, 1);
    const product = places.reduce((sum, [x, y], i) => sum + values[i] * gradientNoise(x, y, 6), 0);
    expect(product / values.length).toBeCloseTo(0, 1);
  });

  it("has the slope that it tells", () => {
    const step = 1e-6;
    const slope = { x: 0, y: 0 };
    for (const [x, y] of places.slice(0, 200)) {
      expect(gradientNoiseDeriv(x, y, 5, slope)).toBeCloseTo(gradientNoise(x, y, 5), 12);
      expect(slope.x).toBeCloseTo((gradientNoise(x + step, y, 5) - gradientNoise(x - step, y, 5)) / (2 * step), 5);
      expect(slope.y).toBeCloseTo((gradientNoise(x, y + step, 5) - gradientNoise(x, y - step, 5)) / (2 * step), 5);
    }
  });

  it("raises the right share of table lands and rock needles out of a canyon", () => {
    const share = (above: number, seed: number, octaves: number) =>
      places.filter(([x, y]) => rotatedFbm(x, y, seed, octaves) > above).length / places.length;
    expect(share(0.2, 8863, 3)).toBeCloseTo(0.16, 1);
    expect(share(0.435, 8864, 2)).toBeCloseTo(0.027, 2);
  });

  // Heights of all worlds change when one of these does.
  it("keeps its landscapes", () => {
    expect(
      [gradientNoise(1.5, 2.5, 9), rotatedFbm(1.5, 2.5, 9), erodedFbm(1.5, 2.5, 9), ridgedMulti(1.5, 2.5, 9)].map(
        (value) => value.toFixed(9),
      ),
    ).toMatchInlineSnapshot(`
        [
          "-0.607117556",
          "-0.424521941",
          "-0.169121940",
          "0.184061319",
        ]
      `);
  });
});

it.each([
  { what: "no strength", height: 37, strength: 0, gives: 37 },
  { what: "flat part", height: 31, strength: 1, gives: 30 },
  { what: "same flat part", height: 44, strength: 1, gives: 30 },
  { what: "middle of the rise", height: 52.5, strength: 1, gives: 45 },
  { what: "below the ground", height: -29, strength: 1, gives: -30 },
])("terrace: $what", ({ height, strength, gives }) => {
  expect(terrace(height, 30, 0.5, strength)).toBeCloseTo(gives, 9);
});

it("joins two surfaces below their crease", () => {
  expect([smoothMin(5, 5, 4), smoothMin(1, 5, 4), smoothMin(9, 2, 4)]).toEqual([4, 1, 2]);
});
