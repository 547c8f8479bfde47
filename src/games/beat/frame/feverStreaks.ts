import { hash01 } from "../../kit/numbers";
import { feverRainbow } from "../art/beatThemes";
import type { BeatScene } from "../beatScene";

/** Out of the point where the road vanishes, past your ears. */
export function drawFeverStreaks(ctx: CanvasRenderingContext2D, { layout: { w, h, cx, hy, u }, calm, time }: BeatScene): void {
  const reach = 0.7 * Math.hypot(w, h);
  ctx.globalCompositeOperation = "lighter";
  ctx.lineCap = "round";
  for (let j = calm ? 7 : 13; j >= 0; j--) {
    const angle = 2 * Math.PI * hash01(3.17 * j);
    const p = (time * (0.7 + 0.6 * hash01(5.3 * j)) + hash01(1.9 * j)) % 1;
    const from = p * p * reach;
    const to = from + reach * (0.04 + 0.12 * p);
    const [dx, dy] = [Math.cos(angle), 0.75 * Math.sin(angle)];
    ctx.globalAlpha = Math.min(1, (1 - p) * p * 2.2);
    ctx.strokeStyle = feverRainbow[j % feverRainbow.length];
    ctx.lineWidth = Math.max(1, 0.12 * u * (0.5 + p));
    ctx.beginPath();
    ctx.moveTo(cx + dx * from, hy + dy * from);
    ctx.lineTo(cx + dx * to, hy + dy * to);
    ctx.stroke();
  }
  ctx.globalAlpha = 1;
  ctx.globalCompositeOperation = "source-over";
}
