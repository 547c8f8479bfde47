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
  /** Time of day and weather that the rider chose. */
  time: WorldTime;
  weather: WeatherChoice;
  random?: () => number;
}

export interface WorldWeather {
  readonly lighting: WeatherLighting;
  /** Holds all that is seen of the weather. It hangs in the scene, named "weather". */
  readonly group: Group;
  readonly counts: Readonly<ParticleCounts>;
  update: (stepS: number, camera: Camera, speedMs: number, roadY?: number) => void;
  /** Gives the world its light, before its first material is compiled. */
  bindLighting: (light: SceneLight, lamps?: Pick<LampKit, "setGlow">) => void;
  /**
   * Shows or hides the light of street lamps. Every material is compiled for the lights that shine on it, so each
   * change asks for other shaders.
   */
  showLampLight: (isShown: boolean) => void;
  /** Renders the light of the sky again, after the graphics card lost it. */
  renewEnvironment: () => void;
  dispose: () => void;
}
