import { Color, type ShaderMaterial, Texture, Vector2, Vector3 } from "three";
import { afterAll, expect, it } from "vitest";
import { ShaderCheck } from "../../../../tests/tools/shaderCheck";
import { chooseConditions } from "../weather/conditions";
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
  const puffs = (["peaks", "seafog", "mist"] as const).map((style) => new CloudPuffs({
    style, baseY: 0, peaks: [500, 1400], lit: new Color(), shade: new Color(), haze: new Color(), lightDir: new Vector3(0, 1, 0), wind: new Vector2(),
  }, 4, noise, 1).mesh);
  expect(check.faults(() => [...domes, ...puffs])).toEqual([]);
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
