import { clamp } from "../../../core/numbers";
import type { RiderColours } from "./avalancheThemes";

type Ctx = CanvasRenderingContext2D;

/** Angles in radians; the others go from 0 to 1. */
export interface RiderPose {
  crank: number;
  wheel: number;
  /** Nose up is positive. */
  pitch: number;
  stand: number;
  lean: number;
  squash: number;
  /** m/s */
  speed: number;
}

// Metres from the middle of the bike on the ground, up is positive.
const [rearX, frontX, hubY] = [-0.5, 0.5, 0.34];
const [bottomX, bottomY, seatX, seatY, headX, headY, barX, barY] = [-0.06, 0.3, -0.26, 0.88, 0.4, 0.84, 0.47, 0.93];
const crankM = 0.17;

/** The joint of a limb of two bones from (ax, ay) to (bx, by). Knees go forward, elbows down. The point is filled into `out`. */
export function avalancheSolveJoint(ax: number, ay: number, bx: number, by: number, upper: number, lower: number, bend: 1 | -1, out: { x: number; y: number }): void {
  const [dx, dy] = [bx - ax, by - ay];
  const length = Math.hypot(dx, dy) || 1e-6;
  const reach = clamp(length, 0.05, upper + lower - 0.001);
  const along = (upper * upper - lower * lower + reach * reach) / (2 * reach);
  const aside = Math.sqrt(Math.max(0, upper * upper - along * along));
  const [ux, uy] = [dx / length, dy / length];
  // Of the two sides of the line, the one further forward, or the lower one.
  const side = bend > 0 ? (uy <= 0 ? 1 : -1) : (ux >= 0 ? -1 : 1);
  out.x = ax + ux * along - uy * aside * side;
  out.y = ay + uy * along + ux * aside * side;
}

function line(ctx: Ctx, colour: string, width: number, ax: number, ay: number, bx: number, by: number, cx?: number, cy?: number): void {
  ctx.strokeStyle = colour;
  ctx.lineWidth = width;
  ctx.beginPath();
  ctx.moveTo(ax, ay);
  ctx.lineTo(bx, by);
  if (cx !== undefined && cy !== undefined) ctx.lineTo(cx, cy);
  ctx.stroke();
}

function disc(ctx: Ctx, colour: string, x: number, y: number, radius: number): void {
  ctx.fillStyle = colour;
  ctx.beginPath();
  ctx.arc(x, y, radius, 0, 2 * Math.PI);
  ctx.fill();
}

/** Where the body is in this frame. */
const body = { hipX: 0, hipY: 0, shoulderX: 0, shoulderY: 0, handX: 0, handY: 0 };
const joint = { x: 0, y: 0 };

function poseBody({ crank, stand: standing, lean: leaning, squash: squashing }: RiderPose): void {
  const [stand, lean, squash] = [clamp(standing, 0, 1), clamp(leaning, 0, 1), clamp(squashing, 0, 1)];
  const bob = 0.028 * stand * Math.cos(2 * crank);
  const sway = 0.03 * stand * Math.sin(2 * crank);
  body.hipX = -0.21 + 0.2 * stand + sway + 0.03 * lean;
  body.hipY = 0.97 + 0.12 * stand + bob - 0.09 * squash;
  body.shoulderX = 0.25 + 0.12 * stand + 0.05 * lean + 0.6 * sway;
  body.shoulderY = 1.26 + 0.08 * stand - 0.05 * lean + 0.6 * bob - 0.12 * squash;
  body.handX = stand > 0.5 ? 0.53 : 0.5;
  body.handY = stand > 0.5 ? 0.95 : 0.93;
}

/** Somebody on a road bike, from the side. (x, y) is the ground below them; `scale` pixels are one metre. */
export function drawAvalancheRider(ctx: Ctx, x: number, y: number, scale: number, pose: RiderPose, colours: RiderColours): void {
  poseBody(pose);
  ctx.save();
  ctx.translate(x, y);
  ctx.rotate(-pose.pitch);
  ctx.scale(scale, -scale);
  ctx.lineCap = ctx.lineJoin = "round";
  const [pedalX, pedalY] = [crankM * Math.cos(pose.crank), crankM * Math.sin(pose.crank)];
  drawFarLeg(ctx, bottomX - pedalX, bottomY - pedalY, colours);
  drawBikeWheel(ctx, rearX, hubY, pose.wheel, pose.speed, colours);
  drawBikeWheel(ctx, frontX, hubY, pose.wheel, pose.speed, colours);
  drawFrame(ctx, colours);
  drawNearLeg(ctx, bottomX + pedalX, bottomY + pedalY, colours);
  drawTorso(ctx, colours);
  drawArm(ctx, colours);
  drawHead(ctx, body.shoulderX + 0.07, body.shoulderY + 0.06, colours);
  ctx.restore();
}

function drawFarLeg(ctx: Ctx, footX: number, footY: number, { shorts, skinShade }: RiderColours): void {
  avalancheSolveJoint(body.hipX, body.hipY, footX, footY, 0.48, 0.48, 1, joint);
  line(ctx, shorts, 0.14, body.hipX, body.hipY, joint.x, joint.y);
  line(ctx, skinShade, 0.095, joint.x, joint.y, footX, footY);
  line(ctx, "#2a3142", 0.055, footX - 0.06, footY, footX + 0.08, footY);
  line(ctx, "#454c5c", 0.03, bottomX, bottomY, footX, footY);
}

function drawFrame(ctx: Ctx, { frame, frameLit }: RiderColours): void {
  line(ctx, frame, 0.05, rearX, hubY, bottomX, bottomY, seatX, seatY);
  line(ctx, frame, 0.04, seatX, seatY, rearX, hubY);
  line(ctx, frame, 0.06, bottomX, bottomY, headX, headY);
  line(ctx, frame, 0.05, seatX, seatY, headX, headY);
  line(ctx, frame, 0.045, headX, headY, frontX, hubY);
  ctx.globalAlpha = 0.9;
  line(ctx, frameLit, 0.016, seatX + 0.04, seatY + 0.013, headX - 0.03, headY + 0.013);
  ctx.globalAlpha = 1;
  line(ctx, "#262c3a", 0.035, headX, headY, 0.43, 0.92, barX, barY);
  line(ctx, "#262c3a", 0.032, barX, barY, 0.56, 0.9, 0.52, 0.82);
  line(ctx, "#1b2130", 0.045, seatX - 0.11, seatY + 0.03, seatX + 0.08, seatY + 0.03);
}

function drawNearLeg(ctx: Ctx, footX: number, footY: number, { shorts, skin, rimLight }: RiderColours): void {
  line(ctx, "#9aa3b3", 0.035, bottomX, bottomY, footX, footY);
  disc(ctx, "#c3cad6", bottomX, bottomY, 0.06);
  avalancheSolveJoint(body.hipX, body.hipY, footX, footY, 0.48, 0.48, 1, joint);
  line(ctx, shorts, 0.16, body.hipX, body.hipY, joint.x, joint.y);
  line(ctx, skin, 0.105, joint.x, joint.y, footX, footY);
  ctx.globalAlpha = 0.7;
  line(ctx, rimLight, 0.02, joint.x + 0.035, joint.y - 0.05, footX + 0.035, footY + 0.1);
  ctx.globalAlpha = 1;
  line(ctx, "#f2f4f8", 0.06, footX - 0.06, footY, footX + 0.08, footY);
}

function drawTorso(ctx: Ctx, { jersey, jerseyShade, jerseyLit, shorts, rimLight }: RiderColours): void {
  const { hipX, hipY, shoulderX, shoulderY } = body;
  const length = Math.hypot(shoulderX - hipX, shoulderY - hipY) || 1e-6;
  // Along the back, and out of it.
  const [ax, ay] = [(shoulderX - hipX) / length, (shoulderY - hipY) / length];
  const [nx, ny] = [-ay, ax];
  const [midX, midY] = [(hipX + shoulderX) / 2, (hipY + shoulderY) / 2];
  disc(ctx, shorts, hipX, hipY, 0.1);
  ctx.fillStyle = jersey;
  ctx.beginPath();
  ctx.moveTo(hipX - 0.09 * nx, hipY - 0.09 * ny);
  ctx.lineTo(hipX + 0.11 * nx, hipY + 0.11 * ny);
  ctx.quadraticCurveTo(midX + 0.17 * nx, midY + 0.17 * ny, shoulderX + 0.12 * nx, shoulderY + 0.12 * ny);
  ctx.quadraticCurveTo(shoulderX + 0.12 * ax + 0.08 * nx, shoulderY + 0.12 * ay + 0.08 * ny, shoulderX + 0.12 * ax, shoulderY + 0.12 * ay);
  ctx.lineTo(shoulderX - 0.1 * nx, shoulderY - 0.1 * ny);
  ctx.quadraticCurveTo(midX - 0.1 * nx, midY - 0.1 * ny, hipX - 0.09 * nx, hipY - 0.09 * ny);
  ctx.fill();
  ctx.fillStyle = jerseyShade;
  ctx.beginPath();
  ctx.moveTo(hipX - 0.09 * nx, hipY - 0.09 * ny);
  ctx.quadraticCurveTo(midX + 0.01 * nx, midY + 0.01 * ny, shoulderX - 0.1 * nx, shoulderY - 0.1 * ny);
  ctx.quadraticCurveTo(midX - 0.1 * nx, midY - 0.1 * ny, hipX - 0.09 * nx, hipY - 0.09 * ny);
  ctx.fill();
  line(ctx, jerseyLit, 0.035, midX + 0.02 * nx, midY + 0.02 * ny, midX + 0.12 * nx, midY + 0.12 * ny);
  ctx.globalAlpha = 0.85;
  ctx.strokeStyle = rimLight;
  ctx.lineWidth = 0.028;
  ctx.beginPath();
  ctx.moveTo(hipX + 0.1 * nx, hipY + 0.1 * ny);
  ctx.quadraticCurveTo(midX + 0.16 * nx, midY + 0.16 * ny, shoulderX + 0.11 * nx, shoulderY + 0.11 * ny);
  ctx.stroke();
  ctx.globalAlpha = 1;
}

function drawArm(ctx: Ctx, { jersey, skin }: RiderColours): void {
  const { shoulderX, shoulderY, handX, handY } = body;
  avalancheSolveJoint(shoulderX, shoulderY, handX, handY, 0.29, 0.3, -1, joint);
  line(ctx, skin, 0.07, joint.x, joint.y, handX, handY);
  line(ctx, jersey, 0.095, shoulderX, shoulderY, joint.x, joint.y);
  disc(ctx, "#222836", handX, handY, 0.04);
}

function drawHead(ctx: Ctx, neckX: number, neckY: number, { skin, helmet, helmetLit }: RiderColours): void {
  const [x, y] = [neckX + 0.09, neckY + 0.1];
  line(ctx, skin, 0.07, neckX, neckY, x - 0.02, y - 0.05);
  disc(ctx, skin, x + 0.02, y - 0.03, 0.095);
  line(ctx, "#1a1f2b", 0.04, x + 0.05, y - 0.005, x + 0.115, y - 0.02);
  ctx.fillStyle = helmet;
  ctx.beginPath();
  ctx.moveTo(x - 0.17, y + 0.01);
  ctx.bezierCurveTo(x - 0.14, y + 0.12, x - 0.04, y + 0.15, x + 0.03, y + 0.14);
  ctx.bezierCurveTo(x + 0.1, y + 0.13, x + 0.14, y + 0.07, x + 0.13, y + 0.02);
  ctx.lineTo(x - 0.05, y + 0.015);
  ctx.closePath();
  ctx.fill();
  ctx.strokeStyle = helmetLit;
  ctx.lineWidth = 0.025;
  ctx.beginPath();
  ctx.moveTo(x - 0.11, y + 0.075);
  ctx.quadraticCurveTo(x - 0.02, y + 0.13, x + 0.08, y + 0.095);
  ctx.stroke();
}

/** Spokes turn into a veil as it gets faster. */
export function drawBikeWheel(ctx: Ctx, x: number, y: number, turn: number, speed: number, { tire, rim, frameLit }: RiderColours): void {
  ring(ctx, tire, 0.06, x, y, 0.31);
  ring(ctx, rim, 0.025, x, y, 0.265);
  const blur = clamp((speed - 3) / 5, 0, 1);
  ctx.globalAlpha = 0.85 - 0.55 * blur;
  ctx.lineWidth = 0.012;
  ctx.beginPath();
  for (let k = 0; k < 8; k++) {
    ctx.moveTo(x, y);
    ctx.lineTo(x + 0.26 * Math.cos(turn + k * Math.PI / 4), y + 0.26 * Math.sin(turn + k * Math.PI / 4));
  }
  ctx.stroke();
  if (blur > 0) {
    ctx.globalAlpha = 0.18 * blur;
    disc(ctx, rim, x, y, 0.26);
  }
  ctx.globalAlpha = 1;
  disc(ctx, frameLit, x, y, 0.035);
}

function ring(ctx: Ctx, colour: string, width: number, x: number, y: number, radius: number): void {
  ctx.strokeStyle = colour;
  ctx.lineWidth = width;
  ctx.beginPath();
  ctx.arc(x, y, radius, 0, 2 * Math.PI);
  ctx.stroke();
}
