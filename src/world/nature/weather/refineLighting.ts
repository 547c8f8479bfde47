import type { ThemeId } from "../../records";
import { lerpHex } from "./hexColours";
import type { TimeOfDay, Weather, WeatherLighting } from "./records";
import { themeWeather } from "./themeWeather";

const mistOfTime: Record<TimeOfDay, number> = { morning: 0.7, dusk: 0.45, night: 0.35, evening: 0.2, noon: 0 };
const leastMist: Record<Weather, number> = { fog: 1, rain: 0.4, snow: 0.3, sun: 0, cloudy: 0 };
const shadows: Record<Weather, number> = { sun: 1, cloudy: 0.55, fog: 0.45, snow: 0.4, rain: 0.3 };

/** Adds mist, shadows and the tint that a landscape gives its light. */
export function refineLighting(light: WeatherLighting, { theme, city }: { theme: ThemeId; city: boolean }): void {
  const { time, weather } = light;
  const falls = weather === "rain" || weather === "snow";
  const mist = themeWeather[theme].valleyMist * mistOfTime[time] * (city ? 0.4 : 1) * (falls ? 0.6 : 1);
  light.valleyMist = Math.min(1, Math.max(mist, leastMist[weather]));
  light.shadowStrength = weather === "sun" && time === "night" ? 0.85 : shadows[weather];
  if (weather === "fog") light.sunIntensity *= 0.6;
  if (city && time === "morning") {
    light.hemiIntensity *= 2;
    light.envIntensity *= 1.4;
    light.exposure *= 1.08;
    light.hemiSky = lerpHex(light.hemiSky, 0xe8dccc, 0.35);
  }
  themeTints[theme]?.(light);
}

const themeTints: Partial<Record<ThemeId, (light: WeatherLighting) => void>> = {
  winter(light) {
    if (light.time === "night") light.hemiIntensity *= 0.85;
    light.hemiSky = lerpHex(light.hemiSky, 0xb8d0f4, 0.45);
    light.hemiGround = lerpHex(light.hemiGround, 0xc8d2de, 0.35);
  },
  canyon(light) {
    const isNight = light.time === "night";
    light.hemiGround = lerpHex(light.hemiGround, isNight ? 0x4a3a34 : 0xb0683e, light.time === "dusk" ? 0.2 : 0.5);
    if (isNight) light.hemiIntensity *= 1.3;
  },
  vineyard(light) {
    if (light.time !== "night") light.sunColor = lerpHex(light.sunColor, 0xffc27a, light.time === "noon" ? 0.15 : 0.25);
  },
  coast(light) {
    light.hemiSky = lerpHex(light.hemiSky, 0xc4e0ff, 0.3);
  },
};
