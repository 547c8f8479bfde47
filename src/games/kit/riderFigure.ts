import { clamp } from "../../core/numbers";
import type { Ctx, Point } from "./paint";

const boneLength = 0.47;
const crankLength = 0.17;
const wheelRadius = 0.33;
const [rear, front, bottom, seat, headTube, hands]: readonly Point[] = [
  [-0.5, 0.34],
  [0.5, 0.34],
  [-0.06, 0.3],
  [-0.24, 0.86],
  [0.36, 0.84],
  [0.47, 0.9],
];
const dark = "#1c2230";

/** Finds the knee between hip and foot. It bends forward. */
export function solveKnee([hx, hy]: Point, [fx, fy]: Point, thigh: number, shin: number): Point {
  const [dx, dy] = [fx - hx, fy - hy];
  const length = Math.hypot(dx, dy) || 1e-6;
  const d = clamp(length, 0.05, thigh + shin - 0.001);
  const along = (thigh * thigh - shin * shin + d * d) / (2 * d);
  const aside = Math.sqrt(Math.max(0, thigh * thigh - along * along));
  const [ux, uy] = [dx / length, dy / length];
  const [ax, bx] = [hx + ux * along - uy * aside, hx + ux * along + uy * aside];
  return ax > bx ? [ax, hy + uy * along + ux * aside] : [bx, hy + uy * along - ux * aside];
}

export interface RiderColours {
  frame: string;
  jersey: string;
  helmet: string;
  skin?: string;
}

function line(ctx: Ctx, colour: string, width: number, ...points: readonly Point[]): void {
  ctx.strokeStyle = colour;
  ctx.lineWidth = width;
  ctx.beginPath();
  points.forEach(([x, y], i) => (i === 0 ? ctx.moveTo(x, y) : ctx.lineTo(x, y)));
  ctx.stroke();
}

function oval(
  ctx: Ctx,
  colour: string,
  [x, y]: Point,
  rx: number,
  ry: number,
  turn = 0,
  from = 0,
  to = 2 * Math.PI,
): void {
  ctx.fillStyle = colour;
  ctx.beginPath();
  ctx.ellipse(x, y, rx, ry, turn, from, to);
  ctx.fill();
}

const mid = ([ax, ay]: Point, [bx, by]: Point): Point => [(ax + bx) / 2, (ay + by) / 2];

/** Somebody on a road bike, from the side. (x, y) is the road below them; `scale` pixels are one metre. */
export function drawRiderFigure(
  ctx: Ctx,
  x: number,
  y: number,
  scale: number,
  crank: number,
  wheel: number,
  { frame, jersey, helmet, skin = "#d9a27f" }: RiderColours,
  tilt = 0,
  lean = 0,
): void {
  ctx.save();
  ctx.translate(x, y);
  ctx.rotate(-tilt);
  ctx.scale(scale, -scale);
  ctx.lineCap = ctx.lineJoin = "round";
  const pedal: Point = [bottom[0] + crankLength * Math.cos(crank), bottom[1] + crankLength * Math.sin(crank)];
  const farPedal: Point = [2 * bottom[0] - pedal[0], 2 * bottom[1] - pedal[1]];
  const hip: Point = [-0.2 + 0.05 * lean, 0.97 + 0.06 * lean];
  const shoulder: Point = [0.22 + 0.04 * lean, 1.28 + 0.05 * lean];
  const head: Point = [0.37 + 0.04 * lean, 1.43 + 0.04 * lean];

  oval(ctx, "rgba(0,0,0,0.22)", [0, 0], 0.95, 0.06);
  line(ctx, dark, 0.13, hip, solveKnee(hip, farPedal, boneLength, boneLength), farPedal);
  line(ctx, dark, 0.03, bottom, farPedal);
  for (const hub of [rear, front]) drawWheel(ctx, hub, wheel, frame, scale);

  line(ctx, frame, 0.05, rear, bottom, seat, rear);
  line(ctx, frame, 0.055, bottom, headTube, seat);
  line(ctx, frame, 0.045, headTube, front);
  line(ctx, dark, 0.035, headTube, [0.43, 0.92], hands, [0.52, 0.84], [0.47, 0.8]);
  line(ctx, dark, 0.045, [seat[0] - 0.1, seat[1] + 0.03], [seat[0] + 0.07, seat[1] + 0.03]);

  line(ctx, dark, 0.035, bottom, pedal);
  const knee = solveKnee(hip, pedal, boneLength, boneLength);
  line(ctx, dark, 0.15, hip, knee);
  line(ctx, skin, 0.1, knee, pedal);
  line(ctx, dark, 0.05, [pedal[0] - 0.05, pedal[1]], [pedal[0] + 0.09, pedal[1]]);

  line(ctx, jersey, 0.24, hip, shoulder);
  oval(ctx, jersey, mid(hip, shoulder), 0.29, 0.13, Math.atan2(shoulder[1] - hip[1], shoulder[0] - hip[0]));
  const elbow: Point = [shoulder[0] + 0.15, shoulder[1] - 0.19];
  line(ctx, jersey, 0.085, shoulder, elbow, [hands[0] + 0.02, hands[1] - 0.02]);
  line(ctx, skin, 0.07, elbow, hands);

  oval(ctx, skin, [head[0] + 0.02, head[1] - 0.03], 0.1, 0.1);
  oval(ctx, helmet, [head[0] - 0.01, head[1] + 0.02], 0.15, 0.1, -0.25, 0.05 * Math.PI, 1.08 * Math.PI);
  ctx.fillStyle = dark;
  ctx.fillRect(head[0] + 0.06, head[1] - 0.03, 0.09, 0.035);
  ctx.restore();
}

function drawWheel(ctx: Ctx, [x, y]: Point, turn: number, frame: string, scale: number): void {
  ctx.strokeStyle = dark;
  ctx.lineWidth = 0.055;
  ctx.beginPath();
  ctx.arc(x, y, wheelRadius, 0, 2 * Math.PI);
  ctx.stroke();
  ctx.strokeStyle = "rgba(225,230,238,0.75)";
  ctx.lineWidth = Math.max(1 / scale, 0.008);
  ctx.beginPath();
  for (let k = 0; k < 6; k++) {
    const angle = turn + (k * Math.PI) / 3;
    ctx.moveTo(x, y);
    ctx.lineTo(x + 0.3 * Math.cos(angle), y + 0.3 * Math.sin(angle));
  }
  ctx.stroke();
  oval(ctx, frame, [x, y], 0.035, 0.035);
}
