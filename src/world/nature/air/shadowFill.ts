import type { TimeOfDay, WeatherLighting } from "../weather/records";

const ofTime: Record<TimeOfDay, number> = { morning: 0.9, noon: 0.4, evening: 1.6, dusk: 2.2, night: 1.2 };

/** The moon tells light from shade. */
const underMoon = 0.8;

/** Between houses, most of what one sees is in the shade, and eyes get used to that as well. */
const leastInCity = 1;

/**
 * How much more light dark things show. Eyes get used to the dark and film doesn't: it would turn a wood at sunset black, below a sky
 * that is still bright.
 */
export function shadowFill({ time, weather, replaceSky }: Pick<WeatherLighting, "time" | "weather" | "replaceSky">, city = false): number {
  const own = !replaceSky ? ofTime.noon : time === "night" && weather === "sun" ? underMoon : ofTime[time];
  return city ? Math.max(own, leastInCity) : own;
}
