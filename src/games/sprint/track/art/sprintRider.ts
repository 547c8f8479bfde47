import type { Ctx } from "../../../kit/paint";
import type { ScreenPoint } from "../camera";
import type { RacerLook } from "./racerLooks";
import {
  joint,
  placeJoints,
  placeWheel,
  seenX,
  seenY,
  wheelCorners,
  wheelX,
  wheelY,
  type RiderPose,
  type RiderSight,
} from "./riderJoints";

const [black, sock] = ["#12151c", "#f4f5f7"];
const detailPx = 26;

/** For the figure that is being drawn: width of the thinnest line that shows, and whether details show. */
const drawn = { thinM: 0.5, isNear: false };

/** A line from joint `a` to joint `b`. */
function line(ctx: Ctx, colour: string, width: number, a: number, b: number): void {
  ctx.strokeStyle = colour;
  ctx.lineWidth = Math.max(width, drawn.thinM);
  ctx.beginPath();
  ctx.moveTo(seenX[a], seenY[a]);
  ctx.lineTo(seenX[b], seenY[b]);
  ctx.stroke();
}

/**
 * Draws a limb from joint `a` to joint `b`, with the radii `ra` and `rb` there and a swelling of `bulge` between them.
 */
function muscle(ctx: Ctx, colour: string, a: number, ra: number, b: number, rb: number, bulge: number): void {
  const angle = Math.atan2(seenY[b] - seenY[a], seenX[b] - seenX[a]);
  const nx = -Math.sin(angle);
  const ny = Math.cos(angle);
  // The thickest place is nearer to joint `a`, as in calves and thighs.
  const x = 0.62 * seenX[a] + 0.38 * seenX[b];
  const y = 0.62 * seenY[a] + 0.38 * seenY[b];
  const swell = (ra + rb) / 2 + bulge;
  ctx.fillStyle = colour;
  ctx.beginPath();
  ctx.arc(seenX[a], seenY[a], ra, angle + Math.PI / 2, angle + 1.5 * Math.PI);
  ctx.quadraticCurveTo(x - nx * swell, y - ny * swell, seenX[b] - nx * rb, seenY[b] - ny * rb);
  ctx.arc(seenX[b], seenY[b], rb, angle - Math.PI / 2, angle + Math.PI / 2);
  ctx.quadraticCurveTo(x + nx * swell, y + ny * swell, seenX[a] + nx * ra, seenY[a] + ny * ra);
  ctx.fill();
}

/** Draws an oval `up` metres above joint `i`. */
function oval(
  ctx: Ctx,
  colour: string,
  i: number,
  up: number,
  rx: number,
  ry: number,
  from = 0,
  to = 2 * Math.PI,
): void {
  ctx.fillStyle = colour;
  ctx.beginPath();
  ctx.ellipse(seenX[i], seenY[i] + up, rx, ry, 0, from, to);
  ctx.fill();
}

/** Somebody on a road bike, from behind; their rear wheel touches the road at `foot`. */
export function drawSprintRider(
  ctx: Ctx,
  foot: ScreenPoint,
  sight: RiderSight,
  look: RacerLook,
  pose: RiderPose,
): void {
  placeJoints(sight, pose);
  drawn.thinM = 1 / foot.k;
  drawn.isNear = foot.k > detailPx;
  ctx.save();
  ctx.translate(foot.x, foot.y);
  ctx.scale(foot.k, -foot.k);
  ctx.lineCap = ctx.lineJoin = "round";
  // Far parts come first: from the front wheel back to the saddle.
  drawWheel(ctx, 0.99, pose.dark);
  drawBars(ctx, look);
  drawArms(ctx, look);
  drawHead(ctx, look, pose);
  drawBack(ctx, look, pose);
  drawFrame(ctx, look);
  // The leg with the higher foot comes first, because it is further away.
  const first = Math.cos(pose.crank) >= 0 ? 0 : 1;
  drawLeg(ctx, look, first);
  drawLeg(ctx, look, 1 - first);
  drawSeat(ctx, look, pose.dark);
  drawWheel(ctx, 0, pose.dark);
  line(ctx, look.frame, 0.034, joint.rearHub, joint.saddle);
  drawTailLight(ctx, pose);
  ctx.restore();
}

function drawWheel(ctx: Ctx, hubM: number, dark: boolean): void {
  placeWheel(hubM);
  ctx.beginPath();
  for (let i = 0; i < wheelCorners; i++) ctx.lineTo(wheelX[i], wheelY[i]);
  ctx.closePath();
  ctx.strokeStyle = black;
  ctx.lineWidth = Math.max(0.052, drawn.thinM);
  ctx.stroke();
  if (!drawn.isNear) return;
  ctx.strokeStyle = dark ? "#5b6a84" : "#7a7488";
  ctx.lineWidth = 0.014;
  ctx.stroke();
}

/** Draws handlebars that are bent down on both sides, with light tape that stands out from the road. */
function drawBars(ctx: Ctx, { helmet }: RacerLook): void {
  const { barTops, barBends, barEnds } = joint;
  ctx.strokeStyle = helmet;
  ctx.lineWidth = Math.max(0.036, drawn.thinM);
  ctx.beginPath();
  ctx.moveTo(seenX[barEnds], seenY[barEnds]);
  ctx.quadraticCurveTo(seenX[barBends], seenY[barBends], seenX[barTops], seenY[barTops]);
  ctx.lineTo(seenX[barTops + 1], seenY[barTops + 1]);
  ctx.quadraticCurveTo(seenX[barBends + 1], seenY[barBends + 1], seenX[barEnds + 1], seenY[barEnds + 1]);
  ctx.stroke();
}

function drawFrame(ctx: Ctx, { frame }: RacerLook): void {
  const { saddle, headTube, crank, frontHub } = joint;
  ctx.strokeStyle = frame;
  ctx.lineWidth = Math.max(0.036, drawn.thinM);
  ctx.beginPath();
  ctx.moveTo(seenX[saddle], seenY[saddle]);
  ctx.lineTo(seenX[crank], seenY[crank]);
  ctx.lineTo(seenX[headTube], seenY[headTube]);
  ctx.lineTo(seenX[frontHub], seenY[frontHub]);
  ctx.stroke();
}

/** `i` is 0 for the left leg, 1 for the right one. */
function drawLeg(ctx: Ctx, { shorts, skin, jersey, shade }: RacerLook, i: number): void {
  const { hips, thighs, hems, knees, ankles, toes } = joint;
  muscle(ctx, black, ankles + i, 0.036, toes + i, 0.042, 0.01);
  muscle(ctx, skin, knees + i, 0.052, ankles + i, 0.03, 0.045);
  oval(ctx, sock, ankles + i, 0.015, 0.037, 0.05);
  muscle(ctx, skin, hems + i, 0.07, knees + i, 0.056, 0);
  muscle(ctx, i === 0 ? shade : jersey, hips + i, 0.09, hems + i, 0.079, 0.012);
  muscle(ctx, shorts, hips + i, 0.098, thighs + i, 0.082, 0.012);
}

function drawSeat(ctx: Ctx, { shorts }: RacerLook, dark: boolean): void {
  oval(ctx, shorts, joint.hip, -0.01, 0.168, 0.112);
  // The light comes from the right.
  if (drawn.isNear)
    oval(
      ctx,
      dark ? "rgba(120,220,210,0.16)" : "rgba(255,255,255,0.07)",
      joint.hip,
      -0.01,
      0.168,
      0.112,
      -0.5 * Math.PI,
      0.5 * Math.PI,
    );
}

function drawArms(ctx: Ctx, { jersey, shade, skin, accent }: RacerLook): void {
  const { shoulders, cuffs, elbows, hands } = joint;
  for (let i = 0; i < 2; i++) {
    muscle(ctx, skin, elbows + i, 0.042, hands + i, 0.03, 0.012);
    oval(ctx, black, hands + i, 0, 0.045, 0.042);
    muscle(ctx, accent, cuffs + i, 0.048, elbows + i, 0.046, 0);
    muscle(ctx, i === 0 ? shade : jersey, shoulders + i, 0.066, cuffs + i, 0.05, 0.01);
  }
}

/** Draws the back. Upwards, its coordinates go from the hip (0) to the shoulders (1); sideways they are metres. */
function drawBack(ctx: Ctx, { jersey, shade, lit, accent }: RacerLook, { bib }: RiderPose): void {
  const { hip, shoulder, shoulders } = joint;
  const x = seenX[hip];
  const y = seenY[hip];
  const tilt = (seenY[shoulders + 1] - seenY[shoulders]) / 0.37;
  ctx.save();
  ctx.transform(1, tilt, seenX[shoulder] - x, seenY[shoulder] - y, x, y);
  fillBack(ctx, shade, -1);
  fillBack(ctx, jersey, 1);
  ctx.fillStyle = lit;
  ctx.beginPath();
  ctx.moveTo(0.09, 1.1);
  ctx.quadraticCurveTo(0.21, 1.05, 0.2, 0.78);
  ctx.lineTo(0.155, 0.3);
  ctx.lineTo(0.115, 0.45);
  ctx.fill();
  ctx.fillStyle = accent;
  ctx.fillRect(-0.14, 0.2, 0.28, 0.09);
  ctx.restore();
  if (drawn.isNear) drawBib(ctx, bib);
}

function fillBack(ctx: Ctx, colour: string, side: number): void {
  ctx.fillStyle = colour;
  ctx.beginPath();
  ctx.moveTo(0, -0.1);
  ctx.lineTo(0.14 * side, 0);
  ctx.lineTo(0.155 * side, 0.3);
  ctx.lineTo(0.21 * side, 0.78);
  ctx.quadraticCurveTo(0.22 * side, 1.08, 0.09 * side, 1.16);
  ctx.lineTo(0, 1.18);
  ctx.fill();
}

function drawBib(ctx: Ctx, bib: string): void {
  const { hip, shoulder } = joint;
  const x = (seenX[hip] + seenX[shoulder]) / 2;
  const y = 0.3 * seenY[hip] + 0.7 * seenY[shoulder];
  ctx.fillStyle = "#f7f4ee";
  ctx.fillRect(x - 0.065, y - 0.045, 0.13, 0.09);
  ctx.fillStyle = "#161a21";
  ctx.save();
  ctx.translate(x, y);
  // Fonts need whole pixels, so the text is scaled down. It is also flipped, because y points up here.
  ctx.scale(0.0085, -0.0085);
  ctx.font = "900 10px system-ui, sans-serif";
  ctx.textAlign = "center";
  ctx.textBaseline = "middle";
  ctx.fillText(bib, 0, 0.6);
  ctx.restore();
}

function drawHead(ctx: Ctx, { skin, helmet, helmetShade, accent }: RacerLook, { dark }: RiderPose): void {
  const { head } = joint;
  oval(ctx, skin, head, -0.06, 0.066, 0.08);
  oval(ctx, dark ? helmetShade[1] : helmetShade[0], head, 0, 0.104, 0.114, 0.5 * Math.PI, 1.5 * Math.PI);
  oval(ctx, helmet, head, 0, 0.104, 0.114, -0.5 * Math.PI, 0.5 * Math.PI);
  if (!drawn.isNear) return;
  const x = seenX[head];
  const y = seenY[head];
  ctx.strokeStyle = "rgba(22,26,33,0.45)";
  ctx.lineWidth = 0.018;
  ctx.beginPath();
  for (let vent = -1; vent <= 1; vent++) {
    ctx.moveTo(x + 0.042 * vent, y + 0.08 - 0.014 * Math.abs(vent));
    ctx.lineTo(x + 0.04 * vent, y);
  }
  ctx.stroke();
  ctx.fillStyle = accent;
  ctx.fillRect(x - 0.088, y - 0.06, 0.176, 0.02);
}

function drawTailLight(ctx: Ctx, { dark, time, blinkPhase }: RiderPose): void {
  const isOn = dark && Math.floor(4 * time + blinkPhase) % 2 === 0;
  if (isOn) {
    ctx.globalCompositeOperation = "lighter";
    oval(ctx, "rgba(255,60,60,0.3)", joint.light, 0, 0.11, 0.11);
    ctx.globalCompositeOperation = "source-over";
  }
  ctx.fillStyle = isOn ? "#ff3b3b" : "#8a1f1f";
  ctx.fillRect(seenX[joint.light] - 0.025, seenY[joint.light] - 0.03, 0.05, 0.06);
}
