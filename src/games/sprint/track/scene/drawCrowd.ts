import { hudPalette } from "../../../kit/palette";
import { heatDistance, type SprintState } from "../../sprintState";
import { drawPiece } from "../art/atlas";
import type { Ctx } from "../art/facets";
import { spectatorLooks, spectatorM, spectatorOutlines, spectatorStandsAt, spectatorVariants } from "../art/spectators";
import { projectPoint, roadM, shown, traceGround, traceWall } from "../camera";
import { barrierM, crowdAfterM, crowdBeforeM, placeCrowd, type CrowdPlaces } from "./crowdPlaces";
import type { SprintScene } from "./sprintScene";

const [nearestM, farthestM] = [2.5, 150];
const smallPx = 9;
/** Heats of a few lengths come again and again. */
const crowds = new Map<number, CrowdPlaces>();

function crowdAt(finishM: number): CrowdPlaces {
  let crowd = crowds.get(finishM);
  if (!crowd) crowds.set(finishM, crowd = placeCrowd(finishM));
  return crowd;
}

/** The crowd behind its barriers; `excitement` is from 0 to 1. */
export function drawSpectators(ctx: Ctx, scene: SprintScene, state: SprintState, excitement: number): void {
  const { camera, batch } = scene;
  const finishM = heatDistance(state);
  if (finishM - 80 > camera.x + farthestM || finishM + 14 < camera.x + nearestM) return;
  const crowd = crowdAt(finishM);
  for (let i = 0; i < crowd.count; i++) {
    const aheadM = crowd.x[i] - camera.x;
    if (aheadM > farthestM) continue;
    if (aheadM < nearestM) break;
    if (projectPoint(camera, crowd.x[i], crowd.lat[i], 0)) drawSpectator(ctx, scene, crowd, i, cheerOf(scene, state, crowd.x[i], excitement), excitement);
  }
  batch.flush(ctx);
  drawBarriers(ctx, scene, Math.max(camera.x + roadM.nearest + 0.05, finishM - crowdBeforeM), Math.min(camera.x + farthestM, finishM + crowdAfterM));
}

/** A wave of arms travels with the rider. */
function cheerOf({ at }: SprintScene, { phase }: SprintState, x: number, excitement: number): number {
  const offM = x - at[0] - 3;
  return Math.max(0.75 * excitement, phase === "race" ? Math.exp(-0.02 * offM * offM) : 0);
}

function drawSpectator(ctx: Ctx, scene: SprintScene, crowd: CrowdPlaces, i: number, cheer: number, excitement: number): void {
  const { w, time, calm, batch, pictures } = scene;
  const variant = crowd.variant[i];
  const phase = crowd.phase[i];
  const width = spectatorM * shown.k;
  if (width < 1.2 || shown.x + width / 2 < 0 || shown.x - width / 2 > w) return;
  const hasArmsUp = cheer > 0.3 && Math.sin(3.3 * time + 2 * phase) > 0.1 - 0.8 * cheer;
  if (cheer > 0.15) shown.y -= Math.max(0, Math.sin(time * (7 + variant % 3) + phase)) * 0.24 * cheer * (calm ? 0.5 : 1) * shown.k;
  shown.k = width;
  if (width < smallPx || !pictures) {
    const { legs, shirt, skin, hair } = spectatorLooks[variant];
    batch.add(legs, spectatorOutlines.legs, shown);
    batch.add(shirt, hasArmsUp ? spectatorOutlines.cheeringShirt : spectatorOutlines.shirt, shown);
    batch.add(skin, spectatorOutlines.face, shown);
    batch.add(hair, spectatorOutlines.hair, shown);
    return;
  }
  const piece = pictures.crowd.pieces[variant + (hasArmsUp ? spectatorVariants : 0)];
  batch.flushBehind(ctx, shown, width, 3 * width);
  drawPiece(ctx, pictures.crowd, piece, shown.x, shown.y, width, spectatorStandsAt);
  if (excitement > 0.45 && !calm && variant % 3 === 0) drawCameraFlash(ctx, (0.9 * time + 1.7 * phase) % 1);
}

/** Shines for a moment of each cycle. */
function drawCameraFlash(ctx: Ctx, cycle: number): void {
  if (cycle > 0.035) return;
  const { x, y, k: width } = shown;
  const size = Math.max(2, 0.28 * width) * (1 - cycle / 0.035);
  const [atX, atY] = [x + 0.3 * width, y - 0.6 * 3 * width];
  ctx.globalCompositeOperation = "lighter";
  ctx.fillStyle = "rgba(255,255,240,0.22)";
  ctx.beginPath();
  ctx.arc(atX, atY, 2 * size, 0, 2 * Math.PI);
  ctx.fill();
  ctx.globalCompositeOperation = "source-over";
  ctx.fillStyle = "rgba(255,255,245,0.95)";
  ctx.fillRect(atX - size, atY - 0.6, 2 * size, 1.2);
  ctx.fillRect(atX - 0.6, atY - size, 1.2, 2 * size);
}

const pieceM = 2.5;
const barrierColours = {
  day: { left: "#2d4066", right: "#243453", rail: "#c9d0da", plate: "#9aa3b0", foot: "#7d8796" },
  night: { left: "#22304a", right: "#1b2538", rail: "#8b97a8", plate: "#5b6576", foot: "#4a5466" },
};

function drawBarriers(ctx: Ctx, scene: SprintScene, fromM: number, toM: number): void {
  if (toM <= fromM) return;
  const colours = scene.dark ? barrierColours.night : barrierColours.day;
  for (let side = -1; side <= 1; side += 2) {
    const atM = side * barrierM;
    wall(ctx, scene, side < 0 ? colours.left : colours.right, fromM, toM, atM, 0.14, 0.86);
    bandPieces(ctx, scene, hudPalette.orange, 0, fromM, toM, atM);
    bandPieces(ctx, scene, hudPalette.teal, 1, fromM, toM, atM);
    drawChevrons(ctx, scene, fromM, toM, side);
    wall(ctx, scene, colours.rail, fromM, toM, atM, 1.01, 1.06);
    wall(ctx, scene, colours.plate, fromM, toM, atM, 0.1, 0.14);
    drawPosts(ctx, scene, colours.rail, colours.foot, fromM, toM, atM);
  }
}

function wall(ctx: Ctx, { camera }: SprintScene, colour: string, fromM: number, toM: number, atM: number, bottomM: number, topM: number): void {
  ctx.fillStyle = colour;
  ctx.beginPath();
  traceWall(ctx, camera, fromM, toM, atM, bottomM, topM);
  ctx.fill();
}

function bandPieces(ctx: Ctx, { camera }: SprintScene, colour: string, odd: number, fromM: number, toM: number, atM: number): void {
  ctx.fillStyle = colour;
  ctx.beginPath();
  for (let piece = Math.floor(fromM / pieceM); piece * pieceM < toM; piece++) {
    if ((piece & 1) === odd) traceWall(ctx, camera, Math.max(fromM, piece * pieceM), Math.min(toM, (piece + 1) * pieceM), atM, 0.73, 0.81);
  }
  ctx.fill();
}

/** They point away from the road. */
function drawChevrons(ctx: Ctx, { camera }: SprintScene, fromM: number, toM: number, side: number): void {
  ctx.strokeStyle = "rgba(255,255,255,0.16)";
  ctx.lineJoin = "miter";
  ctx.lineCap = "butt";
  const endM = Math.min(toM, camera.x + 40);
  for (let piece = Math.ceil(fromM / pieceM); (piece + 1) * pieceM < endM; piece++) {
    if (!projectPoint(camera, (piece + 0.5) * pieceM, side * barrierM, 0.5) || shown.k <= 9) continue;
    ctx.lineWidth = 0.07 * shown.k;
    ctx.beginPath();
    for (let mark = 0.3; mark < 0.8; mark += 0.4) {
      const x = (piece + mark) * pieceM;
      for (let corner = -1; corner <= 1; corner++) {
        projectPoint(camera, x + (corner === 0 ? 0.2 : 0), side * barrierM, 0.5 + 0.16 * corner);
        if (corner < 0) ctx.moveTo(shown.x, shown.y);
        else ctx.lineTo(shown.x, shown.y);
      }
    }
    ctx.stroke();
  }
}

function drawPosts(ctx: Ctx, { camera }: SprintScene, rail: string, foot: string, fromM: number, toM: number, atM: number): void {
  ctx.fillStyle = foot;
  ctx.beginPath();
  for (let m = Math.ceil(fromM / pieceM) * pieceM; m < toM; m += pieceM) traceGround(ctx, camera, m, m + 0.1, atM - 0.3, atM + 0.3);
  ctx.fill();
  ctx.fillStyle = rail;
  ctx.beginPath();
  for (let m = Math.ceil(fromM / pieceM) * pieceM; m < toM; m += pieceM) {
    if (!projectPoint(camera, m, atM, 0)) continue;
    const half = Math.max(0.5, 0.025 * shown.k);
    ctx.rect(shown.x - half, shown.y - 1.06 * shown.k, 2 * half, 1.06 * shown.k);
  }
  ctx.fill();
}
