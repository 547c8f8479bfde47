import type { HeightAt } from "../../../landscape/buildSite";
import type { PlacedLandmark } from "../siting/placedLandmark";

/** The ground around a landmark in its own metres: to its right, to its front, above its base. */
export function groundOf(
  { x, y, z, yaw }: Pick<PlacedLandmark, "x" | "y" | "z" | "yaw">,
  groundAt: HeightAt,
): HeightAt {
  const [sin, cos] = [Math.sin(yaw), Math.cos(yaw)];
  return (right, ahead) => groundAt(x + cos * right + sin * ahead, z - sin * right + cos * ahead) - y;
}
