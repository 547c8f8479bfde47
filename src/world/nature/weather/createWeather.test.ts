import { Color, DirectionalLight, FogExp2, HemisphereLight, Mesh, PerspectiveCamera, Scene, ShaderChunk, ShaderMaterial, Vector3 } from "three";
import { afterEach, expect, it } from "vitest";
import { countingRenderer, held } from "../../../../tests/tools/countingRenderer";
import type { QualityLevel } from "../../quality/tiers";
import { themePresets } from "../../routes/themes";
import { restoreFogChunks } from "../air/fogChunks";
import { restoreToneMapping } from "../air/toneMapping";
import { createSky, themeSkies } from "../sky/createSky";
import { createWeather } from "./createWeather";
import type { WeatherOptions } from "./worldWeather";

const chunks = { ...ShaderChunk };
const renderer = countingRenderer();
const camera = new PerspectiveCamera();

afterEach(() => {
  restoreFogChunks();
  restoreToneMapping();
});

/** A world's scene with the theme's own sky in it. */
function bound(options: Partial<WeatherOptions>) {
  const scene = new Scene();
  scene.fog = new FogExp2(0xFFFFFF, 0.001);
  const photo = new Mesh(undefined, new ShaderMaterial({ uniforms: { uScale: { value: 2 } } }));
  photo.name = "sky-dome";
  const computed = createSky(themeSkies.lake, new Vector3(0, 1, 0));
  scene.add(photo, computed);
  const lights = { sun: new DirectionalLight(), hemi: new HemisphereLight(0, 0, 0), sunDir: new Vector3(0, 1, 0) };
  const weather = createWeather(scene, { theme: themePresets.lake, baseY: 0, quality: 2, time: "auto", weather: "auto", ...options });
  weather.bindLighting({ renderer, ...lights, exposure: 1 });
  return { scene, fog: scene.fog as FogExp2, photo, computed, weather, ...lights };
}

it("trims the theme's own sky once", () => {
  const { scene, fog, photo, computed, weather } = bound({ time: "auto", weather: "auto" });
  expect(renderer.toneMappingExposure).toBe(0.95);
  expect([photo.material.uniforms.uScale.value, computed.material.uniforms.uSkyScale.value, fog.color.r]).toEqual([1.24, 0.62, expect.closeTo(0.62)]);
  expect([photo.visible, scene.backgroundIntensity, scene.environment]).toEqual([true, 1, null]);
  weather.dispose();
});

it("brings its own sky and light for a chosen time, and takes everything along when it goes", () => {
  const before = held(renderer);
  const { scene, fog, photo, computed, weather, sun, hemi, sunDir } = bound({ time: "night", weather: "rain" });
  expect([photo.visible, computed.visible, fog.density]).toEqual([false, false, expect.closeTo(0.0022)]);
  expect(sun.intensity).toBeCloseTo(0.5 * 0.08 * 1.2 * (1 - 0.6 * 0.8));
  expect(hemi.color.equals(new Color(0x4A5A80).lerp(new Color(0x6A7A96), 0.4))).toBe(true);
  expect(sunDir.y).toBeCloseTo(Math.sin(34 * Math.PI / 180));
  expect(scene.environment).not.toBeNull();
  renderer.render(scene, camera);
  weather.dispose();
  weather.dispose();
  weather.update(0.1, camera, 0);
  photo.material.dispose();
  photo.geometry.dispose();
  restoreFogChunks();
  restoreToneMapping();
  expect(scene.getObjectByName("weather")).toBeUndefined();
  expect(held(renderer)).toEqual(before);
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
