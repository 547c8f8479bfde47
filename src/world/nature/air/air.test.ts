import { Color, ShaderChunk, ShaderMaterial, Vector3 } from "three";
import { afterEach, expect, it, vi } from "vitest";
import { linearColour, luminance } from "../../../core/colour";
import { themePresets } from "../../routes/themes";
import { chooseConditions } from "../weather/conditions";
import { lightingFor } from "../weather/lightingFor";
import { atmosphereFor, currentAtmosphere, setAtmosphere } from "./atmosphere";
import { colorGradeFor } from "./colorGrade";
import { earthShadow, hazeInShadow } from "./earthShadow";
import { addFiniteGuard } from "./finiteGuard";
import { installFogChunks, restoreFogChunks } from "./fogChunks";
import { hazeOverLand } from "./hazeDepth";
import { hazeTintChunk } from "./hazeTint";
import { horizonColour, shadeColour, sunColour } from "./lowSun";
import { installToneMapping, restoreToneMapping } from "./toneMapping";

afterEach(() => {
  restoreFogChunks();
  restoreToneMapping();
  vi.restoreAllMocks();
});

const original = { ...ShaderChunk };
const fog = { baseY: 10, falloff: 110, edgeStart: 665, edgeEnd: 910, sunDir: new Vector3(0, 0.3, 1) };

it("installs its texts once, with the newest options, and leaves none behind", () => {
  installFogChunks(fog);
  installToneMapping(colorGradeFor("lake"));
  const alone = { ...ShaderChunk };
  installFogChunks({ ...fog, baseY: 99 });
  installToneMapping(colorGradeFor("winter"));
  expect(ShaderChunk).not.toEqual(alone);
  installFogChunks(fog);
  installToneMapping(colorGradeFor("lake"));
  expect(ShaderChunk).toEqual(alone);
  restoreFogChunks();
  restoreToneMapping();
  expect(ShaderChunk).toEqual(original);
});

it("takes the air of the moment, and clears it in the end", () => {
  installFogChunks(fog);
  const clear = ShaderChunk.fog_fragment;
  const noon = lightingFor("lake", chooseConditions("lake", "noon", "sun"));
  setAtmosphere(atmosphereFor(noon, "lake", true));
  expect(currentAtmosphere()).toMatchObject({
    rich: true,
    aerial: 0.9,
    sunHaze: 0.2,
    shaftGain: 0.7,
    shaftReach: 0.8,
    shaftSky: 0.3,
    hazeBoost: 1,
  });
  installFogChunks(fog);
  expect(ShaderChunk.fog_fragment).not.toBe(clear);
  setAtmosphere({ ...currentAtmosphere(), aerial: 0, valleyMist: 0 });
  installFogChunks(fog);
  expect(ShaderChunk.fog_fragment).toBe(clear);
  restoreFogChunks();
  expect(currentAtmosphere().rich).toBe(false);
});

it("lays haze opposite the sunset into the same shadow as the sky there", () => {
  const lightAt = (time: "noon" | "dusk") => lightingFor("lake", chooseConditions("lake", time, "sun"));
  const dusk = lightAt("dusk");
  const horizon = new Color(...sunColour(dusk.sky.horizon, dusk));
  const inSky = horizon.clone().lerp(earthShadow, 0.8);
  expect(hazeInShadow(dusk)).toEqual(
    [inSky.r / horizon.r, inSky.g / horizon.g, inSky.b / horizon.b].map((factor) => expect.closeTo(factor, 5)),
  );
  expect(hazeInShadow(lightAt("noon"))).toBeUndefined();
});

it("lets grey stay grey below a low sun: gold in the light, cool in the shade, and no brighter than before", () => {
  const lightAt = (time: "noon" | "evening" | "night") => lightingFor("lake", chooseConditions("lake", time, "sun"));
  const [noon, evening, night] = [lightAt("noon"), lightAt("evening"), lightAt("night")];
  const sun = sunColour(evening.sunColor, evening);
  const [red, green, blue] = sun;
  expect([red > green, green > blue, green / red > 0.5]).toEqual([true, true, true]);
  expect(luminance(sun)).toBeCloseTo(luminance(linearColour(evening.sunColor)), 2);
  const shade = shadeColour(evening.hemiSky, evening);
  expect(shade[2]).toBeGreaterThan(1.2 * shade[0]);
  for (const light of [noon, night])
    expect([sunColour(light.sunColor, light), shadeColour(light.hemiSky, light)]).toEqual(
      [light.sunColor, light.hemiSky].map(linearColour),
    );
});

it("leaves no brown band between land and clouds when it snows at dusk", () => {
  const horizonOf = (time: "evening" | "dusk", weather: "snow" | "sun") => {
    const light = lightingFor("winter", chooseConditions("winter", time, weather));
    return { shown: horizonColour(light.sky.horizon, light), ofSun: sunColour(light.sky.horizon, light) };
  };
  const [red, , blue] = horizonOf("dusk", "snow").shown;
  expect(blue).toBeGreaterThan(1.05 * red);
  for (const { shown, ofSun } of [horizonOf("dusk", "sun"), horizonOf("evening", "snow")]) expect(shown).toEqual(ofSun);
});

it("lets land end in the colour of land: green, or white with snow, and in fog like the fog", () => {
  const { lake, winter } = themePresets;
  const [red, green, blue] = hazeOverLand(lake, 1);
  expect(green).toBeGreaterThan(Math.max(red, blue));
  expect(green).toBeLessThan(0.7);
  expect(Math.min(...hazeOverLand(winter, 1))).toBeGreaterThan(0.9);
  expect(Math.min(...hazeOverLand(lake, 15))).toBeGreaterThan(0.95);
});

it("grades a winter night", () => {
  const { saturation, lift, liftTint } = colorGradeFor("winter", {
    time: "night",
    weather: "sun",
    replaceSky: true,
    storm: 0,
  });
  expect({ saturation, lift, liftTint }).toEqual({ saturation: 0.75, lift: 0.1, liftTint: [0.6, 0.8, 1.3] });
  expect(colorGradeFor("lake")).toEqual({ saturation: 1.1, vibrance: 0.16, contrast: 0.42, warmth: 0.03, lift: 0.1 });
});

it("tints no haze without a sun, and guards only lines that are there", () => {
  expect([hazeTintChunk(), hazeTintChunk("uSun", 0)].every((text) => text.includes("return vec3( 1.0 )"))).toBe(true);
  const material = new ShaderMaterial({ fragmentShader: "void main() { vec4 c = vec4(1.0); }" });
  expect([addFiniteGuard(material, "vec4 c = vec4(1.0);", "c"), addFiniteGuard(material, "vec4 d;", "d")]).toEqual([
    true,
    false,
  ]);
});
