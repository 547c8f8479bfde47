import type { ThemeId } from "../../records";
import type { TimeOfDay, Weather, WeatherLighting } from "../weather/records";
import type { HazeDepth } from "./hazeDepth";

/** What distance does to a world's colours. */
export interface AtmosphereSettings {
  /** Allows aerial perspective and mist, which cost more. */
  rich: boolean;
  /** Thickness of the mist on the valley floor, 0 to 1. */
  valleyMist: number;
  /** Strength of aerial perspective. */
  aerial: number;
  /** Extra warmth of the haze towards a low sun. */
  sunHaze: number;
  shaftGain: number;
  shaftReach: number;
  /** Share of the sun's shafts that stays over open sky. */
  shaftSky: number;
  shaftTint: readonly [red: number, green: number, blue: number];
  /** Factor that thickens the haze before the mountains, 1 or more. */
  hazeBoost: number;
  /** Factor on the colour of haze opposite a sun that is setting. */
  shadowTint?: readonly [red: number, green: number, blue: number];
  depth?: HazeDepth;
  /** Whether haze thickens evenly with distance. Otherwise it spares what is near. */
  isEven: boolean;
  /**
   * Metres after which falling rain or snow hides two thirds of the land, however clear the air is between the drops.
   */
  curtainM?: number;
}

const clearAir: Readonly<AtmosphereSettings> = {
  rich: false,
  valleyMist: 0,
  aerial: 0,
  sunHaze: 0,
  shaftGain: 1,
  shaftReach: 1,
  shaftSky: 1,
  shaftTint: [1, 1, 1],
  hazeBoost: 1,
  isEven: false,
};
let current = clearAir;

/** Atmosphere of the world on show. Fog and mountains read it when they are made, the sun's shafts all the time. */
export const currentAtmosphere = (): Readonly<AtmosphereSettings> => current;
export const setAtmosphere = (settings: AtmosphereSettings): void => {
  current = structuredClone(settings);
};
export const resetAtmosphere = (): void => {
  current = clearAir;
};

const aerialOfWeather: Record<Weather, number> = { sun: 1, cloudy: 0.7, rain: 0.35, snow: 0.35, fog: 0.3 };
const aerialOfTheme: Partial<Record<ThemeId, number>> = { coast: 1, winter: 0.85, canyon: 0.7 };
const hazeOfWeather: Record<Weather, number> = { sun: 1, cloudy: 0.5, fog: 0.5, rain: 0.15, snow: 0.15 };

const curtainOfWeather: Partial<Record<Weather, number>> = { rain: 900, snow: 450 };

interface TimeAir {
  aerial: number;
  sunHaze: number;
  gain: number;
  reach: number;
  sky: number;
  tint: AtmosphereSettings["shaftTint"];
}
const airOfTime: Record<TimeOfDay, TimeAir> = {
  morning: { aerial: 1, sunHaze: 0.32, gain: 0.75, reach: 0.95, sky: 0.15, tint: [1.05, 0.97, 0.86] },
  noon: { aerial: 1, sunHaze: 0.2, gain: 0.7, reach: 0.8, sky: 0.3, tint: [1, 1, 1] },
  evening: { aerial: 0.7, sunHaze: 0.7, gain: 1.6, reach: 1.4, sky: 0.45, tint: [1.08, 0.94, 0.78] },
  dusk: { aerial: 0.45, sunHaze: 0.4, gain: 1, reach: 1, sky: 0.5, tint: [1, 1, 1] },
  night: { aerial: 0.15, sunHaze: 0, gain: 1, reach: 1, sky: 0.5, tint: [1, 1, 1] },
};

type AirLight = Pick<WeatherLighting, "time" | "weather" | "replaceSky" | "valleyMist" | "fogDensity">;

export function atmosphereFor(
  { time, weather, replaceSky, valleyMist, fogDensity }: AirLight,
  theme: ThemeId,
  rich: boolean,
): AtmosphereSettings {
  const air = airOfTime[time];
  return {
    rich,
    valleyMist,
    aerial: aerialOfWeather[weather] * (aerialOfTheme[theme] ?? 0.9) * air.aerial,
    sunHaze: air.sunHaze * hazeOfWeather[weather] * (replaceSky ? 1 : 0.5),
    shaftGain: air.gain * (weather === "fog" ? 1.3 : 1),
    shaftReach: air.reach,
    shaftSky: air.sky,
    shaftTint: air.tint,
    hazeBoost: Math.max(1, fogDensity ** 1.6),
    isEven: weather === "fog",
    curtainM: curtainOfWeather[weather],
  };
}
