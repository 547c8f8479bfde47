import { avalancheGap, type AvalancheState } from "../avalancheState";
import type { AvalancheView } from "../avalancheView";

/**
 * Where the front of the avalanche is drawn. From far away it still shows at the left edge, and it is never nearer than it really is.
 * Who is caught sees it sweep over them; after the summit it slides away.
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
  // On narrow screens a strip of it has to do.
  const inViewM = Math.max(2.6, riderX / ppm - 1.3);
  const nearest = riderX - ppm * Math.min(5.5, 2.6 + 0.06 * avalancheGap(state), inViewM);
  const shown = Math.max(trueX, Math.min(edge, nearest));
  return state.result === "caught" ? Math.max(shown, riderX + 9 * ppm * state.endT) : shown;
}
