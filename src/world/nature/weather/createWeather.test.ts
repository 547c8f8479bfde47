import { Color, type FogExp2, type InstancedBufferGeometry, Mesh, PerspectiveCamera, Scene, ShaderChunk } from "three";
import { expect, it } from "vitest";
import { countingRenderer, held } from "../../../../tests/tools/countingRenderer";
import type { QualityLevel } from "../../quality/tiers";
import { themePresets } from "../../routes/themes";
import { SceneLight } from "../light/sceneLight";
import { createSky, themeSkies } from "../sky/createSky";
import { createWeather } from "./createWeather";
import type { WeatherOptions } from "./worldWeather";

const chunks = { ...ShaderChunk };
const renderer = countingRenderer();
const camera = new PerspectiveCamera();

/** A world's scene with the theme's own sky in it. */
function bound({ theme = themePresets.lake, ...options }: Partial<WeatherOptions>) {
  const scene = new Scene();
  const light = new SceneLight(renderer, scene, theme);
  const photo = new Mesh();
  const computed = createSky(themeSkies.lake, light.sunDir);
  const intensity = { value: 1 };
  light.showSky(photo, intensity);
  light.showSky(computed, computed.material.uniforms.uSkyScale);
  const weather = createWeather(scene, { theme, baseY: 0, quality: 2, time: "auto", weather: "auto", ...options });
  weather.bindLighting(light);
  return { scene, light, photo, intensity, computed, weather };
}

it("trims the theme's own sky, however often it is asked to", () => {
  const { scene, light, photo, intensity, computed, weather } = bound({});
  weather.bindLighting(light);
  const fog = scene.fog!.color as Color;
  expect(renderer.toneMappingExposure).toBeCloseTo(0.95);
  expect([intensity.value, computed.material.uniforms.uSkyScale.value, fog.r / light.own.fog.colour[0]]).toEqual([
    0.62,
    0.62,
    expect.closeTo(0.62),
  ]);
  expect([photo.visible, scene.environment]).toEqual([true, null]);
  weather.dispose();
  expect(ShaderChunk).toEqual(chunks);
});

it("brings its own sky and light for a chosen time, and takes everything along when it goes", () => {
  const before = held(renderer);
  const {
    scene,
    light: { sun, hemi, sunDir },
    photo,
    computed,
    weather,
  } = bound({ time: "night", weather: "rain" });
  expect([photo.visible, computed.visible, (scene.fog as FogExp2).density]).toEqual([
    false,
    false,
    expect.closeTo((0.0022 * themePresets.lake.atmosphere.fogDensity) / 0.001),
  ]);
  const { storm } = weather.lighting;
  expect(storm).toBeGreaterThanOrEqual(0.8);
  expect(sun.intensity).toBeCloseTo(0.5 * 0.08 * 1.2 * (1 - 0.6 * storm));
  expect(hemi.color.getHex()).toBe(new Color(0x4a5a80).lerp(new Color(0x6a7a96), 0.5 * storm).getHex());
  expect(sunDir.y).toBeCloseTo(Math.sin((34 * Math.PI) / 180));
  expect(scene.environment).not.toBeNull();
  renderer.render(scene, camera);
  weather.dispose();
  weather.dispose();
  weather.update(0.1, camera, 0);
  photo.geometry.dispose();
  expect(scene.getObjectByName("weather")).toBeUndefined();
  expect(held(renderer)).toEqual(before);
  expect(ShaderChunk).toEqual(chunks);
});

it("leaves the texts of a newer world alone", () => {
  const [older, newer] = [bound({}), bound({ theme: themePresets.winter })];
  const installed = { ...ShaderChunk };
  older.weather.dispose();
  expect(ShaderChunk).toEqual(installed);
  newer.weather.dispose();
  expect(ShaderChunk).toEqual(chunks);
});

it("follows the quality, up to what it was made for", () => {
  let quality: QualityLevel = 1;
  const { weather } = bound({ theme: themePresets.alpine, time: "noon", quality: () => quality });
  const counted = ([0, 2] as const).map((next) => {
    quality = next;
    weather.update(0.1, camera, 0);
    return weather.counts.puffs;
  });
  expect(counted).toEqual([16, 32]);
  weather.dispose();
});

it("lets less fall on a machine that turns out to be slow, and no more than it was made for", () => {
  let quality: QualityLevel = 2;
  const { weather } = bound({ time: "noon", weather: "rain", quality: () => quality });
  const rideOn = (seconds: number) => {
    for (let i = 0; i < 60 * seconds; i++) weather.update(1 / 60, camera, 0, 0);
  };
  const drawn = () =>
    weather.group.children.filter(({ name, visible }) => visible && /rain|splash/.test(name)).map(({ name }) => name);
  rideOn(4);
  expect(drawn()).toEqual(["weather-rain", "weather-rain", "weather-splash"]);
  quality = 0;
  rideOn(4);
  expect([drawn(), weather.counts.rain]).toEqual([["weather-rain", "weather-rain"], 1400]);
  weather.dispose();
});

it("snows as thickly after a drop in quality as on a machine that never had more", () => {
  const flakes = (from: QualityLevel, to: QualityLevel) => {
    let quality = from;
    const { weather } = bound({ theme: themePresets.winter, time: "noon", weather: "snow", quality: () => quality });
    weather.update(1 / 60, camera, 0, 0);
    quality = to;
    for (let i = 0; i < 900; i++) weather.update(1 / 60, camera, 0, 0);
    const drawn = weather.group.children
      .filter(({ name }) => name === "weather-snow")
      .map((mesh) => ((mesh as Mesh).geometry as InstancedBufferGeometry).instanceCount);
    weather.dispose();
    return drawn;
  };
  for (const level of [0, 1] as const) {
    const [own, after] = [flakes(level, level), flakes(2, level)];
    expect(after).toHaveLength(2);
    for (const [i, count] of after.entries()) {
      expect(count, `level ${level}, field ${i}`).toBeGreaterThanOrEqual(own[i]);
      expect(count / own[i]).toBeLessThan(1.1);
    }
  }
});

it("lights the land with lightning, and gives it back its own light", () => {
  const {
    light: { hemi },
    scene,
    weather,
  } = bound({ time: "night", weather: "rain" });
  const lightNow = () => [hemi.intensity, scene.environmentIntensity, ...hemi.color];
  const own = lightNow();
  const rideUntil = (isSo: () => boolean) => {
    for (let i = 0; i < 2000 && !isSo(); i++) weather.update(1 / 60, camera, 0);
    return isSo();
  };
  const isFlashing = () => hemi.intensity > own[0] + 0.3;
  expect(rideUntil(isFlashing)).toBe(true);
  expect(scene.environmentIntensity).toBeGreaterThan(own[1]);
  expect(rideUntil(() => hemi.intensity === own[0])).toBe(true);
  expect(lightNow()).toEqual(own);
  expect(rideUntil(isFlashing)).toBe(true);
  weather.dispose();
  expect(lightNow()).toEqual(own);
});
