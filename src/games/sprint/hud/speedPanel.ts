import { translate } from "../../../i18n/translate";
import type { Ctx } from "../../kit/paint";
import { hudPalette } from "../../kit/palette";
import { drawPanel, drawPill, roundRectPath } from "../../kit/panels";
import { drawHudText, drawOutlinedText, hudTextWidth } from "../../kit/text";
import { sprintConstants } from "../sprintLevels";
import { heatDistance, laneFree, type SprintState } from "../sprintState";
import { atLeast, px, type SprintDisplay } from "./displayState";

const { gold, white, teal, tealHi, orangeHi, hudDim, hudText } = hudPalette;
const panelUnits = 5.4;
/**
 * The stage's pause button in the middle of the lower edge: half its width, and the height that it needs, with some
 * room.
 */
const pauseButton = { half: 35, top: 74 };
/** Metres to the line, from where the boost is worth most. */
const kickM = 150;

function drawMeter(
  ctx: Ctx,
  x: number,
  y: number,
  length: number,
  thickness: number,
  share: number,
  colour: string,
): void {
  roundRectPath(ctx, x, y, length, thickness, thickness / 2);
  ctx.fillStyle = "rgba(255,255,255,0.15)";
  ctx.fill();
  roundRectPath(ctx, x, y, Math.max(thickness, share * length), thickness, thickness / 2);
  ctx.fillStyle = colour;
  ctx.fill();
}

/** Draws speed, power, and how far the slipstream has charged the slingshot. */
export function drawSpeedPanel(ctx: Ctx, display: SprintDisplay, state: SprintState): void {
  const { u, w, h, texts } = display;
  const margin = px(1.2 * u);
  const labelSize = atLeast(0.7 * u);
  const widest = Math.max(
    hudTextWidth(ctx, translate("Windschatten"), labelSize, 800),
    hudTextWidth(ctx, translate("Schwung"), labelSize, 800),
  );
  const width = px(Math.max(11 * u, (1.4 * u + hudTextWidth(ctx, "8888 W", px(1.05 * u), 800) + widest) / 0.93));
  const isInTheWay = margin + width > w / 2 - pauseButton.half;
  const y = px(h - (isInTheWay ? pauseButton.top : margin) - panelUnits * u);
  display.speedTop = y;
  const left = margin + px(0.9 * u);
  drawPanel(ctx, margin, y, width, px(panelUnits * u), px(0.9 * u));
  const speed = texts.speed.of(px(3.6 * state.racers[0].v));
  drawHudText(ctx, speed, left, y + px(2.6 * u), px(2.3 * u), hudText, "left", 900);
  drawHudText(
    ctx,
    "km/h",
    left + px(hudTextWidth(ctx, speed, px(2.3 * u), 900) + 0.4 * u),
    y + px(2.6 * u),
    atLeast(0.85 * u),
    hudDim,
  );
  drawHudText(ctx, texts.power.of(px(state.pSmooth)), left, y + px(4.5 * u), px(1.05 * u), orangeHi, "left", 800);
  drawSling(ctx, state, margin, y, width, u, labelSize);
}

function drawSling(
  ctx: Ctx,
  { phase, sling, slingT, racers: [{ draft }] }: SprintState,
  x: number,
  y: number,
  width: number,
  u: number,
  labelSize: number,
): void {
  if (phase !== "race" || (draft <= 0.02 && sling <= 0.02 && slingT <= 0)) return;
  const isFlung = slingT > 0;
  drawMeter(
    ctx,
    x + 0.56 * width,
    y + 4.3 * u,
    0.37 * width,
    0.55 * u,
    isFlung ? slingT / sprintConstants.slingS : sling,
    isFlung ? tealHi : teal,
  );
  drawHudText(
    ctx,
    translate(draft > 0.02 ? "Windschatten" : "Schwung"),
    px(x + 0.93 * width),
    y + px(3.95 * u),
    labelSize,
    tealHi,
    "right",
    800,
  );
}

/** The one or two things that a button would do now. */
export function drawPrompts(ctx: Ctx, display: SprintDisplay, state: SprintState): void {
  const [player] = state.racers;
  if (state.phase !== "race" || player.finishT !== null) return;
  const { u, speedTop, calm, time } = display;
  const canGoLeft = laneFree(state, player, player.lane - 1);
  const canGoRight = laneFree(state, player, player.lane + 1);
  const canPullOut = state.sling >= 0.35 && player.draft > 0.02 && (canGoLeft || canGoRight);
  const y = px(speedTop - 1.6 * u);
  if (state.boostT > 0) {
    drawMeter(
      ctx,
      px(1.2 * u),
      y - px(0.3 * u),
      px(7 * u),
      px(0.6 * u),
      state.boostT / sprintConstants.boostS,
      orangeHi,
    );
    drawOutlinedText(ctx, translate("Antritt"), px(8.8 * u), y, atLeast(0.95 * u), orangeHi, "left");
  } else if (!state.boostUsed) {
    const isTime = !canPullOut && heatDistance(state) - player.x <= kickM;
    drawPrompt(ctx, display, y, isTime, "Y", "", gold, translate("Antritt"), isTime ? gold : white);
  }
  if (!canPullOut) return;
  if (!calm) ctx.globalAlpha = 0.75 + 0.25 * Math.sin(6 * time);
  const pullOutY = state.boostT > 0 || !state.boostUsed ? y - px(2.4 * u) : y;
  drawPrompt(
    ctx,
    display,
    pullOutY,
    true,
    canGoLeft ? "←" : "→",
    canGoLeft && canGoRight ? "→" : "",
    tealHi,
    translate("Ausscheren"),
    tealHi,
  );
  ctx.globalAlpha = 1;
}

/** Draws a button and what it does. What is best done now is larger: out of breath, riders read one thing. */
function drawPrompt(
  ctx: Ctx,
  { u }: SprintDisplay,
  y: number,
  isUrgent: boolean,
  key: string,
  otherKey: string,
  fill: string,
  text: string,
  colour: string,
): void {
  const scale = isUrgent ? 1.5 : 1;
  const height = px(scale * Math.max(1.5 * u, 11 / 0.62));
  let x = px(1.2 * u);
  x += px(drawPill(ctx, key, x, y, height, fill) + 0.3 * u);
  if (otherKey) x += px(drawPill(ctx, otherKey, x, y, height, fill) + 0.3 * u);
  drawOutlinedText(ctx, text, x + px(0.3 * u), y, px(scale * Math.max(11, 0.95 * u)), colour, "left");
}
