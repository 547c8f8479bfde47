import { MathUtils, Vector3 } from "three";
import { smoothStep } from "../../../core/easing";
import type { TimeOfDay, WeatherLighting } from "../weather/records";
import type { LightRecord } from "./records";

interface Contrast {
  sun: number;
  shade: number;
  lowestDeg: number;
}

/**
 * A low sun or a moon in a clear sky is what tells evening and night from a dim noon: more light comes from there, less
 * from everywhere. A wood's shadows would cover all land between its trees if the sun stood as low as it looks.
 */
const contrasts: Partial<Record<TimeOfDay, Contrast>> = {
  evening: { sun: 1.7, shade: 0.75, lowestDeg: 17 },
  dusk: { sun: 3.3, shade: 0.7, lowestDeg: 13 },
  night: { sun: 1.4, shade: 0.6, lowestDeg: 0 },
};

type Sky = Pick<WeatherLighting, "time" | "replaceSky" | "shadowStrength">;

const clearness = ({ replaceSky, shadowStrength }: Sky) => (replaceSky ? smoothStep(0.55, 0.85, shadowStrength) : 0);

/** Lifts a low sun until one sees its shadows on level ground. */
export function withShadowsOnGround(light: LightRecord, sky: Sky): LightRecord {
  const contrast = contrasts[sky.time];
  return contrast && clearness(sky) > 0
    ? { ...light, sun: { ...light.sun, dir: notBelow(contrast.lowestDeg, light.sun.dir) } }
    : light;
}

/** Strengthens the contrast between light and shade, out in the country. */
export function underClearSky(light: LightRecord, sky: Sky): LightRecord {
  const contrast = contrasts[sky.time];
  const clear = clearness(sky);
  if (!contrast || clear === 0) return light;
  const { sun, hemi, environment } = withShadowsOnGround(light, sky);
  const shade = MathUtils.lerp(1, contrast.shade, clear);
  return {
    ...light,
    sun: { ...sun, intensity: sun.intensity * MathUtils.lerp(1, contrast.sun, clear) },
    hemi: { ...hemi, intensity: hemi.intensity * shade },
    environment: environment * shade,
  };
}

function notBelow(lowestDeg: number, { x, y, z }: LightRecord["sun"]["dir"]): Vector3 {
  const rise = Math.max(Math.asin(y), MathUtils.degToRad(lowestDeg));
  const level = Math.cos(rise) / Math.hypot(x, z);
  return new Vector3(x * level, Math.sin(rise), z * level);
}
