import { linearColour, mixColours, scaleColour } from "../../../core/colour";
import { smoothUnit } from "../../../core/easing";
import type { ThemeLight } from "./records";

const nightSun = linearColour(0x9fb4ff);
const nightFog = linearColour(0x0b1424);

/** The theme's light as the day goes: `daylight` falls from 1 to 0, which is night. */
export function atDaylight(own: ThemeLight, daylight: number): ThemeLight {
  const k = smoothUnit(daylight);
  const { sun, fog } = own;
  return {
    ...own,
    sun: { ...sun, colour: mixColours(sun.colour, nightSun, 1 - k), intensity: sun.intensity * (0.04 + 0.96 * k) },
    environment: own.environment * (0.08 + 0.92 * k),
    sky: own.sky * (0.05 + 0.95 * k),
    fog: { ...fog, colour: mixColours(scaleColour(fog.colour, 0.06 + 0.94 * k), nightFog, 0.6 * (1 - k)) },
  };
}
