import { clamp } from "../../../core/numbers";
import { hudPalette } from "../../kit/palette";
import { flightGold } from "./flightPalettes";
import { keepGliderSprites, spriteOrigin, type GliderSprites } from "./gliderArt";
import { equalBoneJoint, propeller, propellerPoint } from "./gliderShape";
import type { Sprite } from "../../kit/sprites";
import type { Ctx, Point } from "./shapes";

export interface GliderPose {
  pitch: number;
  crank: number;
  prop: number;
  /** 0 to 1: how little is seen of single blades. */
  blur: number;
  jersey: string;
  accent: string;
  /** 0 to 1: the arm goes up. */
  cheer: number;
  dark: boolean;
}

const hip: Point = [-0.4, -0.15];
const crankCentre: Point = [0.6, 0.95];
const handlebar: Point = [1.85, -0.75];
const bone = 1.18;
const [shorts, skin, skinShade, shoe] = ["#232838", "#e0a987", "#b57f63", "#171b26"];

/** Each channel at 0.72 of its strength. */
export const darken72 = (hex: string): string => `rgb(${[1, 3, 5].map((at) => Math.round(0.72 * parseInt(hex.slice(at, at + 2), 16))).join(",")})`;

let shade = { of: "", colour: "" };
const shadeOf = (hex: string) => (shade.of === hex ? shade : shade = { of: hex, colour: darken72(hex) }).colour;

/** `size` pixels are one unit; (x, y) lies between seat and pedals. */
export function drawGlider(ctx: Ctx, x: number, y: number, size: number, pose: GliderPose, sprites: GliderSprites, dpr: number): void {
  keepGliderSprites(sprites, size, dpr, pose.dark, pose.accent);
  ctx.save();
  ctx.translate(x, y);
  ctx.rotate(pose.pitch);
  ctx.scale(size, size);
  ctx.lineCap = ctx.lineJoin = "round";
  drawLayer(ctx, sprites.back);
  drawLeg(ctx, pose.crank + Math.PI, shorts, skinShade);
  drawLayer(ctx, sprites.mid);
  const shoulderY = -1.5 + 0.04 * Math.sin(2 * pose.crank);
  limb(ctx, pose.jersey, 0.78, hip[0], hip[1], 0.8, shoulderY);
  limb(ctx, shadeOf(pose.jersey), 0.26, hip[0] - 0.2, hip[1] - 0.1, 0.55, shoulderY - 0.06);
  limb(ctx, shorts, 0.72, hip[0] - 0.05, hip[1], hip[0] + 0.14, hip[1] - 0.14);
  drawLeg(ctx, pose.crank, shorts, skin);
  drawArm(ctx, 0.8, shoulderY, clamp(pose.cheer, 0, 1), pose.jersey);
  drawHead(ctx, 1.3, shoulderY - 0.48);
  drawLayer(ctx, sprites.front);
  drawPropeller(ctx, pose.prop, pose.blur);
  ctx.restore();
}

function drawLayer(ctx: Ctx, sprite: Sprite | null): void {
  if (sprite) ctx.drawImage(sprite.image, spriteOrigin.x, spriteOrigin.y, spriteOrigin.w, spriteOrigin.h);
}

function limb(ctx: Ctx, colour: string, width: number, x1: number, y1: number, x2: number, y2: number): void {
  ctx.strokeStyle = colour;
  ctx.lineWidth = width;
  ctx.beginPath();
  ctx.moveTo(x1, y1);
  ctx.lineTo(x2, y2);
  ctx.stroke();
}

function drawLeg(ctx: Ctx, angle: number, thigh: string, shin: string): void {
  const [footX, footY] = [crankCentre[0] + 0.55 * Math.cos(angle), crankCentre[1] + 0.55 * Math.sin(angle)];
  const [kneeX, kneeY] = equalBoneJoint(hip[0], hip[1], footX, footY, bone);
  limb(ctx, "#d8dde6", 0.1, crankCentre[0], crankCentre[1], footX, footY);
  limb(ctx, shin, 0.27, kneeX, kneeY, footX, footY - 0.08);
  limb(ctx, thigh, 0.42, hip[0], hip[1], kneeX, kneeY);
  limb(ctx, shoe, 0.2, footX - 0.12, footY + 0.02, footX + 0.26, footY + 0.05);
}

function drawArm(ctx: Ctx, x: number, y: number, cheer: number, jersey: string): void {
  const [handX, handY] = [handlebar[0] + (x + 1.3 - handlebar[0]) * cheer, handlebar[1] + (y - 1.6 - handlebar[1]) * cheer];
  const [elbowX, elbowY] = [(x + handX) / 2 + 0.15 - 0.4 * cheer, (y + handY) / 2 + 0.25 - 0.1 * cheer];
  limb(ctx, skin, 0.2, elbowX, elbowY, handX, handY);
  limb(ctx, jersey, 0.3, x, y + 0.08, elbowX, elbowY);
}

function drawHead(ctx: Ctx, x: number, y: number): void {
  ctx.fillStyle = skin;
  ctx.beginPath();
  ctx.arc(x, y, 0.34, 0, 2 * Math.PI);
  ctx.fill();
  ctx.fillStyle = "#f7f9fc";
  ctx.beginPath();
  ctx.ellipse(x - 0.06, y - 0.1, 0.47, 0.36, -0.18, 0.92 * Math.PI, 2.02 * Math.PI);
  ctx.closePath();
  ctx.fill();
  ctx.fillStyle = "#b9c3d2";
  ctx.beginPath();
  ctx.ellipse(x - 0.2, y - 0.13, 0.31, 0.26, -0.18, 0.9 * Math.PI, 1.6 * Math.PI);
  ctx.closePath();
  ctx.fill();
  limb(ctx, "#1b2130", 0.13, x + 0.1, y - 0.01, x + 0.33, y + 0.02);
}

function drawPropeller(ctx: Ctx, angle: number, blur: number): void {
  ctx.beginPath();
  for (let k = 0; k < 16; k++) {
    const [x, y] = propellerPoint(k / 8 * Math.PI, 1);
    ctx.lineTo(x, y);
  }
  ctx.closePath();
  ctx.globalAlpha = 0.06 + 0.22 * blur;
  ctx.fillStyle = hudPalette.white;
  ctx.fill();
  ctx.globalAlpha = 0.15 + 0.45 * blur;
  ctx.strokeStyle = "#ffe3bd";
  ctx.lineWidth = 0.07;
  ctx.stroke();
  for (let k = 0; k < 2; k++) {
    const at = angle + k * Math.PI;
    if (blur > 0.15) drawBlade(ctx, at - 0.3, 0.25 * blur);
    drawBlade(ctx, at, 1 - 0.45 * blur);
  }
  ctx.globalAlpha = 1;
  ctx.fillStyle = flightGold;
  ctx.beginPath();
  ctx.arc(propeller.hub[0], propeller.hub[1], 0.24, 0, 2 * Math.PI);
  ctx.fill();
}

function drawBlade(ctx: Ctx, angle: number, alpha: number): void {
  ctx.globalAlpha = alpha;
  quad(ctx, "#39404f", propeller.hub, propellerPoint(angle - 0.22, 0.55), propellerPoint(angle, 1), propellerPoint(angle + 0.08, 0.6));
  quad(ctx, flightGold, propellerPoint(angle - 0.1, 0.78), propellerPoint(angle - 0.04, 0.98), propellerPoint(angle, 1), propellerPoint(angle + 0.035, 0.78));
}

function quad(ctx: Ctx, colour: string, a: Point, b: Point, c: Point, d: Point): void {
  ctx.fillStyle = colour;
  ctx.beginPath();
  ctx.moveTo(a[0], a[1]);
  ctx.lineTo(b[0], b[1]);
  ctx.lineTo(c[0], c[1]);
  ctx.lineTo(d[0], d[1]);
  ctx.fill();
}
