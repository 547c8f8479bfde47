import { Color } from "three";
import type { ThemePreset } from "../../records";
import { hasBeach } from "../tiles/groundMix";

/** Without a beach, the shore is mud and gravel. */
export function shoreColour(ground: ThemePreset["ground"]): Color {
  const sand = new Color(ground.sand);
  return hasBeach(ground) || ground.sandPhoto === 1 ? sand : sand.lerp(new Color(ground.rock2), 0.6).multiplyScalar(0.8);
}
