import type { Vector3 } from "three";
import { lerp } from "../../../core/easing";
import type { RiderFigure } from "../../records";

const darkBelow = 0.3;

/**
 * Places the soft shadow below a rider: faint where shadow maps show a real one, and stretched away from the sun where
 * there are none. `sunShadow`, from 0 to 1, tells how dark shadows in the sun are: below clouds there is only this soft
 * one, and it has no direction.
 */
export function placeBlobShadow(
  figure: RiderFigure,
  hasShadowMaps: boolean,
  sunShadow: number,
  { x, y, z }: Vector3,
  daylight: number,
): void {
  figure.setBlobShadow(lerp(0.7, hasShadowMaps ? 0.32 : 0.75, sunShadow));
  const level = Math.hypot(x, z);
  const isRound = hasShadowMaps || sunShadow < 0.5 || level < 0.001 || daylight < darkBelow;
  const lengthM = isRound ? 0 : Math.min(4.5, (1.5 * level) / Math.max(0.12, y));
  figure.setBlobSun(level > 0.001 ? -x / level : 0, level > 0.001 ? -z / level : 0, lengthM);
}
