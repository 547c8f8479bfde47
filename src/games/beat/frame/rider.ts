import type { Ctx } from "../../kit/paint";
import { drawRiderBack, type BackPose } from "../art/riderBack";
import { tailLight } from "../art/beatBackdrop";
import type { BeatScene } from "../beatScene";

const pose: BackPose = { crank: 0, hipY: 0, sway: 0, shoulderY: 0, shoulderX: 0, headX: 0, headY: 0, cheer: 0 };

/**
 * Draws the rider far ahead on the road, in front of the sun: in the saddle, out of it during the fever, and with
 * raised arms at the end.
 */
export function drawRiderOnRoad(
  ctx: Ctx,
  { layout: { cx, hy, h, sun }, fever, over, theme, accent, art, roll }: BeatScene,
): void {
  const size = Math.min(0.82 * sun.r, 0.2 * h);
  if (size < 14) return;
  const phase = 2 * Math.PI * roll;
  pose.crank = phase;
  pose.hipY = -0.55 - 0.07 * fever;
  pose.sway = Math.sin(phase) * (0.012 + 0.03 * fever);
  pose.shoulderY = pose.hipY - 0.25 + 0.03 * fever;
  pose.shoulderX = 1.6 * pose.sway;
  pose.headX = 1.9 * pose.sway;
  pose.headY = pose.shoulderY - 0.075;
  pose.cheer = over;
  ctx.save();
  ctx.translate(cx, hy + 0.01 * size);
  ctx.rotate(Math.sin(phase) * (0.015 + 0.07 * fever));
  ctx.scale(size, size);
  ctx.translate(0, -0.012);
  drawRiderBack(ctx, pose, theme.sun[1], 0.03);
  ctx.translate(0, 0.012);
  drawRiderBack(ctx, pose, theme.rider, 0);
  drawStripes(ctx, accent);
  const glow = art?.glows.get(tailLight);
  ctx.globalCompositeOperation = "lighter";
  if (glow) ctx.drawImage(glow.image, 0.3 * pose.sway - 0.09, -0.53, 0.18, 0.14);
  ctx.restore();
}

function drawStripes(ctx: Ctx, accent: string): void {
  const { shoulderX, shoulderY, headX, headY } = pose;
  ctx.strokeStyle = accent;
  ctx.lineWidth = 0.026;
  ctx.beginPath();
  ctx.moveTo(shoulderX - 0.115, shoulderY + 0.085);
  ctx.quadraticCurveTo(shoulderX, shoulderY + 0.1, shoulderX + 0.115, shoulderY + 0.085);
  ctx.moveTo(headX, headY - 0.05);
  ctx.lineTo(headX, headY + 0.02);
  ctx.stroke();
  ctx.fillStyle = tailLight;
  ctx.fillRect(0.3 * pose.sway - 0.03, -0.475, 0.06, 0.024);
}
