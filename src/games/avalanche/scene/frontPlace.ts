import { avalancheGap, type AvalancheState } from "../avalancheState";
import type { AvalancheView } from "../avalancheView";

/**
 * Screen x at which the front of the avalanche is drawn. From far away it still shows at the left edge, but keeps some
 * distance to the rider until it is really there. Riders who are caught see it sweep over them; after the summit it
 * slides away.
 */
export function avalancheFrontX(
  state: AvalancheState,
  { ppm, riderX }: AvalancheView,
  w: number,
  threat: number,
  trueX: number,
): number {
  const edge =
    w * (0.01 + 0.16 * threat * threat) + 2.2 * ppm - (state.result === "summit" ? 0.45 * w * state.endT : 0);
  // Greatest distance to the rider at which a strip of the front is still in the picture, on narrow screens too.
  const inViewM = Math.max(2.6, riderX / ppm - 1.3);
  const nearest = riderX - ppm * Math.min(5.5, 2.6 + 0.06 * avalancheGap(state), inViewM);
  const shown = Math.max(trueX, Math.min(edge, nearest));
  return state.result === "caught" ? Math.max(shown, riderX + 9 * ppm * state.endT) : shown;
}
