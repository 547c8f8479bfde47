import type { Ctx } from "../../kit/paint";
import { hudPalette, playerColours } from "../../kit/palette";
import { roundRectPath } from "../../kit/panels";
import { drawHudText, hudTextWidth } from "../../kit/text";
import { racerName } from "../opponents";
import { laneOffset, type SprintState } from "../sprintState";
import { atLeast, gapColours, px, type SprintDisplay } from "./displayState";

/** Draws the names of racers who aren't in the picture, at the edge on whose side they ride. */
export function drawEdgeMarkers(
  ctx: Ctx,
  { u, w, h, hidden, speedTop }: SprintDisplay,
  { racers }: SprintState,
  cameraLatM: number,
): void {
  const size = atLeast(0.95 * u);
  const height = px(1.6 * size);
  const [edge, stepY] = [px(0.8 * u), px(1.9 * size + 0.4 * u)];
  // The markers pile up from here: below stand what to press and when to shift.
  const lowestY = px(Math.min(0.6 * h, h - 14.4 * u - height / 2, speedTop - 5.6 * u - height / 2));
  let [leftY, rightY] = [lowestY, lowestY];
  for (const id of hidden) {
    const isLeft = laneOffset(racers[id].laneY) < cameraLatM;
    const distanceM = px(racers[id].x - racers[0].x);
    const text = `${racerName(id)} ${Math.abs(distanceM)} m`;
    const width = px(hudTextWidth(ctx, text, size, 800) + 2.4 * u);
    const y = isLeft ? leftY : rightY;
    if (isLeft) leftY -= stepY;
    else rightY -= stepY;
    const x = isLeft ? edge : px(w - edge - width);
    roundRectPath(ctx, x, y - height / 2, width, height, height / 2);
    ctx.fillStyle = "rgba(9,13,22,0.78)";
    ctx.fill();
    const colour = distanceM === 0 ? hudPalette.hudText : gapColours[distanceM > 0 ? "ahead" : "behind"];
    drawArrow(
      ctx,
      isLeft ? x + 0.95 * u : x + width - 0.95 * u,
      y,
      0.45 * u,
      distanceM === 0 ? (isLeft ? -1 : 1) : 0,
      Math.sign(distanceM),
      playerColours[id],
    );
    drawHudText(
      ctx,
      text,
      isLeft ? x + px(1.7 * u) : x + width - px(1.7 * u),
      y,
      size,
      colour,
      isLeft ? "left" : "right",
      800,
      "middle",
    );
  }
}

/** Draws an arrow. `right` and `up` give its direction and are −1, 0 or 1. */
function drawArrow(ctx: Ctx, x: number, y: number, size: number, right: number, up: number, colour: string): void {
  ctx.fillStyle = colour;
  ctx.beginPath();
  ctx.moveTo(x + right * size, y - up * size);
  ctx.lineTo(x - (right + up) * size, y + (up - right) * size);
  ctx.lineTo(x - (right - up) * size, y + (up + right) * size);
  ctx.fill();
}
