import { realTimes, realWeathers } from "../../core/settings";
import type { TimeOfDay, Weather } from "../../world/nature/weather/records";
import type { RidePhase, RiderSnapshots } from "../../world/records";

/**
 * What the sounds around a ride depend on. One object is rewritten in every frame, so whoever keeps it reads the newest
 * values.
 */
export interface SoundFrameState {
  /** Seconds since the last frame, as the ride reports them: not limited, possibly NaN. */
  dt: number;
  phase: RidePhase;
  speedMs: number;
  cadenceRpm: number;
  powerW: number;
  ftpW: number;
  heartRateBpm: number | null;
  gradePct: number;
  /** How hard the rider brakes for the corner ahead, 0 to 1. */
  brake: number;
  /** Out of the saddle. */
  standing: boolean;

  /** Where the rider is, and which way the road goes there. */
  x: number;
  z: number;
  alt: number;
  dirX: number;
  dirZ: number;
  /** Metres along the main road; null on side roads. */
  mainM: number | null;
  selfId: string;
  riders: RiderSnapshots;

  /** How wet the road is, 0 to 1. */
  wet: number;
  precip: "none" | "rain" | "snow";
  time: TimeOfDay | null;
  weather: Weather | null;
  fxVolume: number;
}

// Uses `includes` because this runs in every frame: `find` would create a function each time.
const known = <T>(names: readonly T[], name: unknown): T | null => (names.includes(name as T) ? (name as T) : null);

export const knownTime = (name: unknown): TimeOfDay | null => known(realTimes, name);
export const knownWeather = (name: unknown): Weather | null => known(realWeathers, name);
