import type { LinearColour } from "../../../core/colour";
import type { LightRecord, ThemeLight } from "./records";

/**
 * Factor on the sun's light that land throws back. Land is in the sun as far as one sees, and lights what stands on it
 * from all sides.
 */
const returned = 3;

/** What sunlit land throws back up, as light in the picture of the sky, which `environment` weakens again. */
export function groundGlow(
  { hemi }: Pick<ThemeLight, "hemi">,
  { sun, environment }: Pick<LightRecord, "sun" | "environment">,
): LinearColour {
  const share = (returned * sun.intensity * Math.max(sun.dir.y, 0)) / (Math.PI * Math.max(environment, 0.0001));
  return hemi.ground.map((part, i) => part * sun.colour[i] * share) as LinearColour;
}
