import { clamp } from "../../../../core/numbers";
import type { Ctx } from "../../../kit/paint";
import { hudPalette } from "../../../kit/palette";
import { heatDistance, type SprintState } from "../../sprintState";
import { projectPoint, shown } from "../camera";
import type { SprintScene } from "./sprintScene";

const [postM, archHeightM, tubeSegments, bulbs, bulbGroups] = [4.1, 6, 14, 18, 6];

export function drawFinishArch(ctx: Ctx, scene: SprintScene, state: SprintState): void {
  const { camera, arch, palette } = scene;
  const finishM = heatDistance(state);
  const aheadM = finishM - camera.x;
  arch.isShown = false;
  if (aheadM > 320 || !projectPoint(camera, finishM, 0, 0)) return;
  const { x, y, k } = shown;
  const half = postM * k;
  const height = archHeightM * k;
  const tube = Math.max(3, 0.9 * k);
  if (half < 2 * tube) return;
  arch.left = x - half;
  arch.right = x + half;
  arch.y = y;
  arch.isShown = true;
  const light = clamp((120 - aheadM) / 60, 0, 1);

  ctx.fillStyle = palette.shadow;
  ctx.beginPath();
  ctx.ellipse(x, y, half + tube, 0.35 * k, 0, 0, 2 * Math.PI);
  ctx.fill();
  if (light > 0) drawBeams(ctx, scene, light);
  drawTube(ctx, x, y, half, height, tube);
  drawBanner(ctx, x, y - height + 0.5 * tube, half, k);
  ctx.fillStyle = palette.post;
  ctx.fillRect(x - half - 0.7 * tube, y - 0.25 * k, 1.4 * tube, 0.3 * k);
  ctx.fillRect(x + half - 0.7 * tube, y - 0.25 * k, 1.4 * tube, 0.3 * k);
  if (light > 0 && k > 3) drawBulbs(ctx, scene, half, height, light);
  if (scene.dark && scene.pictures) {
    ctx.globalCompositeOperation = "lighter";
    ctx.globalAlpha = 0.22;
    ctx.drawImage(scene.pictures.boostGlow.image, x - half, y - height - 0.5 * half, 2 * half, half);
    ctx.globalAlpha = 1;
    ctx.globalCompositeOperation = "source-over";
  }
}

function drawTube(ctx: Ctx, x: number, y: number, half: number, height: number, tube: number): void {
  ctx.lineCap = "butt";
  ctx.lineWidth = tube;
  for (let first = 0; first < 2; first++) {
    ctx.strokeStyle = first === 0 ? hudPalette.orange : hudPalette.teal;
    ctx.beginPath();
    for (let i = first; i < tubeSegments; i += 2) {
      const from = Math.PI * (1 + i / tubeSegments);
      ctx.moveTo(x + Math.cos(from) * half, y + Math.sin(from) * height);
      // Each segment is a little longer than its share, so that no gap shows.
      ctx.ellipse(x, y, half, height, 0, from, from + Math.PI / tubeSegments + 0.004);
    }
    ctx.stroke();
  }
  ctx.strokeStyle = "rgba(0,0,0,0.22)";
  ctx.lineWidth = 0.22 * tube;
  ctx.beginPath();
  ctx.ellipse(x, y, half + 0.39 * tube, height + 0.39 * tube, 0, Math.PI, 2 * Math.PI);
  ctx.stroke();
  ctx.strokeStyle = "rgba(255,255,255,0.35)";
  ctx.lineWidth = 0.28 * tube;
  ctx.beginPath();
  ctx.ellipse(x, y, half - 0.2 * tube, height - 0.2 * tube, 0, 1.08 * Math.PI, 1.92 * Math.PI);
  ctx.stroke();
}

const bannerSquares = 12;

function drawBanner(ctx: Ctx, x: number, apexY: number, half: number, k: number): void {
  const width = 1.3 * half;
  const height = 0.9 * k;
  const left = x - width / 2;
  const top = apexY + 0.45 * k;
  ctx.fillStyle = "rgba(20,24,32,0.7)";
  ctx.fillRect(left + 0.08 * width, apexY, Math.max(1, 0.03 * k), top - apexY);
  ctx.fillRect(left + 0.92 * width, apexY, Math.max(1, 0.03 * k), top - apexY);
  ctx.fillStyle = "#f4f5f7";
  ctx.fillRect(left, top, width, height);
  ctx.fillStyle = "#161a21";
  ctx.beginPath();
  for (let i = 0; i < bannerSquares; i++)
    ctx.rect(left + (i * width) / bannerSquares, top + ((i % 2) * height) / 2, width / bannerSquares, height / 2);
  ctx.fill();
}

const softness = 5;

/** Draws beams of light from under the arch down to the road. */
function drawBeams(ctx: Ctx, { dark }: SprintScene, strength: number): void {
  const { x, y, k } = shown;
  ctx.globalCompositeOperation = "lighter";
  ctx.globalAlpha = ((dark ? 0.26 : 0.12) * strength) / softness;
  ctx.fillStyle = "rgb(255,236,190)";
  // Several faint shapes inside each other, so that no edge is seen.
  for (let i = 1; i <= softness; i++) {
    const share = i / softness;
    ctx.beginPath();
    for (let side = -1; side <= 1; side += 2) {
      ctx.moveTo(x + (1.4 * side - 0.15 * share) * k, y - 5.2 * k);
      ctx.lineTo(x + (1.4 * side + 0.15 * share) * k, y - 5.2 * k);
      ctx.lineTo(x + (2.1 * side + 1.2 * share) * k, y);
      ctx.lineTo(x + (2.1 * side - 1.2 * share) * k, y);
    }
    ctx.fill();
  }
  ctx.globalAlpha = 1;
  ctx.globalCompositeOperation = "source-over";
}

/** Draws the bulbs of the arch, along which light runs. */
function drawBulbs(ctx: Ctx, { calm, time }: SprintScene, half: number, height: number, strength: number): void {
  const { x, y, k } = shown;
  const radius = Math.max(1, 0.09 * k);
  ctx.fillStyle = "rgb(255,240,200)";
  for (let group = 1; group <= bulbGroups; group++) {
    ctx.globalAlpha = (group / bulbGroups) * strength;
    ctx.beginPath();
    for (let bulb = 0; bulb < bulbs; bulb++) {
      const brightness = calm ? 0.6 : 0.35 + 0.65 * Math.max(0, Math.sin(7 * time - 0.8 * bulb));
      if (Math.round(brightness * bulbGroups) !== group) continue;
      const angle = Math.PI * (1 + (bulb + 0.5) / bulbs);
      const atX = x + Math.cos(angle) * half;
      const atY = y + Math.sin(angle) * height;
      ctx.moveTo(atX + radius, atY);
      ctx.arc(atX, atY, radius, 0, 2 * Math.PI);
    }
    ctx.fill();
  }
  ctx.globalAlpha = 1;
}
