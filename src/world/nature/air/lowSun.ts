import { type LinearColour, linearColour, luminance, mixColours, scaleColour } from "../../../core/colour";
import { smoothStep } from "../../../core/easing";
import type { WeatherLighting } from "../weather/records";

type Sun = Pick<WeatherLighting, "sunElev">;
type Covered = Pick<WeatherLighting, "sunElev" | "cloudCover">;

/** Tints of a low sun's light and of the open sky's, both as bright as white. */
const gold: Readonly<LinearColour> = [1.02, 1.05, 0.66];
const openSky: Readonly<LinearColour> = [0.88, 1.01, 1.2];

/** How much of a sunset's colours there is: from 0 by day to 1 around sunset, and back to 0 at night. */
export const sunsetShare = ({ sunElev }: Sun) => smoothStep(22, 4, sunElev) * smoothStep(-14, -6, sunElev);

/**
 * Draws a colour towards a tint without making it brighter. Themes hold the colours of a low sun as one remembers them;
 * as light on a whole landscape they would be a filter. So this does what eyes do, which get used to them: grey stays
 * grey.
 */
const used = (colour: Readonly<LinearColour>, to: Readonly<LinearColour>, share: number): LinearColour =>
  mixColours(colour, scaleColour(to, luminance(colour)), share);

/**
 * Colour of the sun, and of air and clouds that it shines on. Where clouds have taken the colour already, it isn't made
 * golden.
 */
export function sunColour(hex: number, sun: Sun): LinearColour {
  const colour = linearColour(hex);
  const most = Math.max(...colour);
  const strength = most > 0 ? 1 - Math.min(...colour) / most : 0;
  return used(colour, mixColours([1, 1, 1], gold, strength), 0.75 * sunsetShare(sun));
}

/** How far all glow is gone at dusk below a closed sky, 0 to 1. */
const shutShare = ({ sunElev, cloudCover }: Covered) =>
  smoothStep(3, -3, sunElev) * smoothStep(-14, -6, sunElev) * smoothStep(0.85, 0.93, cloudCover);

/**
 * Colour of haze and of the sky's lowest part. Below closed clouds it is as cool as they are: a brown band would part
 * them from snowy land.
 */
export const horizonColour = (hex: number, light: Covered): LinearColour =>
  used(sunColour(hex, light), openSky, 0.65 * shutShare(light));

/** Colour of the sky around a low sun. */
export const glowColour = (hex: number, light: Covered): LinearColour =>
  scaleColour(sunColour(hex, light), 1 - shutShare(light));

/** Colour of the light that reaches the shade. */
export const shadeColour = (hex: number, sun: Sun): LinearColour =>
  used(linearColour(hex), openSky, 0.8 * sunsetShare(sun));

/**
 * Colour of the sky overhead. Until the sun has set, a pale sky is bright as well. At night, land is darker than any
 * sky, also where the moon shines.
 */
export function zenithColour(hex: number, sun: Sun): LinearColour {
  const share = sunsetShare(sun) * smoothStep(-3, 4, sun.sunElev);
  return scaleColour(
    used(linearColour(hex), openSky, 0.65 * share),
    1 + 0.6 * share + 14 * smoothStep(-14, -24, sun.sunElev),
  );
}
