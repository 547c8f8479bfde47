import { Color, type DirectionalLight, FogExp2, type Scene } from "three";
import { clamp } from "../../../core/numbers";
import { smoothUnit } from "../../../core/easing";

const nightSun = new Color(0x9FB4FF);
const nightFog = new Color(0x0B1424);

/** The light of full day, from which every dimmer one is reckoned. */
export interface DaylightBase { sun: number; sunColor: Color; env: number; bg: number; fog: Color; skyScale: number }

export function daylightBase(scene: Scene, sun: DirectionalLight, skyScale: number): DaylightBase {
  return {
    sun: sun.intensity, sunColor: sun.color.clone(), env: scene.environmentIntensity, bg: scene.backgroundIntensity,
    fog: (scene.fog as FogExp2).color.clone(), skyScale,
  };
}

/** Of a sky, from 0, night, to 1. */
export const skyBrightness = (daylight: number): number => 0.05 + 0.95 * smoothUnit(daylight);

/** `daylight` from 0 to 1. */
export function dimWorld(scene: Scene, sun: DirectionalLight, base: DaylightBase, daylight: number): void {
  const k = smoothUnit(clamp(daylight, 0, 1));
  sun.intensity = base.sun * (0.04 + 0.96 * k);
  sun.color.copy(base.sunColor).lerp(nightSun, 1 - k);
  scene.environmentIntensity = base.env * (0.08 + 0.92 * k);
  scene.backgroundIntensity = base.bg * skyBrightness(daylight);
  if (scene.fog instanceof FogExp2) scene.fog.color.copy(base.fog).multiplyScalar(0.06 + 0.94 * k).lerp(nightFog, 0.6 * (1 - k));
}
