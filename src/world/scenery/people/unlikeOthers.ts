import { coloursApart } from "./personColors";

/** What one sees of somebody from afar. */
export interface Appearance {
  x: number;
  z: number;
  /** Left out where all are of a few shapes: only their clothes tell them apart. */
  figure?: string;
  top: number | undefined;
}

const tries = 6;
/** Metres beyond which nobody compares two people. */
const comparedM = 80;
/** Distance below which two colours look alike. From a bicycle, reds are one colour, and so are greens. */
const alike = 65;
/** Factor on the distance to somebody of the same figure in other clothes, who is only noticed close by. */
const figureShare = 4;

/**
 * Tries several ways to dress somebody, and returns the first that nobody near looks like; else the one whose like is
 * furthest away.
 */
export function unlikeOthers<T extends Appearance>(others: readonly Appearance[], dress: (attempt: number) => T): T {
  let best = dress(0);
  let bestM = likeM(best, others);
  for (let attempt = 1; attempt < tries && bestM < comparedM; attempt++) {
    const one = dress(attempt);
    const awayM = likeM(one, others);
    if (awayM > bestM) [best, bestM] = [one, awayM];
  }
  return best;
}

function likeM({ x, z, figure, top }: Appearance, others: readonly Appearance[]): number {
  let leastM = Infinity;
  for (const other of others) {
    const awayM = Math.hypot(other.x - x, other.z - z);
    if (awayM >= leastM) continue;
    if (top !== undefined && other.top !== undefined && coloursApart(top, other.top) < alike) leastM = awayM;
    else if (figure !== undefined && other.figure === figure) leastM = Math.min(leastM, figureShare * awayM);
  }
  return leastM;
}
