import { clamp } from "../../../../core/numbers";
import { hash01 } from "../../../kit/numbers";
import type { Ctx } from "../../../kit/paint";
import { draftLeader, heatDistance, type SprintState } from "../../sprintState";
import { roadM, traceGround, type SprintCamera } from "../camera";
import { drawFacets, drawGround } from "./drawGround";
import { slingLeft, type SprintScene } from "./sprintScene";

const fleckPieces = 64;
const flecksPerPiece = 3;
/** Flecks on the asphalt, four numbers each: place along the road and across it, length and width. */
const flecks = Float32Array.from({ length: fleckPieces * flecksPerPiece * 4 }, (_, i) => {
  const chance = hash01(1.7 * i + 3);
  return i % 4 === 0
    ? 1.4 * chance
    : i % 4 === 1
      ? -roadM.half + 6.25 * chance
      : i % 4 === 2
        ? 0.2 + 0.4 * chance
        : 0.08 + 0.17 * chance;
});

function drawFlecks(ctx: Ctx, { camera }: SprintScene): void {
  for (const isLight of [true, false]) {
    ctx.fillStyle = isLight ? "rgba(255,255,255,0.05)" : "rgba(0,0,0,0.08)";
    ctx.beginPath();
    for (let piece = Math.ceil(camera.near / 2); 2 * piece < camera.x + 40; piece++) {
      const from = (piece & (fleckPieces - 1)) * flecksPerPiece;
      for (let i = from; i < from + flecksPerPiece; i++) {
        if (flecks[4 * i + 1] > 0 === isLight) traceFleck(ctx, camera, 2 * piece, 4 * i);
      }
    }
    ctx.fill();
  }
}

function traceFleck(ctx: Ctx, camera: SprintCamera, pieceM: number, i: number): void {
  const fromM = pieceM + flecks[i];
  traceGround(ctx, camera, fromM, fromM + flecks[i + 2], flecks[i + 1], flecks[i + 1] + flecks[i + 3]);
}

function drawDashes(ctx: Ctx, { camera, palette }: SprintScene): void {
  ctx.fillStyle = palette.dash;
  ctx.beginPath();
  for (let dash = Math.floor(camera.near / 6); 6 * dash < camera.x + 110; dash++) {
    const fromM = Math.max(camera.near, 6 * dash);
    const toM = 6 * dash + 4;
    if (toM <= fromM) continue;
    for (let lane = -1; lane <= 1; lane++) traceGround(ctx, camera, fromM, toM, 1.5 * lane - 0.05, 1.5 * lane + 0.05);
  }
  ctx.fill();
}

const squareM = 0.5;

function drawLines(ctx: Ctx, { camera, palette }: SprintScene, state: SprintState): void {
  const finishM = heatDistance(state);
  drawLine(ctx, camera, palette.line, 0, 0.4);
  for (let m = finishM - 50; m > 0; m -= 50) drawLine(ctx, camera, "rgba(45,212,191,0.55)", m, 0.25);
  if (finishM + 3 * squareM <= camera.near || finishM > camera.x + roadM.farthest) return;
  drawLine(ctx, camera, "#f4f5f7", finishM, 3 * squareM);
  ctx.fillStyle = "#161a21";
  ctx.beginPath();
  for (let row = 0; row < 3; row++) {
    const fromM = Math.max(camera.near, finishM + row * squareM);
    const toM = finishM + (row + 1) * squareM;
    if (toM <= fromM) continue;
    for (let lat = -roadM.half + (row % 2) * squareM; lat < roadM.half - 0.01; lat += 2 * squareM)
      traceGround(ctx, camera, fromM, toM, lat, lat + squareM);
  }
  ctx.fill();
}

/** A line from one edge of the road to the other. */
function drawLine(ctx: Ctx, camera: SprintCamera, colour: string, fromM: number, lengthM: number): void {
  if (fromM + lengthM <= camera.near || fromM > camera.x + roadM.farthest) return;
  ctx.fillStyle = colour;
  ctx.beginPath();
  traceGround(ctx, camera, Math.max(camera.near, fromM), fromM + lengthM, -roadM.half, roadM.half);
  ctx.fill();
}

const trailSteps = 10;

/**
 * Draws the trail of light behind the rider's wheel during a boost or a slingshot. The higher the speed, the longer it
 * is.
 */
function drawTrail(ctx: Ctx, scene: SprintScene, state: SprintState): void {
  const { camera, at, aside } = scene;
  const { v } = state.racers[0];
  const sling = slingLeft(state);
  const strength = state.boostT > 0 ? 0.75 : 0.7 * sling;
  if (strength <= 0 || v <= 2.5) return;
  const fromM = at[0] - 0.45;
  const lengthM = fromM - Math.max(camera.near, fromM - clamp(0.7 * v, 0, 12));
  if (lengthM < 0.2) return;
  ctx.fillStyle = state.boostT > 0 ? "rgb(255,138,92)" : "rgb(45,212,191)";
  for (let i = 0; i < trailSteps; i++) {
    ctx.globalAlpha = strength * (1 - (i + 0.5) / trailSteps);
    ctx.beginPath();
    const topM = fromM - (lengthM * i) / trailSteps;
    const footM = fromM - (lengthM * (i + 1)) / trailSteps;
    traceGround(ctx, camera, footM, topM, aside[0] - 0.2, aside[0] - 0.14);
    traceGround(ctx, camera, footM, topM, aside[0] + 0.14, aside[0] + 0.2);
    ctx.fill();
  }
}

const streamSoftness = 10;

/** Draws the air that is pulled along behind the racer whom the rider follows. */
function drawStream(ctx: Ctx, { camera, at, aside, time }: SprintScene, state: SprintState): void {
  const { draft } = state.racers[0];
  const leader = draft > 0.03 ? draftLeader(state) : null;
  if (!leader) return;
  ctx.fillStyle = "rgb(45,212,191)";
  for (let i = 0; i < 4; i++) {
    const phase = (1.6 * time + i / 4) % 1;
    const topM = at[leader.id] - 0.4 - 8 * phase;
    ctx.globalAlpha = (0.16 * clamp(draft / 0.35, 0, 1) * (1 - phase)) / streamSoftness;
    // Several faint shapes inside each other, so that no edge is seen.
    for (let soft = 0; soft < streamSoftness; soft++) {
      const inset = (0.4 * soft) / streamSoftness;
      const footM = Math.max(camera.near, topM - 1.2 * (1 - inset));
      const fromM = topM - 1.2 * inset;
      if (footM >= fromM) continue;
      const half = (0.35 - 0.1 * phase) * (1 - 1.2 * inset);
      ctx.beginPath();
      traceGround(ctx, camera, footM, fromM, aside[leader.id] - half, aside[leader.id] + half);
      ctx.fill();
    }
  }
}

export function drawRoad(ctx: Ctx, scene: SprintScene, state: SprintState): void {
  drawGround(ctx, scene);
  drawFacets(ctx, scene);
  drawFlecks(ctx, scene);
  drawDashes(ctx, scene);
  drawLines(ctx, scene, state);
  ctx.globalCompositeOperation = "lighter";
  drawTrail(ctx, scene, state);
  drawStream(ctx, scene, state);
  ctx.globalCompositeOperation = "source-over";
  ctx.globalAlpha = 1;
}
