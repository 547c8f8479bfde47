import type { TimeOfDay, WeatherLighting } from "../weather/records";

const ofTime: Record<TimeOfDay, number> = { morning: 0.9, noon: 0.4, evening: 1.6, dusk: 2.2, night: 1.2 };

/** Where a clear sky tells light from shade, so do the moon and the glow of the west. */
const underClearSky: Partial<Record<TimeOfDay, number>> = { dusk: 1.3, night: 0.8 };

/** Between houses, most of what one sees is in the shade, and eyes get used to that as well. */
const leastInCity = 1;

/**
 * How much more light dark things show. Eyes get used to the dark and film doesn't: it would turn a wood at sunset black, below a sky
 * that is still bright.
 */
export function shadowFill({ time, weather, replaceSky }: Pick<WeatherLighting, "time" | "weather" | "replaceSky">, city = false): number {
  const own = !replaceSky ? ofTime.noon : weather === "sun" && underClearSky[time] || ofTime[time];
  return city ? Math.max(own, leastInCity) : own;
}
