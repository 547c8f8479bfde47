import { Color } from "three";
import type { ThemePreset } from "../../records";

/** Away from coasts and deserts, shores are mud and gravel. */
export function shoreColour(ground: ThemePreset["ground"]): Color {
  const sand = new Color(ground.sand);
  return ground.beach > 3 || ground.sandPhoto === 1 ? sand : sand.lerp(new Color(ground.rock2), 0.6).multiplyScalar(0.8);
}
