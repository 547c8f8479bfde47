import { playerColours } from "../../kit/palette";
import type { GameRenderer } from "../../records";
import { createSprintDisplay, drawSprintDisplay } from "../hud/sprintDisplay";
import { takePhoto } from "../hud/photoFinish";
import { heatDistance, laneOffset, type SprintState } from "../sprintState";

const noTexts = () => {};

/** A plain road, until there is a landscape. */
export function createSprintRenderer(): GameRenderer<SprintState> {
  const display = createSprintDisplay();
  return {
    event({ tag }, state) { if (tag === "finish") takePhoto(display.photo, state); },
    draw(ctx, state, view) {
      const { w, h, dark, aheadS } = view;
      const [horizon, focal] = [0.4 * h, h];
      const cameraM = state.racers[0].x + state.racers[0].v * aheadS - 4.5;
      const scaleAt = (x: number) => focal / Math.max(0.7, x - cameraM);
      const band = (colour: string, from: number, to: number, left: number, right: number) => {
        const [near, far] = [scaleAt(from), scaleAt(to)];
        ctx.fillStyle = colour;
        ctx.beginPath();
        ctx.moveTo(w / 2 + left * near, horizon + 2.15 * near);
        ctx.lineTo(w / 2 + left * far, horizon + 2.15 * far);
        ctx.lineTo(w / 2 + right * far, horizon + 2.15 * far);
        ctx.lineTo(w / 2 + right * near, horizon + 2.15 * near);
        ctx.fill();
      };
      ctx.fillStyle = dark ? "#16303a" : "#ffad74";
      ctx.fillRect(0, 0, w, horizon);
      ctx.fillStyle = dark ? "#153330" : "#86a64a";
      ctx.fillRect(0, horizon, w, h - horizon);
      band(dark ? "#1a222c" : "#5a5060", cameraM + 0.7, cameraM + 320, -3.25, 3.25);
      for (let x = Math.ceil(cameraM / 6) * 6; x < cameraM + 110; x += 6) for (const at of [-1.5, 0, 1.5]) band("#f4f5f7", x, x + 3, at - 0.05, at + 0.05);
      if (heatDistance(state) > cameraM) band("#ffffff", heatDistance(state), heatDistance(state) + 1.5, -3.25, 3.25);
      for (const { id, x, v, laneY } of [...state.racers].sort((a, b) => b.x - a.x)) {
        const k = scaleAt(x + v * aheadS);
        if (x - cameraM < 1) continue;
        ctx.fillStyle = playerColours[id];
        ctx.fillRect(w / 2 + (laneOffset(laneY) - 0.25) * k, horizon + 0.55 * k, 0.5 * k, 1.6 * k);
      }
      drawSprintDisplay(ctx, display, state, view, 0, noTexts);
    },
  };
}
