import type { Color } from "three";
import { clamp } from "../../../../core/numbers";
import { smoothStep } from "../../../../core/easing";
import type { WeatherLighting } from "../../weather/records";

type Sky = Pick<WeatherLighting, "sunElev" | "sunDisc" | "moon" | "daylight">;

/** How strong sun, highlight and moon are on water, and how dark the night, each from 0 to 1. */
export function waterLightFactors(
  { sunElev, sunDisc, moon, daylight }: Sky,
  isMoonlight: boolean,
): { glint: number; spec: number; moon: number; night: number } {
  const sun = smoothStep(-1, 3, sunElev);
  const disc = clamp(sunDisc, 0, 1);
  const shine = isMoonlight ? clamp(moon, 0, 1) : 0;
  return {
    glint: sun * disc,
    spec: Math.max(sun * (0.35 + 0.65 * disc), shine),
    moon: shine,
    night: clamp(1 - daylight, 0, 1),
  };
}

/**
 * Returns the light on the water of a world without time of day and weather. A bluish `colour` is that of the moon.
 * `dim` is how dark it is, 0 to 1.
 */
export function waterLightFromColour(colour: Color, dim: number): Sky & { isMoonlight: boolean } {
  const dark = clamp(dim, 0, 1);
  const rgb = colour.getHex();
  if ((rgb & 0xff) > rgb >> 16) return { sunElev: -30, sunDisc: 0, moon: dark, daylight: 0, isMoonlight: true };
  if (dark > 0) return { sunElev: -4, sunDisc: 0, moon: 0, daylight: 1 - Math.min(1, 2.8 * dark), isMoonlight: false };
  return { sunElev: 30, sunDisc: 1, moon: 0, daylight: 1, isMoonlight: false };
}
