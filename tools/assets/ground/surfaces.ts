import { grass } from "./grass";
import type { GroundBuilder } from "./ground";

export interface Surface {
  build: GroundBuilder;
  /** How high it stands out, as a share of the picture's width. */
  depth: number;
  /** What one picture covers. */
  metres: number;
}

export const surfaces: Record<string, Surface> = {
  grass_ground: { build: grass, depth: 0.02, metres: 2.7 },
};
