import type { WorldTime, WorldWeather } from "../../../core/settings";
import type { ThemeId } from "../../records";
import type { RideConditions, TimeOfDay, Weather } from "./records";
import { themeWeather } from "./themeWeather";

/** Picks a value by weight. `share` is a random number from 0 to less than 1. */
export function weightedPick<T>(list: readonly (readonly [value: T, weight: number])[], share: number): T {
  let left = share * list.reduce((sum, [, weight]) => sum + weight, 0);
  const picked = list.find(([, weight]) => (left -= weight) <= 0) ?? list[list.length - 1];
  return picked[0];
}

type Chances<T extends string> = Readonly<Record<T, number>>;
/** Chances of each time of day when the rider chose "random", relative to the others. */
const times: Chances<TimeOfDay> = { morning: 2, noon: 3, evening: 3, dusk: 1.5, night: 1.2 };
const weathers: Chances<Weather> = { sun: 4, cloudy: 2.5, rain: 1.5, snow: 0, fog: 1 };
const themeWeathers: Partial<Record<ThemeId, Chances<Weather>>> = {
  canyon: { sun: 6, cloudy: 2, fog: 0.5, rain: 0.5, snow: 0 },
  winter: { ...weathers, snow: 2 },
};
const draw = <T extends string>(chances: Chances<T>, share: number) =>
  weightedPick(Object.entries(chances) as [T, number][], share);

/** Whether the rider chose time or weather. Otherwise the world keeps its theme's own sky. */
export const bringsOwnSky = (time: WorldTime, weather: WorldWeather): boolean => time !== "auto" || weather !== "auto";

/**
 * Settles a ride's time of day and weather. Snow falls in the winter world alone, and rain everywhere else, also when
 * the rider chose otherwise.
 */
export function chooseConditions(
  theme: ThemeId,
  time: WorldTime,
  weather: WorldWeather,
  random = Math.random,
): RideConditions {
  const chosenTime = time === "auto" ? themeWeather[theme].time : time === "random" ? draw(times, random()) : time;
  const chosen =
    weather === "auto" ? "sun" : weather === "random" ? draw(themeWeathers[theme] ?? weathers, random()) : weather;
  const falls = theme === "winter" ? "snow" : "rain";
  return {
    time: chosenTime,
    weather: chosen === "rain" || chosen === "snow" ? falls : chosen,
    replaceSky: bringsOwnSky(time, weather),
  };
}
