import { expect, it } from "vitest";
import { gustFactor, precipWave, Wind, windBend } from "./wind";
import { windUniforms } from "./windUniforms";

it("bends more in a gust and a storm", () => {
  expect(windBend(0.45, 0.5, 0.8)).toBeCloseTo(0.71725, 10);
  expect([windBend(0.5, 0, 0), windBend(1, 1, 1)]).toEqual([0.4, 1]);
});

it("has calm, gusts, showers and dry spells within a few minutes", () => {
  const seconds = Array.from({ length: 600 }, (_, s) => s);
  for (const curve of [gustFactor, precipWave]) {
    const values = seconds.map((s) => curve(s, 2));
    expect([Math.min(...values), Math.max(...values)]).toEqual([expect.closeTo(0, 1), expect.closeTo(1, 1)]);
  }
});

it("blows from a world's own direction, with fronts that move along", () => {
  const lighting = { wind: 0.5, windDir: 90, storm: 0 };
  const wind = new Wind(lighting, 4711);
  const { uWindDir, uWindGust, uWindStrength, uWindTime } = windUniforms;
  expect([uWindDir.value.x, uWindDir.value.y]).toEqual([1, expect.closeTo(0)]);
  wind.update(0.1, 12);
  const calm = uWindStrength.value;
  expect([uWindTime.value, uWindGust.value.y]).toEqual([12, expect.closeTo(0.1 * (4 + 14 * calm))]);
  lighting.storm = 1;
  wind.update(0.1, 12);
  expect(uWindStrength.value).toBeGreaterThan(calm + 0.1);
});
