import { clamp } from "../../../core/numbers";
import type { ThemeId } from "../../records";
import type { TimeOfDay, Weather, WeatherLighting } from "../weather/records";

type Factors = readonly [red: number, green: number, blue: number];

export interface ColorGrade {
  saturation: number;
  /** Strengthens dull colours only. */
  vibrance: number;
  contrast: number;
  /** Warms the lights and cools the shadows. */
  warmth: number;
  /** Raises the darkest tones. */
  lift: number;
  tint?: Factors;
  liftTint?: Factors;
}

const usual: ColorGrade = { saturation: 1.1, vibrance: 0.16, contrast: 0.42, warmth: 0.03, lift: 0.1 };
const ofTheme: Partial<Record<ThemeId, Partial<ColorGrade>>> = {
  winter: { saturation: 1, vibrance: 0.18, warmth: 0, contrast: 0.75, lift: 0.02, tint: [0.985, 1, 1.025] },
  canyon: { warmth: 0.05, saturation: 1.06 },
  vineyard: { warmth: 0.045 },
  coast: { vibrance: 0.28, contrast: 0.46 },
};

function multiplyTint(grade: ColorGrade, [red, green, blue]: Factors): void {
  const [r, g, b] = grade.tint ?? [1, 1, 1];
  grade.tint = [r * red, g * green, b * blue];
}

/**
 * How the time of day changes a grade. `k` weakens the change under the theme's own sky, whose photo has its mood
 * already.
 */
const times: Partial<Record<TimeOfDay, (grade: ColorGrade, k: number) => void>> = {
  morning(grade, k) {
    grade.warmth += 0.012 * k;
    grade.contrast += 0.07 * k;
    grade.vibrance += 0.04 * k;
    grade.lift -= 0.04 * k;
  },
  evening(grade, k) {
    grade.warmth += 0.06 * k;
    grade.contrast += 0.05 * k;
    grade.saturation += 0.04 * k;
    grade.lift -= 0.03 * k;
  },
  dusk(grade) {
    grade.warmth += 0.05;
    grade.saturation -= 0.06;
    multiplyTint(grade, [0.97, 0.99, 1.04]);
  },
  night(grade) {
    grade.saturation = Math.min(grade.saturation, 1) * 0.75;
    grade.vibrance *= 0.4;
    grade.warmth = 0.03;
    grade.lift = Math.max(grade.lift, 0.1);
    grade.liftTint = [0.6, 0.8, 1.3];
    multiplyTint(grade, [0.93, 0.98, 1.08]);
  },
};

const weathers: Partial<Record<Weather, (grade: ColorGrade) => void>> = {
  cloudy(grade) {
    grade.saturation *= 0.96;
    grade.contrast -= 0.04;
  },
  rain(grade) {
    grade.saturation *= 0.85;
    grade.vibrance *= 0.6;
    grade.contrast -= 0.05;
    grade.warmth *= 0.4;
    multiplyTint(grade, [0.98, 1, 1.03]);
  },
  snow(grade) {
    grade.saturation *= 0.92;
    grade.warmth *= 0.5;
    multiplyTint(grade, [0.985, 1, 1.02]);
  },
  fog(grade) {
    grade.contrast *= 0.6;
    grade.saturation *= 0.9;
    grade.lift += 0.05;
  },
};

export function colorGradeFor(
  theme: ThemeId,
  light?: Pick<WeatherLighting, "time" | "weather" | "replaceSky" | "storm">,
): ColorGrade {
  const grade = { ...usual, ...ofTheme[theme] };
  if (!light) return grade;
  times[light.time]?.(grade, light.replaceSky ? 1 : 0.5);
  weathers[light.weather]?.(grade);
  const storm = clamp(light.storm, 0, 1);
  if (storm > 0) {
    grade.contrast += 0.18 * storm;
    grade.saturation *= 1 - 0.25 * storm;
    grade.lift *= 1 - 0.6 * storm;
    grade.warmth *= 1 - 0.7 * storm;
    multiplyTint(grade, [1 - 0.05 * storm, 1 - 0.01 * storm, 1 + 0.05 * storm]);
  }
  grade.contrast = Math.max(0, grade.contrast);
  grade.lift = Math.max(0, grade.lift);
  return grade;
}
