import { clamp } from "../../../core/numbers";
import { hudPalette } from "../../kit/palette";
import { fillPolygon } from "../art/shapes";
import type { AvalancheState } from "../avalancheState";
import { screenX, screenY, type AvalancheScene } from "./avalancheScene";

type Ctx = CanvasRenderingContext2D;

/** A hut, a flag and the line to reach. */
export function drawSummitHut(ctx: Ctx, scene: AvalancheScene, state: AvalancheState): void {
  const { ppm, w } = scene;
  const x = screenX(scene, state.length);
  if (x < -10 * ppm || x > w + 10 * ppm) return;
  const y = screenY(scene, state, state.length);
  drawWelcome(ctx, scene, state, x, y);
  drawHut(ctx, scene, x + 2.5 * ppm, y);
  drawFlag(ctx, scene, x, y);
  const blockW = Math.max(2, 0.12 * ppm);
  const blockH = Math.max(3, 0.26 * ppm);
  for (let i = 0; i < 4; i++) {
    ctx.fillStyle = i % 2 === 0 ? hudPalette.white : "#1b2130";
    ctx.fillRect(x + (i - 2) * blockW, y, blockW, blockH);
  }
}

/** It gets warmer the nearer the rider comes. */
function drawWelcome(ctx: Ctx, { backdrop, ppm, dark, x: riderM }: AvalancheScene, { result, length }: AvalancheState, x: number, y: number): void {
  const strength = result === "summit" ? 1 : 0.6 * clamp(1 - (length - riderM) / 40, 0, 1);
  if (!backdrop || strength <= 0) return;
  const r = (6 + 6 * strength) * ppm;
  ctx.globalAlpha = strength * (dark ? 0.7 : 0.9);
  if (dark) ctx.globalCompositeOperation = "lighter";
  ctx.drawImage(backdrop.sunGlow.image, x + 1.5 * ppm - r, y - 3 * ppm - r, 2 * r, 2 * r);
  ctx.globalCompositeOperation = "source-over";
  ctx.globalAlpha = 1;
}

function drawHut(ctx: Ctx, { ppm, dark, shades: { theme } }: AvalancheScene, left: number, y: number): void {
  const wide = 3.2 * ppm;
  const tall = 2.2 * ppm;
  const split = left + 0.62 * wide;
  // Down to where the snow hides its foot.
  const foot = y + 0.3 * ppm;
  ctx.fillStyle = theme.wall[0];
  ctx.fillRect(left, y - tall, 0.62 * wide, foot - y + tall);
  ctx.fillStyle = theme.wall[1];
  ctx.fillRect(split, y - tall, 0.38 * wide, foot - y + tall);
  ctx.fillStyle = dark ? "#ffc36b" : "#3b2a20";
  ctx.fillRect(left + 0.65 * ppm, y - 1.6 * ppm, 0.6 * ppm, 0.6 * ppm);
  ctx.fillRect(split + 0.35 * ppm, y - 1.6 * ppm, 0.5 * ppm, 0.6 * ppm);
  const ridge = y - 3.6 * ppm;
  const eaves = y - tall + 0.12 * ppm;
  const over = 0.3 * ppm;
  fillPolygon(ctx, theme.pine.snowShade, [left - over, eaves], [split, ridge], [split, ridge + 0.55 * ppm], [left - over, eaves + 0.3 * ppm]);
  fillPolygon(ctx, theme.wall[0], [left, eaves], [split, ridge + 0.5 * ppm], [split, eaves]);
  fillPolygon(ctx, theme.pine.snowLit, [split, ridge], [left + wide + over, eaves], [left + wide + over, eaves + 0.3 * ppm], [split, ridge + 0.55 * ppm]);
  fillPolygon(ctx, theme.wall[1], [split, ridge + 0.5 * ppm], [left + wide, eaves], [split, eaves]);
}

function drawFlag(ctx: Ctx, { ppm, time }: AvalancheScene, x: number, y: number): void {
  ctx.fillStyle = "#3d4350";
  ctx.fillRect(x - 0.06 * ppm, y - 4.2 * ppm, 0.12 * ppm, 4.2 * ppm);
  const top = y - 4.15 * ppm;
  const long = 2.2 * ppm;
  const middle = 0.18 * ppm * Math.sin(6 * time);
  const end = 0.18 * ppm * Math.sin(6 * time + 1.2);
  const cloth = (colour: string, from: number, depth: number) => {
    ctx.fillStyle = colour;
    ctx.beginPath();
    ctx.moveTo(x, top + from);
    ctx.quadraticCurveTo(x + 0.5 * long, top + from + 2 * middle, x + long, top + from + end);
    ctx.lineTo(x + long, top + from + depth + end);
    ctx.quadraticCurveTo(x + 0.5 * long, top + from + depth + 2 * middle, x, top + from + depth);
    ctx.fill();
  };
  cloth(hudPalette.orange, 0, 1.1 * ppm);
  cloth(hudPalette.orangeHi, 0, 0.36 * ppm);
}
