import type { Ctx } from "../../kit/paint";
import { drawCachedText } from "../../kit/text";
import { laneCentre, roadX } from "../beatLayout";
import type { BeatScene } from "../beatScene";

/** Draws the verdicts below each lane's plate, where no note hides them and they hide none. */
export function drawVerdicts(ctx: Ctx, { layout, verdicts, calm }: BeatScene): void {
  const { half, hu, hitY } = layout;
  const y = hitY + 0.1 * half + 0.95 * hu;
  for (let lane = 0; lane < verdicts.length; lane++) {
    const { text, colour, size, leftS, lastsS } = verdicts[lane];
    if (leftS <= 0) continue;
    const left = leftS / lastsS;
    const pop = calm ? 0 : Math.max(0, left - 0.8);
    const px = Math.max(12, size * hu);
    ctx.globalAlpha = Math.min(1, 4 * left);
    drawCachedText(ctx, text, roadX(layout, laneCentre(lane), 0), y, px * (1 + pop), colour, "center", 800, px);
  }
  ctx.globalAlpha = 1;
}
