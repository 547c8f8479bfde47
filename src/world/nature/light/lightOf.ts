import { type LinearColour, linearColour, luminance, mixColours, scaleColour } from "../../../core/colour";
import { clamp } from "../../../core/numbers";
import { skyShare } from "../../shaders/skyMirror";
import { twilightOf } from "../air/earthShadow";
import { horizonColour, shadeColour, sunColour } from "../air/lowSun";
import { directionFromAngles } from "../weather/directionFromAngles";
import type { WeatherLighting } from "../weather/records";
import type { LightRecord, ThemeLight } from "./records";

const stormSky = linearColour(0x6a7a96);
/**
 * What lights land when the sun has gone: the west on one side, and a deep sky on the other. With more red or violet,
 * roads would be purple.
 */
const emberSky = linearColour(0xffb070);
const deepSky: Readonly<LinearColour> = [0.66, 1.02, 1.7];

/**
 * Light of a theme in some weather: the theme's own light, a little trimmed, or all of it anew where the weather brings
 * another sky.
 */
export function lightOf({ trim, envGain, ...own }: ThemeLight, weather: WeatherLighting): LightRecord {
  const shadow = weather.shadowStrength;
  if (!weather.replaceSky) {
    return {
      ...own,
      sun: { ...own.sun, shadow },
      // Photos look brighter above a landscape than they were.
      sky: own.sky * trim.horizon,
      fog: { ...own.fog, colour: scaleColour(own.fog.colour, trim.horizon) },
      exposure: own.exposure * trim.exposure,
    };
  }
  const storm = clamp(weather.storm, 0, 1);
  // The hard contrast of a storm would turn wet land black, by day even darker than on a clear night.
  const fill = 1 + (weather.time === "night" ? 0.5 : 2) * storm;
  const afterglow = twilightOf(weather);
  const shade = shadeColour(weather.hemiSky, weather);
  return {
    sun: {
      dir: directionFromAngles(weather.lightElev, weather.lightAzim),
      colour: mixColours(sunColour(weather.sunColor, weather), emberSky, 0.35 * afterglow),
      intensity: weather.sunIntensity * 1.2 * (1 - 0.6 * storm),
      shadow,
    },
    hemi: {
      sky: mixColours(mixColours(shade, scaleColour(deepSky, luminance(shade)), afterglow), stormSky, 0.5 * storm),
      ground: scaleColour(sunColour(weather.hemiGround, weather), 1 - 0.3 * storm),
      intensity: weather.hemiIntensity * (1 - 0.2 * storm) * fill,
    },
    environment: skyShare * weather.envIntensity * envGain * (1 - 0.25 * storm),
    sky: 0,
    fog: {
      colour: scaleColour(horizonColour(weather.fogColor, weather), weather.sky.gain),
      density: own.fog.density * weather.fogDensity,
    },
    exposure: own.exposure * weather.exposure * (1 - 0.14 * storm),
  };
}
