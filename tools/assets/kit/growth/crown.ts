import { goldenAngle } from "../../../../src/core/numbers";
import type { Chance } from "../chance";
import { noise3 } from "../noise";
import type { Point } from "../vectors";
import type { Clump, Outline } from "./leaves";

export interface CrownForm {
  /** Heights of its foot and its top, in metres. */
  footM: number;
  topM: number;
  radiusM: number;
  /** Where it is widest, from 0 at the foot to 1 at the top. */
  widest?: number;
  /** Shape of the outline: 1 is a double cone, 2 an egg, 3 nearly a cylinder. */
  fullness?: number;
  /** How far its outline goes in and out, 0 to 1. */
  lobes?: number;
  /** Factor for the size of the clumps; 1 if not given. */
  clump?: number;
  /** Height of the clumps against their width: boughs that rise steeply have tall ones. */
  tall?: number;
}

/** Scatters clumps of leaves just inside the crown's outline. */
export function crownClumps(draw: Chance, form: CrownForm, count: number): Clump[] {
  const { footM, topM, radiusM, lobes = 0.2, clump = 1, tall = 0.82 } = form;
  const {
    reach: [, halfM],
  } = outlineOf(form);
  const area = 4 * Math.PI * (0.75 * radiusM) * (0.75 * halfM + 0.25 * radiusM);
  const sizeM = Math.min(0.62 * radiusM, Math.sqrt(area / count / Math.PI) * 1.2) * clump;
  const seed = Math.floor(draw() * 1000);
  return Array.from({ length: count }, (_, i) => {
    const turn = i * goldenAngle + draw.between(-0.25, 0.25);
    const own = sizeM * draw.between(0.7, 1.3);
    const share = (i + 0.5) / count;
    const y = footM + 0.85 * tall * own + share * (topM - footM - 1.83 * tall * own);
    const dent = 1 + lobes * 1.6 * (noise3(Math.cos(turn) * 1.6, share * 3, Math.sin(turn) * 1.6, seed) - 0.62);
    const out = Math.max(0, (radiusAt(form, share) - 0.85 * own) * dent);
    return { at: [Math.cos(turn) * out, y, Math.sin(turn) * out], radius: [own, own * tall, own] };
  });
}

export function radiusAt({ radiusM, widest = 0.42, fullness = 2 }: CrownForm, share: number): number {
  const away = Math.min(1, share < widest ? (widest - share) / widest : (share - widest) / (1 - widest));
  return radiusM * (1 - away ** fullness) ** (1 / fullness);
}

export function outlineOf({ footM, topM, radiusM, widest = 0.42 }: CrownForm): Outline {
  const middle: Point = [0, footM + ((topM - footM) * (0.5 + widest)) / 2, 0];
  return { middle, reach: [radiusM, (topM - footM) / 2, radiusM] };
}
