import { MathUtils, Vector3 } from "three";
import { smoothStep } from "../../../core/easing";
import type { TimeOfDay, WeatherLighting } from "../weather/records";
import type { LightRecord } from "./records";

interface Contrast { sun: number; shade: number; lowestDeg: number }

/**
 * A low sun or a moon in a clear sky is what tells evening and night from a dim noon: more light comes from there, less from everywhere. A wood's shadows would
 * cover all land between its trees if the sun stood as low as it looks.
 */
const contrasts: Partial<Record<TimeOfDay, Contrast>> = {
  evening: { sun: 1.7, shade: 0.75, lowestDeg: 17 },
  dusk: { sun: 3.3, shade: 0.7, lowestDeg: 13 },
  night: { sun: 1.4, shade: 0.6, lowestDeg: 0 },
};

/** Between light and shade, out in the country. */
export function underClearSky(light: LightRecord, { time, replaceSky, shadowStrength }: Pick<WeatherLighting, "time" | "replaceSky" | "shadowStrength">): LightRecord {
  const contrast = contrasts[time];
  const clear = smoothStep(0.55, 0.85, shadowStrength);
  if (!contrast || !replaceSky || clear === 0) return light;
  const { sun, hemi, environment } = light;
  const shade = MathUtils.lerp(1, contrast.shade, clear);
  return {
    ...light,
    sun: { ...sun, dir: notBelow(contrast.lowestDeg, sun.dir), intensity: sun.intensity * MathUtils.lerp(1, contrast.sun, clear) },
    hemi: { ...hemi, intensity: hemi.intensity * shade },
    environment: environment * shade,
  };
}

function notBelow(lowestDeg: number, { x, y, z }: LightRecord["sun"]["dir"]): Vector3 {
  const rise = Math.max(Math.asin(y), MathUtils.degToRad(lowestDeg));
  const level = Math.cos(rise) / Math.hypot(x, z);
  return new Vector3(x * level, Math.sin(rise), z * level);
}
