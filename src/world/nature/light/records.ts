import type { Vector3Like } from "three";
import type { LinearColour } from "../../../core/colour";
import type { SkyTrim } from "../weather/themeWeather";

/** All the light of a world at one moment. Another moment is another record: none is ever changed. */
export interface LightRecord {
  /**
   * The sun by day, the moon at night. `dir` is a unit vector towards it; `shadow`, from 0 to 1, is how dark its
   * shadows are.
   */
  sun: { dir: Vector3Like; colour: LinearColour; intensity: number; shadow: number };
  hemi: { sky: LinearColour; ground: LinearColour; intensity: number };
  /** How strongly the sky's picture lights what stands below it. */
  environment: number;
  /** Factor on the theme's own sky. 0 hides it, because the weather brings another. */
  sky: number;
  /** `density` per metre. */
  fog: { colour: LinearColour; density: number };
  exposure: number;
}

/** The light of a theme's own sky, with what the theme asks of every light. */
export interface ThemeLight extends LightRecord {
  trim: SkyTrim;
  envGain: number;
  /** Factor from the haze's colour to that of the clear sky 8° above the horizon. */
  hazeRise?: Readonly<LinearColour>;
}
