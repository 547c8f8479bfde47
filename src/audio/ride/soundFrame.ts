import { realTimes, realWeathers } from "../../core/settings";
import type { TimeOfDay, Weather } from "../../world/nature/weather/records";
import type { RidePhase, RiderSnapshots } from "../../world/records";

/** All that the sounds around a ride go by, written anew in every frame: nobody keeps it. */
export interface SoundFrameState {
  /** As the ride gave it. */
  dt: number;
  phase: RidePhase;
  speedMs: number;
  cadenceRpm: number;
  powerW: number;
  ftpW: number;
  heartRateBpm: number | null;
  gradePct: number;
  /** What the corner ahead asks for, 0 to 1. */
  brake: number;
  /** Out of the saddle. */
  standing: boolean;

  /** Where the rider is, and which way the road goes there. */
  x: number;
  z: number;
  alt: number;
  dirX: number;
  dirZ: number;
  /** Along the main road while riding there, else null. */
  mainM: number | null;
  selfId: string;
  riders: RiderSnapshots;

  /** 0 to 1, of the road. */
  wet: number;
  precip: "none" | "rain" | "snow";
  time: TimeOfDay | null;
  weather: Weather | null;
  fxVolume: number;
}

// Asked in every frame: `find` would leave a function each time.
const known = <T>(names: readonly T[], name: unknown): T | null => (names.includes(name as T) ? (name as T) : null);

export const knownTime = (name: unknown): TimeOfDay | null => known(realTimes, name);
export const knownWeather = (name: unknown): Weather | null => known(realWeathers, name);
