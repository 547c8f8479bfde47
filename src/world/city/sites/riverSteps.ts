/** Where wide steps lead down to the river, as a stretch of the route and its side. */
export const riverSteps = { side: -1, from: 8480, to: 8690 } as const;

/** The square before the landing stages. */
export const landingSquare = { side: 1, from: 880, to: 1260 } as const;

/** Both squares by the river begin and end so far beside the road. */
export const riverSquareReach = [34, 64.5] as const;
const aroundStepsM = 20;

/** Whether one of them lies there, or the steps: a place `out` metres beside the road. */
export function isRiverSquare(d: number, side: -1 | 1, out: number): boolean {
  const reachesWater = side === riverSteps.side && riverSteps.from < d && d < riverSteps.to;
  if (out < riverSquareReach[0] || (out > riverSquareReach[1] && !reachesWater)) return false;
  const { from, to } = side === landingSquare.side ? landingSquare : { from: riverSteps.from - aroundStepsM, to: riverSteps.to + aroundStepsM };
  return from < d && d < to;
}
