import type { Vector3Like } from "three";
import { type LinearColour, linearColour, luminance, mixColours, scaleColour } from "../../../core/colour";
import { clamp } from "../../../core/numbers";
import type { ThemePreset } from "../../records";
import { skyShare } from "../../shaders/skyMirror";
import { directionFromAngles } from "../weather/directionFromAngles";
import { defaultSkyTrim } from "../weather/themeWeather";
import type { ThemeLight } from "./records";
import { fitSunHeight } from "./sunHeight";

/** Factor that makes a sky as bright above its horizon as all others. */
export const skyScale = (horizon: LinearColour): number => 1 / Math.max(0.0001, luminance(horizon));

/**
 * Light under a computed sky. `horizon` is the colour above its horizon, `clear` that between its clouds 8° high, if
 * anybody could tell.
 */
export function themeLight(
  { id, sky, light, fog, atmosphere }: ThemePreset,
  horizon?: LinearColour,
  clear?: LinearColour,
): ThemeLight {
  const haze = hazeColour(linearColour(fog), atmosphere.hazeTint, horizon);
  return {
    sun: {
      dir: directionFromAngles(sky.sunElev, sky.sunAzim),
      colour: linearColour(light.sun),
      intensity: 1.2 * light.sunIntensity,
      shadow: 1,
    },
    hemi: { sky: linearColour(light.hemiSky), ground: linearColour(light.hemiGround), intensity: 0.25 * light.hemi },
    environment: skyShare,
    sky: 1,
    fog: { colour: haze, density: atmosphere.fogDensity },
    exposure: light.exposure,
    trim: defaultSkyTrim(id),
    envGain: atmosphere.envGain ?? 1,
    ...(horizon && clear && { hazeRise: hazeRise(haze, scaleColour(clear, skyScale(horizon))) }),
  };
}

/** Light under the theme's photo, which tells where the sun stands and lights the ground from below, too. */
export function photoLight(
  theme: ThemePreset,
  { horizon, clear, sunDir }: { horizon: LinearColour; clear?: LinearColour; sunDir: Vector3Like },
): ThemeLight {
  const light = themeLight(theme, horizon, clear);
  return {
    ...light,
    sun: { ...light.sun, dir: fitSunHeight(sunDir, theme.atmosphere.sunMin) },
    hemi: { ...light.hemi, intensity: 0 },
    environment: skyScale(horizon) * skyShare * light.envGain,
  };
}

/** Factor that turns the haze's colour into that of the clear sky. */
export const hazeRise = (haze: Readonly<LinearColour>, clear: Readonly<LinearColour>): LinearColour =>
  haze.map((channel, i) => clamp(clear[i] / Math.max(channel, 0.0001), 0.1, 1.5)) as LinearColour;

/** The sky's own colour, blended towards the theme's without getting any brighter. */
function hazeColour(own: LinearColour, tint: number, horizon?: LinearColour): LinearColour {
  const haze = horizon ? scaleColour(horizon, skyScale(horizon)) : own;
  return mixColours(haze, scaleColour(own, luminance(haze) / Math.max(0.0001, luminance(own))), tint);
}
