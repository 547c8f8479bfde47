import type { Ctx } from "../../../kit/paint";
import { hudPalette } from "../../../kit/palette";
import type { SprintCamera } from "../camera";
import { barrierM } from "./crowdPlaces";
import type { SprintScene } from "./sprintScene";

/** Length of a piece of barrier, from post to post. */
export const pieceM = 2.5;
const barrierColours = {
  day: { left: "#2d4066", right: "#243453", rail: "#c9d0da", plate: "#9aa3b0", foot: "#7d8796" },
  night: { left: "#22304a", right: "#1b2538", rail: "#8b97a8", plate: "#5b6576", foot: "#4a5466" },
};

/**
 * The row of barriers that is being drawn: from where to where along the road, and how far to the right of its middle.
 */
const fence = { fromM: 0.5, toM: 0.5, atM: 0.5 };
/**
 * A plank of these barriers: from where to where along the road, and its lower and upper edge. Records spare a frame
 * hundreds of numbers on the heap.
 */
const plank = { fromM: 0.5, toM: 0.5, bottomM: 0.5, topM: 0.5 };

/** Adds the plank to the path. */
function tracePlank(ctx: Ctx, { x, lat, hgt, f, cx, hy }: SprintCamera): void {
  const { fromM, toM, bottomM, topM } = plank;
  const near = f / (fromM - x);
  const far = f / (toM - x);
  const nearX = cx + (fence.atM - lat) * near;
  const farX = cx + (fence.atM - lat) * far;
  ctx.moveTo(nearX, hy + (hgt - bottomM) * near);
  ctx.lineTo(farX, hy + (hgt - bottomM) * far);
  ctx.lineTo(farX, hy + (hgt - topM) * far);
  ctx.lineTo(nearX, hy + (hgt - topM) * near);
}

/** Draws the barriers on both sides of the road. */
export function drawBarriers(ctx: Ctx, { camera, dark }: SprintScene, fromM: number, toM: number): void {
  if (fromM >= toM) return;
  fence.fromM = fromM;
  fence.toM = toM;
  const colours = dark ? barrierColours.night : barrierColours.day;
  for (let side = -1; side <= 1; side += 2) {
    fence.atM = side * barrierM;
    fillPlank(ctx, camera, side < 0 ? colours.left : colours.right, planks.panel);
    fillBand(ctx, camera, hudPalette.orange, 0);
    fillBand(ctx, camera, hudPalette.teal, 1);
    drawChevrons(ctx, camera);
    fillPlank(ctx, camera, colours.rail, planks.rail);
    fillPlank(ctx, camera, colours.plate, planks.plate);
    drawFeet(ctx, camera, colours.foot);
    drawPosts(ctx, camera, colours.rail);
  }
}

const planks = {
  panel: { bottomM: 0.14, topM: 0.86 },
  rail: { bottomM: 1.01, topM: 1.06 },
  plate: { bottomM: 0.1, topM: 0.14 },
};

function fillPlank(ctx: Ctx, camera: SprintCamera, colour: string, { bottomM, topM }: (typeof planks)["rail"]): void {
  ctx.fillStyle = colour;
  ctx.beginPath();
  plank.fromM = fence.fromM;
  plank.toM = fence.toM;
  plank.bottomM = bottomM;
  plank.topM = topM;
  tracePlank(ctx, camera);
  ctx.fill();
}

/** Every other piece of the coloured band. */
function fillBand(ctx: Ctx, camera: SprintCamera, colour: string, odd: number): void {
  ctx.fillStyle = colour;
  ctx.beginPath();
  plank.bottomM = 0.73;
  plank.topM = 0.81;
  for (let piece = Math.floor(fence.fromM / pieceM); piece * pieceM < fence.toM; piece++) {
    if ((piece & 1) !== odd) continue;
    plank.fromM = Math.max(fence.fromM, piece * pieceM);
    plank.toM = Math.min(fence.toM, (piece + 1) * pieceM);
    tracePlank(ctx, camera);
  }
  ctx.fill();
}

/** Draws chevrons on the barriers, which point ahead along the road. */
function drawChevrons(ctx: Ctx, { x, lat, hgt, f, cx, hy }: SprintCamera): void {
  ctx.strokeStyle = "rgba(255,255,255,0.16)";
  ctx.lineJoin = "miter";
  ctx.lineCap = "butt";
  const endM = Math.min(fence.toM, x + 40);
  for (let piece = Math.ceil(fence.fromM / pieceM); (piece + 1) * pieceM <= endM; piece++) {
    const k = f / ((piece + 0.5) * pieceM - x);
    if (k <= 9) continue;
    ctx.lineWidth = 0.07 * k;
    ctx.beginPath();
    for (let mark = 0.3; mark < 0.8; mark += 0.4) {
      const near = f / ((piece + mark) * pieceM - x);
      const tip = f / ((piece + mark) * pieceM + 0.2 - x);
      const nearX = cx + (fence.atM - lat) * near;
      ctx.moveTo(nearX, hy + (hgt - 0.34) * near);
      ctx.lineTo(cx + (fence.atM - lat) * tip, hy + (hgt - 0.5) * tip);
      ctx.lineTo(nearX, hy + (hgt - 0.66) * near);
    }
    ctx.stroke();
  }
}

/** Metres along the road of the first post that shows. */
const firstPostM = () => Math.ceil(fence.fromM / pieceM) * pieceM;

function drawFeet(ctx: Ctx, { x, lat, hgt, f, cx, hy }: SprintCamera, colour: string): void {
  ctx.fillStyle = colour;
  ctx.beginPath();
  for (let m = firstPostM(); m < fence.toM; m += pieceM) {
    const near = f / (m - x);
    const far = f / (m + 0.1 - x);
    const left = fence.atM - 0.3 - lat;
    const right = fence.atM + 0.3 - lat;
    ctx.moveTo(cx + left * near, hy + hgt * near);
    ctx.lineTo(cx + left * far, hy + hgt * far);
    ctx.lineTo(cx + right * far, hy + hgt * far);
    ctx.lineTo(cx + right * near, hy + hgt * near);
  }
  ctx.fill();
}

function drawPosts(ctx: Ctx, { x, lat, hgt, f, cx, hy }: SprintCamera, colour: string): void {
  ctx.fillStyle = colour;
  ctx.beginPath();
  for (let m = firstPostM(); m < fence.toM; m += pieceM) {
    const k = f / (m - x);
    const half = Math.max(0.5, 0.025 * k);
    ctx.rect(cx + (fence.atM - lat) * k - half, hy + (hgt - 1.06) * k, 2 * half, 1.06 * k);
  }
  ctx.fill();
}
