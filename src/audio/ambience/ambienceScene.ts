import { smoothStep, smoothUnit } from "../../core/easing";
import { clamp, finiteOr } from "../../core/numbers";
import type { TimeOfDay, Weather } from "../../world/nature/weather/records";
import type { ThemeId } from "../../world/records";
import type { SoundFrameState } from "../ride/soundFrame";

/** Metres to the nearest water of each kind, Infinity where there is none. */
export type WaterDistances = Record<"sea" | "lake" | "stream" | "river", number>;

/** Everything about a rider's surroundings that decides what is heard there. */
export interface AmbienceScene extends Pick<SoundFrameState, "time" | "weather" | "precip" | "speedMs"> {
  theme: ThemeId;
  /** The route runs through a city. */
  city: boolean;
  /** Metres above the route's lowest point. */
  altM: number;
  /** Shares from 0 to 1: trees, rows of houses, and how near trams and the cathedral are. */
  forest: number;
  urban: number;
  tram: number;
  dom: number;
  water: WaterDistances;
  tunnel: boolean;
}

/** Returns a function that gives the share for a time of day; `other` is for rides without one. */
export function byTime(
  morning: number,
  noon: number,
  evening: number,
  dusk: number,
  night: number,
  other: number,
): (time: TimeOfDay | null) => number {
  const shares = { morning, noon, evening, dusk, night, other };
  return (time) => shares[time ?? "other"];
}

export const daylightOf = byTime(1, 0.55, 0.7, 0.3, 0, 0.6);
export const nightnessOf = byTime(0, 0, 0.2, 0.75, 1, 0);
export const heatOf = byTime(0.25, 1, 0.55, 0.1, 0, 0.8);

const damping: Readonly<Record<Weather, number>> = { sun: 1, cloudy: 0.85, fog: 0.7, snow: 0.5, rain: 0.45 };

/** Factor from 0 to 1 for woods, meadows and most birds, which are quieter in bad weather. */
export function weatherDamp({ precip, weather }: Pick<AmbienceScene, "precip" | "weather">): number {
  if (precip !== "none") return precip === "rain" ? 0.3 : 0.35;
  return weather ? damping[weather] : 1;
}

/** 1 up to `near`, 0 from `far` on. */
export function proximity(distanceM: number, near: number, far: number): number {
  if (!(distanceM < far)) return 0;
  return smoothUnit((far - distanceM) / (far - near));
}

/** Like `smoothStep`, but treats NaN and infinity as 0. */
export function risen(from: number, to: number, x: number): number {
  return smoothStep(from, to, finiteOr(x, 0));
}

export function rainLevel({ precip, weather, speedMs }: Pick<AmbienceScene, "precip" | "weather" | "speedMs">): number {
  const base = precip === "rain" ? 0.85 : weather === "rain" && precip !== "snow" ? 0.45 : 0;
  return clamp(base * (1 + 0.2 * Math.min(1, Math.max(0, speedMs) / 12)), 0, 1);
}
