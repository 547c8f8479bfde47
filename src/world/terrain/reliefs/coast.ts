import { smoothStep } from "../../../core/easing";
import { erodedFbm, rotatedFbm } from "../../space/gradientNoise";
import type { Relief } from "../relief";

export function coastRelief(seed: number): Relief {
  return (x, z, d) => {
    const wx = x + 200 * rotatedFbm(x / 800, z / 800, seed + 41, 2);
    const wz = z + 200 * rotatedFbm(x / 800 + 3.7, z / 800, seed + 42, 2);
    const hills = 0.5 + 0.5 * rotatedFbm(wx / 700, wz / 700, seed + 43, 4);
    const slopes = erodedFbm(wx / 300, wz / 300, seed + 44, 4, 1);
    const far = smoothStep(200, 700, d) * (0.5 + 0.5 * rotatedFbm(x / 1300, z / 1300, seed + 45, 2));
    return smoothStep(20, 300, d) * (34 * hills * Math.sqrt(hills) + 7 * slopes) + 70 * far;
  };
}
