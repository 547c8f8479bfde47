import { desaturateHex, dimHex, lerpHex } from "./hexColours";
import type { Weather, WeatherLighting } from "./records";

interface Overcast {
  zenith: number;
  horizon: number;
}
const grey: Overcast = { zenith: 0x8c97a8, horizon: 0xbfc5cc };
const snowy: Overcast = { zenith: 0xb8c0cb, horizon: 0xdfe3e8 };

const hasLowSun = ({ time }: WeatherLighting) => time === "morning" || time === "evening";

/** How each weather changes the light of a clear day. */
export const weatherRules: Readonly<Record<Exclude<Weather, "sun">, (light: WeatherLighting) => void>> = {
  cloudy(light) {
    const low = hasLowSun(light);
    const isNight = light.time === "night";
    Object.assign(light, { cloudCover: 0.74, cloudSpeed: 0.006, sunDisc: 0.25, fogDensity: 1.35 });
    scale(light, {
      sunIntensity: low ? 0.55 : 0.42,
      hemiIntensity: low ? 1.2 : isNight ? 0.85 : 1.6,
      envIntensity: low ? 0.95 : isNight ? 0.85 : 1.15,
      exposure: low ? 0.9 : 1,
      stars: 0.3,
      moon: 0.4,
      daylight: 0.9,
    });
    light.wind += 0.15;
    light.sky.glow = dimHex(light.sky.glow, low ? 0.6 : 0.35);
    cover(light, low ? 0.38 : 0.55, grey);
  },
  rain(light) {
    const { time } = light;
    const storm = time === "evening" || time === "dusk" || time === "night" ? 0.8 : 0;
    const isStormy = storm > 0 && time !== "night";
    Object.assign(light, {
      cloudCover: 0.97,
      cloudSpeed: 0.009,
      storm,
      sunDisc: 0,
      stars: 0,
      moon: 0,
      fogDensity: 2.2,
      wet: 1,
      precip: "rain",
      precipAmount: 1,
      birds: 0,
    } satisfies Partial<WeatherLighting>);
    scale(light, {
      sunIntensity: 0.08,
      hemiIntensity: isStormy ? 1.35 : 2,
      envIntensity: isStormy ? 0.95 : 1.2,
      exposure: isStormy ? 0.96 : 1.08,
      daylight: 0.75,
      leaves: 0.6,
    });
    light.wind += 0.25;
    light.lampGlow = Math.max(light.lampGlow, time === "evening" ? 0.55 : time === "morning" ? 0.25 : 0.1);
    light.sky.glow = dimHex(light.sky.glow, 0.12);
    light.sky.gain *= 0.72;
    cover(light, 0.85, grey);
  },
  snow(light) {
    Object.assign(light, {
      cloudCover: 0.93,
      cloudSpeed: 0.003,
      sunDisc: 0.1,
      stars: 0,
      fogDensity: 2.6,
      wet: 0.35,
      precip: "snow",
      precipAmount: 1,
      birds: 0,
    } satisfies Partial<WeatherLighting>);
    scale(light, { sunIntensity: 0.32, hemiIntensity: 1.9, envIntensity: 1.2, moon: 0.2, daylight: 0.8 });
    light.lampGlow = Math.max(light.lampGlow, light.time === "evening" ? 0.45 : 0.05);
    light.sky.glow = dimHex(light.sky.glow, 0.2);
    light.sky.gain *= 0.95;
    cover(light, 0.8, snowy);
  },
  fog(light) {
    Object.assign(light, { cloudCover: 0.6, cloudSpeed: 0.002, sunDisc: 0.35, fogDensity: 5.5, wet: 0.08 });
    scale(light, {
      sunIntensity: 0.45,
      hemiIntensity: 1.7,
      stars: 0.1,
      moon: 0.4,
      daylight: 0.85,
      wind: 0.3,
      birds: 0.4,
      leaves: 0.3,
    });
    light.lampGlow = Math.max(light.lampGlow, light.time === "evening" ? 0.4 : 0);
    light.sky.glow = dimHex(light.sky.glow, 0.6);
    cover(light, 0.6, grey);
  },
};

type Scalable =
  | "sunIntensity"
  | "hemiIntensity"
  | "envIntensity"
  | "exposure"
  | "stars"
  | "moon"
  | "daylight"
  | "wind"
  | "birds"
  | "leaves";

function scale(light: WeatherLighting, factors: Partial<Record<Scalable, number>>): void {
  for (const [field, factor] of Object.entries(factors) as [Scalable, number][]) light[field] *= factor;
}

/** Draws a blanket of cloud over the sky's colours. */
function cover(light: WeatherLighting, strength: number, target: Overcast): void {
  const reach = light.time === "night" ? 0.12 : light.time === "dusk" ? 0.45 : 1;
  const { sky } = light;
  sky.zenith = lerpHex(sky.zenith, dimHex(target.zenith, reach), strength);
  sky.horizon = lerpHex(desaturateHex(sky.horizon, 0.7 * strength), dimHex(target.horizon, reach), 0.7 * strength);
  light.cloudLit = lerpHex(desaturateHex(light.cloudLit, 0.6 * strength), dimHex(0xe4e8ee, reach), 0.5 * strength);
  light.cloudShade = lerpHex(desaturateHex(light.cloudShade, 0.5 * strength), dimHex(0x7d8794, reach), 0.5 * strength);
}
