import type { ThemeId } from "../../records";
import type { TimeOfDay } from "./records";

export interface ThemeWeather {
  /** Time of day that the theme's own sky shows. */
  time: TimeOfDay;
  cloudCover: number;
  wind: number;
  leaves: number;
  valleyMist: number;
  skyTrim: SkyTrim;
}

/** Factors that fit a theme's own sky to its land. */
export interface SkyTrim {
  exposure: number;
  horizon: number;
}

const sky = (exposure: number, horizon: number): SkyTrim => ({ exposure, horizon });

export const themeWeather: Readonly<Record<ThemeId, ThemeWeather>> = {
  lake: { time: "noon", cloudCover: 0.34, wind: 0.3, leaves: 0.35, valleyMist: 0.45, skyTrim: sky(0.95, 0.62) },
  hills: { time: "morning", cloudCover: 0.3, wind: 0.45, leaves: 1, valleyMist: 0.45, skyTrim: sky(0.95, 0.6) },
  alpine: { time: "noon", cloudCover: 0.26, wind: 0.35, leaves: 0, valleyMist: 0.35, skyTrim: sky(0.95, 0.65) },
  coast: { time: "noon", cloudCover: 0.22, wind: 0.6, leaves: 0, valleyMist: 0.05, skyTrim: sky(0.95, 0.6) },
  vineyard: { time: "evening", cloudCover: 0.24, wind: 0.3, leaves: 0.35, valleyMist: 0.3, skyTrim: sky(1, 1) },
  canyon: { time: "noon", cloudCover: 0.1, wind: 0.5, leaves: 0, valleyMist: 0.1, skyTrim: sky(0.96, 0.7) },
  winter: { time: "noon", cloudCover: 0.48, wind: 0.35, leaves: 0, valleyMist: 0.3, skyTrim: sky(0.98, 0.75) },
  farmland: { time: "noon", cloudCover: 0.36, wind: 0.4, leaves: 0.35, valleyMist: 0.4, skyTrim: sky(0.95, 0.62) },
};

export const defaultSkyTrim = (theme: ThemeId): SkyTrim => themeWeather[theme].skyTrim;
