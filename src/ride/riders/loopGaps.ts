/** Metres from `a` to `b`, on a loop the shorter way round. */
export function wrapGap(aM: number, bM: number, lapM: number, loop: boolean): number {
  const gapM = bM - aM;
  return loop && lapM > 0 ? gapM - Math.round(gapM / lapM) * lapM : gapM;
}

/** Place that is as far from the reference as `b` is from `a`. */
export function wrapAlign(referenceM: number, aM: number, bM: number, lapM: number, loop: boolean): number {
  return referenceM + wrapGap(aM, bM, lapM, loop);
}

/**
 * How much faster or slower a rider gets on in a group that keeps together, from the gaps to the others (ahead is
 * positive).
 */
export function togetherFactor(gapsM: readonly number[]): number {
  const known = gapsM.filter((gapM) => !Number.isNaN(gapM));
  if (known.length === 0) return 1;
  const sorted = [0, ...known].toSorted((a, b) => a - b);
  const middle = sorted.length >> 1;
  const median = sorted.length % 2 === 1 ? sorted[middle] : (sorted[middle - 1] + sorted[middle]) / 2;
  const share = 0.015 * Math.max(0, Math.abs(median) - 8);
  return median > 0 ? 1 + Math.min(0.6, share) : 1 - Math.min(0.4, share);
}
