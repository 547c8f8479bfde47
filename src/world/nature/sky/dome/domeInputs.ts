import { Color, type IUniform, type Texture, Vector2, Vector3 } from "three";
import { smoothStep } from "../../../../core/easing";
import { clamp } from "../../../../core/numbers";
import { earthShadow, twilightOf } from "../../air/earthShadow";
import { glowColour, horizonColour, shadeColour, sunColour, zenithColour } from "../../air/lowSun";
import { directionFromAngles } from "../../weather/directionFromAngles";
import type { WeatherLighting } from "../../weather/records";

const scaledColour = (hex: number, factor: number) => new Color(hex).multiplyScalar(factor);

/**
 * Cosines of the angles from a disc's middle to the outer and the inner edge of its soft rim. The arguments are
 * radians.
 */
export const discCosines = (radius: number, softness: number) =>
  new Vector2(Math.cos(radius + softness), Math.cos(Math.max(0, radius - softness)));

/**
 * Makes the uniforms that the sky is painted from. Later, only time, storm, flash and the camera's offsets change, and
 * for a moment the zenith: see `paintLight`.
 */
export function domeInputs(light: WeatherLighting, noise: Texture, city: boolean) {
  const { sky, sunElev, sunAzim, lightElev, lightAzim, cloudCover, weather, stars } = light;
  const isNight = light.time === "night";
  const day = clamp(light.daylight, 0, 1);
  const lightDir = directionFromAngles(lightElev, lightAzim);
  const wind = (light.windDir * Math.PI) / 180;
  const townGlow = city ? scaledColour(0xc8a48a, cloudCover > 0.85 ? 0.04 : 0.05) : scaledColour(0x8090b0, 0.012);
  return {
    uZenith: { value: new Color(...zenithColour(sky.zenith, light)) },
    uHorizon: { value: new Color(...horizonColour(sky.horizon, light)) },
    uGlow: { value: new Color(...glowColour(sky.glow, light)) },
    uGain: { value: sky.gain },
    uSunDir: { value: directionFromAngles(sunElev, sunAzim) },
    uSunCol: { value: new Color(...sunColour(light.sunColor, light)) },
    uSunDisc: { value: sunElev > -1 ? light.sunDisc : 0 },
    uSunDiscGain: { value: 7 + 33 * smoothStep(4, 26, sunElev) },
    uSunCos: { value: discCosines(0.014, 0.002) },
    uLightDir: { value: lightDir },
    uDay: { value: day },
    /** How near the sun is to the horizon, and how strong twilight is, 0 to 1. At noon and at night, both are 0. */
    uLow: { value: smoothStep(16, 2, sunElev) * smoothStep(-12, -3, sunElev) },
    uTwilight: { value: twilightOf(light) },
    uBelt: { value: scaledColour(0xc896a2, 0.4) },
    uEarthShadow: { value: earthShadow },
    uLightDome: { value: townGlow.multiplyScalar(smoothStep(0.5, 0.1, day) / Math.max(sky.gain, 0.05)) },
    uMoon: { value: light.moon },
    uMoonDir: { value: isNight ? lightDir : directionFromAngles(18, sunAzim + 160) },
    uMoonCos: { value: isNight ? discCosines(0.02, 0.0015) : discCosines(0.011, 0.0012) },
    uMoonHalo: { value: isNight ? new Vector2(1, 1) : new Vector2(0.18, 0.12) },
    uMoonLum: { value: isNight ? 1.35 : 0.75 },
    uStars: { value: stars },
    uMilky: { value: directionFromAngles(28, lightAzim + 70) },
    uMilkyK: { value: isNight ? stars : 0 },
    uCloudLit: { value: new Color(...sunColour(light.cloudLit, light)) },
    uCloudShade: { value: new Color(...shadeColour(light.cloudShade, light)) },
    uCover: { value: cloudCover },
    uCloudScale: { value: 0.42 },
    uCirrus: { value: stars > 0.5 || weather === "fog" || cloudCover >= 0.85 ? 0 : cloudCover < 0.5 ? 0.55 : 0.35 },
    /** 0 for single clouds, 1 for a closed deck with dark banks. */
    uDrama: { value: weather === "fog" ? 0.5 : smoothStep(0.85, 0.97, cloudCover) },
    uStorm: { value: light.storm },
    uFlash: { value: 0 },
    uVeil: { value: weather === "fog" ? 0.62 : 0 },
    uWind: { value: new Vector2(Math.sin(wind), Math.cos(wind)).multiplyScalar(light.cloudSpeed) },
    uNoise: { value: noise },
    uTime: { value: 0 },
    uCamL: { value: new Vector2() },
    uCamH: { value: new Vector2() },
  } satisfies Record<string, IUniform>;
}

export type DomeInputs = ReturnType<typeof domeInputs>;

const glslTypes: [type: string, is: (value: unknown) => boolean][] = [
  ["float", (value) => typeof value === "number"],
  ["vec2", (value) => value instanceof Vector2],
  ["vec3", (value) => value instanceof Vector3 || value instanceof Color],
  ["sampler2D", () => true],
];

/** Returns the shader's declarations of these uniforms. */
export function declareInputs(inputs: DomeInputs): string {
  return Object.entries(inputs)
    .map(([name, { value }]) => `uniform ${glslTypes.find(([, is]) => is(value))![0]} ${name};`)
    .join("\n");
}
