import { type FogExp2, Mesh, Scene, Vector3 } from "three";
import { expect, it } from "vitest";
import { countingRenderer } from "../../../../tests/tools/countingRenderer";
import { type LinearColour, luminance } from "../../../core/colour";
import type { ThemePreset } from "../../records";
import { themeIds, themePresets } from "../../routes/themes";
import { lightingFor } from "../weather/lightingFor";
import type { RideConditions, TimeOfDay, Weather } from "../weather/records";
import { themeWeather } from "../weather/themeWeather";
import { atDaylight } from "./atDaylight";
import { lightOf } from "./lightOf";
import { SceneLight } from "./sceneLight";
import { photoLight, themeLight } from "./themeLight";

const times: TimeOfDay[] = ["morning", "noon", "evening", "dusk", "night"];
const weathers: Weather[] = ["sun", "cloudy", "rain", "snow", "fog"];
const photo = { horizon: [0.6, 0.8, 1.1] as LinearColour, sunDir: new Vector3(0.2, 0.9, 0.3).normalize() };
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
    state: () => structuredClone({
      sun: [...sun.color, sun.intensity, sun.shadow.intensity, ...sunDir], hemi: [...hemi.color, ...hemi.groundColor, hemi.intensity],
      environment: scene.environmentIntensity, sky: dome.visible && sky.value, fog: [...scene.fog!.color as Iterable<number>, (scene.fog as FogExp2).density],
      exposure: renderer.toneMappingExposure,
    }),
  };
}

it.each(themeIds)("lights %s the same, whatever the weather was before", (id) => {
  const theme = themePresets[id];
  const conditions: RideConditions[] = [
    { time: themeWeather[id].time, weather: "sun", replaceSky: false },
    ...times.flatMap((time) => weathers.map((weather) => ({ time, weather, replaceSky: true }))),
  ];
  const { light, state } = litScene(theme);
  for (const chosen of [...conditions, conditions[0]]) {
    const record = lightOf(light.own, lightingFor(theme.id, chosen));
    light.apply(record);
    const once = state();
    light.apply(record);
    const fresh = litScene(theme);
    fresh.light.apply(record);
    expect([state(), fresh.state()]).toEqual([once, once]);
    const { sun, hemi, environment, fog, exposure } = record;
    // Neither black nor glaring: what falls on the ground, as the screen shows it.
    const ground = exposure * (luminance(sun.colour) * sun.intensity * sun.dir.y + luminance(hemi.sky) * hemi.intensity + Math.PI * environment);
    expect(ground).toBeGreaterThan(0.3);
    expect(ground).toBeLessThan(8);
    expect(luminance(fog.colour)).toBeLessThan(1.2);
  }
});

it("keeps a theme's sun where its shadows can be seen", () => {
  const heightOf = (theme: ThemePreset, y: number) => photoLight(theme, { ...photo, sunDir: new Vector3(Math.sqrt(1 - y * y), y, 0) }).sun.dir.y;
  const degrees = (angle: number) => expect.closeTo(Math.sin(angle * Math.PI / 180));
  expect([heightOf(themePresets.lake, 0.9), heightOf(themePresets.vineyard, 0.05)]).toEqual([degrees(38), degrees(26)]);
});

it("lets a computed sky's light go with the day", () => {
  const own = themeLight(themePresets.lake);
  const night = atDaylight(own, 0);
  expect([night.sun.intensity / own.sun.intensity, night.environment / own.environment, night.sky]).toEqual([0.04, 0.08, 0.05].map((share) => expect.closeTo(share)));
  expect(atDaylight(own, 1.5)).toEqual(atDaylight(own, 1));
});
