import type { ThemeId } from "../../world/records";
import { clamp01 } from "../mixer/curves";
import {
  byTime,
  daylightOf,
  heatOf,
  nightnessOf,
  proximity,
  rainLevel,
  risen,
  weatherDamp,
  type AmbienceScene,
} from "./ambienceScene";

/** Continuous background sounds and their recordings. */
export const ambienceBedSamples = {
  forest: "so_amb_forest",
  meadow: "so_amb_meadow",
  night: "so_amb_night",
  lake: "so_amb_lake",
  surf: "so_amb_surf",
  stream: "so_amb_stream",
  wind: "so_amb_mountain_wind",
  rain: "so_amb_rain",
  city: "so_amb_city",
  winter: "so_amb_winter",
  desert: "so_amb_desert",
  cicadas: "so_amb_cicadas",
} as const;

export type BedKind = keyof typeof ambienceBedSamples;
export const ambienceBedKinds = Object.keys(ambienceBedSamples) as readonly BedKind[];

/** Gain of each bed at its loudest, before `AmbienceBed` scales them all. */
export const ambienceBedGains: Readonly<Record<BedKind, number>> = {
  forest: 0.5,
  meadow: 0.42,
  night: 0.3,
  lake: 0.5,
  surf: 0.62,
  stream: 0.45,
  wind: 0.42,
  rain: 0.55,
  city: 0.5,
  winter: 0.35,
  desert: 0.38,
  cicadas: 0.26,
};

interface LandWeights {
  forest: number;
  meadow: number;
  crickets: number;
  cicadas: number;
  desert: number;
  wind: number;
  winter: number;
  birds: number;
}

const land = (
  forest: number,
  meadow: number,
  crickets: number,
  cicadas: number,
  desert: number,
  wind: number,
  winter: number,
  birds: number,
): LandWeights => ({ forest, meadow, crickets, cicadas, desert, wind, winter, birds });

export const ambienceThemeWeights: Readonly<Record<ThemeId, LandWeights>> = {
  lake: land(1, 0.9, 0.8, 0, 0, 0.08, 0, 1),
  hills: land(1, 1, 0.9, 0, 0, 0.12, 0, 1),
  alpine: land(0.8, 0.7, 0.45, 0, 0, 0.3, 0, 0.8),
  coast: land(0.5, 0.7, 0.7, 0.25, 0, 0.22, 0, 0.6),
  vineyard: land(0.6, 0.9, 1, 0.8, 0, 0.1, 0, 0.85),
  canyon: land(0.2, 0.3, 0.7, 1, 0.75, 0.28, 0, 0.35),
  winter: land(0.25, 0.15, 0, 0, 0, 0.25, 0.8, 0.3),
  farmland: land(0.8, 1, 0.9, 0.05, 0, 0.12, 0, 1),
};

const traffic = byTime(0.9, 1, 0.9, 0.75, 0.55, 1);
const loudestSum = 1.6;

/** Returns how loud each bed is in these surroundings, from 0 to 1. */
export function ambienceBeds(scene: AmbienceScene): Record<BedKind, number> {
  const { theme, city, time, weather, precip, altM, urban, water, tunnel } = scene;
  const weights = ambienceThemeWeights[theme];
  const [day, night, damp, forest] = [daylightOf(time), nightnessOf(time), weatherDamp(scene), clamp01(scene.forest)];
  const outside = city ? 0 : 1;
  const isDry = precip === "none";
  const gusts = !isDry || weather === "rain" ? 0.1 : weather === "cloudy" ? 0.05 : 0;
  const levels: Record<BedKind, number> = {
    forest: weights.forest * forest * day * damp * (city ? 0.5 : 1),
    meadow: weights.meadow * (1 - 0.6 * forest) * Math.max(day, 0.2) * (1 - night) * damp * (city ? 0.25 : 1),
    night: weights.crickets * night * { none: 1, rain: 0.3, snow: 0 }[precip] * (city ? 0.3 : 1),
    lake: Math.max(0.9 * proximity(water.lake, 15, 220), 0.85 * proximity(water.river, 20, 240)),
    surf: proximity(water.sea, 30, 450),
    stream: proximity(water.stream, 8, 110),
    wind:
      (weights.wind + (theme === "alpine" ? 0.55 * risen(0, 700, altM) : 0) + gusts) *
      (weather === "fog" ? 0.7 : 1) *
      (city ? 0.5 : 1),
    rain: rainLevel(scene),
    city: (0.45 + 0.45 * clamp01(urban)) * traffic(time) * (1 - outside),
    winter: weights.winter + (precip === "snow" ? 0.5 : 0),
    desert: weights.desert * (0.7 + 0.3 * night) * outside,
    cicadas:
      weights.cicadas *
      heatOf(time) *
      (weather === "sun" || weather === null ? 1 : weather === "cloudy" ? 0.5 : 0.05) *
      (isDry ? 1 : 0) *
      outside,
  };
  let sum = 0;
  for (const kind of ambienceBedKinds)
    sum += levels[kind] = clamp01(levels[kind] * (!tunnel ? 1 : kind === "rain" ? 0 : 0.15));
  if (sum > loudestSum) for (const kind of ambienceBedKinds) levels[kind] *= loudestSum / sum;
  return levels;
}
