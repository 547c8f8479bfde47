import { clamp } from "../../../core/numbers";
import type { Ctx } from "../../kit/paint";
import { hudPalette } from "../../kit/palette";
import type { Sprite } from "../../kit/sprites";
import { obstacleStates, type AvalancheObstacle, type AvalanchePickup } from "../avalancheState";
import type { AvalancheTheme } from "./avalancheThemes";
import { diamondPath, trianglePath } from "./shapes";

/** Width and height of an obstacle's picture in metres. It stands on the road at `footM` above the lower edge. */
export const obstaclePicture = { w: 2.2, h: 1.1, footM: 0.15 } as const;

export function paintObstacle(ctx: Ctx, kind: AvalancheObstacle["kind"], ppm: number, theme: AvalancheTheme): void {
  const { w, h, footM } = obstaclePicture;
  const [x, y] = [(w / 2) * ppm, (h - footM) * ppm];
  if (kind === "rock") drawRock(ctx, x, y, 0.55 * ppm, theme);
  else drawLog(ctx, x, y, 0.3 * ppm, 1.3 * ppm, theme);
  drawBoard(ctx, x, y - 0.26 * ppm, ppm);
}

/** Draws a rock or a log. One that was hit breaks in two; `brokenS` is the time since then. */
export function drawObstacle(
  ctx: Ctx,
  { kind, state }: AvalancheObstacle,
  x: number,
  roadY: number,
  ppm: number,
  pictures: Readonly<Record<AvalancheObstacle["kind"], Sprite>>,
  brokenS: number,
): void {
  const { w, h, footM } = obstaclePicture;
  const { image } = pictures[kind];
  if (state !== obstacleStates.hit) {
    ctx.drawImage(image, x - (w / 2) * ppm, roadY - (h - footM) * ppm, w * ppm, h * ppm);
    return;
  }
  const k = clamp(brokenS / 0.7, 0, 1);
  const fliesM = 4 * k * (1 - k);
  for (let side = -1; side <= 1; side += 2) {
    ctx.save();
    ctx.translate(x + side * (w / 4 + 0.65 * k) * ppm, roadY - (0.3 + fliesM * (side < 0 ? 0.8 : 1.3)) * ppm);
    ctx.rotate(side * k * (0.3 + 2 * Math.PI));
    ctx.drawImage(
      image,
      side < 0 ? 0 : image.width / 2,
      0,
      image.width / 2,
      image.height,
      (-w / 4) * ppm,
      (0.3 + footM - h) * ppm,
      (w / 2) * ppm,
      h * ppm,
    );
    ctx.restore();
  }
}

/** Fills a triangle whose corners are given in units of `t` from (x, y), up is positive. */
function facet(
  ctx: Ctx,
  colour: string,
  x: number,
  y: number,
  t: number,
  ax: number,
  ay: number,
  bx: number,
  by: number,
  cx: number,
  cy: number,
): void {
  ctx.fillStyle = colour;
  ctx.beginPath();
  trianglePath(ctx, x + ax * t, y - ay * t, x + bx * t, y - by * t, x + cx * t, y - cy * t);
  ctx.fill();
}

function softShadow(ctx: Ctx, x: number, y: number, rx: number, ry: number): void {
  ctx.fillStyle = "rgba(20,24,48,0.22)";
  ctx.beginPath();
  ctx.ellipse(x, y, rx, ry, 0, 0, 2 * Math.PI);
  ctx.fill();
}

/**
 * Draws a bright rim around the current path, so that nobody takes an obstacle for something beside the road, even at
 * night.
 */
function strokeRim(ctx: Ctx, ppm: number): void {
  ctx.lineJoin = "round";
  for (const [colour, wideM] of rim) {
    ctx.strokeStyle = colour;
    ctx.lineWidth = wideM * ppm;
    ctx.stroke();
  }
}

const rim = [
  ["rgba(255,210,90,0.35)", 0.18],
  ["#ffd25a", 0.08],
] as const;

/** Draws a board with red and white stripes, as on barriers. */
function drawBoard(ctx: Ctx, x: number, y: number, ppm: number): void {
  const [wide, high, stripes] = [0.84 * ppm, 0.17 * ppm, 4];
  const stripe = wide / (2 * stripes);
  ctx.save();
  ctx.beginPath();
  ctx.roundRect(x - wide / 2, y - high / 2, wide, high, 0.03 * ppm);
  ctx.fillStyle = "#fff6ee";
  ctx.fill();
  ctx.clip();
  ctx.fillStyle = "#e8392b";
  ctx.beginPath();
  for (let k = 0; k <= stripes; k++) {
    const left = x - wide / 2 + (2 * k - 0.5) * stripe;
    ctx.moveTo(left - high / 4, y + high / 2);
    ctx.lineTo(left + high / 4, y - high / 2);
    ctx.lineTo(left + high / 4 + stripe, y - high / 2);
    ctx.lineTo(left - high / 4 + stripe, y + high / 2);
  }
  ctx.fill();
  ctx.restore();
}

function rockPath(ctx: Ctx, x: number, y: number, t: number, higher: number): void {
  ctx.beginPath();
  ctx.moveTo(x - 1.05 * t, y);
  ctx.lineTo(x - 0.78 * t, y - 0.74 * t - higher);
  ctx.lineTo(x - 0.1 * t, y - 1.22 * t - higher);
  ctx.lineTo(x + 0.72 * t, y - 0.82 * t - higher);
  ctx.lineTo(x + 1.05 * t, y);
  ctx.closePath();
}

function drawRock(ctx: Ctx, x: number, y: number, t: number, { rock, pine }: AvalancheTheme): void {
  softShadow(ctx, x - 0.25 * t, y, 1.35 * t, 0.16 * t);
  // The rim also goes around the snow on top.
  rockPath(ctx, x, y, t, 0.08 * t);
  strokeRim(ctx, t / 0.55);
  rockPath(ctx, x, y, t, 0);
  ctx.fillStyle = rock[1];
  ctx.fill();
  facet(ctx, rock[2], x, y, t, -0.78, 0.74, -0.1, 1.22, 0.08, 0.52);
  facet(ctx, rock[3], x, y, t, -1.05, 0, -0.78, 0.74, 0.08, 0.52);
  facet(ctx, rock[3], x, y, t, -1.05, 0, 0.08, 0.52, 0.02, 0);
  facet(ctx, rock[0], x, y, t, 0.72, 0.82, 1.05, 0, 0.08, 0.52);
  ctx.fillStyle = pine.snowShade;
  ctx.beginPath();
  ctx.moveTo(x - 0.72 * t, y - 0.8 * t);
  ctx.lineTo(x - 0.1 * t, y - 1.3 * t);
  ctx.lineTo(x + 0.7 * t, y - 0.86 * t);
  ctx.lineTo(x + 0.34 * t, y - 0.82 * t);
  ctx.lineTo(x + 0.06 * t, y - 0.96 * t);
  ctx.lineTo(x - 0.3 * t, y - 0.78 * t);
  ctx.fill();
  facet(ctx, pine.snowLit, x, y, t, -0.1, 1.3, 0.7, 0.86, 0.06, 0.96);
}

function drawLog(ctx: Ctx, x: number, y: number, t: number, length: number, { wood, pine }: AvalancheTheme): void {
  const left = x - length / 2;
  const right = x + length / 2;
  const middle = y - t;
  softShadow(ctx, x - 0.4 * t, y, 0.6 * length, 0.2 * t);
  ctx.beginPath();
  ctx.roundRect(left - 0.2 * t, middle - 1.1 * t, length + 0.6 * t, 2.1 * t, 0.3 * t);
  strokeRim(ctx, t / 0.3);
  for (let band = 0; band < 3; band++) {
    const top = middle - t + (2 * t * band) / 3;
    const bottom = middle - t + (2 * t * (band + 1)) / 3;
    ctx.fillStyle = wood[band];
    ctx.beginPath();
    ctx.moveTo(left + Math.abs(top - middle) * 0.5 - 0.3 * t, top);
    ctx.lineTo(right, top);
    ctx.lineTo(right, bottom + 0.3);
    ctx.lineTo(left + Math.abs(bottom - middle) * 0.5 - 0.3 * t, bottom + 0.3);
    ctx.fill();
  }
  hexagon(ctx, wood[3], right, middle, 0.5 * t, t);
  hexagon(ctx, wood[4], right, middle, 0.26 * t, 0.52 * t);
  ctx.fillStyle = pine.snowLit;
  ctx.beginPath();
  ctx.moveTo(left + 0.15 * t, middle - 0.86 * t);
  ctx.lineTo(left + 0.5 * t, middle - 1.22 * t);
  ctx.lineTo(right - 0.5 * t, middle - 1.2 * t);
  ctx.lineTo(right - 0.1 * t, middle - 0.94 * t);
  ctx.lineTo(x + 0.5 * t, middle - 0.72 * t);
  ctx.lineTo(x - 0.3 * t, middle - 0.88 * t);
  ctx.fill();
}

function hexagon(ctx: Ctx, colour: string, x: number, y: number, rx: number, ry: number): void {
  ctx.fillStyle = colour;
  ctx.beginPath();
  for (let k = 0; k < 6; k++) {
    const angle = Math.PI / 2 + (k * Math.PI) / 3;
    if (k === 0) ctx.moveTo(x + rx * Math.cos(angle), y + ry * Math.sin(angle));
    else ctx.lineTo(x + rx * Math.cos(angle), y + ry * Math.sin(angle));
  }
  ctx.fill();
}

export interface PickupGlows {
  iceGlow: Sprite;
  sunGlow: Sprite;
}

export function drawPickup(
  ctx: Ctx,
  { x: at, kind }: Pick<AvalanchePickup, "x" | "kind">,
  x: number,
  y: number,
  ppm: number,
  time: number,
  glows: PickupGlows | undefined,
): void {
  const middle = y + Math.sin(3 * time + at) * 0.08 * ppm;
  if (kind === "gem") drawGem(ctx, x, middle, 0.28 * ppm, Math.abs(Math.cos(2.5 * time + 0.3 * at)), glows?.iceGlow);
  else
    drawItem(ctx, kind === "freeze", x, middle, 0.45 * ppm, time, kind === "freeze" ? glows?.iceGlow : glows?.sunGlow);
}

function drawGlow(ctx: Ctx, glow: Sprite | undefined, x: number, y: number, size: number, alpha: number): void {
  if (!glow) return;
  ctx.globalAlpha = alpha;
  ctx.drawImage(glow.image, x - size / 2, y - size / 2, size, size);
  ctx.globalAlpha = 1;
}

function drawGem(ctx: Ctx, x: number, y: number, c: number, turn: number, glow: Sprite | undefined): void {
  drawGlow(ctx, glow, x, y, 4.8 * c, 1);
  const wide = Math.max(0.12, turn);
  ctx.fillStyle = hudPalette.teal;
  ctx.beginPath();
  diamondPath(ctx, x, y, c, wide);
  ctx.fill();
  ctx.fillStyle = hudPalette.tealHi;
  ctx.beginPath();
  trianglePath(ctx, x, y - 1.3 * c, x - 0.8 * c * wide, y, x + 0.1 * c * wide, y - 0.1 * c);
  ctx.fill();
}

function drawItem(
  ctx: Ctx,
  isIce: boolean,
  x: number,
  y: number,
  c: number,
  time: number,
  glow: Sprite | undefined,
): void {
  drawGlow(ctx, glow, x, y, 4.4 * c, 0.9);
  ctx.fillStyle = isIce ? "#1aa6c8" : hudPalette.orange;
  ctx.beginPath();
  ctx.arc(x, y, c, 0, 2 * Math.PI);
  ctx.fill();
  ctx.strokeStyle = hudPalette.white;
  ctx.lineWidth = Math.max(1.5, 0.14 * c);
  ctx.lineCap = "round";
  ctx.beginPath();
  if (isIce) snowflakePath(ctx, x, y, 0.66 * c, 0.5 * time);
  else
    for (let k = -1; k <= 1; k++) {
      const from = x - 0.62 * c;
      const to = x + (0.62 - 0.14 * Math.abs(k)) * c;
      const at = y + 0.4 * c * k;
      ctx.moveTo(from, at);
      ctx.bezierCurveTo(from + 0.4 * c, at - 0.26 * c, to - 0.45 * c, at + 0.24 * c, to, at - 0.04 * c);
    }
  ctx.stroke();
}

/** Adds three crossing lines to the current path. */
export function snowflakePath(ctx: Ctx, x: number, y: number, r: number, turn: number): void {
  for (let k = 0; k < 3; k++) {
    const dx = r * Math.cos(turn + (k * Math.PI) / 3);
    const dy = r * Math.sin(turn + (k * Math.PI) / 3);
    ctx.moveTo(x - dx, y - dy);
    ctx.lineTo(x + dx, y + dy);
  }
}
