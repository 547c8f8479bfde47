import type { Ctx } from "../../kit/paint";
import { withDisplay } from "../../kit/sprites";
import type { GameView } from "../../records";
import { heatDistance, type SprintState } from "../sprintState";
import { drawCadenceGauge } from "./cadenceGauge";
import { sprintUnit, type SprintDisplay } from "./displayState";
import { drawEdgeMarkers } from "./edgeMarkers";
import { drawHeatBar, drawPositionBoard } from "./heatBar";
import { drawHeatResults } from "./heatResults";
import { drawPhotoCard } from "./photoCard";
import { isPhotoUp } from "./photoFinish";
import { drawPrompts, drawSpeedPanel } from "./speedPanel";
import { drawStartLights } from "./startLights";

export { createSprintDisplay, sprintUnit, type SprintDisplay } from "./displayState";

/**
 * Draws all that stands in front of the finished frame. `cameraLatM` is how far the camera is to the right of the
 * road's middle; `drawTexts` draws what floats up, between the start lights and the results.
 */
export function drawSprintDisplay(
  ctx: Ctx,
  display: SprintDisplay,
  state: SprintState,
  view: GameView,
  cameraLatM: number,
  drawTexts: () => void,
): void {
  const { w, h, preview, phase } = view;
  const u = sprintUnit(w, h);
  if (w >= 24 * u && h >= 20 * u && !preview && phase !== "intro") {
    display.u = u;
    display.w = w;
    display.h = h;
    display.time = view.time;
    display.calm = view.calm;
    display.isNarrow = w < 50 * u;
    withDisplay(ctx, () => drawAll(ctx, display, state, view, cameraLatM, drawTexts));
  }
  display.hidden.length = 0;
}

/** Draws the instruments. They fade once the rider is over the line: the picture belongs to the finish. */
function drawInstruments(ctx: Ctx, display: SprintDisplay, state: SprintState, { dt }: GameView): void {
  const isDone = state.phase !== "lights" && state.racers[0].finishT !== null;
  display.riding = isDone ? Math.max(0, display.riding - 4 * Math.max(0, dt)) : 1;
  if (!isPhotoUp(display.photo, state)) drawPositionBoard(ctx, display, state);
  if (display.riding === 0) return;
  // The bar fades before the line, where it would cover the banner of the finish.
  const barShare = Math.max(0, Math.min(1, (heatDistance(state) - state.racers[0].x - 4) / 6));
  ctx.globalAlpha = display.riding * barShare;
  if (barShare > 0) drawHeatBar(ctx, display, state);
  ctx.globalAlpha = display.riding;
  drawSpeedPanel(ctx, display, state);
  drawCadenceGauge(ctx, display, state);
  ctx.globalAlpha = 1;
}

function drawAll(
  ctx: Ctx,
  display: SprintDisplay,
  state: SprintState,
  view: GameView,
  cameraLatM: number,
  drawTexts: () => void,
): void {
  drawInstruments(ctx, display, state, view);
  drawPrompts(ctx, display, state);
  drawEdgeMarkers(ctx, display, state, cameraLatM);
  drawStartLights(ctx, display, state, view.dpr);
  drawTexts();
  if (state.phase !== "between") display.resultsS = 0;
  else if (!isPhotoUp(display.photo, state)) drawHeatResults(ctx, display, state, view.dt);
  drawPhotoCard(ctx, display, state, view);
}
