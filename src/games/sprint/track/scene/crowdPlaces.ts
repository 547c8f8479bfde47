import { hash01 } from "../../../kit/numbers";
import { spectatorVariants } from "../art/spectators";

/** Everybody who came to see a heat, the farthest first. */
export interface CrowdPlaces {
  finishM: number;
  count: number;
  x: number[];
  /** Metres to the right of the road's middle. */
  lat: number[];
  variant: number[];
  /** Phase of their bouncing, in radians. */
  phase: number[];
}

export const barrierM = 4.05;
/** Metres before and after the finish line at which the crowd begins and ends. */
export const [crowdBeforeM, crowdAfterM] = [75, 12];
const slotM = 1.15;

/** Places the crowd, denser towards the line, where a second row stands behind the first. */
export function placeCrowd(finishM: number): CrowdPlaces {
  const crowd: CrowdPlaces = { finishM, count: 0, x: [], lat: [], variant: [], phase: [] };
  const everybody: (readonly [x: number, lat: number, variant: number, phase: number])[] = [];
  for (let slot = Math.ceil((finishM - crowdBeforeM) / slotM); slot * slotM <= finishM + crowdAfterM; slot++) {
    const closeness = 1 - Math.min(1, Math.abs(finishM - slot * slotM) / crowdBeforeM);
    for (const side of [-1, 1]) {
      for (const row of [0, 1]) {
        const chance = (salt: number) => hash01(slot + 0.37 * side + 0.19 * row + salt);
        const c = chance(0);
        if (c > 0.35 + 0.6 * closeness || (row === 1 && closeness < 0.55)) continue;
        everybody.push([
          slot * slotM + (c - 0.5) * 0.5,
          side * (barrierM + 0.9 + 0.85 * row + 0.25 * chance(31)),
          Math.floor(chance(57) * spectatorVariants),
          chance(83) * 2 * Math.PI,
        ]);
      }
    }
  }
  for (const [x, lat, variant, phase] of everybody.sort((a, b) => b[0] - a[0])) {
    crowd.x.push(x);
    crowd.lat.push(lat);
    crowd.variant.push(variant);
    crowd.phase.push(phase);
  }
  crowd.count = everybody.length;
  return crowd;
}

/** How excited the crowd is, 0 to 1, while the first racer has `leftM` metres to go. */
export const crowdLevel = (leftM: number): number => (leftM <= 0 ? 1 : Math.max(0, 1 - leftM / 120) ** 1.5);
