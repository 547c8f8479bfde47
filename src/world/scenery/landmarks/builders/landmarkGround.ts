import type { HeightAt } from "../../../landscape/buildSite";
import type { PlacedLandmark } from "../siting/placedLandmark";

/**
 * Returns heights of the ground in a landmark's own coordinates: metres along its x axis, to its front and above its
 * base.
 */
export function groundOf(
  { x, y, z, yaw }: Pick<PlacedLandmark, "x" | "y" | "z" | "yaw">,
  groundAt: HeightAt,
): HeightAt {
  const [sin, cos] = [Math.sin(yaw), Math.cos(yaw)];
  return (right, ahead) => groundAt(x + cos * right + sin * ahead, z - sin * right + cos * ahead) - y;
}
