import { MathUtils, type Vector3 } from "three";
import { clamp } from "../../../core/numbers";

const highestY = Math.sin(MathUtils.degToRad(38));

/** Keeps the sun of a sky photo where it gives shadows that one can see: not too low, never too high. */
export function fitSunHeight(sunDir: Vector3, sunMinDeg = 0): void {
  if (sunDir.y < 0.2) {
    sunDir.y = 0.2;
    sunDir.normalize();
  }
  const y = clamp(sunDir.y, Math.sin(MathUtils.degToRad(sunMinDeg)), highestY);
  const level = Math.hypot(sunDir.x, sunDir.z);
  const scale = level > 1e-6 ? Math.sqrt(1 - y * y) / level : 0;
  sunDir.set(sunDir.x * scale, y, sunDir.z * scale);
}
