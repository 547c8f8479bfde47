import type { Ctx } from "../../../kit/paint";
import { heatDistance, type SprintState } from "../../sprintState";
import { drawPiece } from "../art/atlas";
import { spectatorLooks, spectatorM, spectatorOutlines, spectatorVariants } from "../art/spectators";
import { shown } from "../camera";
import { crowdAfterM, crowdBeforeM, placeCrowd, type CrowdPlaces } from "./crowdPlaces";
import { drawBarriers } from "./drawBarriers";
import type { SprintScene } from "./sprintScene";

const [nearestM, farthestM] = [2.5, 150];
const smallPx = 9;
/** Crowds by the length of the heat, since the same few lengths come again and again. */
const crowds = new Map<number, CrowdPlaces>();

function crowdAt(finishM: number): CrowdPlaces {
  let crowd = crowds.get(finishM);
  if (!crowd) crowds.set(finishM, (crowd = placeCrowd(finishM)));
  return crowd;
}

/** The crowd behind its barriers, in the scene's slice. */
export function drawSpectators(ctx: Ctx, scene: SprintScene, state: SprintState): void {
  const { camera, batch, slice } = scene;
  const finishM = heatDistance(state);
  if (
    finishM - 80 > Math.min(slice.farM, camera.x + farthestM) ||
    finishM + 14 < Math.max(slice.nearM, camera.x + nearestM)
  )
    return;
  const crowd = crowdAt(finishM);
  const isRace = state.phase === "race";
  for (let i = 0; i < crowd.count; i++) drawSpectator(ctx, scene, crowd, i, isRace);
  batch.flush(ctx);
  drawBarriers(
    ctx,
    scene,
    Math.max(camera.near + 0.03, finishM - crowdBeforeM, slice.nearM),
    Math.min(camera.x + farthestM, finishM + crowdAfterM, slice.farM),
  );
}

function drawSpectator(
  ctx: Ctx,
  { w, camera, at, time, calm, batch, pictures, excitement, slice }: SprintScene,
  crowd: CrowdPlaces,
  i: number,
  isRace: boolean,
): void {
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
  if (cheer > 0.15)
    shown.y -= Math.max(0, Math.sin(time * (7 + (variant % 3)) + phase)) * 0.24 * cheer * (calm ? 0.5 : 1) * perM;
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
  if (excitement > 0.45 && !calm && variant % 3 === 0 && (0.9 * time + 1.7 * phase) % 1 < flashShare)
    drawCameraFlash(ctx, ((0.9 * time + 1.7 * phase) % 1) / flashShare);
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
