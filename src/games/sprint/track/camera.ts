import type { Ctx } from "../../kit/paint";

/** Sizes of the road in metres. It is flat and runs straight to the horizon. */
export const roadM = { half: 3.25, grass: 3.7, nearest: 0.7, farthest: 320, cameraHeight: 2.15 } as const;

/** Looks along the road from behind the rider. */
export interface SprintCamera {
  /** Metres along the road, to the right of its middle, and above it. */
  x: number;
  lat: number;
  hgt: number;
  /** Pixels: focal length, middle of the screen, horizon. */
  f: number;
  cx: number;
  hy: number;
  /** Where the visible road begins, in metres along the road. */
  near: number;
}

export const sprintHorizon = (w: number, h: number): number => (w > h ? 0.4 : 0.42) * h;

/** Where something shows, and how many pixels a metre has there. */
export interface ScreenPoint {
  x: number;
  y: number;
  k: number;
}

/** Result of the last `projectPoint`. There are thousands in a frame, so they share one record. */
export const shown: ScreenPoint = { x: 0.5, y: 0.5, k: 0.5 };

/** Fills `shown` with the place of a point on the screen. Returns false for what is too near or behind the camera. */
export function projectPoint(camera: SprintCamera, x: number, lat: number, height: number): boolean {
  const depth = x - camera.x;
  if (depth < roadM.nearest) return false;
  const k = camera.f / depth;
  shown.k = k;
  shown.x = camera.cx + (lat - camera.lat) * k;
  shown.y = camera.hy + (camera.hgt - height) * k;
  return true;
}

/** Adds a rectangle on the road to the path. */
export function traceGround(
  ctx: Ctx,
  { x, lat, hgt, f, cx, hy }: SprintCamera,
  fromM: number,
  toM: number,
  leftM: number,
  rightM: number,
): void {
  if (fromM - x < roadM.nearest) return;
  const near = f / (fromM - x);
  const far = f / (toM - x);
  const nearY = hy + hgt * near;
  const farY = hy + hgt * far;
  ctx.moveTo(cx + (leftM - lat) * near, nearY);
  ctx.lineTo(cx + (leftM - lat) * far, farY);
  ctx.lineTo(cx + (rightM - lat) * far, farY);
  ctx.lineTo(cx + (rightM - lat) * near, nearY);
}
