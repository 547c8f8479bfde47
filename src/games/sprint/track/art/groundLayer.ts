import { verticalFade, type Ctx } from "../../../kit/paint";
import { roadM } from "../camera";
import type { SprintPalette } from "./sprintPalettes";

const spareRows = 48;

export const groundRows = (h: number, horizon: number): number => h - horizon + spareRows;

/**
 * Distance from the middle of the picture to each side. It has room for the whole width of the road, because somebody
 * may turn their phone in the middle of a race.
 */
export const groundHalfWidth = (rows: number): number => Math.ceil((roadM.grass * rows) / roadM.cameraHeight + 8);

/**
 * The land as it looks from the middle of the road: its first row is the horizon, and straight lines stay straight
 * wherever the camera is.
 */
export function paintGroundLayer(
  ctx: Ctx,
  w: number,
  rows: number,
  { grass, road, shoulder, line }: SprintPalette,
): void {
  const middle = w / 2;
  const perM = rows / roadM.cameraHeight;
  const seen = rows - spareRows;
  const wedge = (leftM: number, rightM: number) => {
    ctx.beginPath();
    ctx.moveTo(middle, 0);
    ctx.lineTo(middle + leftM * perM, rows);
    ctx.lineTo(middle + rightM * perM, rows);
    ctx.fill();
  };
  ctx.fillStyle = verticalFade(ctx, 0, seen, [
    [0, grass[0]],
    [0.14, grass[1]],
    [1, grass[2]],
  ]);
  ctx.fillRect(0, 0, w, rows);
  ctx.fillStyle = shoulder;
  wedge(-roadM.grass, roadM.grass);
  ctx.fillStyle = verticalFade(ctx, 0, seen, [
    [0, road[0]],
    [0.14, road[1]],
    [1, road[2]],
  ]);
  wedge(-roadM.half, roadM.half);
  ctx.fillStyle = line;
  for (const side of [-1, 1]) wedge(side * (roadM.half - 0.2), side * (roadM.half - 0.08));
}
