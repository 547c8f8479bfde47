import { verticalFade, type Ctx } from "../../kit/paint";
import { hexToRgba } from "../../kit/palette";
import { beatColours, laneColours } from "../art/beatThemes";
import { beatConstants } from "../beatLevels";
import { beatDepthScale, depthY, farDepth, laneCentre, nearDepth, roadX, type BeatLayout } from "../beatLayout";
import type { BeatScene } from "../beatScene";
import type { BeatState } from "../beatState";

/** Gradients from nothing at the horizon to full colour at the hit line, kept for each layout and colour. */
const fades = new WeakMap<BeatLayout, Map<string, CanvasGradient>>();

function roadFade(ctx: Ctx, layout: BeatLayout, colour: string): CanvasGradient {
  let made = fades.get(layout);
  if (!made) fades.set(layout, (made = new Map()));
  let fade = made.get(colour);
  if (!fade) {
    fade = verticalFade(ctx, layout.hy, layout.hitY, [
      [0, hexToRgba(colour, 0)],
      [1, colour],
    ]);
    made.set(colour, fade);
  }
  return fade;
}

/**
 * Fills strips along the whole road, thinner the further away. `xs` are their middles and `width` their width, in
 * halves of the road's width.
 */
function fillStrips(ctx: Ctx, layout: BeatLayout, xs: readonly number[], width: number): void {
  const farY = depthY(layout, farDepth);
  const nearY = depthY(layout, nearDepth);
  const far = layout.half * beatDepthScale(farDepth);
  const near = layout.half * beatDepthScale(nearDepth);
  ctx.beginPath();
  for (let i = 0; i < xs.length; i++) {
    const left = xs[i] - width / 2;
    const right = xs[i] + width / 2;
    ctx.moveTo(layout.cx + left * far, farY);
    ctx.lineTo(layout.cx + right * far, farY);
    ctx.lineTo(layout.cx + right * near, nearY);
    ctx.lineTo(layout.cx + left * near, nearY);
  }
  ctx.fill();
}

const middle = [0];
const edges = [-1, 1];
const dividers = [-0.5, 0, 0.5];
const laneMiddles = [0, 1, 2, 3].map((lane) => [laneCentre(lane)]);

export function drawLanes(ctx: Ctx, scene: BeatScene, state: BeatState): void {
  const { layout, energy, pulse, accent, laneLight, laneMiss } = scene;
  const glow = 0.09 * energy + (state.feverT > 0 ? 0.05 * pulse : 0);
  if (glow > 0.005) {
    ctx.globalAlpha = glow;
    ctx.fillStyle = roadFade(ctx, layout, accent);
    fillStrips(ctx, layout, middle, 2);
  }
  for (let lane = 0; lane < laneColours.length; lane++) {
    const light = 0.32 * Math.max(laneLight[lane], state.lanePress[lane] < 0.12 ? 0.6 : 0);
    if (light > 0.005) {
      ctx.globalAlpha = light;
      ctx.fillStyle = roadFade(ctx, layout, laneColours[lane]);
      fillStrips(ctx, layout, laneMiddles[lane], 0.5);
    }
    if (laneMiss[lane] > 0.01) {
      ctx.globalAlpha = 0.3 * laneMiss[lane];
      ctx.fillStyle = "#ff2d3f";
      fillStrips(ctx, layout, laneMiddles[lane], 0.5);
    }
  }
  drawBeatLines(ctx, scene, state);
  drawBorders(ctx, scene);
  ctx.globalAlpha = 1;
}

/** Draws lines across the road, which come closer with the beat. */
function drawBeatLines(ctx: Ctx, { layout, t, accent, theme, pulse, energy }: BeatScene, { p }: BeatState): void {
  const beatS = 60 / p.bpm;
  const { firstNoteS } = beatConstants;
  const first = Math.floor((t - firstNoteS) / beatS);
  const beside = 0.7 + pulse * (0.6 + 0.6 * energy);
  for (let k = first + Math.ceil((3 * p.travel) / beatS) + 1; k >= first - 1; k--) {
    const z = (firstNoteS + k * beatS - t) / p.travel;
    if (z < -0.3 || z > 3) continue;
    const scale = beatDepthScale(z);
    const near = Math.min(1, scale);
    const isBar = k % 4 === 0;
    const y = depthY(layout, z);
    // Lines fade in little by little, far away.
    const dawn = Math.min(1, 2 * (3 - z));
    ctx.lineWidth = Math.max(1, (isBar ? 2.5 : 1.2) * scale);
    ctx.strokeStyle = isBar ? accent : beatColours.off;
    ctx.globalAlpha = dawn * (isBar ? 0.14 + 0.24 * near : 0.05 + 0.07 * near);
    ctx.beginPath();
    ctx.moveTo(roadX(layout, -1, z), y);
    ctx.lineTo(roadX(layout, 1, z), y);
    ctx.stroke();
    ctx.strokeStyle = theme.grid2;
    ctx.globalAlpha = Math.min(1, dawn * (isBar ? 0.3 : 0.14) * (0.4 + 0.6 * near) * beside);
    ctx.beginPath();
    for (let side = -1; side <= 1; side += 2) {
      ctx.moveTo(roadX(layout, 1.07 * side, z), y);
      ctx.lineTo(roadX(layout, 30 * side, z), y);
    }
    ctx.stroke();
  }
}

/** Draws the edges of the road, dimmer while the cadence is outside its band, and the lines between the lanes. */
function drawBorders(ctx: Ctx, { layout, energy, pulse, band, accent }: BeatScene): void {
  const unit = layout.u / 14 / layout.half;
  const strength = (0.7 + 0.3 * pulse) * (0.6 + 0.4 * band);
  ctx.globalCompositeOperation = "lighter";
  ctx.fillStyle = accent;
  ctx.globalAlpha = (0.1 + 0.12 * energy) * strength;
  fillStrips(ctx, layout, edges, (10 + 10 * energy) * unit);
  ctx.globalAlpha = 0.9 * strength;
  fillStrips(ctx, layout, edges, 4 * unit);
  ctx.fillStyle = "#ffffff";
  ctx.globalAlpha = 0.5 * strength;
  fillStrips(ctx, layout, edges, 1.4 * unit);
  ctx.globalAlpha = 0.13;
  fillStrips(ctx, layout, dividers, 1.6 * unit);
  ctx.globalCompositeOperation = "source-over";
}
