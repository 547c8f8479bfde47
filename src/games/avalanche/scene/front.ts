import { clamp } from "../../../core/numbers";
import { hash01 } from "../../kit/numbers";
import { avalancheIce, type FourShades } from "../art/avalancheThemes";
import { drawFacetedLump } from "../art/lump";
import { snowflakePath } from "../art/roadThings";
import type { AvalancheState } from "../avalancheState";
import { screenY, type AvalancheScene } from "./avalancheScene";

type Ctx = CanvasRenderingContext2D;

/** How the front stands in this frame, in pixels. */
const wall = { x: 0, base: 0, height: 0, alpha: 1, time: 0, isIce: false, isFar: false };

/** A wall of snow that curls over and rolls on. Its lumps keep their shape and only move with time; ice stands still. */
export function drawAvalancheFront(ctx: Ctx, scene: AvalancheScene, state: AvalancheState): void {
  const { frontX, ppm, threat, shades } = scene;
  const gone = state.result === "summit" ? clamp(state.endT / 1.8, 0, 1) : 0;
  if (frontX < -8 * ppm || gone >= 1) return;
  wall.x = frontX;
  wall.base = screenY(scene, state, scene.frontAtM);
  wall.height = (10 + 4 * threat) * (1 - 0.5 * gone) * ppm;
  wall.alpha = 1 - gone;
  wall.isIce = state.freezeT > 0;
  wall.time = wall.isIce ? 0 : scene.time;
  wall.isFar = scene.trueFrontX < frontX - 1;
  const snow = wall.isIce ? avalancheIce : shades.theme.av;

  drawBody(ctx, scene);
  if (!wall.isIce) drawClouds(ctx, scene);
  drawShine(ctx, scene);
  drawLumps(ctx, ppm, wall.isIce ? avalancheIce : shades.avBack, wall.isFar ? 5 : 8, backLumps);
  drawLumps(ctx, ppm, snow, wall.isFar ? 8 : 14, frontLumps);
  drawCurl(ctx, ppm, snow);
  if (!wall.isIce) drawSpray(ctx, scene);
  drawGroundDust(ctx, scene);
  if (wall.isIce) drawStars(ctx, ppm);
  ctx.globalAlpha = 1;
}

/** The haze that everything behind the front is lost in. */
function drawBody(ctx: Ctx, { backdrop, ppm, h, shades }: AvalancheScene): void {
  const [left, top] = [wall.x - 14 * ppm, wall.base - 16 * ppm];
  ctx.globalAlpha = wall.alpha;
  ctx.fillStyle = shades.avHazeSolid;
  if (left > -10) ctx.fillRect(-10, top, left + 10.5, h + 10 - top);
  if (backdrop) ctx.drawImage(backdrop.avHaze.image, left, top, 15 * ppm, 36 * ppm);
}

function drawClouds(ctx: Ctx, { backdrop, ppm }: AvalancheScene): void {
  if (!backdrop) return;
  for (let i = wall.isFar ? 5 : 8; i > 0; i--) {
    const cycle = (wall.time * (0.1 + 0.06 * hash01(3.1 * i)) + hash01(5.7 * i)) % 1;
    const r = (3.2 + 3 * hash01(7.9 * i)) * (0.7 + 0.6 * cycle) * ppm;
    const x = wall.x - (1.5 + 9 * hash01(1.3 * i) - 3 * cycle) * ppm;
    const y = wall.base - (0.85 + 0.75 * hash01(2.9 * i)) * wall.height - 3.5 * cycle * ppm;
    ctx.globalAlpha = wall.alpha * (0.35 + 0.5 * Math.sin(Math.PI * cycle));
    ctx.drawImage(backdrop.cloud.image, x - r, y - r, 2 * r, 2 * r);
  }
  ctx.globalAlpha = wall.alpha;
}

function drawShine(ctx: Ctx, { backdrop, ppm, dark }: AvalancheScene): void {
  if (!backdrop) return;
  const size = 1.9 * wall.height;
  if (dark) ctx.globalCompositeOperation = "lighter";
  ctx.drawImage((wall.isIce ? backdrop.iceGlow : backdrop.glow).image, wall.x - 3 * ppm - size / 2, wall.base - 0.45 * wall.height - size / 2, size, size);
  ctx.globalCompositeOperation = "source-over";
}

/** Ranges: metres behind the front, heights as shares of the wall, radii in metres; then how far they bob and how fast they turn. */
interface LumpRow { behind: readonly [number, number]; up: readonly [number, number]; r: readonly [number, number]; bob: number; turn: number; seed: number }
const backLumps: LumpRow = { behind: [5, 13], up: [0.55, 1.25], r: [2, 3.8], bob: 0.4, turn: 0.25, seed: 20 };
const frontLumps: LumpRow = { behind: [4.5, 13.5], up: [0.1, 1.2], r: [1.6, 3.2], bob: 0.3, turn: 0.35, seed: 50 };

const within = ([from, to]: readonly [number, number], at: number) => from + (to - from) * hash01(at);

function drawLumps(ctx: Ctx, ppm: number, colours: FourShades, count: number, { behind, up, r, bob, turn, seed }: LumpRow): void {
  for (let k = 0; k < count; k++) {
    const id = seed + k;
    const x = wall.x - within(behind, 1.7 * id) * ppm;
    const y = wall.base - within(up, 2.3 * id) * wall.height + bob * ppm * Math.sin(0.9 * wall.time + 2 * k);
    drawFacetedLump(ctx, x, y, within(r, 3.7 * id) * ppm, turn * wall.time + id, id, colours);
  }
}

/** From the crest down to the ground, where it runs ahead. */
function drawCurl(ctx: Ctx, ppm: number, colours: FourShades): void {
  const count = wall.isFar ? 9 : 12;
  for (let i = count - 1; i >= 0; i--) {
    const k = i / (count - 1);
    const roll = 2.2 * wall.time + 1.7 * i;
    const x = wall.x - (3 + 3 * k ** 1.6 - 0.96 * Math.sin(Math.PI * k) - 1.4 * (hash01(4.3 * i) - 0.5) - 0.4 * Math.cos(roll)) * ppm;
    const y = wall.base - k * wall.height - (0.9 - 0.4 * Math.sin(roll)) * ppm;
    const r = (1.4 + 0.9 * (1 - k) + 0.9 * hash01(6.7 * i)) * ppm;
    drawFacetedLump(ctx, x, y, r, 0.5 * wall.time + i, 80 + i, colours);
    const side = -0.9 + 0.8 * hash01(8.1 * i);
    drawFacetedLump(ctx, x + 0.75 * r * Math.cos(side), y + 0.75 * r * Math.sin(side), r * (0.4 + 0.25 * hash01(9.3 * i)), i - 0.8 * wall.time, 100 + i, colours);
  }
}

function drawSpray(ctx: Ctx, { backdrop, ppm, threat }: AvalancheScene): void {
  if (!backdrop) return;
  for (let i = 9 + Math.round(5 * threat); i > 0; i--) {
    const cycle = (wall.time * (0.5 + 0.4 * hash01(2.1 * i)) + hash01(6.3 * i)) % 1;
    const r = (0.7 + 1.1 * hash01(4.9 * i)) * (0.6 + 0.8 * cycle) * ppm;
    const x = wall.x - (2.2 + 3 * hash01(1.1 * i) - (2 + 3 * threat) * cycle) * ppm;
    const y = wall.base - (0.15 + 1.05 * hash01(3.9 * i)) * wall.height - 1.5 * cycle * ppm;
    ctx.globalAlpha = wall.alpha * (1 - cycle) * 0.8;
    ctx.drawImage(backdrop.dust.image, x - r, y - r, 2 * r, 2 * r);
  }
  ctx.globalAlpha = wall.alpha;
}

function drawGroundDust(ctx: Ctx, { backdrop, ppm, threat }: AvalancheScene): void {
  if (backdrop) ctx.drawImage(backdrop.dust.image, 0, 0, 64, 64 * 3.4 / 6, wall.x - 4 * ppm, wall.base - 3 * ppm, (5.5 + 2 * threat) * ppm, 3.4 * ppm);
}

function drawStars(ctx: Ctx, ppm: number): void {
  ctx.strokeStyle = "#ffffff";
  ctx.lineWidth = 2;
  ctx.lineCap = "round";
  ctx.beginPath();
  for (let i = 0; i < 7; i++) {
    snowflakePath(ctx, wall.x - (1.5 + 6 * hash01(5.1 * i)) * ppm, wall.base - (0.1 + 0.85 * hash01(7.7 * i + 2)) * wall.height, 0.45 * ppm, hash01(i) * 3);
  }
  ctx.stroke();
}
