import { smoothStep } from "../../../core/easing";
import { erodedFbm, gradientNoise, ridgedMulti, rotatedFbm } from "../../space/gradientNoise";
import { terrace } from "../../routes/shaping";
import type { Relief } from "../relief";

export function winterRelief(seed: number): Relief {
  return (x, z, d) => {
    const wx = x + 280 * rotatedFbm(x / 1300, z / 1300, seed + 11, 2);
    const wz = z + 280 * rotatedFbm(x / 1300 + 4.1, z / 1300 + 2.7, seed + 12, 2);
    const massif = smoothStep(80, 750, d * (0.85 + 0.3 * gradientNoise(x / 2400, z / 2400, seed + 13)));
    const crests = ridgedMulti(wx / 1150, wz / 1150, seed + 14, 4);
    const domes = 0.5 + 0.5 * rotatedFbm(wx / 620, wz / 620, seed + 15, 3);
    const slopes = erodedFbm(wx / 400, wz / 400, seed + 16, 4, 1);
    const h =
      massif * (520 * crests * crests + 260 * domes * domes + 140 * massif + 60 * slopes) +
      14 * rotatedFbm(x / 340, z / 340, seed + 17, 3) * smoothStep(20, 260, d) +
      10 * smoothStep(20, 200, d);
    return terrace(h, 110, 0.35, 0.25 * smoothStep(300, 600, h));
  };
}
