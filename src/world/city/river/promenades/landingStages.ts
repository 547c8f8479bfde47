import type { WorldLayout } from "../../../records";
import { besideRoute } from "../../../routes/besideRoute";
import type { BankPlace } from "../bank/bankSamples";
import { quayM, towpathM } from "../bank/findBankEdges";

/** Where ships lie on the right of the road. Places are on the ground plane. */
export interface LandingStage {
  /** Route distance. */
  d: number;
  /** Directions on the ground: to the right of the road, and along it. */
  nx: number;
  nz: number;
  dx: number;
  dz: number;
  /** Metres from the road to the water. */
  kante: number;
  /** Altitude of the water. */
  wasser: number;
  ponton: BankPlace;
  schiff: BankPlace;
  /** End of the gangway on the land, with its altitude. */
  steg: BankPlace & { y: number };
}

const stagesM = [1060, 1145, 1230];
const [nearestM, farthestM, stepM] = [40, 160, 0.5];
/** Metres by which the bank's stones reach into the water. Pontoons lie clear of them. */
const stonesM = 4;
const pontoonM = 6.5 + stonesM;
const shipM = 14.9 + stonesM;
const gangwayM = 5.2;

/** Finds the landing stages, without those for which the river is too far from the road. */
export function landingStages({ route, field, grid }: Pick<WorldLayout, "route" | "field" | "grid">): LandingStage[] {
  return stagesM.flatMap((d): LandingStage[] => {
    let quay: { lateralM: number; level: number } | undefined;
    for (let lateralM = nearestM; lateralM < farthestM; lateralM += stepM) {
      const { x, z, dirX: dx, dirZ: dz } = besideRoute(route, d, lateralM);
      const river = field.riverAt(x, z);
      if (!river) continue;
      const height = grid.heightAt(x, z);
      if (!quay && height <= river.alt + quayM) quay = { lateralM, level: river.alt };
      if (!quay || (height > river.alt + 0.1 && field.riverClear(x, z) >= -1)) continue;
      const [nx, nz] = [-dz, dx];
      const out = (moreM: number): BankPlace => ({ x: x + nx * moreM, z: z + nz * moreM });
      return [
        {
          d,
          nx,
          nz,
          dx,
          dz,
          kante: lateralM,
          wasser: quay.level,
          ponton: out(pontoonM),
          schiff: out(shipM),
          steg: { ...out(quay.lateralM + gangwayM - lateralM), y: quay.level + towpathM },
        },
      ];
    }
    return [];
  });
}
