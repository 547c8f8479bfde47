import { smoothStep } from "../../../core/easing";
import { rotatedFbm } from "../../space/gradientNoise";
import { hash3 } from "../../space/random";
import type { Relief } from "../relief";

/** Long ridges that all run in one direction, as the ice has left them. */
export function lakeRelief(seed: number): Relief {
  const angle = hash3(3, 9, seed + 31) * Math.PI;
  const ca = Math.cos(angle);
  const sa = Math.sin(angle);
  return (x, z, d) => {
    const u = x * ca + z * sa + 160 * rotatedFbm(x / 900, z / 900, seed + 32, 2);
    const v = -x * sa + z * ca;
    const ridge = Math.max(0, rotatedFbm(u / 720, v / 250, seed + 33, 4) + 0.12);
    const far = smoothStep(200, 750, d) * (0.55 + 0.45 * rotatedFbm(x / 1100, z / 1100, seed + 34, 2));
    return (
      smoothStep(20, 300, d) * (62 * ridge * Math.sqrt(ridge) + 8 * rotatedFbm(x / 190, z / 190, seed + 35, 3)) +
      85 * far
    );
  };
}
