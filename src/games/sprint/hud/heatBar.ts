import { clamp } from "../../../core/numbers";
import { translate } from "../../../i18n/translate";
import type { Ctx } from "../../kit/paint";
import { hudPalette, playerColours } from "../../kit/palette";
import { drawPanel, roundRectPath } from "../../kit/panels";
import { drawHudText } from "../../kit/text";
import { heatDistance, nearestRival, racerPlace, rivalGapS, type SprintState } from "../sprintState";
import { atLeast, gapColours, px, type SprintDisplay } from "./displayState";

const { gold, white, hudDim, hudText, hudLine } = hudPalette;
const rivalFont = (u: number) => atLeast(0.78 * u);
/** Width of the board with the rider's place, enough for "ahead of Mats". */
const boardWidth = (u: number) => px(Math.max(8.6 * u, 8.1 * rivalFont(u) + 2.6 * u));
const lastM = 200;

/** Draws the number of the heat, the distance to go, and where everybody is on the way. */
export function drawHeatBar(ctx: Ctx, { u, w, isNarrow, texts }: SprintDisplay, state: SprintState): void {
  const margin = px(1.2 * u);
  const width = px(isNarrow ? w - 2 * margin : Math.min(w - 3 * margin - boardWidth(u), 34 * u));
  const x = isNarrow ? margin : px((w - width) / 2);
  const distanceM = heatDistance(state);
  const toGoM = Math.max(0, Math.ceil(distanceM - state.racers[0].x));
  drawPanel(ctx, x, margin, width, px(3.4 * u), px(0.9 * u));
  const inner = px(0.9 * u);
  const baseline = margin + px(1.5 * u);
  drawHudText(
    ctx,
    texts.heat.of(100 * Math.min(state.heat + 1, state.p.distances.length) + state.p.distances.length),
    x + inner,
    baseline,
    atLeast(0.95 * u),
    hudDim,
  );
  drawHudText(
    ctx,
    texts.toGo.of(toGoM),
    x + width - inner,
    baseline,
    px(1.05 * u),
    state.phase === "race" && toGoM <= lastM ? gold : hudText,
    "right",
    800,
  );
  drawWay(ctx, x + inner, margin + px(2.5 * u), width - 2 * inner, u, distanceM);
  placeDots(state, distanceM, width - 2 * inner, px(1.05 * u));
  for (let id = state.racers.length - 1; id >= 0; id--)
    drawDot(ctx, id, x + inner + px(dotAt[id]), margin + px(2.5 * u), px(0.55 * u), px(0.4 * u));
}

function drawWay(ctx: Ctx, x: number, y: number, length: number, u: number, distanceM: number): void {
  const lastShare = clamp(lastM / distanceM, 0, 1);
  roundRectPath(ctx, x, y - 0.18 * u, length, 0.36 * u, 0.18 * u);
  ctx.fillStyle = "rgba(255,255,255,0.15)";
  ctx.fill();
  roundRectPath(ctx, x + (1 - lastShare) * length, y - 0.18 * u, lastShare * length, 0.36 * u, 0.18 * u);
  ctx.fillStyle = "rgba(255,201,74,0.35)";
  ctx.fill();
}

/** Where the dot of each racer is on the way, in pixels, by the racer's id. */
const dotAt = new Float64Array(4);
const isPlaced = new Uint8Array(4);

/**
 * Places the dots side by side in the order of their racers, however close they ride: the first where they are, each of
 * the others at least a dot behind the one ahead. At the start all dots are at one place.
 */
function placeDots({ racers }: SprintState, distanceM: number, length: number, dot: number): void {
  let first = 0;
  for (let id = 0; id < dotAt.length; id++) {
    dotAt[id] = Math.min(1, racers[id].x / distanceM) * length;
    first = Math.max(first, dotAt[id]);
  }
  const apart = Math.min(dot, first / (dotAt.length - 1));
  let free = length;
  for (let behind = dotAt.length - 1; behind >= 0; behind--) {
    let next = -1;
    for (let id = 0; id < dotAt.length; id++) if (!isPlaced[id] && (next < 0 || dotAt[id] > dotAt[next])) next = id;
    isPlaced[next] = 1;
    dotAt[next] = Math.max(Math.min(free, dotAt[next]), behind * apart);
    free = dotAt[next] - apart;
  }
  isPlaced.fill(0);
}

function drawDot(ctx: Ctx, id: number, x: number, y: number, ownRadius: number, radius: number): void {
  ctx.beginPath();
  ctx.arc(x, y, id === 0 ? ownRadius : radius, 0, 2 * Math.PI);
  ctx.fillStyle = playerColours[id];
  ctx.fill();
  if (id > 0) return;
  ctx.strokeStyle = white;
  ctx.lineWidth = 2;
  ctx.stroke();
}

/** The place, the nearest rival and the points. */
export function drawPositionBoard(ctx: Ctx, display: SprintDisplay, state: SprintState): void {
  const { u, w, isNarrow, texts } = display;
  const margin = px(1.2 * u);
  const width = boardWidth(u);
  const x = px(w - margin - width);
  const y = px(isNarrow ? margin + 4.2 * u : margin);
  const inner = px(0.8 * u);
  const right = x + width - inner;
  drawPanel(ctx, x, y, width, px(6.4 * u), px(0.9 * u));
  const place = state.phase === "race" ? racerPlace(state, state.racers[0]) : (state.results.at(-1)?.place ?? 1);
  // The place is faint at the start lights, because nobody has earned theirs yet.
  if (state.phase === "lights") ctx.globalAlpha = 0.3;
  drawHudText(
    ctx,
    texts.place.of(place),
    x + inner,
    y + px(2.35 * u),
    px(2.2 * u),
    place === 1 ? gold : hudText,
    "left",
    900,
  );
  ctx.globalAlpha = 1;
  drawHudText(ctx, translate("Platz"), right, y + px(1.25 * u), atLeast(0.75 * u), hudDim, "right");
  drawRival(ctx, display, state, x + inner, right, y);
  ctx.fillStyle = hudLine;
  ctx.fillRect(x + inner, y + px(4.55 * u), width - 2 * inner, 1);
  drawHudText(ctx, translate("Punkte"), x + inner, y + px(5.75 * u), atLeast(0.75 * u), hudDim);
  drawHudText(ctx, texts.score.of(state.score), right, y + px(5.75 * u), atLeast(u), hudText, "right", 800);
}

function drawRival(
  ctx: Ctx,
  { u, texts }: SprintDisplay,
  state: SprintState,
  left: number,
  right: number,
  y: number,
): void {
  const [player] = state.racers;
  const rival = state.phase === "race" && state.raceT > 1 && player.finishT === null ? nearestRival(state) : null;
  if (!rival) return;
  const gap = px(10 * Math.abs(rivalGapS(player, rival)));
  const isBehind = rival.x >= player.x;
  drawHudText(
    ctx,
    texts.gap.of(gap),
    right,
    y + px(2.5 * u),
    px(1.05 * u),
    gapColours[isBehind ? "ahead" : "behind"],
    "right",
    900,
  );
  ctx.beginPath();
  ctx.arc(left + 0.32 * u, y + 3.55 * u, 0.32 * u, 0, 2 * Math.PI);
  ctx.fillStyle = playerColours[rival.id];
  ctx.fill();
  drawHudText(
    ctx,
    (isBehind ? texts.behind : texts.before).of(rival.id),
    left + px(u),
    y + px(3.85 * u),
    rivalFont(u),
    hudText,
    "left",
    800,
  );
}
