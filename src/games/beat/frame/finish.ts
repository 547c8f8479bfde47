import { clamp } from "../../../core/numbers";
import { translate } from "../../../i18n/translate";
import type { Ctx } from "../../kit/paint";
import { hudPalette } from "../../kit/palette";
import { drawOutlinedText } from "../../kit/text";
import { beatColours } from "../art/beatThemes";
import { beatDepthScale, beatFontSize, depthY } from "../beatLayout";
import type { BeatScene } from "../beatScene";
import type { BeatState } from "../beatState";

const farthest = 2.6;
const [gateWide, gateTall, bulbs] = [1.2, 1.1, 19];
const [squares, lineDepth] = [10, 0.05];

/** Draws the finish gate. It comes up the road with the last beats, and the song ends as the rider passes it. */
export function drawFinishGate(ctx: Ctx, { layout, t, pulse }: BeatScene, { p }: BeatState): void {
  const z = (p.duration - t) / p.travel;
  if (z > farthest || z < -0.28) return;
  const scale = layout.half * beatDepthScale(z);
  const y = depthY(layout, z);
  const alpha = clamp(2 * (farthest - z), 0, 1);
  drawFinishLine(
    ctx,
    layout.cx,
    y,
    scale,
    depthY(layout, z + lineDepth),
    layout.half * beatDepthScale(z + lineDepth),
    alpha,
  );
  ctx.globalCompositeOperation = "lighter";
  ctx.lineCap = "round";
  strokeGate(ctx, layout.cx, y, scale, beatColours.magenta, 0.34, 0.14 * alpha * (0.6 + 0.4 * pulse));
  strokeGate(ctx, layout.cx, y, scale, beatColours.gold, 0.13, 0.55 * alpha);
  strokeGate(ctx, layout.cx, y, scale, "#ffffff", 0.03, 0.9 * alpha);
  ctx.globalCompositeOperation = "source-over";
  drawBulbs(ctx, layout.cx, y, scale, Math.floor((t * p.bpm) / 30), alpha);
  ctx.globalAlpha = 1;
}

function strokeGate(ctx: Ctx, x: number, y: number, scale: number, colour: string, width: number, alpha: number): void {
  ctx.strokeStyle = colour;
  ctx.lineWidth = Math.max(1, width * scale);
  ctx.globalAlpha = alpha;
  ctx.beginPath();
  ctx.ellipse(x, y, gateWide * scale, gateTall * scale, 0, Math.PI, 2 * Math.PI);
  ctx.stroke();
}

/** Draws the gate's bulbs: every other one is lit, and they change with each half beat. */
function drawBulbs(ctx: Ctx, x: number, y: number, scale: number, turn: number, alpha: number): void {
  const r = Math.max(0.8, 0.03 * scale);
  for (let lit = 0; lit < 2; lit++) {
    ctx.globalAlpha = alpha;
    ctx.fillStyle = lit === 1 ? "#fff8e0" : "#a03a5e";
    ctx.beginPath();
    for (let k = 0; k < bulbs; k++) {
      if ((k + turn) % 2 !== lit) continue;
      const angle = Math.PI * (1 + (k + 0.5) / bulbs);
      const bulbX = x + Math.cos(angle) * gateWide * scale;
      const bulbY = y + Math.sin(angle) * gateTall * scale;
      ctx.moveTo(bulbX + r, bulbY);
      ctx.arc(bulbX, bulbY, r, 0, 2 * Math.PI);
    }
    ctx.fill();
  }
}

/** Two rows of squares from edge to edge. */
function drawFinishLine(
  ctx: Ctx,
  x: number,
  nearY: number,
  near: number,
  farY: number,
  far: number,
  alpha: number,
): void {
  const midY = (nearY + farY) / 2;
  const mid = (near + far) / 2;
  ctx.globalAlpha = alpha;
  for (let dark = 0; dark < 2; dark++) {
    ctx.fillStyle = dark === 0 ? beatColours.off : "#140d26";
    ctx.beginPath();
    for (let k = 0; k < squares; k++) {
      const left = (2 * k) / squares - 1;
      const right = left + 2 / squares;
      const isUpper = k % 2 === dark;
      const [topY, top, footY, foot] = isUpper ? [farY, far, midY, mid] : [midY, mid, nearY, near];
      ctx.moveTo(x + left * top, topY);
      ctx.lineTo(x + right * top, topY);
      ctx.lineTo(x + right * foot, footY);
      ctx.lineTo(x + left * foot, footY);
    }
    ctx.fill();
  }
}

/**
 * Seconds for which the final score shows before the card with the result comes up: usually, and with reduced motion.
 */
const [shownS, calmShownS] = [1.8, 0.6];

/** Draws the final score on the empty road. */
export function drawFinalScore(
  ctx: Ctx,
  { layout: { cx, hy, hitY, hu }, overS, calm, isRecord, writing }: BeatScene,
  { score }: BeatState,
): void {
  const alpha = clamp(6 * overS, 0, 1) * clamp(6 * ((calm ? calmShownS : shownS) - overS), 0, 1);
  if (alpha <= 0) return;
  const pop = calm ? 1 : 1 + 0.35 * Math.max(0, 1 - 4 * overS);
  const y = hy + 0.5 * (hitY - hy);
  ctx.globalAlpha = alpha;
  drawOutlinedText(
    ctx,
    writing.score.of(Math.round(score)),
    cx,
    y,
    5.4 * hu * pop,
    isRecord ? beatColours.gold : hudPalette.white,
    "center",
    900,
  );
  drawOutlinedText(
    ctx,
    translate(isRecord ? "Neuer Rekord" : "Punkte"),
    cx,
    y - 3.9 * hu,
    beatFontSize(hu, 1.5),
    isRecord ? beatColours.gold : hudPalette.white,
  );
  ctx.globalAlpha = 1;
}
