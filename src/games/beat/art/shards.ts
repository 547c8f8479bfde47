import type { Ctx } from "../../kit/paint";
import type { ParticlePool } from "../../kit/particles";

/** Particle shapes that only this game has. */
export const beatShapes = { shard: 4, rhombus: 5, streak: 6 } as const;

/** Draws the particles, whose places are screen coordinates, as added light. */
export function drawBeatParticles(ctx: Ctx, { list }: ParticlePool): void {
  if (list.length === 0) return;
  ctx.globalCompositeOperation = "lighter";
  for (const { x, y, vx, vy, life, max, size, color, shape } of list) {
    const alpha = Math.min(1, life / max);
    ctx.globalAlpha = alpha;
    ctx.fillStyle = ctx.strokeStyle = color;
    if (shape === beatShapes.streak) {
      ctx.lineWidth = Math.max(1, 0.35 * size);
      ctx.beginPath();
      ctx.moveTo(x, y);
      ctx.lineTo(x - 0.045 * vx, y - 0.045 * vy);
      ctx.stroke();
    } else if (shape === beatShapes.rhombus) {
      const r = size * (2.2 - 1.6 * alpha);
      ctx.lineWidth = Math.max(1, 0.2 * size * alpha);
      rhombus(ctx, x, y, r, 0.6 * r, 0);
      ctx.stroke();
    } else {
      const r = size * (0.55 + 0.45 * alpha);
      const turn = 37 * max + (max - life) * (max > 0.55 ? 7 : -7);
      rhombus(ctx, x, y, r, 0.55 * r, turn);
      ctx.fill();
      ctx.fillStyle = "#ffffff";
      ctx.globalAlpha = 0.45 * alpha;
      half(ctx, x, y, r, 0.55 * r, turn);
      ctx.fill();
    }
  }
  ctx.globalAlpha = 1;
  ctx.globalCompositeOperation = "source-over";
}

function rhombus(ctx: Ctx, x: number, y: number, rx: number, ry: number, turn: number): void {
  half(ctx, x, y, rx, ry, turn);
  ctx.lineTo(x + Math.sin(turn) * ry, y - Math.cos(turn) * ry);
  ctx.closePath();
}

/** Traces half a rhombus: from one tip over a side corner to the other tip. */
function half(ctx: Ctx, x: number, y: number, rx: number, ry: number, turn: number): void {
  const [cos, sin] = [Math.cos(turn), Math.sin(turn)];
  ctx.beginPath();
  ctx.moveTo(x + cos * rx, y + sin * rx);
  ctx.lineTo(x - sin * ry, y + cos * ry);
  ctx.lineTo(x - cos * rx, y - sin * rx);
}
