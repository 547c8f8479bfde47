import { type LinearColour, linearColour, luminance, mixColours, scaleColour } from "../../../core/colour";
import type { LightRecord } from "./records";

const plaster = linearColour(0xf2e6d4);
/** Share of the sun's light that house fronts throw back onto the road, and the road onto them. */
const [toRoad, toFronts] = [0.28, 0.1];

/** How much paler than the sun's own colour the light from house fronts is, as they are also lit by the sky. */
const paler = 0.6;

/**
 * In a city, pale house fronts light the shade as well: by the sky alone, streets would be as dark and blue as at dusk.
 */
export function betweenHouses<L extends LightRecord>(light: L): L {
  const { sun, hemi } = light;
  const intensity = hemi.intensity + toRoad * sun.intensity;
  const thrown = mixColours(sun.colour, scaleColour([1, 1, 1], luminance(sun.colour)), paler);
  const joined = (own: Readonly<LinearColour>, share: number) =>
    own.map(
      (part, i) =>
        (part * hemi.intensity + share * sun.intensity * thrown[i] * plaster[i]) / Math.max(intensity, 0.0001),
    ) as LinearColour;
  return { ...light, hemi: { sky: joined(hemi.sky, toRoad), ground: joined(hemi.ground, toFronts), intensity } };
}
