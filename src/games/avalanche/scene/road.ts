import { hash01 } from "../../kit/numbers";
import type { Ctx } from "../../kit/paint";
import { hudPalette } from "../../kit/palette";
import { hudFont } from "../../kit/text";
import { avalancheGradeAt, type AvalancheState } from "../avalancheState";
import { diamondPath } from "../art/shapes";
import { screenX, screenY, type AvalancheScene } from "./avalancheScene";

let xs = new Float64Array(0);
let ys = new Float64Array(0);
let points = 0;

/** Computes the road's points on the screen, once per frame, for the ground, the road and its wall. */
export function surveyRoad(scene: AvalancheScene, state: AvalancheState): void {
  const { fromM, toM } = scene;
  const stepM = Math.max(0.5, 6 / scene.ppm);
  points = Math.ceil((toM - fromM) / stepM) + 1;
  if (xs.length < points) [xs, ys] = [new Float64Array(points + 32), new Float64Array(points + 32)];
  // The same places of the course in every frame, or the road would tremble.
  const first = Math.floor(fromM / stepM);
  for (let i = 0; i < points; i++) {
    const x = (first + i) * stepM;
    xs[i] = screenX(scene, x);
    ys[i] = screenY(scene, state, x);
  }
}

function roadPath(ctx: Ctx): void {
  ctx.beginPath();
  for (let i = 0; i < points; i++) {
    if (i === 0) ctx.moveTo(xs[i], ys[i]);
    else ctx.lineTo(xs[i], ys[i]);
  }
}

function strokeRoad(ctx: Ctx, colour: string): void {
  roadPath(ctx);
  ctx.strokeStyle = colour;
  ctx.stroke();
}

/** Fills everything below the road. */
export function fillGround(ctx: Ctx, { h, shades }: AvalancheScene): void {
  roadPath(ctx);
  ctx.lineTo(xs[points - 1], h + 10);
  ctx.lineTo(xs[0], h + 10);
  ctx.fillStyle = shades.slope[1][2];
  ctx.fill();
}

export function drawSparkles(ctx: Ctx, scene: AvalancheScene, state: AvalancheState): void {
  const { time, ppm, shades, fromM, toM } = scene;
  ctx.fillStyle = shades.theme.sparkle;
  ctx.beginPath();
  for (let s = Math.floor(2 * fromM) / 2; s < toM; s += 0.5) {
    if (hash01(0.913 * s) < 0.6) continue;
    const twinkle = Math.sin(3 * time + 1.7 * s);
    if (twinkle <= 0.55) continue;
    const x = s + 0.5 * hash01(3.3 * s);
    diamondPath(
      ctx,
      screenX(scene, x),
      screenY(scene, state, x) + (0.7 + 5 * hash01(6.1 * s)) * ppm,
      (twinkle - 0.55) * 0.12 * ppm,
    );
  }
  ctx.fill();
}

/** Asphalt between two bright edges, on a wall. */
export function drawRoad(ctx: Ctx, scene: AvalancheScene, state: AvalancheState): void {
  const {
    roadT,
    shades: { theme },
  } = scene;
  ctx.lineCap = "butt";
  ctx.lineJoin = "round";
  drawWall(ctx, scene, state);
  ctx.save();
  ctx.translate(0, 0.5 * roadT);
  ctx.lineWidth = roadT;
  strokeRoad(ctx, theme.road);
  ctx.translate(0, 0.32 * roadT);
  ctx.lineWidth = Math.max(1, 0.08 * roadT);
  strokeRoad(ctx, theme.edgeLow);
  ctx.restore();
  ctx.lineWidth = Math.max(1.2, 0.14 * roadT);
  strokeRoad(ctx, theme.edge);
}

const stoneM = 0.9;

/** Two rows of stones, and snow at their foot. */
function drawWall(ctx: Ctx, scene: AvalancheScene, state: AvalancheState): void {
  const {
    roadT,
    ppm,
    fromM,
    toM,
    shades: { theme },
  } = scene;
  const top = 0.95 * roadT;
  const half = (0.05 * roadT + 0.75 * ppm) / 2;
  ctx.save();
  ctx.translate(0, top + half);
  ctx.lineWidth = 2 * half;
  strokeRoad(ctx, theme.stone[0]);
  ctx.lineWidth = Math.max(1, 0.035 * ppm);
  strokeRoad(ctx, theme.stone[1]);
  ctx.beginPath();
  for (let k = Math.floor(fromM / stoneM); k * stoneM < toM; k++) {
    const upper = stoneM * k + (k % 2 === 0 ? 0 : 0.45);
    const lower = stoneM * k + (k % 2 === 0 ? 0.45 : 0);
    const upperX = screenX(scene, upper);
    const upperY = screenY(scene, state, upper);
    const lowerX = screenX(scene, lower);
    const lowerY = screenY(scene, state, lower);
    ctx.moveTo(upperX, upperY - half);
    ctx.lineTo(upperX, upperY);
    ctx.moveTo(lowerX, lowerY);
    ctx.lineTo(lowerX, lowerY + half);
  }
  ctx.stroke();
  ctx.translate(0, half);
  ctx.lineWidth = Math.max(1.5, 0.12 * ppm);
  strokeRoad(ctx, theme.slopeLit);
  ctx.restore();
}

const trailPieces = 8;

/** Draws a bright trail behind the rider, longer at higher speed. */
export function drawTrail(ctx: Ctx, scene: AvalancheScene, state: AvalancheState): void {
  if (state.v <= 1.5 || state.result) return;
  const { roadT, x } = scene;
  const fromM = x - Math.min(7, 1.1 * state.v);
  const toM = x - 0.4;
  ctx.strokeStyle = hudPalette.orangeHi;
  ctx.lineWidth = Math.max(1.2, 0.16 * roadT);
  for (let i = 1; i <= trailPieces; i++) {
    const startM = fromM + ((toM - fromM) * (i - 1)) / trailPieces;
    const endM = fromM + ((toM - fromM) * i) / trailPieces;
    ctx.globalAlpha = (0.85 * i) / trailPieces;
    ctx.lineCap = i === trailPieces ? "round" : "butt";
    ctx.beginPath();
    ctx.moveTo(screenX(scene, startM), screenY(scene, state, startM) + 0.45 * roadT);
    ctx.lineTo(screenX(scene, endM), screenY(scene, state, endM) + 0.45 * roadT);
    ctx.stroke();
  }
  ctx.globalAlpha = 1;
}

export function drawPosts(ctx: Ctx, scene: AvalancheScene, state: AvalancheState): void {
  const {
    ppm,
    roadT,
    fromM,
    toM,
    shades: { theme },
  } = scene;
  for (let s = Math.ceil(fromM / 8) * 8; s < toM; s += 8) {
    const x = screenX(scene, s) - 0.05 * ppm;
    const foot = screenY(scene, state, s) + 0.9 * roadT;
    ctx.fillStyle = theme.edge;
    ctx.fillRect(x, foot - 0.9 * ppm, 0.1 * ppm, 0.9 * ppm);
    ctx.fillStyle = hudPalette.orange;
    ctx.fillRect(x, foot - 0.9 * ppm, 0.1 * ppm, 0.18 * ppm);
  }
}

/** Draws road signs that tell how steep it gets. */
export function drawGradeSigns(ctx: Ctx, scene: AvalancheScene, state: AvalancheState): void {
  for (let s = Math.max(100, Math.ceil(scene.fromM / 100) * 100); s < Math.min(scene.toM, state.length); s += 100) {
    const { ppm } = scene;
    const x = screenX(scene, s);
    const foot = screenY(scene, state, s);
    ctx.fillStyle = "#5b6170";
    ctx.fillRect(x - 1.5, foot - 1.8 * ppm, 3, 1.8 * ppm);
    ctx.beginPath();
    ctx.moveTo(x - 0.65 * ppm, foot - 1.8 * ppm);
    ctx.lineTo(x, foot - 3.1 * ppm);
    ctx.lineTo(x + 0.65 * ppm, foot - 1.8 * ppm);
    ctx.closePath();
    ctx.fillStyle = hudPalette.white;
    ctx.fill();
    ctx.strokeStyle = hudPalette.bad;
    ctx.lineWidth = Math.max(2, 0.08 * ppm);
    ctx.lineJoin = "round";
    ctx.stroke();
    ctx.fillStyle = "#1b2130";
    ctx.font = hudFont(0.42 * ppm, 900);
    ctx.textAlign = "center";
    ctx.textBaseline = "middle";
    ctx.fillText(`${Math.round(avalancheGradeAt(state, s + 30))}%`, x, foot - 2.15 * ppm);
  }
}
