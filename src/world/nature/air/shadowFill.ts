import type { TimeOfDay, WeatherLighting } from "../weather/records";

/**
 * How much dark things are lightened below a closed sky and below a clear one, where the glow of the west and the moon
 * tell light from shade.
 */
const ofTime: Partial<Record<TimeOfDay, readonly [closed: number, clear: number]>> = {
  dusk: [2.2, 1.3],
  night: [1.2, 0.8],
};

/**
 * Least lightening in a city at dusk and at night: between houses, most of what one sees is in the shade, to which eyes
 * get used.
 */
const leastInCity = 1;

/**
 * Lightening in snow by day, as snow throws light into all shade. Film that shows snow white would turn walls and faces
 * there black.
 */
const leastInSnow = 1.4;

/**
 * How much more light dark things show: in snow, and everywhere at dusk and night. Eyes get used to the dark and film
 * doesn't: it would turn woods black, below a sky that still glows.
 */
export function shadowFill(
  { time, weather }: Pick<WeatherLighting, "time" | "weather">,
  { city = false, snow = false } = {},
): number {
  const fills = ofTime[time];
  if (!fills) return snow ? leastInSnow : 0;
  const own = fills[weather === "sun" ? 1 : 0];
  return city ? Math.max(own, leastInCity) : own;
}
