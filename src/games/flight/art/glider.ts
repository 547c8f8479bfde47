import { clamp } from "../../../core/numbers";
import type { Ctx, Point } from "../../kit/paint";
import { hudPalette } from "../../kit/palette";
import { flightGold } from "./flightPalettes";
import { keepGliderSprites, spriteOrigin, type GliderSprites } from "./gliderArt";
import { discTransform, equalBoneJoint, propeller } from "./gliderShape";
import type { Sprite } from "../../kit/sprites";

export interface GliderPose {
  pitch: number;
  crank: number;
  prop: number;
  /** How blurred the blades of the propeller are, 0 to 1. */
  blur: number;
  jersey: string;
  accent: string;
  /** How far the arm is raised, 0 to 1. */
  cheer: number;
  dark: boolean;
}

const hip: Point = [-0.4, -0.15];
const crankCentre: Point = [0.6, 0.95];
const handlebar: Point = [1.85, -0.75];
const bone = 1.18;
const knee = { x: 0, y: 0 };
const [shorts, skin, skinShade, shoe] = ["#232838", "#e0a987", "#b57f63", "#171b26"];

/** Each channel at 0.72 of its strength. */
export const darken72 = (hex: string): string =>
  `rgb(${[1, 3, 5].map((at) => Math.round(0.72 * parseInt(hex.slice(at, at + 2), 16))).join(",")})`;

let shade = { of: "", colour: "" };
const shadeOf = (hex: string) => (shade.of === hex ? shade : (shade = { of: hex, colour: darken72(hex) })).colour;

/** Draws the glider with its rider. `size` is the length of one unit in pixels; (x, y) lies between seat and pedals. */
export function drawGlider(
  ctx: Ctx,
  x: number,
  y: number,
  size: number,
  pose: GliderPose,
  sprites: GliderSprites,
  dpr: number,
): void {
  keepGliderSprites(sprites, size, dpr, pose.dark, pose.accent);
  ctx.save();
  ctx.translate(x, y);
  ctx.rotate(pose.pitch);
  ctx.scale(size, size);
  ctx.lineCap = ctx.lineJoin = "round";
  drawLayer(ctx, sprites.back);
  drawLeg(ctx, pose.crank + Math.PI, skinShade);
  drawLayer(ctx, sprites.mid);
  const shoulderY = -1.5 + 0.04 * Math.sin(2 * pose.crank);
  drawTorso(ctx, shoulderY, pose.jersey);
  drawLeg(ctx, pose.crank, skin);
  drawArm(ctx, shoulderY, clamp(pose.cheer, 0, 1), pose.jersey);
  drawHead(ctx, shoulderY - 0.48);
  drawLayer(ctx, sprites.front);
  drawPropeller(ctx, pose.prop, pose.blur);
  ctx.restore();
}

function drawLayer(ctx: Ctx, sprite: Sprite | null): void {
  if (sprite) ctx.drawImage(sprite.image, spriteOrigin.x, spriteOrigin.y, spriteOrigin.w, spriteOrigin.h);
}

/**
 * Begins the path of a limb; the caller adds the joints. As arguments, their coordinates would leave garbage in each
 * frame.
 */
function beginLimb(ctx: Ctx, colour: string, width: number): void {
  ctx.strokeStyle = colour;
  ctx.lineWidth = width;
  ctx.beginPath();
}

function drawLeg(ctx: Ctx, angle: number, shin: string): void {
  const footX = crankCentre[0] + 0.55 * Math.cos(angle);
  const footY = crankCentre[1] + 0.55 * Math.sin(angle);
  equalBoneJoint(hip[0], hip[1], footX, footY, bone, knee);
  beginLimb(ctx, "#d8dde6", 0.1);
  ctx.moveTo(crankCentre[0], crankCentre[1]);
  ctx.lineTo(footX, footY);
  ctx.stroke();
  beginLimb(ctx, shin, 0.27);
  ctx.moveTo(knee.x, knee.y);
  ctx.lineTo(footX, footY - 0.08);
  ctx.stroke();
  beginLimb(ctx, shorts, 0.42);
  ctx.moveTo(hip[0], hip[1]);
  ctx.lineTo(knee.x, knee.y);
  ctx.stroke();
  beginLimb(ctx, shoe, 0.2);
  ctx.moveTo(footX - 0.12, footY + 0.02);
  ctx.lineTo(footX + 0.26, footY + 0.05);
  ctx.stroke();
}

function drawTorso(ctx: Ctx, shoulderY: number, jersey: string): void {
  beginLimb(ctx, jersey, 0.78);
  ctx.moveTo(hip[0], hip[1]);
  ctx.lineTo(0.8, shoulderY);
  ctx.stroke();
  beginLimb(ctx, shadeOf(jersey), 0.26);
  ctx.moveTo(hip[0] - 0.2, hip[1] - 0.1);
  ctx.lineTo(0.55, shoulderY - 0.06);
  ctx.stroke();
  beginLimb(ctx, shorts, 0.72);
  ctx.moveTo(hip[0] - 0.05, hip[1]);
  ctx.lineTo(hip[0] + 0.14, hip[1] - 0.14);
  ctx.stroke();
}

/** A hand on the bar, or up in the air to cheer. */
function drawArm(ctx: Ctx, y: number, cheer: number, jersey: string): void {
  const x = 0.8;
  const handX = handlebar[0] + (x + 1.3 - handlebar[0]) * cheer;
  const handY = handlebar[1] + (y - 1.6 - handlebar[1]) * cheer;
  const elbowX = (x + handX) / 2 + 0.15 - 0.4 * cheer;
  const elbowY = (y + handY) / 2 + 0.25 - 0.1 * cheer;
  beginLimb(ctx, skin, 0.2);
  ctx.moveTo(elbowX, elbowY);
  ctx.lineTo(handX, handY);
  ctx.stroke();
  beginLimb(ctx, jersey, 0.3);
  ctx.moveTo(x, y + 0.08);
  ctx.lineTo(elbowX, elbowY);
  ctx.stroke();
}

function drawHead(ctx: Ctx, y: number): void {
  const x = 1.3;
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
  beginLimb(ctx, "#1b2130", 0.13);
  ctx.moveTo(x + 0.1, y - 0.01);
  ctx.lineTo(x + 0.33, y + 0.02);
  ctx.stroke();
}

function drawPropeller(ctx: Ctx, angle: number, blur: number): void {
  const { a, b, c, d } = discTransform;
  ctx.save();
  ctx.transform(a, b, c, d, propeller.hub[0], propeller.hub[1]);
  ctx.beginPath();
  ctx.arc(0, 0, 1, 0, 2 * Math.PI);
  ctx.globalAlpha = 0.06 + 0.22 * blur;
  ctx.fillStyle = hudPalette.white;
  ctx.fill();
  ctx.globalAlpha = 0.15 + 0.45 * blur;
  ctx.strokeStyle = "#ffe3bd";
  ctx.lineWidth = 0.035;
  ctx.stroke();
  ctx.rotate(angle);
  for (let k = 0; k < 2; k++) {
    ctx.rotate(Math.PI);
    drawBlade(ctx, 1 - 0.45 * blur);
    if (blur <= 0.15) continue;
    ctx.rotate(-0.3);
    drawBlade(ctx, 0.25 * blur);
    ctx.rotate(0.3);
  }
  ctx.restore();
  ctx.globalAlpha = 1;
  ctx.fillStyle = flightGold;
  ctx.beginPath();
  ctx.arc(propeller.hub[0], propeller.hub[1], 0.24, 0, 2 * Math.PI);
  ctx.fill();
}

/** Draws one blade, which is as long as the radius of the propeller's circle: 1. */
function drawBlade(ctx: Ctx, alpha: number): void {
  ctx.globalAlpha = alpha;
  ctx.fillStyle = "#39404f";
  ctx.beginPath();
  ctx.moveTo(0, 0);
  ctx.lineTo(0.5, -0.17);
  ctx.lineTo(1, 0);
  ctx.lineTo(0.55, 0.09);
  ctx.fill();
  ctx.fillStyle = flightGold;
  ctx.beginPath();
  ctx.moveTo(0.78, -0.075);
  ctx.lineTo(0.98, -0.04);
  ctx.lineTo(1, 0);
  ctx.lineTo(0.78, 0.044);
  ctx.fill();
}
