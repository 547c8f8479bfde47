import { clamp } from "../../../core/numbers";
import { formatNumber } from "../../../i18n/format";
import { translate, translateFormat } from "../../../i18n/translate";
import type { Ctx } from "../../kit/paint";
import { hudPalette, playerColours } from "../../kit/palette";
import { drawPanelPlain } from "../../kit/panels";
import { drawHudText } from "../../kit/text";
import { racerName } from "../opponents";
import type { SprintState } from "../sprintState";
import { atLeast, px, type ResultRow, type SprintDisplay } from "./displayState";

const { gold, white, tealHi, hudDim, hudText } = hudPalette;

/** Title for a place at the line. */
export const placeTitle = (place: number): string =>
  place === 1 ? translate("Sieg!") : translateFormat("Platz {n}", { n: place });

function rowsOf({ results }: SprintState): ResultRow[] {
  const { order, times } = results[results.length - 1];
  return order.map((id, i) => ({
    id,
    place: `${i + 1}.`,
    name: racerName(id),
    time: `${formatNumber(times[id], 2)} s`,
  }));
}

/** How the last heat ended, until the next one begins. */
export function drawHeatResults(ctx: Ctx, display: SprintDisplay, state: SprintState, dt: number): void {
  if (display.resultsS === 0) display.rows = rowsOf(state);
  display.resultsS += Math.max(dt, 1e-3);
  const { u, w, h, rows } = display;
  const { place, points } = state.results[state.results.length - 1];
  const shown = clamp(display.resultsS / 0.4, 0, 1);
  const [width, height, rowH] = [px(Math.min(w - 2 * u, 26 * u)), px((5 + 4 * 2.3 + 3) * u), px(2.3 * u)];
  const x = px((w - width) / 2);
  const y = px(0.42 * h - height / 2 + (1 - shown) * 3 * u);
  ctx.globalAlpha = shown;
  drawPanelPlain(ctx, x, y, width, height, 1.2 * u, "rgba(9,13,22,0.86)");
  drawHudText(ctx, placeTitle(place), px(w / 2), y + px(3.1 * u), px(2 * u), place === 1 ? gold : white, "center", 900);
  rows.forEach((row, i) => drawRow(ctx, display, row, x, y + px(4.6 * u) + i * rowH, width, rowH));
  const next = state.p.distances[state.heat + 1];
  const outlook =
    next === undefined ? translate("Endstand folgt") : translateFormat("Nächster Lauf: {d} m", { d: next });
  drawHudText(
    ctx,
    `+${points}  ·  ${outlook}`,
    px(w / 2),
    y + height - px(1.3 * u),
    atLeast(0.95 * u),
    tealHi,
    "center",
    800,
  );
  ctx.globalAlpha = 1;
}

function drawRow(
  ctx: Ctx,
  { u }: SprintDisplay,
  { id, place, name, time }: ResultRow,
  x: number,
  y: number,
  width: number,
  height: number,
): void {
  if (id === 0) {
    ctx.fillStyle = "rgba(255,90,46,0.25)";
    ctx.fillRect(x + 0.6 * u, y, width - 1.2 * u, height);
  }
  const middle = y + height / 2;
  const size = atLeast(1.05 * u);
  drawHudText(ctx, place, x + px(1.4 * u), middle, size, hudDim, "left", 800, "middle");
  ctx.beginPath();
  ctx.arc(x + 4 * u, middle, 0.45 * u, 0, 2 * Math.PI);
  ctx.fillStyle = playerColours[id];
  ctx.fill();
  drawHudText(ctx, name, x + px(5.1 * u), middle, size, hudText, "left", 800, "middle");
  drawHudText(ctx, time, x + width - px(1.4 * u), middle, size, hudText, "right", 800, "middle");
}
