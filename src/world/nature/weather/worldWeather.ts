import type { Camera, Group } from "three";
import type { WorldTime, WorldWeather as WeatherChoice } from "../../../core/settings";
import type { LampKit } from "../../landscape/buildSite";
import type { QualityLevel } from "../../quality/tiers";
import type { ThemePreset } from "../../records";
import type { SurfaceAt } from "../air/landBelow";
import type { SceneLight } from "../light/sceneLight";
import type { ParticleCounts, WeatherLighting } from "./records";

export interface WeatherOptions {
  theme: ThemePreset;
  /** The route's lowest altitude. */
  baseY: number;
  waterLevel?: number | null;
  /** Height of land or water, on which mist lies. */
  surfaceAt?: SurfaceAt;
  /** A function is asked again in every frame. */
  quality: QualityLevel | (() => QualityLevel);
  seed?: number;
  city?: boolean;
  /** What the rider chose. */
  time: WorldTime;
  weather: WeatherChoice;
  random?: () => number;
}

/** The weather of one ride. */
export interface WorldWeather {
  readonly lighting: WeatherLighting;
  /** Named "weather", in the scene. */
  readonly group: Group;
  readonly counts: Readonly<ParticleCounts>;
  update: (stepS: number, camera: Camera, speedMs: number, roadY?: number) => void;
  /** Gives the world its light, before its first material is compiled. */
  bindLighting: (light: SceneLight, lamps?: Pick<LampKit, "setGlow">) => void;
  /** Every material is compiled for the lamps that shine on it: hiding them asks for other programs. */
  showLampLight: (isShown: boolean) => void;
  /** Draws the light that comes from the sky again, after the graphics card forgot it. */
  renewEnvironment: () => void;
  dispose: () => void;
}
