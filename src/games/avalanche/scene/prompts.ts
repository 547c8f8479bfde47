import { clamp } from "../../../core/numbers";
import { translate } from "../../../i18n/translate";
import type { Ctx } from "../../kit/paint";
import { hudPalette } from "../../kit/palette";
import { drawConfirmPill, drawPanel } from "../../kit/panels";
import { drawHudText, drawOutlinedText, hudTextWidth } from "../../kit/text";
import { avalancheConstants } from "../avalancheLevels";
import { avalancheGap, nextObstacle, type AvalancheState } from "../avalancheState";
import type { AvalancheHud } from "./hudTexts";
import { screenX, screenY, type AvalancheScene } from "./avalancheScene";

const { hopDurationS, perfectHopS } = avalancheConstants;

/** Whether a jump that begins now reaches its greatest height over the obstacle. */
export const isTimeToHop = (leftS: number, hopT: number): boolean =>
  hopT >= hopDurationS && Math.abs(leftS - perfectHopS) < 0.14;

/**
 * Draws the jump button above the next obstacle, with a ring that closes around it. Both turn green when it is time to
 * jump.
 */
export function drawHopPrompt(ctx: Ctx, scene: AvalancheScene, hud: AvalancheHud, state: AvalancheState): void {
  const obstacle = state.result ? null : nextObstacle(state);
  if (!obstacle) return;
  const { u, ppm, w } = scene;
  const awayM = obstacle.x - scene.x;
  const leftS = awayM / Math.max(1.5, state.v);
  if (leftS > 2.6 || awayM > 30) return;
  const size = 2.2 * u;
  const trueX = screenX(scene, obstacle.x);
  const x = Math.min(trueX, w - 2.6 * u);
  const y = screenY(scene, state, scene.x + (x - scene.riderX) / ppm) - 2 * ppm - size / 2;
  const isFlying = scene.hopT < hopDurationS;
  const isNow = isTimeToHop(leftS, scene.hopT);
  const alpha = clamp((2.6 - leftS) / 0.5, 0, 1) * (isFlying ? 0.35 * clamp(leftS / 0.5, 0, 1) : 1);

  ctx.globalAlpha = alpha;
  if (!isFlying && leftS > 0.21) {
    ctx.globalAlpha = alpha * 0.9;
    ctx.strokeStyle = isNow ? hudPalette.good : hudPalette.white;
    ctx.lineWidth = Math.max(2, (isNow ? 0.32 : 0.2) * u);
    ctx.beginPath();
    ctx.arc(x, y, size * (0.62 + 1.6 * clamp((leftS - perfectHopS) / 1.4, 0, 1)), 0, 2 * Math.PI);
    ctx.stroke();
    ctx.globalAlpha = alpha;
  }
  const height = isNow && !scene.calm ? 1.12 * size : size;
  drawConfirmPill(ctx, scene.device, x - height / 2, y, height, isNow ? hudPalette.good : hudPalette.gold);
  if (trueX > x) {
    drawHudText(
      ctx,
      hud.obstacle.of(Math.round(awayM)),
      x,
      y + 1.15 * size,
      Math.max(11, 0.95 * u),
      hudPalette.white,
      "center",
      800,
      "middle",
    );
    ctx.beginPath();
    ctx.moveTo(x + 0.75 * size, y - 0.3 * size);
    ctx.lineTo(x + 1.05 * size, y);
    ctx.lineTo(x + 0.75 * size, y + 0.3 * size);
    ctx.fill();
  }
  ctx.globalAlpha = 1;
}

/** Draws how far behind the avalanche really is while its front is shown nearer than that. */
export function drawGapBadge(ctx: Ctx, scene: AvalancheScene, hud: AvalancheHud, state: AvalancheState): void {
  if (!state.avStarted || state.result || scene.trueFrontX >= scene.frontX - 1) return;
  const { u, ppm, w, h, threat, frontX, anchorY } = scene;
  const size = 1.2 * u;
  const text = hud.gap.of(Math.max(0, Math.round(avalancheGap(state))));
  const width = hudTextWidth(ctx, text, size, 900) + 0.9 * size;
  const x = clamp(frontX + 2.5 * u, 3 * u, 0.45 * w);
  const y = clamp(anchorY - ppm * (4 + 2 * threat), hud.isTall ? 15.6 * hud.o : 12 * u, h - 6 * u);
  const isClose = threat > 0.6;
  drawPanel(
    ctx,
    x - width / 2,
    y - 0.75 * size,
    width,
    1.5 * size,
    0.75 * size,
    isClose ? "rgba(110,16,16,0.8)" : "rgba(9,13,22,0.72)",
  );
  drawOutlinedText(ctx, text, x, y, size, isClose ? hudPalette.gold : hudPalette.white, "center", 900);
}

export function drawSummitBanner(
  ctx: Ctx,
  { w, h, u, calm }: AvalancheScene,
  hud: AvalancheHud,
  { endT, finishGap }: AvalancheState,
): void {
  const k = clamp(endT / 0.35, 0, 1);
  const pop = calm ? 1 : 0.6 + 0.55 * k - 0.15 * clamp((endT - 0.35) / 0.3, 0, 1);
  const y = (h > w ? 0.3 : 0.27) * h;
  ctx.globalAlpha = k;
  drawOutlinedText(ctx, translate("Gipfel!"), w / 2, y, 4.2 * u * pop, hudPalette.gold, "center", 900);
  drawOutlinedText(
    ctx,
    hud.lead.of(Math.round(finishGap)),
    w / 2,
    y + 3.6 * u,
    1.5 * u,
    hudPalette.white,
    "center",
    800,
  );
  ctx.globalAlpha = 1;
}
