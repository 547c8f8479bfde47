import { Texture, type Vector2, Vector3 } from "three";
import { expect, it } from "vitest";
import type { WorldTime, WorldWeather } from "../../../core/settings";
import { routeCatalog } from "../../routes/catalog";
import { chooseConditions } from "../weather/conditions";
import { lightingFor } from "../weather/lightingFor";
import { domeInputs } from "./dome/domeInputs";
import { WeatherSkyDome } from "./dome/weatherSkyDome";
import { cloudPeaks } from "./puffs/cloudPeaks";
import { weatherNoiseData } from "./weatherNoise";

it("has noise whose edges join like any neighbours", () => {
  const texels = weatherNoiseData();
  const step = (row: number, a: number, b: number) =>
    Math.abs(texels[4 * (row * 256 + a)] - texels[4 * (row * 256 + b)]);
  const rows = Array.from({ length: 256 }, (_, row) => row);
  expect(Math.max(...rows.map((row) => step(row, 255, 0)))).toBeLessThanOrEqual(
    Math.max(...rows.map((row) => step(row, 100, 101), 12)) + 12,
  );
  const reds = rows.map((row) => texels[4 * (row * 256 + 7)]);
  expect(Math.max(...reds) - Math.min(...reds)).toBeGreaterThan(60);
});

it("puts clouds on the highest peaks, none beside a higher one", () => {
  const peaks = cloudPeaks({ peaks: [500, 1400] }, 14);
  expect(peaks.length).toBeGreaterThan(10);
  expect(peaks.map(({ heightM }) => heightM)).toEqual(peaks.map(({ heightM }) => heightM).toSorted((a, b) => b - a));
  for (const [i, a] of peaks.entries()) {
    for (const b of peaks.slice(i + 1))
      expect(Math.abs(Math.sin((a.angle - b.angle) / 2))).toBeGreaterThan(Math.sin(0.1));
  }
});

it.each([
  {
    time: "noon",
    weather: "sun",
    has: { uCirrus: 0.55, uDrama: 0, uTwilight: 0, uLow: 0, uSunDiscGain: 40, uSunDisc: 1 },
  },
  { time: "dusk", weather: "sun", has: { uTwilight: 1, uLow: expect.closeTo(0.966, 2), uSunDisc: 0 } },
  { time: "noon", weather: "rain", has: { uDrama: 1, uCirrus: 0 } },
  { time: "noon", weather: "fog", has: { uDrama: 0.5, uCirrus: 0, uVeil: 0.62 } },
] as const)("paints $weather at $time", ({ time, weather, has }) => {
  const light = lightingFor("lake", chooseConditions("lake", time satisfies WorldTime, weather satisfies WorldWeather));
  const values = Object.fromEntries(
    Object.entries(domeInputs(light, new Texture(), false)).map(([name, { value }]) => [name, value]),
  );
  expect(values).toMatchObject(has);
});

it("puts other clouds over the start of each route", () => {
  const light = lightingFor("lake", chooseConditions("lake", "noon", "sun"));
  const above = routeCatalog.map(({ seed }) => {
    const dome = new WeatherSkyDome(light, new Texture(), 0, { seed });
    dome.update(0, new Vector3());
    return dome.material.uniforms.uCamL.value as Vector2;
  });
  // Offsets that differ by whole numbers show the same clouds, as their noise repeats after 1.
  const apart = above.flatMap((place, i) =>
    above.slice(i + 1).map((other) => {
      const way = place.clone().sub(other);
      return way.sub(way.clone().round()).length();
    }),
  );
  expect(Math.min(...apart)).toBeGreaterThan(0.15);
});
