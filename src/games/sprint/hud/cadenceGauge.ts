import { clamp } from "../../../core/numbers";
import { translate } from "../../../i18n/translate";
import type { Ctx } from "../../kit/paint";
import { hudPalette } from "../../kit/palette";
import { drawPanel, roundRectPath } from "../../kit/panels";
import { drawHudText, hudTextWidth } from "../../kit/text";
import type { SprintState } from "../sprintState";
import { atLeast, px, type SprintDisplay } from "./displayState";

const { good, white, hudDim, hudText } = hudPalette;
const [red, amber, green] = ["rgba(255,93,93,0.85)", "rgba(255,201,74,0.9)", "rgba(62,224,138,0.95)"];
const bands = [
  { to: 60, colour: red },
  { to: 80, colour: amber },
  { to: 110, colour: green },
  { to: 125, colour: amber },
  { to: 160, colour: red },
];
const mostRpm = 160;

const angleOf = (rpm: number) => (0.8 + 1.4 * clamp(rpm / mostRpm, 0, 1)) * Math.PI;

/** Draws the cadence in the current gear, the number of the gear, and the advice to shift. */
export function drawCadenceGauge(ctx: Ctx, display: SprintDisplay, state: SprintState): void {
  const { u, w, h, texts } = display;
  const radius = 4.6 * u;
  const x = px(w - 1.8 * u - radius);
  const y = px(h - 1.2 * u - 0.75 * radius);
  const top = px(y - radius - 0.6 * u);
  drawPanel(ctx, px(x - radius - 0.6 * u), top, px(2 * radius + 1.2 * u), px(1.75 * radius + 1.2 * u), px(1.2 * u));
  drawDial(ctx, display, x, y, state.cadence);
  drawHudText(
    ctx,
    texts.gear.of(state.gear + 1),
    x,
    px(y + 0.36 * radius),
    px(2 * u),
    hudText,
    "center",
    900,
    "middle",
  );
  drawHudText(
    ctx,
    translate("Gang"),
    x,
    px(y + 0.36 * radius + 1.5 * u),
    atLeast(0.75 * u),
    hudDim,
    "center",
    700,
    "middle",
  );
  const isGood = state.phase === "race" && state.cadence >= 80 && state.cadence <= 110;
  drawHudText(
    ctx,
    texts.cadence.of(px(state.cadence)),
    x,
    px(y - 0.2 * radius),
    atLeast(1.5 * u),
    isGood ? good : hudDim,
    "center",
    800,
    "middle",
  );
  if (state.phase === "race" && state.shiftHint !== 0 && state.racers[0].finishT === null)
    drawShiftHint(ctx, display, state.shiftHint, x, px(y - radius - 3.6 * u));
}

function drawDial(ctx: Ctx, { u }: SprintDisplay, x: number, y: number, rpm: number): void {
  const radius = 4.6 * u;
  ctx.lineCap = "butt";
  ctx.lineWidth = 0.7 * u;
  let from = 0;
  for (const { to, colour } of bands) {
    ctx.strokeStyle = colour;
    ctx.beginPath();
    ctx.arc(x, y, 0.82 * radius, angleOf(from), angleOf(to));
    ctx.stroke();
    from = to;
  }
  const angle = angleOf(rpm);
  ctx.lineCap = "round";
  ctx.strokeStyle = white;
  ctx.lineWidth = Math.max(2, 0.4 * u);
  ctx.beginPath();
  // The inner part of the needle is left out: the numbers stand there.
  ctx.moveTo(x + 0.55 * radius * Math.cos(angle), y + 0.55 * radius * Math.sin(angle));
  ctx.lineTo(x + 0.9 * radius * Math.cos(angle), y + 0.9 * radius * Math.sin(angle));
  ctx.stroke();
}

function drawShiftHint(ctx: Ctx, { u, w, time, calm }: SprintDisplay, hint: 1 | -1, gaugeX: number, y: number): void {
  const text = translate(hint > 0 ? "Schwerer schalten" : "Leichter schalten");
  const size = px(1.05 * u);
  const width = px(hudTextWidth(ctx, text, size, 800) + 3.4 * u);
  const x = px(Math.min(gaugeX - width / 2, w - 1.2 * u - width));
  const isLit = calm || Math.floor(3 * time) % 2 === 0;
  roundRectPath(ctx, x, y - 1.2 * u, width, 2.4 * u, 1.2 * u);
  ctx.fillStyle = !isLit ? "rgba(9,13,22,0.82)" : hint > 0 ? "rgba(14,159,147,0.95)" : "rgba(214,59,18,0.95)";
  ctx.fill();
  ctx.fillStyle = white;
  ctx.beginPath();
  const [arrowX, up] = [x + 1.5 * u, -hint * 0.6 * u];
  ctx.moveTo(arrowX, y + up);
  ctx.lineTo(arrowX + 0.6 * u, y - 0.6 * up);
  ctx.lineTo(arrowX - 0.6 * u, y - 0.6 * up);
  ctx.fill();
  drawHudText(ctx, text, x + px(2.5 * u), y, size, white, "left", 800, "middle");
}
