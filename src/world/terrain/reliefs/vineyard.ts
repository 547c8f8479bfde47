import { smoothStep } from "../../../core/easing";
import { fract } from "../../../core/numbers";
import type { CropFields } from "../../records";
import { rotatedFbm } from "../../space/gradientNoise";
import { terrace } from "../../routes/shaping";
import { CropLattice } from "../cropLattice";
import type { Relief } from "../relief";

/** Ridges whose long slopes face the sun, with terraces where vines grow. */
export function vineyardRelief(seed: number, fields: CropFields | undefined, sunAzimDeg: number): Relief {
  const azimuth = (sunAzimDeg * Math.PI) / 180;
  const awayX = -Math.sin(azimuth);
  const awayZ = -Math.cos(azimuth);
  const lattice = fields && new CropLattice(fields, seed);
  return (x, z, d) => {
    const wx = x + 180 * rotatedFbm(x / 900, z / 900, seed + 61, 2);
    const wz = z + 180 * rotatedFbm(x / 900 + 8.1, z / 900, seed + 62, 2);
    const u = (wx * awayX + wz * awayZ) / 780 + 0.8 * rotatedFbm(x / 1400, z / 1400, seed + 63, 2);
    const ridgeM = 140 * (0.6 + 0.4 * rotatedFbm(x / 1600, z / 1600, seed + 64, 2));
    const h =
      smoothStep(16, 240, d) *
        (ridgeM * ridgeProfile(u, 0.74) + 22 * rotatedFbm(wx / 420, wz / 420, seed + 65, 3) - 18) +
      45 * smoothStep(200, 700, d);
    if (!lattice || d <= 35) return h;
    const { pick, edge } = lattice.at(x, z);
    if (pick >= lattice.vineCut) return h;
    return terrace(h, 3.5, 0.32, 0.85 * smoothStep(lattice.margin, lattice.margin + 10, edge) * smoothStep(35, 80, d));
  };
}

/**
 * Profile of a chain of ridges, 0 to 1: one for each whole number of `value`, with its crest at the share `crest` of
 * the way.
 */
export function ridgeProfile(value: number, crest: number): number {
  const along = fract(value);
  return smoothStep(0, crest, along) * (1 - smoothStep(crest, 1, along));
}
