import { Color } from "three";
import type { ThemePreset } from "../../records";

const stones = new Color(0xa6917c);

/** Where nothing grows, weathered stones and dust pale the earth's own colour. */
export function earthColour(hex: number, { soilPhoto }: ThemePreset["ground"]): Color {
  return new Color(hex).lerp(stones, 0.5 * soilPhoto);
}
