import { Color } from "three";
import type { ThemePreset } from "../../records";

const stones = new Color(0xa6917c);

/** Pales the ground's colour towards weathered stones and dust, by the weight of bare soil in the theme. */
export function earthColour(hex: number, { soilPhoto }: ThemePreset["ground"]): Color {
  return new Color(hex).lerp(stones, 0.5 * soilPhoto);
}
