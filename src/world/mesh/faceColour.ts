import { srgbToLinear } from "../../core/colour";
import type { Triple } from "./polygons";

const linear = Float64Array.from({ length: 256 }, (_, channel) => srgbToLinear(channel / 255));

/** Writes the colour 0xRRGGBB as linear light, for vertices. */
export function faceColour(out: Triple, hex: number, brightness = 1): void {
  for (let i = 0; i < 3; i++) out[i] = linear[(hex >> (16 - 8 * i)) & 255] * brightness;
}

/** A brightness by chance, from 1 - spread to 1 + spread, so that large walls don't look flat. */
export const chanceBrightness = (random: () => number, spread: number): number => 1 + (random() - 0.5) * 2 * spread;
