import { MathUtils, Vector3, type Vector3Like } from "three";
import { clamp } from "../../../core/numbers";

const highestY = Math.sin(MathUtils.degToRad(38));

/** Moves the sun of a sky photo to where it gives shadows that one can see: not too low, never too high. */
export function fitSunHeight(photoSun: Vector3Like, sunMinDeg = 0): Vector3 {
  const sunDir = new Vector3().copy(photoSun);
  if (sunDir.y < 0.2) {
    sunDir.y = 0.2;
    sunDir.normalize();
  }
  const y = clamp(sunDir.y, Math.sin(MathUtils.degToRad(sunMinDeg)), highestY);
  const level = Math.hypot(sunDir.x, sunDir.z);
  const scale = level > 1e-6 ? Math.sqrt(1 - y * y) / level : 0;
  return sunDir.set(sunDir.x * scale, y, sunDir.z * scale);
}
