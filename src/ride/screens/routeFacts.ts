import type { WorldTime, WorldWeather } from "../../core/settings";
import { translate, type TextKey } from "../../i18n/translate";
import type { RouteEntry, ThemeId } from "../../world/records";

export type Difficulty = "easy" | "medium" | "hard";

/** Both length and height wear a rider out. */
export function difficultyLevel(lengthM: number, ascentM: number): Difficulty {
  const score = lengthM / 40_000 + ascentM / 600;
  // A little tolerance, since a bound belongs to the harder level.
  return score < 1.2 - 1e-9 ? "easy" : score < 2.6 - 1e-9 ? "medium" : "hard";
}

const difficulties: Readonly<Record<Difficulty, TextKey>> = { easy: "Leicht", medium: "Mittel", hard: "Schwer" };
export const difficultyName = (level: Difficulty): string => translate(difficulties[level]);

const landscapes: Readonly<Record<ThemeId, TextKey>> = {
  lake: "Seen", hills: "Hügel", alpine: "Berge", coast: "Küste", vineyard: "Weinland", canyon: "Canyon", winter: "Winter", farmland: "Felder",
};
export const themeName = ({ city, theme }: Pick<RouteEntry, "city" | "theme">): string => translate(city ? "Stadt" : landscapes[theme]);

export const timeOfDayNames: Readonly<Record<WorldTime, TextKey>> = {
  auto: "Standard", random: "Zufall", morning: "Morgens", noon: "Mittags", evening: "Abends", dusk: "Dämmerung", night: "Nachts",
};
export const weatherNames: Readonly<Record<WorldWeather, TextKey>> = {
  auto: "Standard", random: "Zufall", sun: "Sonne", cloudy: "Wolken", rain: "Regen", snow: "Schnee", fog: "Nebel",
};
