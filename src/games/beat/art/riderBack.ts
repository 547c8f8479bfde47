import { lerp } from "../../../core/easing";
import type { Ctx } from "../../kit/paint";

/** Heights count from the road, upwards is negative; 1 is about the rider's height. */
export interface BackPose {
  crank: number;
  hipY: number;
  sway: number;
  shoulderY: number;
  shoulderX: number;
  headX: number;
  headY: number;
  /** How far the arms are raised, 0 to 1. */
  cheer: number;
}

/** Somebody on a bike, from behind, in one colour. Every line is `more` wider, for a rim of light around the figure. */
export function drawRiderBack(ctx: Ctx, pose: BackPose, colour: string, more: number): void {
  const { sway, hipY } = pose;
  ctx.fillStyle = ctx.strokeStyle = colour;
  ctx.lineCap = ctx.lineJoin = "round";
  oval(ctx, 0, -0.2, 0.045 + more / 2, 0.2 + more / 2);
  ctx.lineWidth = 0.024 + more;
  ctx.beginPath();
  for (const side of sides) {
    ctx.moveTo(side * 0.055, -0.2);
    ctx.lineTo(0.3 * sway, -0.5);
  }
  ctx.stroke();
  oval(ctx, 0.3 * sway, -0.515, 0.06 + more / 2, 0.022 + more / 2);
  ctx.lineWidth = 0.03 + more;
  ctx.beginPath();
  ctx.moveTo(-0.205, -0.53);
  ctx.quadraticCurveTo(-0.215, -0.62, -0.17, -0.63);
  ctx.lineTo(0.17, -0.63);
  ctx.quadraticCurveTo(0.215, -0.62, 0.205, -0.53);
  ctx.stroke();
  for (const side of sides) drawLeg(ctx, pose, side, more);
  drawTorso(ctx, pose, more);
  for (const side of sides) drawArm(ctx, pose, side, more);
  oval(ctx, pose.headX, pose.headY + 0.045, 0.05 + more / 2, 0.05 + more / 2);
  oval(ctx, pose.headX, pose.headY, 0.08 + more / 2, 0.06 + more / 2);
  // Closes the gap between hips and saddle, through which light would show.
  oval(ctx, sway, hipY + 0.01, 0.1 + more / 2, 0.05 + more / 2);
}

const sides = [-1, 1] as const;

function oval(ctx: Ctx, x: number, y: number, rx: number, ry: number): void {
  ctx.beginPath();
  ctx.ellipse(x, y, rx, ry, 0, 0, 2 * Math.PI);
  ctx.fill();
}

const kneeX = (side: number, lift: number, sway: number) => side * (0.088 + 0.022 * lift) + 0.5 * sway;

function drawLeg(ctx: Ctx, { crank, hipY, sway }: BackPose, side: number, more: number): void {
  const turn = Math.cos(crank + (side < 0 ? Math.PI : 0));
  const lift = (turn + 1) / 2;
  const [footX, footY] = [0.095 * side, -0.2 - 0.085 * turn];
  const x = kneeX(side, lift, sway);
  const y = lerp((hipY + footY) / 2, hipY + 0.07, 0.85 * lift);
  line(ctx, 0.065 * side, -0.235, footX, footY, 0.02 + more);
  line(ctx, sway + 0.068 * side, hipY, x, y, 0.11 + more);
  line(ctx, x, y, footX, footY - 0.02, 0.074 + more);
  oval(ctx, footX, footY, 0.034 + more / 2, 0.05 + more / 2);
}

function line(ctx: Ctx, ax: number, ay: number, bx: number, by: number, width: number): void {
  ctx.lineWidth = width;
  ctx.beginPath();
  ctx.moveTo(ax, ay);
  ctx.lineTo(bx, by);
  ctx.stroke();
}

function drawTorso(ctx: Ctx, { sway, hipY, shoulderX, shoulderY }: BackPose, more: number): void {
  ctx.beginPath();
  ctx.moveTo(sway - 0.088, hipY + 0.035);
  ctx.quadraticCurveTo(shoulderX - 0.13, lerp(hipY, shoulderY, 0.45), shoulderX - 0.15, shoulderY + 0.07);
  ctx.quadraticCurveTo(shoulderX - 0.15, shoulderY - 0.005, shoulderX - 0.09, shoulderY - 0.018);
  ctx.lineTo(shoulderX + 0.09, shoulderY - 0.018);
  ctx.quadraticCurveTo(shoulderX + 0.15, shoulderY - 0.005, shoulderX + 0.15, shoulderY + 0.07);
  ctx.quadraticCurveTo(shoulderX + 0.13, lerp(hipY, shoulderY, 0.45), sway + 0.088, hipY + 0.035);
  ctx.closePath();
  ctx.fill();
  if (more === 0) return;
  ctx.lineWidth = more;
  ctx.stroke();
}

function drawArm(ctx: Ctx, { shoulderX, shoulderY, cheer }: BackPose, side: number, more: number): void {
  ctx.lineWidth = 0.06 + more;
  ctx.beginPath();
  ctx.moveTo(shoulderX + 0.135 * side, shoulderY + 0.03);
  ctx.lineTo(lerp(0.225, 0.2, cheer) * side, lerp((shoulderY - 0.6) / 2, shoulderY - 0.08, cheer));
  ctx.lineTo(lerp(0.19, 0.26, cheer) * side, lerp(-0.61, shoulderY - 0.27, cheer));
  ctx.stroke();
}
