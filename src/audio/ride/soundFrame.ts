import type { RidePhase, RiderSnapshots } from "../../world/records";

const times = ["morning", "noon", "evening", "dusk", "night"] as const;
const weathers = ["sun", "cloudy", "rain", "snow", "fog"] as const;
export type SoundTime = (typeof times)[number];
export type SoundWeather = (typeof weathers)[number];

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
  time: SoundTime | null;
  weather: SoundWeather | null;
  fxVolume: number;
}

export const knownTime = (name: unknown): SoundTime | null => times.find((time) => time === name) ?? null;
export const knownWeather = (name: unknown): SoundWeather | null => weathers.find((weather) => weather === name) ?? null;
