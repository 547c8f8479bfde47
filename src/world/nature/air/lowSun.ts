import { type LinearColour, linearColour, luminance, mixColours, scaleColour } from "../../../core/colour";
import { smoothStep } from "../../../core/easing";
import type { WeatherLighting } from "../weather/records";

type Sun = Pick<WeatherLighting, "sunElev">;
type Covered = Pick<WeatherLighting, "sunElev" | "cloudCover">;

/** As bright as white. */
const gold: Readonly<LinearColour> = [1.02, 1.05, 0.66];
const openSky: Readonly<LinearColour> = [0.88, 1.01, 1.2];

/** From 0 by day to 1 around sunset, and back to 0 at night. */
export const sunsetShare = ({ sunElev }: Sun) => smoothStep(22, 4, sunElev) * smoothStep(-14, -6, sunElev);

/**
 * The colours of a low sun are written down as one remembers them. As light on a whole landscape they would be a filter: so eyes get used to
 * them, and grey stays grey.
 */
const used = (colour: Readonly<LinearColour>, to: Readonly<LinearColour>, share: number): LinearColour =>
  mixColours(colour, scaleColour(to, luminance(colour)), share);

/** Of the sun, and of air and clouds that it shines on. Where clouds have taken the colour already, there is no gold. */
export function sunColour(hex: number, sun: Sun): LinearColour {
  const colour = linearColour(hex);
  const most = Math.max(...colour);
  const strength = most > 0 ? 1 - Math.min(...colour) / most : 0;
  return used(colour, mixColours([1, 1, 1], gold, strength), 0.75 * sunsetShare(sun));
}

/** From 0 to 1 at dusk below a closed sky: nothing glows there any more. */
const shutShare = ({ sunElev, cloudCover }: Covered) =>
  smoothStep(3, -3, sunElev) * smoothStep(-14, -6, sunElev) * smoothStep(0.85, 0.93, cloudCover);

/** Of haze and the sky's lowest part. Below such clouds it is as cool as they are: a brown band would part them from snowy land. */
export const horizonColour = (hex: number, light: Covered): LinearColour =>
  used(sunColour(hex, light), openSky, 0.65 * shutShare(light));

/** Of the sky around a low sun. */
export const glowColour = (hex: number, light: Covered): LinearColour =>
  scaleColour(sunColour(hex, light), 1 - shutShare(light));

/** Colour of the light that reaches the shade. */
export const shadeColour = (hex: number, sun: Sun): LinearColour =>
  used(linearColour(hex), openSky, 0.8 * sunsetShare(sun));

/** Overhead. Until the sun has set, a pale sky is bright as well. At night, land is darker than any sky, also where the moon shines. */
export function zenithColour(hex: number, sun: Sun): LinearColour {
  const share = sunsetShare(sun) * smoothStep(-3, 4, sun.sunElev);
  return scaleColour(
    used(linearColour(hex), openSky, 0.65 * share),
    1 + 0.6 * share + 14 * smoothStep(-14, -24, sun.sunElev),
  );
}
