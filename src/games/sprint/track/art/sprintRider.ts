import { clamp } from "../../../../core/numbers";
import type { ScreenPoint } from "../camera";
import type { Ctx } from "./facets";
import type { RacerLook } from "./racerLooks";

export interface RiderPose {
  crank: number;
  /** 0 in the saddle, 1 on the pedals. */
  standing: number;
  /** 1 waits for the start with still legs. */
  ready: number;
  bib: string;
  dark: boolean;
  time: number;
  blinkPhase: number;
}

const [black, sock] = ["#12151c", "#f4f5f7"];
const detailPx = 26;

/** The figure that is being drawn, in metres from where its wheel touches the road. One for all: each part reads what it needs. */
const body = {
  hipX: 0.5, hipY: 0.5, shoulderY: 0.5, handsY: 0.5, headX: 0.5, headY: 0.5,
  standing: 0.5, ready: 0.5,
  /** Of the left pedal: 1 at the top. */
  pedal: 0.5,
  /** The thinnest line that shows. */
  thinM: 0.5,
  isNear: false,
};

function limb(ctx: Ctx, colour: string, width: number, ax: number, ay: number, bx: number, by: number): void {
  ctx.strokeStyle = colour;
  ctx.lineWidth = Math.max(width, body.thinM);
  ctx.beginPath();
  ctx.moveTo(ax, ay);
  ctx.lineTo(bx, by);
  ctx.stroke();
}

function oval(ctx: Ctx, colour: string, x: number, y: number, rx: number, ry: number, from = 0, to = 2 * Math.PI): void {
  ctx.fillStyle = colour;
  ctx.beginPath();
  ctx.ellipse(x, y, rx, ry, 0, from, to);
  ctx.fill();
}

/** Somebody on a road bike, from behind; their wheel touches the road at `foot`. */
export function drawSprintRider(ctx: Ctx, foot: ScreenPoint, look: RacerLook, pose: RiderPose): void {
  const standing = clamp(pose.standing, 0, 1);
  const ready = clamp(pose.ready, 0, 1);
  const turn = Math.sin(pose.crank);
  const nod = Math.sin(2 * pose.crank) * 0.012 * (1 - ready);
  const sway = turn * (0.018 + 0.15 * standing) * (1 - ready);
  body.standing = standing;
  body.ready = ready;
  body.pedal = Math.cos(pose.crank);
  body.hipX = -turn * standing * 0.07;
  body.hipY = 0.97 + 0.17 * standing + 0.04 * ready;
  body.shoulderY = 0.42 + 0.05 * standing - 0.03 * ready;
  body.handsY = 0.98 - body.hipY;
  body.headX = turn * standing * 0.025;
  body.headY = body.shoulderY + 0.17 + nod * (0.4 + standing);
  body.thinM = 1 / foot.k;
  body.isNear = foot.k > detailPx;
  ctx.save();
  ctx.translate(foot.x, foot.y);
  ctx.rotate(sway);
  ctx.scale(foot.k, -foot.k);
  ctx.lineCap = ctx.lineJoin = "round";
  drawBike(ctx, look, pose);
  // The higher foot is further away.
  const first = body.pedal >= 0 ? -1 : 1;
  drawLeg(ctx, look, first);
  drawLeg(ctx, look, -first);
  oval(ctx, "#0f1117", 0, 0.93, 0.075, 0.03);
  drawTailLight(ctx, pose);
  ctx.translate(body.hipX, body.hipY);
  // The bike leans, the shoulders stay up. Angles count the other way here.
  ctx.rotate(sway * (0.55 + 0.35 * standing) - nod * (1 - standing));
  drawArms(ctx, look);
  drawBack(ctx, look);
  if (body.isNear) drawBib(ctx, pose.bib);
  drawHead(ctx, look, pose);
  ctx.restore();
}

function drawBike(ctx: Ctx, { frame }: RacerLook, { dark }: RiderPose): void {
  ctx.fillStyle = black;
  ctx.beginPath();
  ctx.roundRect(-0.032, 0, 0.064, 0.7, 0.032);
  ctx.fill();
  if (body.isNear) limb(ctx, dark ? "#3a4456" : "#5a5468", 0.024, 0, 0.06, 0, 0.64);
  limb(ctx, frame, 0.032, -0.075, 0.34, 0, 0.9);
  limb(ctx, frame, 0.032, 0.075, 0.34, 0, 0.9);
  oval(ctx, "#1a1d25", 0.085, 0.3, 0.045, 0.045);
  limb(ctx, black, 0.03, -0.21, 0.98, 0.21, 0.98);
}

/** `side` is −1 for the left. */
function drawLeg(ctx: Ctx, { shorts, skin }: RacerLook, side: number): void {
  const { hipX, hipY, standing, ready, pedal, isNear } = body;
  const phase = -side * pedal;
  const footX = 0.15 * side;
  const footY = 0.3 + 0.17 * phase * (1 - 0.6 * ready);
  const kneeX = side * (0.15 + 0.03 * Math.max(0, phase)) + hipX / 2;
  const kneeY = hipY - 0.3 + 0.8 * (footY - 0.3) + 0.02 * standing;
  limb(ctx, skin, 0.1, kneeX, kneeY, footX, footY);
  if (isNear) limb(ctx, "rgba(22,26,33,0.22)", 0.04, kneeX - 0.028, kneeY - 0.05, footX - 0.022, footY + 0.08);
  limb(ctx, shorts, 0.15, 0.095 * side + hipX, hipY - 0.02, kneeX, kneeY);
  limb(ctx, sock, 0.078, footX, footY + 0.07, footX, footY + 0.02);
  oval(ctx, black, footX, footY - 0.02, 0.058, 0.04);
}

/** From here on the hip is in the middle. */
function drawArms(ctx: Ctx, { jersey, shade, skin, accent }: RacerLook): void {
  const { shoulderY, handsY, hipX } = body;
  const elbowY = (shoulderY + handsY) / 2 - 0.02;
  for (let side = -1; side <= 1; side += 2) {
    const elbowX = 0.25 * side;
    const handX = 0.21 * side - hipX;
    limb(ctx, skin, 0.072, elbowX, elbowY, handX, handsY);
    limb(ctx, side < 0 ? shade : jersey, 0.1, 0.195 * side + 0.3 * hipX, shoulderY - 0.03, elbowX, elbowY);
    limb(ctx, accent, 0.1, elbowX, elbowY + 0.005, elbowX, elbowY - 0.005);
    oval(ctx, black, handX, handsY, 0.04, 0.04);
  }
}

function drawBack(ctx: Ctx, { jersey, shade, lit, accent, shorts }: RacerLook): void {
  const { shoulderY } = body;
  oval(ctx, shorts, 0, -0.03, 0.155, 0.095);
  fillBack(ctx, shade, -1);
  fillBack(ctx, jersey, 1);
  ctx.fillStyle = lit;
  ctx.beginPath();
  ctx.moveTo(0.11, shoulderY + 0.045);
  ctx.lineTo(0.215, shoulderY - 0.05);
  ctx.lineTo(0.165, 0.16);
  ctx.lineTo(0.12, 0.22);
  ctx.fill();
  ctx.fillStyle = "rgba(22,26,33,0.18)";
  ctx.beginPath();
  ctx.moveTo(0, shoulderY - 0.02);
  ctx.lineTo(0.05, 0.05);
  ctx.lineTo(-0.06, 0.05);
  ctx.fill();
  ctx.fillStyle = accent;
  ctx.fillRect(-0.135, 0.005, 0.27, 0.035);
}

function fillBack(ctx: Ctx, colour: string, side: number): void {
  const { shoulderY } = body;
  ctx.fillStyle = colour;
  ctx.beginPath();
  ctx.moveTo(0, -0.01);
  ctx.lineTo(0.13 * side, 0);
  ctx.lineTo(0.165 * side, 0.16);
  ctx.lineTo(0.215 * side, shoulderY - 0.05);
  ctx.lineTo(0.17 * side, shoulderY + 0.02);
  ctx.lineTo(0.07 * side, shoulderY + 0.06);
  ctx.lineTo(0, shoulderY + 0.06);
  ctx.fill();
}

function drawBib(ctx: Ctx, bib: string): void {
  ctx.fillStyle = "#f7f4ee";
  ctx.fillRect(-0.075, 0.095, 0.15, 0.11);
  ctx.fillStyle = "#161a21";
  ctx.save();
  ctx.translate(0, 0.15);
  // Letters want whole pixels, and stand upside down here.
  ctx.scale(0.0085, -0.0085);
  ctx.font = "900 10px system-ui, sans-serif";
  ctx.textAlign = "center";
  ctx.textBaseline = "middle";
  ctx.fillText(bib, 0, 0.6);
  ctx.restore();
}

function drawHead(ctx: Ctx, { skin, helmet, helmetShade, accent }: RacerLook, { dark }: RiderPose): void {
  const { headX: x, headY: y, isNear } = body;
  oval(ctx, skin, x, y - 0.055, 0.07, 0.085);
  oval(ctx, dark ? helmetShade[1] : helmetShade[0], x, y, 0.112, 0.118, 0.5 * Math.PI, 1.5 * Math.PI);
  oval(ctx, helmet, x, y, 0.112, 0.118, -0.5 * Math.PI, 0.5 * Math.PI);
  if (isNear) {
    for (let vent = -1; vent <= 1; vent++) limb(ctx, "rgba(22,26,33,0.45)", 0.018, x + 0.045 * vent, y + 0.07 - 0.012 * Math.abs(vent), x + 0.04 * vent, y - 0.02);
    limb(ctx, accent, 0.02, x - 0.09, y - 0.055, x + 0.09, y - 0.055);
  }
  limb(ctx, "rgba(255,255,255,0.7)", 0.014, x + 0.06, y + 0.08, x + 0.088, y + 0.035);
}

function drawTailLight(ctx: Ctx, { dark, time, blinkPhase }: RiderPose): void {
  const isOn = dark && Math.floor(4 * time + blinkPhase) % 2 === 0;
  if (isOn) {
    ctx.globalCompositeOperation = "lighter";
    oval(ctx, "rgba(255,60,60,0.3)", 0, 0.83, 0.11, 0.11);
    ctx.globalCompositeOperation = "source-over";
  }
  ctx.fillStyle = isOn ? "#ff3b3b" : "#8a1f1f";
  ctx.fillRect(-0.025, 0.8, 0.05, 0.06);
}
