/** Where wide steps lead down to the river, as a stretch of the route and its side. */
export const riverSteps = { side: -1, from: 8480, to: 8690 } as const;

/** The square before the landing stages. */
export const landingSquare = { side: 1, from: 880, to: 1260 } as const;

/**
 * Distances from the road's middle between which both squares by the river lie. Then comes the bank, where nothing
 * grows.
 */
const riverSquareReach = [34, 68] as const;
const aroundStepsM = 20;

/** Whether a place `out` metres beside the road lies on one of the squares by the river. */
export function isRiverSquare(d: number, side: -1 | 1, out: number): boolean {
  if (out < riverSquareReach[0] || out > riverSquareReach[1]) return false;
  const { from, to } =
    side === landingSquare.side
      ? landingSquare
      : { from: riverSteps.from - aroundStepsM, to: riverSteps.to + aroundStepsM };
  return from < d && d < to;
}
