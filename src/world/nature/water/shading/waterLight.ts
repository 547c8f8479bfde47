import { clamp } from "../../../../core/numbers";
import { smoothStep } from "../../../../core/easing";
import type { WeatherLighting } from "../../weather/records";

type Sky = Pick<WeatherLighting, "sunElev" | "sunDisc" | "moon" | "daylight">;

/** How strong sun, highlight and moon are on water, and how dark the night, each from 0 to 1. */
export function waterLightFactors({ sunElev, sunDisc, moon, daylight }: Sky, isMoonlight: boolean): { glint: number; spec: number; moon: number; night: number } {
  const sun = smoothStep(-1, 3, sunElev);
  const disc = clamp(sunDisc, 0, 1);
  const shine = isMoonlight ? clamp(moon, 0, 1) : 0;
  return { glint: sun * disc, spec: Math.max(sun * (0.35 + 0.65 * disc), shine), moon: shine, night: clamp(1 - daylight, 0, 1) };
}
