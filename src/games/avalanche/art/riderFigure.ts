import { clamp } from "../../../core/numbers";
import type { Ctx } from "../../kit/paint";
import type { RiderColours } from "./avalancheThemes";

/** Pose of the rider. Angles are in radians; all other values but the speed go from 0 to 1. */
export interface RiderPose {
  crank: number;
  wheel: number;
  /** Nose up is positive. */
  pitch: number;
  stand: number;
  lean: number;
  squash: number;
  /** How far the rider is thrown out of the saddle and onto the bars. */
  thrown: number;
  /** Speed in m/s. */
  speed: number;
}

/** A point in metres from the middle of the bike on the ground; up is positive. */
export interface Point {
  x: number;
  y: number;
}

const point = (x: number, y: number): Point => ({ x, y });
const [rearHub, frontHub, bottom, seat, headTube, bar] = [
  point(-0.5, 0.34),
  point(0.5, 0.34),
  point(-0.06, 0.3),
  point(-0.26, 0.88),
  point(0.4, 0.84),
  point(0.47, 0.93),
];
const [stem, drop, dropEnd, saddleBack, saddleFront] = [
  point(0.43, 0.92),
  point(0.56, 0.9),
  point(0.52, 0.82),
  point(-0.37, 0.91),
  point(-0.18, 0.91),
];
const [shineBack, shineFront] = [point(-0.22, 0.893), point(0.37, 0.853)];
const crankM = 0.17;
const legM = 0.48;

// Joints of the body in the current frame.
const [hip, shoulder, hand, nearFoot, farFoot, knee, elbow] = Array.from({ length: 7 }, () => point(0.5, 0.5));

/** Finds the joint between the two bones of a limb, and fills it into `out`. Knees go forward, elbows down. */
export function avalancheSolveJoint(
  from: Point,
  to: Point,
  upper: number,
  lower: number,
  bend: "forward" | "down",
  out: Point,
): void {
  const dx = to.x - from.x;
  const dy = to.y - from.y;
  const length = Math.sqrt(dx * dx + dy * dy) || 1e-6;
  const reach = clamp(length, 0.05, upper + lower - 0.001);
  const along = (upper * upper - lower * lower + reach * reach) / (2 * reach) / length;
  const aside = Math.sqrt(Math.max(0, upper * upper - (along * length) ** 2)) / length;
  const side = (bend === "forward" ? dy <= 0 : dx < 0) ? aside : -aside;
  out.x = from.x + dx * along - dy * side;
  out.y = from.y + dy * along + dx * side;
}

function line(ctx: Ctx, colour: string, width: number, a: Point, b: Point, c?: Point): void {
  ctx.strokeStyle = colour;
  ctx.lineWidth = width;
  ctx.beginPath();
  ctx.moveTo(a.x, a.y);
  ctx.lineTo(b.x, b.y);
  if (c) ctx.lineTo(c.x, c.y);
  ctx.stroke();
}

function disc(ctx: Ctx, colour: string, { x, y }: Point, radius: number): void {
  ctx.fillStyle = colour;
  ctx.beginPath();
  ctx.arc(x, y, radius, 0, 2 * Math.PI);
  ctx.fill();
}

function ring(ctx: Ctx, colour: string, width: number, { x, y }: Point, radius: number): void {
  ctx.strokeStyle = colour;
  ctx.lineWidth = width;
  ctx.beginPath();
  ctx.arc(x, y, radius, 0, 2 * Math.PI);
  ctx.stroke();
}

function poseBody(pose: RiderPose): void {
  const { crank, thrown } = pose;
  const stand = clamp(pose.stand, 0, 1);
  const lean = clamp(pose.lean, 0, 1);
  const squash = clamp(pose.squash, 0, 1);
  const bob = 0.028 * stand * Math.cos(2 * crank);
  const sway = 0.03 * stand * Math.sin(2 * crank);
  hip.x = -0.21 + 0.2 * stand + sway + 0.03 * lean + 0.22 * thrown;
  hip.y = 0.97 + 0.12 * stand + bob - 0.09 * squash + 0.3 * thrown;
  shoulder.x = 0.25 + 0.12 * stand + 0.05 * lean + 0.6 * sway + 0.24 * thrown;
  shoulder.y = 1.26 + 0.08 * stand - 0.05 * lean + 0.6 * bob - 0.12 * squash - 0.04 * thrown;
  hand.x = stand > 0.5 ? 0.53 : 0.5;
  hand.y = stand > 0.5 ? 0.95 : 0.93;
  nearFoot.x = bottom.x + crankM * Math.cos(crank);
  nearFoot.y = bottom.y + crankM * Math.sin(crank);
  farFoot.x = 2 * bottom.x - nearFoot.x;
  farFoot.y = 2 * bottom.y - nearFoot.y;
}

/** Somebody on a road bike, from the side. (x, y) is the ground below them; `scale` pixels are one metre. */
export function drawAvalancheRider(
  ctx: Ctx,
  x: number,
  y: number,
  scale: number,
  pose: RiderPose,
  colours: RiderColours,
): void {
  poseBody(pose);
  ctx.save();
  ctx.translate(x, y);
  ctx.rotate(-pose.pitch);
  ctx.scale(scale, -scale);
  ctx.lineCap = ctx.lineJoin = "round";
  drawFarLeg(ctx, colours);
  drawBikeWheel(ctx, rearHub, pose, colours);
  drawBikeWheel(ctx, frontHub, pose, colours);
  drawFrame(ctx, colours);
  drawNearLeg(ctx, colours);
  drawTorso(ctx, colours);
  drawArm(ctx, colours);
  drawHead(ctx, colours);
  ctx.restore();
}

function drawShoe(ctx: Ctx, colour: string, width: number, { x, y }: Point): void {
  ctx.strokeStyle = colour;
  ctx.lineWidth = width;
  ctx.beginPath();
  ctx.moveTo(x - 0.06, y);
  ctx.lineTo(x + 0.08, y);
  ctx.stroke();
}

function drawFarLeg(ctx: Ctx, { shorts, skinShade }: RiderColours): void {
  avalancheSolveJoint(hip, farFoot, legM, legM, "forward", knee);
  line(ctx, shorts, 0.14, hip, knee);
  line(ctx, skinShade, 0.095, knee, farFoot);
  drawShoe(ctx, "#2a3142", 0.055, farFoot);
  line(ctx, "#454c5c", 0.03, bottom, farFoot);
}

function drawFrame(ctx: Ctx, { frame, frameLit }: RiderColours): void {
  line(ctx, frame, 0.05, rearHub, bottom, seat);
  line(ctx, frame, 0.04, seat, rearHub);
  line(ctx, frame, 0.06, bottom, headTube);
  line(ctx, frame, 0.05, seat, headTube);
  line(ctx, frame, 0.045, headTube, frontHub);
  ctx.globalAlpha = 0.9;
  line(ctx, frameLit, 0.016, shineBack, shineFront);
  ctx.globalAlpha = 1;
  line(ctx, "#262c3a", 0.035, headTube, stem, bar);
  line(ctx, "#262c3a", 0.032, bar, drop, dropEnd);
  line(ctx, "#1b2130", 0.045, saddleBack, saddleFront);
}

function drawNearLeg(ctx: Ctx, { shorts, skin, rimLight }: RiderColours): void {
  line(ctx, "#9aa3b3", 0.035, bottom, nearFoot);
  disc(ctx, "#c3cad6", bottom, 0.06);
  avalancheSolveJoint(hip, nearFoot, legM, legM, "forward", knee);
  line(ctx, shorts, 0.16, hip, knee);
  line(ctx, skin, 0.105, knee, nearFoot);
  ctx.strokeStyle = rimLight;
  ctx.lineWidth = 0.02;
  ctx.globalAlpha = 0.7;
  ctx.beginPath();
  ctx.moveTo(knee.x + 0.035, knee.y - 0.05);
  ctx.lineTo(nearFoot.x + 0.035, nearFoot.y + 0.1);
  ctx.stroke();
  ctx.globalAlpha = 1;
  drawShoe(ctx, "#f2f4f8", 0.06, nearFoot);
}

function drawTorso(ctx: Ctx, { jersey, jerseyShade, jerseyLit, shorts, rimLight }: RiderColours): void {
  const length = Math.sqrt((shoulder.x - hip.x) ** 2 + (shoulder.y - hip.y) ** 2);
  // Unit vectors along the back, and out of it.
  const ax = (shoulder.x - hip.x) / length;
  const ay = (shoulder.y - hip.y) / length;
  const nx = -ay;
  const ny = ax;
  const midX = (hip.x + shoulder.x) / 2;
  const midY = (hip.y + shoulder.y) / 2;
  disc(ctx, shorts, hip, 0.1);
  ctx.fillStyle = jersey;
  ctx.beginPath();
  ctx.moveTo(hip.x - 0.09 * nx, hip.y - 0.09 * ny);
  ctx.lineTo(hip.x + 0.11 * nx, hip.y + 0.11 * ny);
  ctx.quadraticCurveTo(midX + 0.17 * nx, midY + 0.17 * ny, shoulder.x + 0.12 * nx, shoulder.y + 0.12 * ny);
  ctx.quadraticCurveTo(
    shoulder.x + 0.12 * ax + 0.08 * nx,
    shoulder.y + 0.12 * ay + 0.08 * ny,
    shoulder.x + 0.12 * ax,
    shoulder.y + 0.12 * ay,
  );
  ctx.lineTo(shoulder.x - 0.1 * nx, shoulder.y - 0.1 * ny);
  ctx.quadraticCurveTo(midX - 0.1 * nx, midY - 0.1 * ny, hip.x - 0.09 * nx, hip.y - 0.09 * ny);
  ctx.fill();
  ctx.fillStyle = jerseyShade;
  ctx.beginPath();
  ctx.moveTo(hip.x - 0.09 * nx, hip.y - 0.09 * ny);
  ctx.quadraticCurveTo(midX + 0.01 * nx, midY + 0.01 * ny, shoulder.x - 0.1 * nx, shoulder.y - 0.1 * ny);
  ctx.quadraticCurveTo(midX - 0.1 * nx, midY - 0.1 * ny, hip.x - 0.09 * nx, hip.y - 0.09 * ny);
  ctx.fill();
  ctx.strokeStyle = jerseyLit;
  ctx.lineWidth = 0.035;
  ctx.beginPath();
  ctx.moveTo(midX + 0.02 * nx, midY + 0.02 * ny);
  ctx.lineTo(midX + 0.12 * nx, midY + 0.12 * ny);
  ctx.stroke();
  ctx.globalAlpha = 0.85;
  ctx.strokeStyle = rimLight;
  ctx.lineWidth = 0.028;
  ctx.beginPath();
  ctx.moveTo(hip.x + 0.1 * nx, hip.y + 0.1 * ny);
  ctx.quadraticCurveTo(midX + 0.16 * nx, midY + 0.16 * ny, shoulder.x + 0.11 * nx, shoulder.y + 0.11 * ny);
  ctx.stroke();
  ctx.globalAlpha = 1;
}

function drawArm(ctx: Ctx, { jersey, skin }: RiderColours): void {
  avalancheSolveJoint(shoulder, hand, 0.29, 0.3, "down", elbow);
  line(ctx, skin, 0.07, elbow, hand);
  line(ctx, jersey, 0.095, shoulder, elbow);
  disc(ctx, "#222836", hand, 0.04);
}

/** Draws the head. It comes last, since it moves the origin of the drawing to the middle of the head. */
function drawHead(ctx: Ctx, { skin, helmet, helmetLit }: RiderColours): void {
  ctx.translate(shoulder.x + 0.16, shoulder.y + 0.16);
  line(ctx, skin, 0.07, neck, nape);
  disc(ctx, skin, face, 0.095);
  line(ctx, "#1a1f2b", 0.04, glassesBack, glassesFront);
  ctx.fillStyle = helmet;
  ctx.beginPath();
  ctx.moveTo(-0.17, 0.01);
  ctx.bezierCurveTo(-0.14, 0.12, -0.04, 0.15, 0.03, 0.14);
  ctx.bezierCurveTo(0.1, 0.13, 0.14, 0.07, 0.13, 0.02);
  ctx.lineTo(-0.05, 0.015);
  ctx.closePath();
  ctx.fill();
  ctx.strokeStyle = helmetLit;
  ctx.lineWidth = 0.025;
  ctx.beginPath();
  ctx.moveTo(-0.11, 0.075);
  ctx.quadraticCurveTo(-0.02, 0.13, 0.08, 0.095);
  ctx.stroke();
}

// Points of the head, in metres from its middle.
const [neck, nape, face, glassesBack, glassesFront] = [
  point(-0.09, -0.1),
  point(-0.02, -0.05),
  point(0.02, -0.03),
  point(0.05, -0.005),
  point(0.115, -0.02),
];

/** Draws a wheel, whose spokes turn into a veil as it gets faster. */
export function drawBikeWheel(
  ctx: Ctx,
  hub: Point,
  { wheel, speed }: RiderPose,
  { tire, rim, frameLit }: RiderColours,
): void {
  ring(ctx, tire, 0.06, hub, 0.31);
  ring(ctx, rim, 0.025, hub, 0.265);
  const blur = clamp((speed - 3) / 5, 0, 1);
  ctx.globalAlpha = 0.85 - 0.55 * blur;
  ctx.lineWidth = 0.012;
  ctx.beginPath();
  for (let k = 0; k < 8; k++) {
    ctx.moveTo(hub.x, hub.y);
    ctx.lineTo(hub.x + 0.26 * Math.cos(wheel + (k * Math.PI) / 4), hub.y + 0.26 * Math.sin(wheel + (k * Math.PI) / 4));
  }
  ctx.stroke();
  if (blur > 0) {
    ctx.globalAlpha = 0.18 * blur;
    disc(ctx, rim, hub, 0.26);
  }
  ctx.globalAlpha = 1;
  disc(ctx, frameLit, hub, 0.035);
}
