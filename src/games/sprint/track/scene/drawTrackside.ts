import { clamp } from "../../../../core/numbers";
import { hudPalette } from "../../../kit/palette";
import { hudFont } from "../../../kit/text";
import { heatDistance, type SprintState } from "../../sprintState";
import type { Ctx } from "../art/facets";
import { projectPoint, shown } from "../camera";
import type { SprintScene } from "./sprintScene";

const everyM = 50;
/** The last stretch has warm colours and boards on both sides. */
const finalM = 200;
const [gateHalfM, gateHeightM] = [3.75, 4.2];

/** Bows of light over the road. */
export function drawDistanceArches(ctx: Ctx, scene: SprintScene, state: SprintState): void {
  const { camera, palette, calm, time } = scene;
  const finishM = heatDistance(state);
  ctx.globalCompositeOperation = "lighter";
  ctx.lineCap = "round";
  for (let m = Math.ceil(finishM / everyM - 1) * everyM; m >= everyM; m -= everyM) {
    const aheadM = m - camera.x;
    if (aheadM <= 3 || aheadM >= 320 || !projectPoint(camera, m, 0, 0)) continue;
    const isFinal = finishM - m <= finalM;
    const fade = clamp((aheadM - 3) / 8, 0, 1) * clamp((320 - aheadM) / 120, 0, 1);
    const pulse = isFinal && !calm ? 0.8 + 0.2 * Math.sin(6 * time - 0.05 * m) : 1;
    const { k } = shown;
    ctx.strokeStyle = isFinal ? "#ffb347" : palette.arch;
    strokeGate(ctx, 0.6 * k, 0.1 * pulse * fade);
    strokeGate(ctx, 0.24 * k, 0.3 * pulse * fade);
    ctx.strokeStyle = isFinal ? "#fff2d6" : palette.archCore;
    strokeGate(ctx, Math.max(1, 0.07 * k), 0.9 * fade);
    ctx.fillStyle = isFinal ? "#ffb347" : palette.arch;
    ctx.globalAlpha = 0.35 * fade;
    ctx.beginPath();
    ctx.ellipse(shown.x - gateHalfM * k, shown.y, 0.7 * k, 0.12 * k, 0, 0, 2 * Math.PI);
    ctx.ellipse(shown.x + gateHalfM * k, shown.y, 0.7 * k, 0.12 * k, 0, 0, 2 * Math.PI);
    ctx.fill();
  }
  ctx.globalCompositeOperation = "source-over";
  ctx.globalAlpha = 1;
}

function strokeGate(ctx: Ctx, width: number, alpha: number): void {
  const { x, y, k } = shown;
  ctx.lineWidth = width;
  ctx.globalAlpha = alpha;
  ctx.beginPath();
  ctx.ellipse(x, y, gateHalfM * k, gateHeightM * k, 0, Math.PI, 2 * Math.PI);
  ctx.stroke();
}

const boardAsideM = 4.8;
/** Written once: frames show the same ones again and again. */
const distances = Array.from({ length: 20 }, (_, i) => String(i * everyM));

/** How far it still is. */
export function drawDistanceBoards(ctx: Ctx, scene: SprintScene, state: SprintState): void {
  const finishM = heatDistance(state);
  for (let leftM = everyM; leftM < finishM; leftM += everyM) {
    const m = finishM - leftM;
    const aheadM = m - scene.camera.x;
    if (aheadM < 6) continue;
    ctx.globalAlpha = clamp((aheadM - 6) / 6, 0, 1);
    drawBoard(ctx, scene, m, -boardAsideM, leftM);
    if (leftM <= finalM) drawBoard(ctx, scene, m, boardAsideM, leftM);
  }
  ctx.globalAlpha = 1;
}

function drawBoard(ctx: Ctx, { camera, w }: SprintScene, m: number, lat: number, leftM: number): void {
  if (!projectPoint(camera, m, lat, 0) || shown.k < 1.5 || Math.abs(shown.x - w / 2) > w / 2 + 2 * shown.k) return;
  const { x, y, k } = shown;
  const isFinal = leftM <= finalM;
  const size = (isFinal ? 1.45 : 1) * k;
  // Near the line it stands behind the barrier.
  const footM = leftM < 75 ? 0.95 : 0;
  ctx.fillStyle = "#161a21";
  ctx.fillRect(x - 0.05 * size, y - 1.8 * size, 0.1 * size, 1.8 * size - footM * k);
  const top = y - 2.3 * size;
  ctx.beginPath();
  ctx.roundRect(x - 0.65 * size, top, 1.3 * size, 0.75 * size, 0.08 * size);
  ctx.fillStyle = leftM <= 100 ? hudPalette.orange : isFinal ? hudPalette.gold : "#f4f5f7";
  ctx.fill();
  if (isFinal) {
    ctx.strokeStyle = "#161a21";
    ctx.lineWidth = Math.max(0.5, 0.05 * size);
    ctx.stroke();
  }
  if (k <= 8) return;
  ctx.font = hudFont(0.62 * 0.75 * size, 900);
  ctx.textAlign = "center";
  ctx.textBaseline = "middle";
  ctx.fillStyle = leftM <= 100 ? "#ffffff" : "#161a21";
  ctx.fillText(distances[leftM / everyM], x, top + 0.4 * size);
}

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
      // A little longer, so that no gap shows.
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
  for (let i = 0; i < bannerSquares; i++) ctx.rect(left + i * width / bannerSquares, top + i % 2 * height / 2, width / bannerSquares, height / 2);
  ctx.fill();
}

const softness = 5;

/** From under the arch down to the road. */
function drawBeams(ctx: Ctx, { dark }: SprintScene, strength: number): void {
  const { x, y, k } = shown;
  ctx.globalCompositeOperation = "lighter";
  ctx.globalAlpha = (dark ? 0.26 : 0.12) * strength / softness;
  ctx.fillStyle = "rgb(255,236,190)";
  // Several inside each other, so that no edge is seen.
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

/** Light runs along the arch. */
function drawBulbs(ctx: Ctx, { calm, time }: SprintScene, half: number, height: number, strength: number): void {
  const { x, y, k } = shown;
  const radius = Math.max(1, 0.09 * k);
  ctx.fillStyle = "rgb(255,240,200)";
  for (let group = 1; group <= bulbGroups; group++) {
    ctx.globalAlpha = group / bulbGroups * strength;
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
