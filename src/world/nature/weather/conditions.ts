import type { WorldTime, WorldWeather } from "../../../core/settings";
import type { ThemeId } from "../../records";
import type { RideConditions, TimeOfDay, Weather } from "./records";
import { themeWeather } from "./themeWeather";

/** `share` from 0 to less than 1 falls on each value as often as it weighs. */
export function weightedPick<T>(list: readonly (readonly [value: T, weight: number])[], share: number): T {
  let left = share * list.reduce((sum, [, weight]) => sum + weight, 0);
  const picked = list.find(([, weight]) => (left -= weight) <= 0) ?? list[list.length - 1];
  return picked[0];
}

const times: [TimeOfDay, number][] = [["morning", 2], ["noon", 3], ["evening", 3], ["dusk", 1.5], ["night", 1.2]];
const desertWeathers: [Weather, number][] = [["sun", 6], ["cloudy", 2], ["fog", 0.5], ["rain", 0.5]];
const weathersOf = (theme: ThemeId): [Weather, number][] => theme === "canyon" ? desertWeathers
  : [["sun", 4], ["cloudy", 2.5], ["rain", 1.5], ["snow", theme === "winter" ? 2 : 0], ["fog", 1]];

/** Snow falls in the winter world alone, and rain everywhere else, also when the rider chose otherwise. */
export function chooseConditions(theme: ThemeId, time: WorldTime, weather: WorldWeather, random = Math.random): RideConditions {
  const chosenTime = time === "auto" ? themeWeather[theme].time : time === "random" ? weightedPick(times, random()) : time;
  const chosen = weather === "auto" ? "sun" : weather === "random" ? weightedPick(weathersOf(theme), random()) : weather;
  const falls = theme === "winter" ? "snow" : "rain";
  return {
    time: chosenTime,
    weather: chosen === "rain" || chosen === "snow" ? falls : chosen,
    replaceSky: time !== "auto" || weather !== "auto",
  };
}
