import type { ThemeId } from "../../records";
import { dimHex, lerpHex } from "./hexColours";
import type { RideConditions, WeatherLighting } from "./records";
import { refineLighting } from "./refineLighting";
import { themeWeather } from "./themeWeather";
import { timesOfDay } from "./timesOfDay";
import { weatherRules } from "./weatherRules";

/**
 * Works out a world's lighting in a new record: first the time of day, then the theme, then the weather over both, and
 * at last mist, shadows and the theme's tint.
 */
export function lightingFor(theme: ThemeId, conditions: RideConditions, { city = false } = {}): WeatherLighting {
  const day = timesOfDay[conditions.time];
  const { cloudCover, wind, leaves } = themeWeather[theme];
  const isDark = conditions.time === "dusk" || conditions.time === "night";
  const light: WeatherLighting = {
    ...day,
    sky: { ...day.sky },
    ...conditions,
    fogColor: 0,
    fogDensity: 1,
    valleyMist: 0,
    shadowStrength: 1,
    cloudCover,
    cloudSpeed: 0.004,
    cloudStyle: "none",
    wet: 0,
    wind,
    windDir: 35,
    precip: "none",
    precipAmount: 0,
    storm: 0,
    birds: isDark ? 0 : 1,
    leaves: city ? 0 : leaves,
    motes: 0,
    moteKind: "pollen",
  };
  if (theme === "winter") {
    light.sky.zenith = lerpHex(light.sky.zenith, dimHex(0xb8c0cb, isDark ? 0.35 : 1), 0.35);
    light.sunElev = Math.min(light.sunElev, 22);
    light.lightElev = Math.min(light.lightElev, 22);
  }
  if (light.time === "evening" && light.weather !== "sun") calmSunset(light);
  if (light.weather === "sun") addMotes(light, theme, city, isDark);
  else weatherRules[light.weather](light);
  light.wind = Math.min(light.wind, 1);
  refineLighting(light, { theme, city });
  light.fogColor = light.sky.horizon;
  light.cloudStyle = cloudStyleOf(light, theme);
  return light;
}

/** Takes the glow out of an evening without a clear sky. */
function calmSunset(light: WeatherLighting): void {
  light.sunIntensity *= 2.15 / 3.2;
  light.hemiIntensity *= 0.7 / 0.8;
  light.envIntensity *= 1.5 / 1.4;
  light.exposure *= 1.08 / 1.25;
  light.sky.gain /= 0.82;
}

function addMotes(light: WeatherLighting, theme: ThemeId, city: boolean, isDark: boolean): void {
  if (isDark) {
    if (light.time !== "night" || city || !["lake", "farmland", "hills"].includes(theme)) return;
    Object.assign(light, { motes: 0.8, moteKind: "fireflies" } satisfies Partial<WeatherLighting>);
    return;
  }
  const own: Partial<Record<ThemeId, number>> = { canyon: 1, vineyard: 0.6, winter: 0 };
  light.motes = own[theme] ?? (light.time === "noon" ? 0.55 : 1);
  if (theme === "canyon" || theme === "vineyard") light.moteKind = "dust";
}

function cloudStyleOf({ time, weather }: WeatherLighting, theme: ThemeId): WeatherLighting["cloudStyle"] {
  if (weather === "rain" || weather === "snow") return "none";
  if (theme === "alpine") return "peaks";
  if (theme === "coast") return time !== "noon" || weather === "fog" ? "seafog" : "none";
  const hasMist = theme === "lake" || theme === "hills" || theme === "farmland";
  return hasMist && (time === "morning" || weather === "fog") ? "mist" : "none";
}

export function isMorningSeaFog({ cloudStyle, time, weather }: WeatherLighting): boolean {
  return cloudStyle === "seafog" && time === "morning" && weather === "sun";
}
