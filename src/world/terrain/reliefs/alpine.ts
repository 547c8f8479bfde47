import { smoothStep } from "../../../core/easing";
import { erodedFbm, gradientNoise, ridgedMulti, rotatedFbm } from "../../space/gradientNoise";
import { hash3 } from "../../space/random";
import { terrace } from "../../routes/shaping";
import type { Relief } from "../relief";

export function alpineRelief(seed: number): Relief {
  return (x, z, d) => {
    const wx = x + 340 * rotatedFbm(x / 1500, z / 1500, seed + 1, 2);
    const wz = z + 340 * rotatedFbm(x / 1500 + 7.3, z / 1500 - 3.1, seed + 2, 2);
    const away = d * (0.8 + 0.4 * gradientNoise(x / 2600, z / 2600, seed + 3));
    const massif = smoothStep(60, 700, away);
    const crests = ridgedMulti(wx / 820, wz / 820, seed + 4, 4);
    const slopes = erodedFbm(wx / 300, wz / 300, seed + 5, 4, 1.2);
    const spurs = ridgedMulti(wx / 360, wz / 360, seed + 8, 3);
    let h =
      massif * (850 * crests * Math.sqrt(crests) + 240 * massif + 100 * slopes) +
      smoothStep(30, 420, away) * (40 + 150 * spurs * spurs) +
      7 * gradientNoise(x / 260, z / 260, seed + 6) * smoothStep(15, 140, d);
    if (away > 260) h -= alpineBasin(wx, wz, seed + 7) * smoothStep(260, 520, h) * (1 - smoothStep(1100, 1500, h));
    return terrace(h, 90, 0.45, 0.3 * smoothStep(160, 480, h));
  };
}

const cellM = 900;

/** Depth of the round hollow that glaciers left in some places. */
export function alpineBasin(x: number, z: number, seed: number): number {
  const ci = Math.floor(x / cellM);
  const cj = Math.floor(z / cellM);
  const draw = hash3(ci, cj, seed);
  if (draw > 0.6) return 0;
  const dx = x - (ci + 0.29 + 0.42 * hash3(ci, cj, seed + 1)) * cellM;
  const dz = z - (cj + 0.29 + 0.42 * hash3(ci, cj, seed + 2)) * cellM;
  const r = 160 + 90 * hash3(ci, cj, seed + 3);
  const inside = 1 - (dx * dx + dz * dz) / (r * r);
  return inside <= 0 ? 0 : inside * inside * (70 + (110 * draw) / 0.6);
}
