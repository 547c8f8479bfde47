import { hash01 } from "../../kit/numbers";
import { hudPalette } from "../../kit/palette";
import { hudFont } from "../../kit/text";
import { avalancheGradeAt, type AvalancheState } from "../avalancheState";
import { diamondPath } from "../art/shapes";
import { screenX, screenY, type AvalancheScene } from "./avalancheScene";

type Ctx = CanvasRenderingContext2D;

let xs = new Float64Array(0);
let ys = new Float64Array(0);
let points = 0;

/** Looks along the road once a frame: all that follows it asks here. */
export function surveyRoad(scene: AvalancheScene, state: AvalancheState, fromM: number, toM: number): void {
  const stepM = Math.max(0.5, 6 / scene.ppm);
  points = Math.ceil((toM - fromM) / stepM) + 1;
  if (xs.length < points) [xs, ys] = [new Float64Array(points + 32), new Float64Array(points + 32)];
  // Always the same places of the course, or the road would tremble.
  const first = Math.floor(fromM / stepM);
  for (let i = 0; i < points; i++) {
    const x = (first + i) * stepM;
    xs[i] = screenX(scene, x);
    ys[i] = screenY(scene, state, x);
  }
}

/** Begins a path that runs so many pixels below the road's surface. */
function roadPath(ctx: Ctx, below: number): void {
  ctx.beginPath();
  for (let i = 0; i < points; i++) {
    if (i === 0) ctx.moveTo(xs[i], ys[i] + below);
    else ctx.lineTo(xs[i], ys[i] + below);
  }
}

function strokeRoad(ctx: Ctx, below: number, width: number, colour: string): void {
  roadPath(ctx, below);
  ctx.strokeStyle = colour;
  ctx.lineWidth = width;
  ctx.stroke();
}

/** All that lies below the road. */
export function fillGround(ctx: Ctx, { h, shades }: AvalancheScene): void {
  roadPath(ctx, 0);
  ctx.lineTo(xs[points - 1], h + 10);
  ctx.lineTo(xs[0], h + 10);
  ctx.fillStyle = shades.slope[1][2];
  ctx.fill();
}

export function drawSparkles(ctx: Ctx, scene: AvalancheScene, state: AvalancheState, fromM: number, toM: number): void {
  const { time, ppm, shades } = scene;
  ctx.fillStyle = shades.theme.sparkle;
  ctx.beginPath();
  for (let s = Math.floor(2 * fromM) / 2; s < toM; s += 0.5) {
    if (hash01(0.913 * s) < 0.6) continue;
    const twinkle = Math.sin(3 * time + 1.7 * s);
    if (twinkle <= 0.55) continue;
    const x = s + 0.5 * hash01(3.3 * s);
    diamondPath(ctx, screenX(scene, x), screenY(scene, state, x) + (0.7 + 5 * hash01(6.1 * s)) * ppm, (twinkle - 0.55) * 0.12 * ppm);
  }
  ctx.fill();
}

export function drawRoad(ctx: Ctx, scene: AvalancheScene, state: AvalancheState): void {
  const { roadT, shades: { theme } } = scene;
  ctx.lineCap = "butt";
  ctx.lineJoin = "round";
  strokeRoad(ctx, roadT / 2, roadT, theme.road);
  strokeRoad(ctx, 0.82 * roadT, Math.max(1, 0.08 * roadT), theme.edgeLow);
  strokeRoad(ctx, 0, Math.max(1.2, 0.14 * roadT), theme.edge);
  drawWall(ctx, scene, state);
}

/** Holds the road on the slope: two rows of stones, and snow at its foot. */
function drawWall(ctx: Ctx, scene: AvalancheScene, state: AvalancheState): void {
  const { roadT, ppm, shades: { theme } } = scene;
  const top = 0.95 * roadT;
  const bottom = roadT + 0.75 * ppm;
  const middle = (top + bottom) / 2;
  strokeRoad(ctx, middle, bottom - top, theme.stone[0]);
  const jointW = Math.max(1, 0.035 * ppm);
  strokeRoad(ctx, middle, jointW, theme.stone[1]);
  ctx.beginPath();
  const stoneM = 0.9;
  const firstM = scene.x + (xs[0] - scene.riderX) / ppm;
  const lastM = scene.x + (xs[points - 1] - scene.riderX) / ppm;
  for (let k = Math.floor(firstM / stoneM); k * stoneM < lastM; k++) {
    const odd = k % 2 !== 0;
    const [upper, lower] = [stoneM * k + (odd ? 0.45 : 0), stoneM * k + (odd ? 0 : 0.45)];
    const [upperY, lowerY] = [screenY(scene, state, upper), screenY(scene, state, lower)];
    ctx.moveTo(screenX(scene, upper), upperY + top);
    ctx.lineTo(screenX(scene, upper), upperY + middle);
    ctx.moveTo(screenX(scene, lower), lowerY + middle);
    ctx.lineTo(screenX(scene, lower), lowerY + bottom);
  }
  ctx.stroke();
  strokeRoad(ctx, bottom, Math.max(1.5, 0.12 * ppm), theme.slopeLit);
}

/** The faster, the longer. */
export function drawTrail(ctx: Ctx, scene: AvalancheScene, state: AvalancheState): void {
  if (state.v <= 1.5 || state.result) return;
  const { roadT, x } = scene;
  const [fromM, toM] = [x - Math.min(7, 1.1 * state.v), x - 0.4];
  const [fromX, toX] = [screenX(scene, fromM), screenX(scene, toM)];
  const fade = ctx.createLinearGradient(fromX, 0, toX, 0);
  fade.addColorStop(0, "rgba(255,90,46,0)");
  fade.addColorStop(1, "rgba(255,138,92,0.85)");
  ctx.strokeStyle = fade;
  ctx.lineWidth = Math.max(1.2, 0.16 * roadT);
  ctx.lineCap = "round";
  ctx.beginPath();
  for (let i = 0; i <= 8; i++) {
    const at = fromM + (toM - fromM) * i / 8;
    const y = screenY(scene, state, at) + 0.45 * roadT;
    if (i === 0) ctx.moveTo(fromX, y);
    else ctx.lineTo(screenX(scene, at), y);
  }
  ctx.stroke();
}

export function drawPosts(ctx: Ctx, scene: AvalancheScene, state: AvalancheState, fromM: number, toM: number): void {
  const { ppm, roadT, shades: { theme } } = scene;
  for (let s = Math.ceil(fromM / 8) * 8; s < toM; s += 8) {
    const [x, foot] = [screenX(scene, s) - 0.05 * ppm, screenY(scene, state, s) + 0.9 * roadT];
    ctx.fillStyle = theme.edge;
    ctx.fillRect(x, foot - 0.9 * ppm, 0.1 * ppm, 0.9 * ppm);
    ctx.fillStyle = hudPalette.orange;
    ctx.fillRect(x, foot - 0.9 * ppm, 0.1 * ppm, 0.18 * ppm);
  }
}

/** They say how steep it gets. */
export function drawGradeSigns(ctx: Ctx, scene: AvalancheScene, state: AvalancheState, fromM: number, toM: number): void {
  const { ppm } = scene;
  for (let s = Math.max(100, Math.ceil(fromM / 100) * 100); s < Math.min(toM, state.length); s += 100) {
    const [x, foot] = [screenX(scene, s), screenY(scene, state, s)];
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
