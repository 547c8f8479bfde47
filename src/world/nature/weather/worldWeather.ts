import type { Camera, DirectionalLight, Group, HemisphereLight, Vector3, WebGLRenderer } from "three";
import type { WorldTime, WorldWeather as WeatherChoice } from "../../../core/settings";
import type { QualityLevel } from "../../quality/tiers";
import type { ThemePreset } from "../../records";
import type { ParticleCounts, WeatherLighting } from "./records";

export interface WeatherOptions {
  theme: ThemePreset;
  /** The route's lowest altitude. */
  baseY: number;
  waterLevel?: number | null;
  /** A function is asked again in every frame. */
  quality: QualityLevel | (() => QualityLevel);
  seed?: number;
  city?: boolean;
  /** What the rider chose. */
  time: WorldTime;
  weather: WeatherChoice;
  random?: () => number;
}

/** The world's lights, which take the weather's values. */
export interface LightBinding {
  renderer: WebGLRenderer;
  sun: DirectionalLight;
  hemi: HemisphereLight;
  /** Overwritten when the weather brings its own sky. */
  sunDir: Vector3;
  /** The theme's. */
  exposure: number;
  lamps?: { setGlow: (glow: number) => void };
}

/** The weather of one ride. */
export interface WorldWeather {
  readonly lighting: WeatherLighting;
  /** Named "weather", in the scene. */
  readonly group: Group;
  readonly counts: Readonly<ParticleCounts>;
  update: (stepS: number, camera: Camera, speedMs: number, groundY?: number) => void;
  /** Once, before the world's materials are compiled. */
  bindLighting: (binding: LightBinding) => void;
  /** Draws the light that comes from the sky again, after the graphics card forgot it. */
  renewEnvironment: () => void;
  dispose: () => void;
}
