import { roadM } from "../camera";
import { verticalFade, type Ctx } from "./facets";
import type { SprintPalette } from "./sprintPalettes";

/** The camera is never further from the road's middle. */
const mostAsideM = 2.25 * 0.7 + 0.1;
const spareRows = 48;

export const groundRows = (h: number, horizon: number): number => h - horizon + spareRows;

/** From the middle of the road to each edge of the picture. */
export function groundHalfWidth(w: number, rows: number): number {
  const perM = rows / roadM.cameraHeight;
  return Math.ceil(Math.min(roadM.grass * perM + 8, w / 2 + mostAsideM * perM + spareRows));
}

/** The land as it looks from the middle of the road: its first row is the horizon, and straight lines stay straight wherever the camera is. */
export function paintGroundLayer(ctx: Ctx, w: number, rows: number, { grass, road, shoulder, line }: SprintPalette): void {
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
  ctx.fillStyle = verticalFade(ctx, 0, seen, [[0, grass[0]], [0.14, grass[1]], [1, grass[2]]]);
  ctx.fillRect(0, 0, w, rows);
  ctx.fillStyle = shoulder;
  wedge(-roadM.grass, roadM.grass);
  ctx.fillStyle = verticalFade(ctx, 0, seen, [[0, road[0]], [0.14, road[1]], [1, road[2]]]);
  wedge(-roadM.half, roadM.half);
  ctx.fillStyle = line;
  for (const side of [-1, 1]) wedge(side * (roadM.half - 0.2), side * (roadM.half - 0.08));
}
