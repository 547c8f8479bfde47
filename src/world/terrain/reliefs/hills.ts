import { smoothStep } from "../../../core/easing";
import { erodedFbm, rotatedFbm } from "../../space/gradientNoise";
import type { Relief } from "../relief";

export function hillsRelief(seed: number): Relief {
  return (x, z, d) => {
    const wx = x + 220 * rotatedFbm(x / 900, z / 900, seed + 21, 2);
    const wz = z + 220 * rotatedFbm(x / 900 - 5.2, z / 900 + 1.9, seed + 22, 2);
    const hills = 0.5 + 0.5 * rotatedFbm(wx / 640, wz / 640, seed + 23, 4);
    const knolls = Math.max(0, rotatedFbm(wx / 230, wz / 230, seed + 24, 3));
    const slopes = erodedFbm(wx / 260, wz / 260, seed + 25, 4, 1);
    return (
      smoothStep(14, 220, d) * (165 * hills * Math.sqrt(hills) + 55 * knolls * Math.sqrt(knolls) + 12 * slopes - 30) +
      50 * smoothStep(200, 700, d)
    );
  };
}
