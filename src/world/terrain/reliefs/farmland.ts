import { lerp, smoothStep } from "../../../core/easing";
import type { CropFields } from "../../records";
import { rotatedFbm } from "../../space/gradientNoise";
import { hash3 } from "../../space/random";
import { CropLattice } from "../cropLattice";
import type { Relief } from "../relief";

/** Gently rolling land, each plot a little higher or lower than the next. */
export function farmlandRelief(seed: number, fields: CropFields | undefined): Relief {
  const lattice = fields && new CropLattice(fields, seed);
  const plotM = (i: number, j: number) => 2.4 * (hash3(i, j, seed + 71) - 0.5);

  /** Height that a place gets from its plot. Two plots meet at their common edge, at the mean of their heights. */
  const plotOffset = (plots: CropLattice, x: number, z: number): number => {
    const { edge, ex, ez, i, j } = plots.at(x, z);
    const own = plotM(i, j);
    if (edge >= 5) return own;
    // Looks just beyond the place's mirror image on the other side of the edge, which lies in the neighbouring plot. On
    // the edge itself there is no direction to look in.
    const reach = edge > 1e-6 ? (2 * edge + 0.02) / edge : 0;
    const beyond = plots.at(x + ex * reach, z + ez * reach);
    return lerp(plotM(beyond.i, beyond.j), own, 0.5 + 0.5 * smoothStep(0, 5, edge));
  };

  return (x, z, d) => {
    const wx = x + 260 * rotatedFbm(x / 1200, z / 1200, seed + 72, 2);
    const wz = z + 260 * rotatedFbm(x / 1200 - 4.4, z / 1200, seed + 73, 2);
    const h =
      smoothStep(14, 300, d) *
        (40 * rotatedFbm(wx / 1150, wz / 1150, seed + 74, 3) + 10 * rotatedFbm(wx / 360, wz / 360, seed + 75, 3)) +
      40 * smoothStep(250, 750, d) * (0.5 + 0.5 * rotatedFbm(x / 1500, z / 1500, seed + 76, 2));
    return lattice && d > 30 ? h + plotOffset(lattice, x, z) * smoothStep(30, 70, d) : h;
  };
}
