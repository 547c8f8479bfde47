import type { WorldTime, WorldWeather } from "../../../core/settings";

export type TimeOfDay = Exclude<WorldTime, "auto" | "random">;
export type Weather = Exclude<WorldWeather, "auto" | "random">;

export interface RideConditions {
  time: TimeOfDay;
  weather: Weather;
  /** Whether the rider chose time or weather, so that the theme's own sky gives way. */
  replaceSky: boolean;
}

/** What is fixed for a time of day. Colours are 0xRRGGBB, angles degrees, shares 0 to 1. */
export interface DayLight {
  /** Place of the sun's disc in the sky. */
  sunElev: number;
  sunAzim: number;
  /** Place that the light comes from: the sun by day, the moon at night. */
  lightElev: number;
  lightAzim: number;
  sunColor: number;
  sunIntensity: number;
  hemiSky: number;
  hemiGround: number;
  hemiIntensity: number;
  envIntensity: number;
  /** Factor on the theme's exposure. */
  exposure: number;
  sky: { zenith: number; horizon: number; glow: number; gain: number };
  cloudLit: number;
  cloudShade: number;
  stars: number;
  moon: number;
  sunDisc: number;
  lampGlow: number;
  daylight: number;
}

/**
 * Everything that one world's light and weather come from. Read values when they are needed and keep no copy: `storm`
 * may rise.
 */
export interface WeatherLighting extends DayLight, RideConditions {
  fogColor: number;
  /** Factor on the theme's density of fog. */
  fogDensity: number;
  valleyMist: number;
  shadowStrength: number;
  cloudCover: number;
  cloudSpeed: number;
  cloudStyle: "none" | CloudStyle;
  wet: number;
  wind: number;
  /** Degrees; the wind blows towards (sin, cos) in x and z. */
  windDir: number;
  precip: "none" | "rain" | "snow";
  precipAmount: number;
  storm: number;
  birds: number;
  leaves: number;
  motes: number;
  moteKind: "pollen" | "dust" | "fireflies";
}

/** Clouds that stand in the world: heaps on the highest peaks, banks over the sea, or low mist. */
export type CloudStyle = "peaks" | "seafog" | "mist";

export interface ParticleCounts {
  rain: number;
  snow: number;
  leaves: number;
  motes: number;
  birds: number;
  puffs: number;
}
