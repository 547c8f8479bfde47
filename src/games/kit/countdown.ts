import { clamp } from "../../core/numbers";
import { radialFade, type Ctx } from "./paint";
import { hudPalette } from "./palette";
import { drawOutlinedText, hudUnit } from "./text";

const ringColours = [hudPalette.teal, hudPalette.gold, hudPalette.orange];
/** Seconds for which "Go!" shows after the countdown. */
export const goS = 0.7;
let shade: { ctx: Ctx; x: number; y: number; radius: number; fill: CanvasGradient } | undefined;

/** Darkens the middle, so that the number stands out. */
function drawShade(ctx: Ctx, x: number, y: number, radius: number): void {
  if (!shade || shade.ctx !== ctx || shade.x !== x || shade.y !== y || shade.radius !== radius) {
    shade = {
      ctx,
      x,
      y,
      radius,
      fill: radialFade(ctx, x, y, 0, radius, [
        [0, "rgba(6,8,14,0.62)"],
        [0.55, "rgba(6,8,14,0.32)"],
        [1, "rgba(6,8,14,0)"],
      ]),
    };
  }
  ctx.fillStyle = shade.fill;
  ctx.fillRect(x - radius, y - radius, 2 * radius, 2 * radius);
}

function ring(ctx: Ctx, x: number, y: number, radius: number, width: number, colour: string, share = 1): void {
  ctx.strokeStyle = colour;
  ctx.lineWidth = width;
  ctx.lineCap = "round";
  ctx.beginPath();
  ctx.arc(x, y, radius, -Math.PI / 2, -Math.PI / 2 + 2 * Math.PI * share);
  ctx.stroke();
}

/** Draws the countdown: the seconds that remain, and `goText` from 0 to −`goS`. */
export function drawCountdown(ctx: Ctx, w: number, h: number, remaining: number, goText: string, calm = false): void {
  const unit = hudUnit(w, h);
  const [x, y, radius] = [w / 2, h / 2, 5.6 * unit];
  ctx.save();
  if (remaining > 0) drawNumber(ctx, x, y, radius, unit, remaining, calm);
  else drawGo(ctx, x, y, radius, unit, clamp(-remaining / goS, 0, 1), goText, calm);
  ctx.restore();
}

function drawNumber(
  ctx: Ctx,
  x: number,
  y: number,
  radius: number,
  unit: number,
  remaining: number,
  calm: boolean,
): void {
  const n = Math.ceil(remaining);
  const left = remaining - Math.floor(remaining) || 1;
  const q = 1 - left;
  const colour = ringColours[(n - 1) % ringColours.length];
  drawShade(ctx, x, y, 2.1 * radius);
  const alpha = Math.min(clamp(q / 0.06, 0, 1), clamp(left / 0.14, 0, 1));
  ctx.globalAlpha = alpha;
  ring(ctx, x, y, radius, 0.5 * unit, "rgba(255,255,255,0.14)");
  ring(ctx, x, y, radius, 0.5 * unit, colour, left);
  if (!calm && q < 0.5) {
    ctx.globalAlpha = alpha * (1 - q / 0.5) * 0.55;
    ring(ctx, x, y, radius * (1 + 1.1 * q), 0.22 * unit, colour);
    ctx.globalAlpha = alpha;
  }
  const pop = calm ? 1 : q < 0.14 ? 1.45 - (0.45 * q) / 0.14 : 1 - 0.1 * (q - 0.14);
  drawOutlinedText(ctx, String(n), x, y + 0.3 * unit, 6.4 * unit * pop, hudPalette.white, "center", 900);
}

function drawGo(
  ctx: Ctx,
  x: number,
  y: number,
  radius: number,
  unit: number,
  t: number,
  text: string,
  calm: boolean,
): void {
  const fade = t < 0.65 ? 1 : (1 - t) / 0.35;
  const l = Math.min(1, t / 0.35);
  const overshoot = 1 + 3.2 * (l - 1) ** 3 + 2.2 * (l - 1) ** 2;
  ctx.globalAlpha = fade;
  drawShade(ctx, x, y, 2.1 * radius);
  if (!calm) {
    ctx.globalAlpha = 0.8 * fade;
    ctx.strokeStyle = hudPalette.gold;
    ctx.lineWidth = 0.32 * unit;
    ctx.lineCap = "round";
    ctx.beginPath();
    for (let k = 0; k < 14; k++) {
      const angle = (k / 14) * 2 * Math.PI + 0.2;
      const from = radius * (0.75 + 1.1 * t);
      const to = from + 0.45 * radius * (1 - 0.6 * t);
      ctx.moveTo(x + Math.cos(angle) * from, y + Math.sin(angle) * from);
      ctx.lineTo(x + Math.cos(angle) * to, y + Math.sin(angle) * to);
    }
    ctx.stroke();
    ctx.globalAlpha = fade * (1 - t);
    ring(ctx, x, y, radius * (0.9 + 1.6 * t), 0.4 * unit, hudPalette.gold);
    ctx.translate(x, y);
    ctx.rotate(-0.16 * (1 - l));
    ctx.translate(-x, -y);
  }
  ctx.globalAlpha = fade;
  drawOutlinedText(
    ctx,
    text,
    x,
    y + 0.3 * unit,
    5.6 * unit * (calm ? 1 : 0.45 + 0.65 * overshoot),
    hudPalette.gold,
    "center",
    900,
  );
}
