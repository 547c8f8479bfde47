import { expect, it } from "vitest";
import type { WorldTime, WorldWeather } from "../../../core/settings";
import type { ThemeId } from "../../records";
import { chooseConditions } from "./conditions";
import { lightingFor } from "./lightingFor";
import { particleCountsFor } from "./particleCounts";
import { timesOfDay } from "./timesOfDay";

const lightOf = (theme: ThemeId, time: WorldTime = "auto", weather: WorldWeather = "auto", city = false) =>
  lightingFor(theme, chooseConditions(theme, time, weather), { city });

it.each([
  { theme: "vineyard", time: "auto", weather: "auto", gives: { time: "evening", weather: "sun", replaceSky: false } },
  { theme: "coast", time: "auto", weather: "snow", gives: { time: "noon", weather: "rain", replaceSky: true } },
  { theme: "winter", time: "night", weather: "rain", gives: { time: "night", weather: "snow", replaceSky: true } },
  { theme: "lake", time: "dusk", weather: "auto", gives: { time: "dusk", weather: "sun", replaceSky: true } },
] as const)("chooses for $theme with $time and $weather", ({ theme, time, weather, gives }) => {
  expect(chooseConditions(theme, time, weather)).toEqual(gives);
});

it("draws the time first, and never snow outside of winter", () => {
  const draws = [0, 0.999];
  expect(chooseConditions("lake", "random", "random", () => draws.shift()!)).toEqual({
    time: "morning",
    weather: "fog",
    replaceSky: true,
  });
  const shares = Array.from({ length: 100 }, (_, i) => i / 100);
  const weathers = (theme: ThemeId) =>
    new Set(shares.map((share) => chooseConditions(theme, "noon", "random", () => share).weather));
  expect([weathers("hills"), weathers("winter")]).toEqual([
    new Set(["sun", "cloudy", "rain", "fog"]),
    new Set(["sun", "cloudy", "snow", "fog"]),
  ]);
});

it.each([
  {
    what: "a vineyard's own evening",
    light: lightOf("vineyard"),
    has: { motes: 0.6, moteKind: "dust", cloudStyle: "none", sunIntensity: 3.2 },
  },
  {
    what: "a misty autumn morning",
    light: lightOf("hills"),
    has: { cloudStyle: "mist", valleyMist: expect.closeTo(0.315), leaves: 1 },
  },
  {
    what: "an evening storm",
    light: lightOf("lake", "evening", "rain"),
    has: {
      storm: 0.8,
      sunIntensity: expect.closeTo(2.15 * 0.08),
      hemiIntensity: expect.closeTo(0.7 * 1.35),
      envIntensity: expect.closeTo(1.5 * 0.95),
      exposure: expect.closeTo(1.08 * 0.96),
      sky: expect.objectContaining({ gain: expect.closeTo(0.72) }),
      lampGlow: 0.55,
      valleyMist: 0.4,
    },
  },
  { what: "rain at dusk, when lamps burn already", light: lightOf("lake", "dusk", "rain"), has: { lampGlow: 0.85 } },
  { what: "night in the Alps", light: lightOf("alpine", "night"), has: { cloudStyle: "peaks", birds: 0 } },
  { what: "noon on a lake", light: lightOf("lake", "noon"), has: { valleyMist: 0, motes: 0.55, wind: 0.3 } },
  { what: "night in the city", light: lightOf("lake", "night", "sun", true), has: { motes: 0, leaves: 0 } },
])("lights $what", ({ light, has }) => {
  expect(light).toMatchObject(has);
  expect(light.fogColor).toBe(light.sky.horizon);
});

it("leaves the table of times as it was", () => {
  const before = structuredClone(timesOfDay);
  lightOf("winter", "evening", "snow");
  expect(timesOfDay).toEqual(before);
});

it("counts what falls and flies by quality", () => {
  expect(particleCountsFor(lightOf("hills"), 2)).toEqual({
    rain: 0,
    snow: 0,
    leaves: 144,
    motes: 500,
    birds: 48,
    puffs: 56,
  });
  expect(particleCountsFor(lightOf("coast", "morning"), 2).puffs).toBe(25);
  expect(particleCountsFor(lightOf("coast", "noon", "rain"), 0)).toMatchObject({ rain: 1400, birds: 0, puffs: 0 });
});
