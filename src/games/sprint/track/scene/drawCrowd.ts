import { hudPalette } from "../../../kit/palette";
import { heatDistance, type SprintState } from "../../sprintState";
import { drawPiece } from "../art/atlas";
import type { Ctx } from "../art/facets";
import { spectatorLooks, spectatorM, spectatorOutlines, spectatorVariants } from "../art/spectators";
import { shown, type SprintCamera } from "../camera";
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

/** The crowd behind its barriers, in the scene's slice. */
export function drawSpectators(ctx: Ctx, scene: SprintScene, state: SprintState): void {
  const { camera, batch, slice } = scene;
  const finishM = heatDistance(state);
  if (finishM - 80 > Math.min(slice.farM, camera.x + farthestM) || finishM + 14 < Math.max(slice.nearM, camera.x + nearestM)) return;
  const crowd = crowdAt(finishM);
  const isRace = state.phase === "race";
  for (let i = 0; i < crowd.count; i++) drawSpectator(ctx, scene, crowd, i, isRace);
  batch.flush(ctx);
  fence.fromM = Math.max(camera.near + 0.03, finishM - crowdBeforeM, slice.nearM);
  fence.toM = Math.min(camera.x + farthestM, finishM + crowdAfterM, slice.farM);
  if (fence.fromM < fence.toM) drawBarriers(ctx, scene);
}

function drawSpectator(ctx: Ctx, { w, camera, at, time, calm, batch, pictures, excitement, slice }: SprintScene, crowd: CrowdPlaces, i: number, isRace: boolean): void {
  const x = crowd.x[i];
  const aheadM = x - camera.x;
  if (x < slice.nearM || x >= slice.farM || aheadM > farthestM || aheadM < nearestM) return;
  const perM = camera.f / aheadM;
  const width = spectatorM * perM;
  shown.k = width;
  shown.x = camera.cx + (crowd.lat[i] - camera.lat) * perM;
  shown.y = camera.hy + camera.hgt * perM;
  if (width < 1.2 || shown.x + width / 2 < 0 || shown.x - width / 2 > w) return;
  const variant = crowd.variant[i];
  const phase = crowd.phase[i];
  // A wave of arms travels with the rider.
  const offM = x - at[0] - 3;
  const cheer = Math.max(0.75 * excitement, isRace ? Math.exp(-0.02 * offM * offM) : 0);
  const hasArmsUp = cheer > 0.3 && Math.sin(3.3 * time + 2 * phase) > 0.1 - 0.8 * cheer;
  if (cheer > 0.15) shown.y -= Math.max(0, Math.sin(time * (7 + variant % 3) + phase)) * 0.24 * cheer * (calm ? 0.5 : 1) * perM;
  if (width < smallPx || !pictures) {
    const { legs, shirt, skin, hair } = spectatorLooks[variant];
    batch.add(legs, spectatorOutlines.legs, shown);
    batch.add(shirt, hasArmsUp ? spectatorOutlines.cheeringShirt : spectatorOutlines.shirt, shown);
    batch.add(skin, spectatorOutlines.face, shown);
    batch.add(hair, spectatorOutlines.hair, shown);
    return;
  }
  const piece = pictures.crowd.pieces[variant + (hasArmsUp ? spectatorVariants : 0)];
  batch.flushBehind(ctx, shown, piece);
  drawPiece(ctx, pictures.crowd, piece, shown);
  // Cameras flash for a moment of each cycle.
  if (excitement > 0.45 && !calm && variant % 3 === 0 && (0.9 * time + 1.7 * phase) % 1 < flashShare) drawCameraFlash(ctx, (0.9 * time + 1.7 * phase) % 1 / flashShare);
}

const flashShare = 0.035;

function drawCameraFlash(ctx: Ctx, age: number): void {
  const { x, y, k: width } = shown;
  const size = Math.max(2, 0.28 * width) * (1 - age);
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

/** From post to post. */
export const pieceM = 2.5;
const barrierColours = {
  day: { left: "#2d4066", right: "#243453", rail: "#c9d0da", plate: "#9aa3b0", foot: "#7d8796" },
  night: { left: "#22304a", right: "#1b2538", rail: "#8b97a8", plate: "#5b6576", foot: "#4a5466" },
};

/** The row of barriers that is being drawn: along the road, and its side. */
const fence = { fromM: 0.5, toM: 0.5, atM: 0.5 };
/** A part of it: along the road, and its lower and upper edge. Records spare a frame hundreds of numbers on the heap. */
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

function drawBarriers(ctx: Ctx, scene: SprintScene): void {
  const { camera, dark } = scene;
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

const planks = { panel: { bottomM: 0.14, topM: 0.86 }, rail: { bottomM: 1.01, topM: 1.06 }, plate: { bottomM: 0.1, topM: 0.14 } };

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

/** They point away from the road. */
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
