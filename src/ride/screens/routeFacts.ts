import type { WorldTime, WorldWeather } from "../../core/settings";
import { translate, type TextKey } from "../../i18n/translate";
import type { RouteEntry, ThemeId } from "../../world/records";

export type Difficulty = "easy" | "medium" | "hard";

/** Rates a route by its length and its climbing, since both wear a rider out. */
export function difficultyLevel(lengthM: number, ascentM: number): Difficulty {
  const score = lengthM / 40_000 + ascentM / 600;
  // A little tolerance, since a bound belongs to the harder level.
  return score < 1.2 - 1e-9 ? "easy" : score < 2.6 - 1e-9 ? "medium" : "hard";
}

const difficulties: Readonly<Record<Difficulty, TextKey>> = { easy: "Leicht", medium: "Mittel", hard: "Schwer" };
export const difficultyName = (level: Difficulty): string => translate(difficulties[level]);

/** Names of the landscapes, each with the two colours that stand behind a card's picture until it has loaded. */
const landscapes: Readonly<Record<ThemeId | "city", { name: TextKey; colours: readonly [string, string] }>> = {
  lake: { name: "Seen", colours: ["#0f5a6b", "#5fb3b8"] },
  hills: { name: "Hügel", colours: ["#2f6344", "#a5c06a"] },
  alpine: { name: "Berge", colours: ["#2c4a67", "#a6bac9"] },
  coast: { name: "Küste", colours: ["#11658b", "#dccb9b"] },
  vineyard: { name: "Weinland", colours: ["#5b6f2b", "#d2ab55"] },
  canyon: { name: "Canyon", colours: ["#84351f", "#e29a60"] },
  winter: { name: "Winter", colours: ["#5d86a8", "#d5e5f0"] },
  farmland: { name: "Felder", colours: ["#7d7a23", "#e6cf77"] },
  city: { name: "Stadt", colours: ["#36435f", "#c48a74"] },
};
type Land = Pick<RouteEntry, "city" | "theme">;
const landscapeOf = ({ city, theme }: Land) => landscapes[city ? "city" : theme];
export const themeName = (route: Land): string => translate(landscapeOf(route).name);
export const themeGradient = (route: Land): string =>
  `linear-gradient(160deg, ${landscapeOf(route).colours.join(", ")})`;

export const timeOfDayNames: Readonly<Record<WorldTime, TextKey>> = {
  auto: "Standard",
  random: "Zufall",
  morning: "Morgens",
  noon: "Mittags",
  evening: "Abends",
  dusk: "Dämmerung",
  night: "Nachts",
};
export const weatherNames: Readonly<Record<WorldWeather, TextKey>> = {
  auto: "Standard",
  random: "Zufall",
  sun: "Sonne",
  cloudy: "Wolken",
  rain: "Regen",
  snow: "Schnee",
  fog: "Nebel",
};
