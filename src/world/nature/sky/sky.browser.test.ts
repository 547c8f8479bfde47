import {
  Color,
  FloatType,
  PerspectiveCamera,
  type ShaderMaterial,
  Texture,
  Vector2,
  Vector3,
  WebGLRenderer,
  WebGLRenderTarget,
} from "three";
import { afterAll, expect, it } from "vitest";
import { ShaderCheck } from "../../../../tests/tools/shaderCheck";
import { chooseConditions } from "../weather/conditions";
import { directionFromAngles } from "../weather/directionFromAngles";
import { lightingFor } from "../weather/lightingFor";
import { WeatherSkyDome } from "./dome/weatherSkyDome";
import { CloudPuffs } from "./puffs/cloudPuffs";
import { loadSkyPhoto, skyHorizonLuminance, type SkyPhotoDome, skyPhotoUrl } from "./skyPhoto";

const check = new ShaderCheck();
afterAll(() => check.dispose());

it("compiles its skies and clouds at every quality", () => {
  const noise = new Texture();
  const light = lightingFor("lake", chooseConditions("lake", "night", "cloudy"));
  const domes = ([0, 1, 2] as const).map((quality) => new WeatherSkyDome(light, noise, quality).mesh);
  const puffs = (["peaks", "seafog", "mist"] as const).map(
    (style) =>
      new CloudPuffs(
        {
          style,
          baseY: 0,
          peaks: [500, 1400],
          lit: new Color(),
          shade: new Color(),
          haze: new Color(),
          lightDir: new Vector3(0, 1, 0),
          wind: new Vector2(),
        },
        4,
        noise,
        1,
      ).mesh,
  );
  expect(check.faults(() => [...domes, ...puffs])).toEqual([]);
});

it("lets no star shine in front of the moon", () => {
  const renderer = new WebGLRenderer();
  const target = new WebGLRenderTarget(64, 64, { type: FloatType });
  const noise = new Texture();
  const light = { ...lightingFor("lake", chooseConditions("lake", "night", "sun")), cloudCover: 0 };
  // So narrow that all of the picture lies on the moon's disc.
  const camera = new PerspectiveCamera(1.5, 1, 1, 10_000);
  camera.lookAt(directionFromAngles(light.lightElev, light.lightAzim));
  const [starry, starless] = [1, 0].map((stars) => {
    const dome = new WeatherSkyDome({ ...light, stars }, noise, 0);
    renderer.setRenderTarget(target);
    renderer.render(dome.mesh, camera);
    dome.dispose();
    const pixels = new Float32Array(4 * 64 * 64);
    renderer.readRenderTargetPixels(target, 0, 0, 64, 64, pixels);
    return pixels;
  });
  expect(Math.min(...starless)).toBeGreaterThan(0.5);
  expect(Math.max(...starry.map((value, i) => Math.abs(value - starless[i])))).toBeLessThan(0.001);
  for (const thing of [target, noise, renderer]) thing.dispose();
  renderer.forceContextLoss();
});

it("shows the photo that belongs to a theme's light, if there is one", async () => {
  const hdri = "kloofendal_48d_partly_cloudy_puresky_1k.hdr";
  expect(skyPhotoUrl(hdri, true)).toMatch(/\/assets\/world\/sky\/kloofendal_48d_partly_cloudy_puresky_4k\.jpg$/);
  const [dome, same] = await Promise.all([loadSkyPhoto(hdri, false, 1), loadSkyPhoto(hdri, false, 1)]);
  const photoOf = ({ mesh }: SkyPhotoDome) => (mesh.material as ShaderMaterial).uniforms.tSky.value.image as unknown;
  expect(photoOf(dome!)).toBe(photoOf(same!));
  expect(check.faults(() => [dome!.mesh])).toEqual([]);
  dome!.dispose();
  same!.dispose();
  expect(await loadSkyPhoto("missing_1k.hdr", false, 1)).toBeUndefined();
});

it("takes no sky for darker than it can brighten", () => {
  const black = Object.assign(document.createElement("canvas"), { width: 64, height: 17 });
  expect(skyHorizonLuminance(black)).toBe(0.02);
});
