import { clamp } from "../../../../core/numbers";
import type { Ctx } from "../../../kit/paint";
import { hudPalette } from "../../../kit/palette";
import { hudFont } from "../../../kit/text";
import { heatDistance, type SprintState } from "../../sprintState";
import { projectPoint, shown } from "../camera";
import type { SprintScene } from "./sprintScene";

const everyM = 50;
/** The last stretch has warm colours and boards on both sides. */
const finalM = 200;
const [gateHalfM, gateHeightM] = [3.75, 4.2];

/** Draws arches of light over the road, one every 50 m. */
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
/** Texts of the boards, made once because frames show the same ones again and again. */
const distances = Array.from({ length: 20 }, (_, i) => String(i * everyM));

/** Draws boards beside the road that tell how far it still is to the line. */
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
  // Near the line the board stands behind the barrier, which hides its foot.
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
