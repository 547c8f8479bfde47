/** Distance from the road's middle to the edge of the asphalt. */
export const roadHalfWidthM = 4.6;
export const shoulderWidthM = 1.1;
/** Distance from the road's middle to the outer edge of the pavements in a city. */
export const walkEndM = 7.5;

/** Height of the road's surface beside its middle line: a crown, a small step at the edge, a falling shoulder. */
export function roadProfileHeight(lateralM: number): number {
  const beside = Math.abs(lateralM);
  if (beside <= roadHalfWidthM) return 0.04 * (1 - beside / roadHalfWidthM);
  return -0.02 - 0.08 * Math.min(1, (beside - roadHalfWidthM) / shoulderWidthM);
}
