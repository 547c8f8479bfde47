import { clamp, roundTo } from "../../../core/numbers";
import { translate } from "../../../i18n/translate";
import type { Ctx } from "../../kit/paint";
import { hudPalette } from "../../kit/palette";
import { drawPanel, drawPanelPlain, drawPill, roundRectPath } from "../../kit/panels";
import { drawHudText } from "../../kit/text";
import { drawPickup, type PickupGlows } from "../art/roadThings";
import {
  avalancheAltitudeAt,
  avalancheGap,
  avalancheGradeAt,
  type AvalancheItem,
  type AvalancheState,
} from "../avalancheState";
import { avalancheDanger, heartbeatPulse } from "../avalancheView";
import type { AvalancheScene } from "./avalancheScene";
import { drawPower, drawTrend } from "./chaseDisplay";
import type { AvalancheHud } from "./hudTexts";

const small = (o: number, size: number) => Math.max(11, size * o);

export function drawAvalancheHud(ctx: Ctx, scene: AvalancheScene, hud: AvalancheHud, state: AvalancheState): void {
  if (hud.w !== scene.w || hud.h !== scene.h) fitHud(hud, scene);
  const { o, w, h } = hud;
  if (w < 20 * o || h < 14 * o) return;
  drawScore(ctx, hud, state);
  drawSummit(ctx, scene, hud, state);
  if (state.result) return;
  drawGap(ctx, scene, hud, state);
  drawPower(ctx, scene, hud, state, gapTop(hud, state) + 4 * o);
  drawGrade(ctx, scene, hud, state);
  if (state.item) drawItemInHand(ctx, hud, state.item, scene.time, scene.backdrop);
}

function fitHud(hud: AvalancheHud, { w, h, u }: AvalancheScene): void {
  const o = Math.max(u, 13);
  const isTall = h > 1.05 * w;
  const scoreW = Math.round(8.4 * o);
  const summitW = Math.round(Math.max(4 * o, isTall ? w - 3 * o - scoreW : 11 * o));
  Object.assign(hud, { o, w, h, isTall, scoreW, summitW, panelH: Math.round(3.6 * o), corner: Math.round(0.8 * o) });
}

function drawScore(ctx: Ctx, hud: AvalancheHud, { score, streak }: AvalancheState): void {
  const { o, scoreW, panelH, corner } = hud;
  drawPanel(ctx, o, o, scoreW, panelH, corner);
  drawHudText(ctx, translate("Punkte"), 1.8 * o, 2.25 * o, small(o, 0.75), hudPalette.hudDim, "left", 650);
  drawHudText(ctx, hud.score.of(score), 1.8 * o, 4 * o, 1.7 * o, hudPalette.hudText, "left", 850);
  if (streak < 2) return;
  const colour =
    streak >= 8 ? hudPalette.rose : streak >= 5 ? hudPalette.gold : streak >= 3 ? hudPalette.tealHi : hudPalette.white;
  drawPill(ctx, hud.streak.of(streak), o, 5.75 * o, 1.6 * o, colour, hudPalette.ink);
}

/** Draws the distance to the summit, and the profile of the course with the rider and the avalanche on it. */
function drawSummit(
  ctx: Ctx,
  { profile, x: riderM, avX }: AvalancheScene,
  hud: AvalancheHud,
  state: AvalancheState,
): void {
  const { o, w, summitW, panelH, corner } = hud;
  const x = w - o - summitW;
  drawPanel(ctx, x, o, summitW, panelH, corner);
  ctx.fillStyle = hudPalette.hudDim;
  ctx.fillRect(x + 0.75 * o, 1.5 * o, Math.max(1, 0.1 * o), 1.05 * o);
  ctx.fillStyle = hudPalette.orange;
  ctx.beginPath();
  ctx.moveTo(x + 0.85 * o, 1.55 * o);
  ctx.lineTo(x + 1.75 * o, 1.85 * o);
  ctx.lineTo(x + 0.85 * o, 2.15 * o);
  ctx.fill();
  drawHudText(
    ctx,
    hud.toSummit.of(Math.max(0, Math.round(state.length - state.x))),
    x + 2.1 * o,
    2.2 * o,
    small(o, 0.8),
    hudPalette.hudText,
    "left",
    750,
  );

  const left = x + 0.8 * o;
  const wide = summitW - 1.6 * o;
  const bottom = 4.1 * o;
  const upM = (1.25 * o) / Math.max(1, state.alts[state.length]);
  ctx.fillStyle = "rgba(143,243,227,0.3)";
  ctx.beginPath();
  ctx.moveTo(left, bottom);
  for (let i = 0; i < profile.length; i++)
    ctx.lineTo(left + (wide * i) / (profile.length - 1), bottom - profile[i] * upM);
  ctx.lineTo(left + wide, bottom);
  ctx.fill();
  for (const isRider of [false, true]) {
    const at = clamp(isRider ? riderM : avX, 0, state.length);
    ctx.fillStyle = isRider ? hudPalette.orange : hudPalette.white;
    ctx.beginPath();
    ctx.arc(
      left + (wide * at) / state.length,
      bottom - avalancheAltitudeAt(state, at) * upM,
      (isRider ? 0.38 : 0.32) * o,
      0,
      2 * Math.PI,
    );
    ctx.fill();
  }
}

/** Upper edge of the panel with the gap. On upright screens it lies below the score and makes room for the streak. */
const gapTop = ({ o, isTall }: AvalancheHud, { streak }: AvalancheState) =>
  isTall ? o + 3.6 * o + (streak >= 2 ? 2.2 : 0.7) * o : o;

/**
 * Draws the gap to the avalanche, the most important number. Its panel throbs with the heartbeat once the snow is
 * close.
 */
function drawGap(ctx: Ctx, scene: AvalancheScene, hud: AvalancheHud, state: AvalancheState): void {
  const { o, w, isTall, scoreW, summitW, panelH, corner } = hud;
  const gap = Math.max(0, avalancheGap(state));
  const danger = state.avStarted ? avalancheDanger(gap) : 0;
  const pulse = danger > 0 ? heartbeatPulse(scene.heart) : 0;
  const width = Math.max(6 * o, isTall ? w - 2 * o : Math.min(24 * o, w - 4 * o - scoreW - summitW));
  const x = isTall ? o : w / 2 - width / 2;
  const y = gapTop(hud, state);
  const isIce = state.freezeT > 0;
  ctx.save();
  if (danger > 0 && !scene.calm) {
    const k = 1 + 0.045 * pulse * danger;
    ctx.translate(x + width / 2, y + 1.8 * o);
    ctx.scale(k, k);
    ctx.translate(-x - width / 2, -y - 1.8 * o);
  }
  if (isIce) drawPanel(ctx, x, y, width, panelH, corner, "rgba(14,110,140,0.82)");
  else if (danger > 0.15) {
    drawPanelPlain(
      ctx,
      x,
      y,
      width,
      panelH,
      corner,
      `rgba(${Math.round(70 + 90 * danger + 40 * pulse * danger)},18,24,0.8)`,
    );
    roundRectPath(ctx, x, y, width, panelH, corner);
    ctx.globalAlpha = Math.min(1, 0.4 + 0.6 * pulse * danger);
    ctx.strokeStyle = hudPalette.bad;
    ctx.lineWidth = Math.max(1.5, 0.16 * o);
    ctx.stroke();
    ctx.globalAlpha = 1;
  } else drawPanel(ctx, x, y, width, panelH, corner);
  const label = isIce
    ? hud.frozen.of(Math.ceil(state.freezeT))
    : state.windT > 0
      ? hud.tailwind.of(Math.ceil(state.windT))
      : translate("Abstand zur Lawine");
  drawHudText(
    ctx,
    label,
    x + 0.8 * o,
    y + 1.2 * o,
    small(o, 0.75),
    isIce ? hudPalette.white : hudPalette.hudDim,
    "left",
    700,
    "middle",
  );
  drawHudText(
    ctx,
    hud.gap.of(Math.round(gap)),
    x + width - 0.8 * o,
    y + 1.35 * o,
    1.75 * o,
    gap < 10 ? hudPalette.gold : hudPalette.hudText,
    "right",
    900,
    "middle",
  );
  if (state.avStarted && width > 18 * o) drawTrend(ctx, scene, state, o, x + width - 6.4 * o, y + 1.35 * o);
  drawGauge(ctx, o, x, y + 2.65 * o, width, gap, isIce);
  ctx.restore();
}

/**
 * Draws the gap as a bar that is full from 60 m on, with the avalanche at its left end and the rider where the filled
 * part ends.
 */
function drawGauge(ctx: Ctx, o: number, x: number, y: number, width: number, gap: number, isIce: boolean): void {
  const from = x + 2.4 * o;
  const thick = 0.44 * o;
  const whole = width - 3.3 * o;
  const long = Math.max(thick, whole * clamp(gap / 60, 0, 1));
  roundRectPath(ctx, from, y - thick / 2, whole, thick, thick / 2);
  ctx.fillStyle = "rgba(255,255,255,0.14)";
  ctx.fill();
  roundRectPath(ctx, from, y - thick / 2, long, thick, thick / 2);
  ctx.fillStyle = isIce ? hudPalette.tealHi : gap < 10 ? hudPalette.bad : gap < 25 ? hudPalette.gold : hudPalette.teal;
  ctx.fill();
  ctx.fillStyle = isIce ? "#d8f6ff" : hudPalette.white;
  ctx.beginPath();
  ctx.arc(x + o, y + 0.1 * o, 0.42 * o, 0, 2 * Math.PI);
  ctx.arc(x + 1.55 * o, y - 0.2 * o, 0.5 * o, 0, 2 * Math.PI);
  ctx.arc(x + 1.75 * o, y + 0.25 * o, 0.34 * o, 0, 2 * Math.PI);
  ctx.fill();
  for (const [r, colour] of riderDot) {
    ctx.fillStyle = colour;
    ctx.beginPath();
    ctx.arc(from + long, y, r * o, 0, 2 * Math.PI);
    ctx.fill();
  }
}

const riderDot = [
  [0.55, hudPalette.white],
  [0.36, hudPalette.orange],
] as const;

function drawGrade(ctx: Ctx, { crashT }: AvalancheScene, hud: AvalancheHud, state: AvalancheState): void {
  const { o, h, corner } = hud;
  const x = o;
  const y = h - 4.1 * o;
  const grade = avalancheGradeAt(state, state.x);
  drawPanel(ctx, x, y, 8.6 * o, 3.1 * o, corner);
  const foot = y + 2.3 * o;
  ctx.fillStyle = grade > 7 ? hudPalette.bad : grade > 4 ? hudPalette.gold : hudPalette.teal;
  ctx.beginPath();
  ctx.moveTo(x + 0.8 * o, foot);
  ctx.lineTo(x + 2.9 * o, foot);
  ctx.lineTo(x + 2.9 * o, foot - o * clamp(grade / 5, 0.25, 1.6));
  ctx.fill();
  drawHudText(
    ctx,
    hud.grade.of(roundTo(grade, 0.1)),
    x + 3.4 * o,
    y + 1.2 * o,
    1.3 * o,
    hudPalette.hudText,
    "left",
    900,
    "middle",
  );
  drawHudText(
    ctx,
    hud.speed.of(Math.round(3.6 * state.v)),
    x + 3.4 * o,
    y + 2.35 * o,
    small(o, crashT < 1.5 ? 1 : 0.75),
    crashT < 1.5 ? hudPalette.bad : hudPalette.hudDim,
    "left",
    700,
    "middle",
  );
}

const shown: { x: number; kind: AvalancheItem } = { x: 0, kind: "freeze" };

function drawItemInHand(
  ctx: Ctx,
  { o, w, h, corner }: AvalancheHud,
  item: AvalancheItem,
  time: number,
  glows: PickupGlows | undefined,
): void {
  const x = w - 7.4 * o;
  const y = h - 4.1 * o;
  drawPanel(ctx, x, y, 6.4 * o, 3.1 * o, corner, "rgba(60,40,8,0.72)");
  shown.kind = item;
  drawPickup(ctx, shown, x + 1.9 * o, y + 1.55 * o, 2.2 * o, time, glows);
  drawPill(ctx, "Y", x + 3.7 * o, y + 1.55 * o, 1.7 * o, hudPalette.gold);
}
