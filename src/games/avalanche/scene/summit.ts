import { clamp } from "../../../core/numbers";
import { fillPolygon, type Ctx } from "../../kit/paint";
import { hudPalette } from "../../kit/palette";
import type { AvalancheState } from "../avalancheState";
import { screenX, screenY, type AvalancheScene } from "./avalancheScene";

const isInView = ({ ppm, w }: AvalancheScene, x: number) => x > -10 * ppm && x < w + 10 * ppm;

/** A warm hut behind the road, and the flag that riders look for. */
export function drawSummitHut(ctx: Ctx, scene: AvalancheScene, state: AvalancheState): void {
  const { ppm } = scene;
  const x = screenX(scene, state.length);
  if (!isInView(scene, x)) return;
  const y = screenY(scene, state, state.length);
  drawWelcome(ctx, scene, state, x, y);
  drawSmoke(ctx, scene, x + 3.35 * ppm, y - 3.75 * ppm);
  drawHut(ctx, scene, x + 2.5 * ppm, y);
  drawFlag(ctx, scene, x, y);
}

/** The line across the road at the summit. */
export function drawSummitLine(ctx: Ctx, scene: AvalancheScene, state: AvalancheState): void {
  const x = screenX(scene, state.length);
  if (!isInView(scene, x)) return;
  const y = screenY(scene, state, state.length);
  const blockW = Math.max(2, 0.12 * scene.ppm);
  for (let i = 0; i < 4; i++) {
    ctx.fillStyle = i % 2 === 0 ? hudPalette.white : "#1b2130";
    ctx.fillRect(x + (i - 2) * blockW, y, blockW, Math.max(3, 0.26 * scene.ppm));
  }
}

/** Draws a warm glow at the summit, which grows as the rider comes nearer. */
function drawWelcome(
  ctx: Ctx,
  { backdrop, ppm, dark, x: riderM }: AvalancheScene,
  { result, length }: AvalancheState,
  x: number,
  y: number,
): void {
  const strength = result === "summit" ? 1 : 0.6 * clamp(1 - (length - riderM) / 40, 0, 1);
  if (!backdrop || strength <= 0) return;
  const r = (6 + 6 * strength) * ppm;
  ctx.globalAlpha = strength * (dark ? 0.7 : 0.9);
  if (dark) ctx.globalCompositeOperation = "lighter";
  ctx.drawImage(backdrop.sunGlow.image, x + 1.5 * ppm - r, y - 3 * ppm - r, 2 * r, 2 * r);
  ctx.globalCompositeOperation = "source-over";
  ctx.globalAlpha = 1;
}

function drawSmoke(ctx: Ctx, { backdrop, ppm, time }: AvalancheScene, x: number, y: number): void {
  if (!backdrop) return;
  for (let i = 0; i < 5; i++) {
    const age = (0.16 * time + i / 5) % 1;
    const r = (0.22 + 0.7 * age) * ppm;
    ctx.globalAlpha = 0.7 * Math.min(1, 8 * age) * (1 - age);
    ctx.drawImage(
      backdrop.puffs[i % 3].image,
      x - r - (0.9 * age + 0.12 * Math.sin(5 * age + i)) * ppm,
      y - r - 2.6 * age * ppm,
      2 * r,
      2 * r,
    );
  }
  ctx.globalAlpha = 1;
}

function drawHut(ctx: Ctx, { ppm, dark, shades: { theme } }: AvalancheScene, left: number, y: number): void {
  const {
    wall: [shade, lit],
    pine: { snowShade, snowLit, trunk },
  } = theme;
  const right = left + 3.2 * ppm;
  const split = left + 0.62 * 3.2 * ppm;
  const eaves = y - 2.2 * ppm;
  const ridge = y - 3.6 * ppm;
  fillPolygon(ctx, trunk, [
    [left + 0.7 * ppm, ridge + 0.1 * ppm],
    [left + 1.05 * ppm, ridge + 0.1 * ppm],
    [left + 1.05 * ppm, eaves],
    [left + 0.7 * ppm, eaves],
  ]);
  fillPolygon(ctx, snowLit, [
    [left + 0.64 * ppm, ridge - 0.02 * ppm],
    [left + 1.11 * ppm, ridge - 0.02 * ppm],
    [left + 1.11 * ppm, ridge + 0.14 * ppm],
    [left + 0.64 * ppm, ridge + 0.14 * ppm],
  ]);
  fillPolygon(ctx, shade, [
    [left, y + 0.3 * ppm],
    [left, eaves],
    [split, ridge + 0.3 * ppm],
    [split, y + 0.3 * ppm],
  ]);
  fillPolygon(ctx, lit, [
    [split, y + 0.3 * ppm],
    [split, ridge + 0.3 * ppm],
    [right, eaves],
    [right, y + 0.3 * ppm],
  ]);
  // The shade of the roof, and the joints of the beams.
  ctx.fillStyle = trunk;
  ctx.globalAlpha = 0.35;
  for (let row = 0; row < 5; row++)
    ctx.fillRect(left, eaves + (0.12 + 0.42 * row) * ppm, right - left, Math.max(1, 0.04 * ppm));
  ctx.globalAlpha = 1;
  drawWindow(ctx, left + 0.65 * ppm, y - 1.6 * ppm, 0.6 * ppm, ppm, dark, snowLit);
  drawWindow(ctx, split + 0.35 * ppm, y - 1.6 * ppm, 0.5 * ppm, ppm, dark, snowLit);
  const over = 0.34 * ppm;
  fillPolygon(ctx, snowShade, [
    [left - over, eaves + 0.26 * ppm],
    [left - over, eaves - 0.1 * ppm],
    [split, ridge - 0.08 * ppm],
    [split, ridge + 0.42 * ppm],
  ]);
  fillPolygon(ctx, snowLit, [
    [split, ridge + 0.42 * ppm],
    [split, ridge - 0.08 * ppm],
    [right + over, eaves - 0.1 * ppm],
    [right + over, eaves + 0.26 * ppm],
  ]);
}

function drawWindow(ctx: Ctx, x: number, y: number, width: number, ppm: number, isLit: boolean, snow: string): void {
  const height = 0.6 * ppm;
  const bar = Math.max(1, 0.05 * ppm);
  ctx.fillStyle = "#2a1c16";
  ctx.fillRect(x - bar, y - bar, width + 2 * bar, height + 2 * bar);
  ctx.fillStyle = isLit ? "#ffc36b" : "#5d4636";
  ctx.fillRect(x, y, width, height);
  ctx.fillStyle = "#2a1c16";
  ctx.fillRect(x + (width - bar) / 2, y, bar, height);
  ctx.fillRect(x, y + 0.45 * height, width, bar);
  ctx.fillStyle = snow;
  ctx.fillRect(x - 2 * bar, y + height + bar, width + 4 * bar, 1.6 * bar);
}

function drawFlag(ctx: Ctx, { ppm, time }: AvalancheScene, x: number, y: number): void {
  ctx.fillStyle = "#3d4350";
  ctx.fillRect(x - 0.06 * ppm, y - 4.2 * ppm, 0.12 * ppm, 4.2 * ppm);
  const top = y - 4.15 * ppm;
  const long = 2.2 * ppm;
  const middle = 0.18 * ppm * Math.sin(6 * time);
  const end = 0.18 * ppm * Math.sin(6 * time + 1.2);
  for (const [colour, depth] of [
    [hudPalette.orange, 1.1 * ppm],
    [hudPalette.orangeHi, 0.36 * ppm],
  ] as const) {
    ctx.fillStyle = colour;
    ctx.beginPath();
    ctx.moveTo(x, top);
    ctx.quadraticCurveTo(x + 0.5 * long, top + 2 * middle, x + long, top + end);
    ctx.lineTo(x + long, top + depth + end);
    ctx.quadraticCurveTo(x + 0.5 * long, top + depth + 2 * middle, x, top + depth);
    ctx.fill();
  }
}
