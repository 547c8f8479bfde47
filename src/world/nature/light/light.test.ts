import { type FogExp2, Mesh, Scene, Vector3 } from "three";
import { expect, it } from "vitest";
import { countingRenderer } from "../../../../tests/tools/countingRenderer";
import type { LinearColour } from "../../../core/colour";
import { worldTimes, worldWeathers } from "../../../core/settings";
import type { ThemePreset } from "../../records";
import { themeIds, themePresets } from "../../routes/themes";
import { chooseConditions } from "../weather/conditions";
import { lightingFor } from "../weather/lightingFor";
import { atDaylight } from "./atDaylight";
import { betweenHouses } from "./betweenHouses";
import { groundGlow } from "./groundGlow";
import { lightOf } from "./lightOf";
import { SceneLight } from "./sceneLight";
import { photoLight, themeLight } from "./themeLight";
import { underClearSky } from "./underClearSky";

const choices = worldTimes
  .flatMap((time) => worldWeathers.map((weather) => [time, weather] as const))
  .filter((choice) => !choice.includes("random"));
const photo = { horizon: [0.5, 0.5, 0.5] as LinearColour, sunDir: new Vector3(0.2, 0.9, 0.3).normalize() };
const renderer = countingRenderer();

/** A scene's light, with all that it holds. */
function litScene(theme: ThemePreset) {
  const scene = new Scene();
  const light = new SceneLight(renderer, scene, theme);
  light.useOwn(photoLight(theme, photo));
  const sky = { value: 0.8 };
  const dome = new Mesh();
  light.showSky(dome, sky);
  const { sun, hemi, sunDir } = light;
  return {
    light,
    state: () => ({
      sun: [...sun.color, sun.intensity, sun.shadow.intensity, ...sunDir],
      hemi: [...hemi.color, ...hemi.groundColor, hemi.intensity],
      environment: scene.environmentIntensity,
      sky: dome.visible && sky.value,
      fog: [...(scene.fog!.color as Iterable<number>), (scene.fog as FogExp2).density],
      exposure: renderer.toneMappingExposure,
    }),
  };
}

it.each(themeIds)("lights %s the same, whatever the weather was before", (id) => {
  const theme = themePresets[id];
  const { light, state } = litScene(theme);
  for (const [time, weather] of [...choices, choices[0]]) {
    const record = lightOf(light.own, lightingFor(id, chooseConditions(id, time, weather)));
    light.apply(record);
    const once = state();
    light.apply(record);
    const fresh = litScene(theme);
    fresh.light.apply(record);
    expect([state(), fresh.state()]).toEqual([once, once]);
  }
});

it.each([
  {
    what: "its own sky, trimmed",
    id: "lake",
    time: "auto",
    weather: "auto",
    has: { sun: 2.64, hemi: 0, environment: 0.44, sky: 0.62, density: 0.0011, exposure: 0.95 },
  },
  {
    what: "its own evening sky",
    id: "vineyard",
    time: "auto",
    weather: "auto",
    has: { sun: 3.36, hemi: 0, environment: 0.44, sky: 1, density: 0.001, exposure: 1.2 },
  },
  {
    what: "red rock in the sun",
    id: "canyon",
    time: "noon",
    weather: "sun",
    has: { sun: 2.88, hemi: 0.2, environment: 0.484, sky: 0, density: 0.0006, exposure: 1 },
  },
  {
    what: "an evening storm",
    id: "lake",
    time: "evening",
    weather: "rain",
    has: { sun: 0.1073, hemi: 2.0639, environment: 0.2508, sky: 0, density: 0.00242, exposure: 0.9207 },
  },
  {
    what: "a storm at night",
    id: "alpine",
    time: "night",
    weather: "rain",
    has: { sun: 0.025, hemi: 2.94, environment: 0.359, sky: 0, density: 0.00165, exposure: 1.6783 },
  },
] as const)("gives the $id world $what", ({ id, time, weather, has }) => {
  const lighting = lightingFor(id, chooseConditions(id, time, weather));
  const { sun, hemi, environment, sky, fog, exposure } = lightOf(photoLight(themePresets[id], photo), lighting);
  const given = { sun: sun.intensity, hemi: hemi.intensity, environment, sky, density: fog.density, exposure };
  expect(given).toEqual(
    Object.fromEntries(Object.entries(has).map(([name, value]) => [name, expect.closeTo(value, 4)])),
  );
});

it("lets land throw light back by day, and hardly any at night or in a storm", () => {
  const own = photoLight(themePresets.canyon, photo);
  const glowIn = (time: "noon" | "evening" | "night", weather: "sun" | "rain") => {
    const record = lightOf(own, lightingFor("canyon", chooseConditions("canyon", time, weather)));
    return groundGlow(own, record).map((part) => part * record.environment);
  };
  const [red, , blue] = glowIn("noon", "sun");
  expect(red).toBeGreaterThan(4 * blue);
  for (const [time, weather] of [
    ["evening", "rain"],
    ["night", "sun"],
    ["night", "rain"],
  ] as const)
    expect(glowIn(time, weather)[0]).toBeLessThan(0.2 * red);
});

it.each(["noon", "evening", "auto"] as const)(
  "lights a city's shade warmer and more than a landscape's at %s, and the sun no less",
  (time) => {
    const open = lightOf(
      photoLight(themePresets.lake, photo),
      lightingFor("lake", chooseConditions("lake", time, "auto")),
    );
    const street = betweenHouses(open);
    const skylight = ({ hemi }: typeof open) => hemi.sky.map((part) => part * hemi.intensity);
    const [red, , blue] = skylight(street).map((part, i) => part - skylight(open)[i]);
    expect(blue).toBeGreaterThan(0.1);
    expect(red).toBeGreaterThan(blue);
    expect({ ...street, hemi: 0 }).toEqual({ ...open, hemi: 0 });
  },
);

it.each([
  { time: "evening", weather: "sun", isStronger: true, heightDeg: 17 },
  { time: "dusk", weather: "sun", isStronger: true, heightDeg: 13 },
  { time: "night", weather: "sun", isStronger: true, heightDeg: 34 },
  { time: "evening", weather: "cloudy", isStronger: false, heightDeg: 11 },
  { time: "noon", weather: "sun", isStronger: false, heightDeg: 40 },
] as const)("tells light from shade at $time in $weather", ({ time, weather, isStronger, heightDeg }) => {
  const lighting = lightingFor("alpine", chooseConditions("alpine", time, weather));
  const even = lightOf(photoLight(themePresets.alpine, photo), lighting);
  const { sun, hemi, environment } = underClearSky(even, lighting);
  expect([
    sun.intensity > even.sun.intensity,
    hemi.intensity < even.hemi.intensity,
    environment < even.environment,
  ]).toEqual([isStronger, isStronger, isStronger]);
  expect(new Vector3().copy(sun.dir).length()).toBeCloseTo(1);
  expect((Math.asin(sun.dir.y) * 180) / Math.PI).toBeCloseTo(heightDeg);
});

it("keeps a theme's sun where its shadows can be seen", () => {
  const heightOf = (theme: ThemePreset, y: number) =>
    photoLight(theme, { ...photo, sunDir: new Vector3(Math.sqrt(1 - y * y), y, 0) }).sun.dir.y;
  const degrees = (angle: number) => expect.closeTo(Math.sin((angle * Math.PI) / 180));
  expect([heightOf(themePresets.lake, 0.9), heightOf(themePresets.vineyard, 0.05)]).toEqual([degrees(38), degrees(26)]);
});

it("lets a computed sky's light go with the day", () => {
  const own = themeLight(themePresets.lake);
  const night = atDaylight(own, 0);
  expect([night.sun.intensity / own.sun.intensity, night.environment / own.environment, night.sky]).toEqual(
    [0.04, 0.08, 0.05].map((share) => expect.closeTo(share)),
  );
  expect(atDaylight(own, 1.5)).toEqual(atDaylight(own, 1));
});
