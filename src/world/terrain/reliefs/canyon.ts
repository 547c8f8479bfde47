import { smoothStep } from "../../../core/easing";
import { gradientNoise, rotatedFbm } from "../../space/gradientNoise";
import { terrace } from "../../routes/shaping";
import type { Relief } from "../relief";

/** Table lands with steps of rock, lonely towers, and gorges cut through both. */
export function canyonRelief(seed: number): Relief {
  return (x, z, d) => {
    const wx = x + 210 * rotatedFbm(x / 700, z / 700, seed + 51, 2);
    const wz = z + 210 * rotatedFbm(x / 700 - 2.3, z / 700 + 6.1, seed + 52, 2);
    const open = smoothStep(25, 330, d);
    const mesa = smoothStep(0.16, 0.24, rotatedFbm(wx / 520, wz / 520, seed + 55, 3));
    const butte = smoothStep(0.4, 0.47, rotatedFbm(wx / 190, wz / 190, seed + 56, 2));
    const mesaM = 120 + 70 * (0.5 + 0.5 * gradientNoise(x / 900, z / 900, seed + 57));
    const h =
      230 * smoothStep(120, 700, d * (0.85 + 0.3 * rotatedFbm(x / 2200, z / 2200, seed + 53, 2))) +
      60 * rotatedFbm(wx / 800, wz / 800, seed + 54, 3) * open +
      (mesa * mesaM + 70 * butte) * smoothStep(110, 300, d);
    const gorge = 1 - smoothStep(0.03, 0.1, Math.abs(rotatedFbm(wx / 950 + 3.3, wz / 950 - 1.7, seed + 58, 3)));
    return terrace(h, 30, 0.2, 0.94 * open) - terrace(gorge * smoothStep(200, 420, d) * 120, 24, 0.3, 0.8);
  };
}
