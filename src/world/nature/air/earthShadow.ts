import { Color } from "three";
import { lerp, smoothStep } from "../../../core/easing";
import { sunColour } from "./lowSun";
import type { WeatherLighting } from "../weather/records";

/** Colour of the air that the sun has left already, opposite the sunset. */
export const earthShadow: Readonly<Color> = new Color(0x5e6880).multiplyScalar(0.85);

/** How much the air close to the horizon takes on the colour of the earth's shadow, opposite the sunset. */
export const shadowShare = 0.8;

/** How clearly one sees the earth's shadow: 0 by day and at night, up to 1 between them. Clouds hide it. */
export function twilightOf({ sunElev, cloudCover }: Pick<WeatherLighting, "sunElev" | "cloudCover">): number {
  return smoothStep(6, -1, sunElev) * smoothStep(-14, -6, sunElev) * (1 - smoothStep(0.4, 0.95, cloudCover));
}

/** Factor on haze opposite a setting sun. Without it, far land would glow below a sky that lies in the shadow. */
export function hazeInShadow(
  light: Pick<WeatherLighting, "sunElev" | "cloudCover" | "sky">,
): readonly [red: number, green: number, blue: number] | undefined {
  const share = shadowShare * twilightOf(light);
  if (share < 0.001) return undefined;
  const horizon = new Color(...sunColour(light.sky.horizon, light));
  return [
    lerp(1, earthShadow.r / Math.max(horizon.r, 0.01), share),
    lerp(1, earthShadow.g / Math.max(horizon.g, 0.01), share),
    lerp(1, earthShadow.b / Math.max(horizon.b, 0.01), share),
  ];
}
