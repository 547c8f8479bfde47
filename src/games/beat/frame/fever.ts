import { hash01 } from "../../kit/numbers";
import type { Ctx } from "../../kit/paint";
import { beatColours, feverRainbow } from "../art/beatThemes";
import { beatConstants } from "../beatLevels";
import { beatDepthScale, depthY } from "../beatLayout";
import type { BeatScene } from "../beatScene";
import type { BeatState } from "../beatState";

const flameColours = [beatColours.orange, beatColours.gold, beatColours.coral];

/** Draws flames along the road's edges during the fever and after the end of the song. They go out slowly. */
export function drawFlames(
  ctx: Ctx,
  { layout, art, t, time, fever: ofFever, over, pulse, calm }: BeatScene,
  { p }: BeatState,
): void {
  const fever = Math.max(ofFever, over);
  if (!art || fever < 0.02) return;
  const { cx, half } = layout;
  const halfBeatS = 30 / p.bpm;
  const first = Math.floor((t - beatConstants.firstNoteS) / halfBeatS);
  ctx.globalCompositeOperation = "lighter";
  for (let k = first + 16; k >= first; k--) {
    const z = (beatConstants.firstNoteS + k * halfBeatS - t) / p.travel;
    if (z < -0.2 || z > 2.5) continue;
    const scale = half * beatDepthScale(z);
    const y = depthY(layout, z);
    for (let side = -1; side <= 1; side += 2) {
      const colour = flameColours[(((k + side) % 3) + 3) % 3];
      const flicker = calm ? 0.5 : 0.5 + 0.5 * Math.sin(time * (9 + 6 * hash01(1.7 * k + side)) + 5 * k);
      const x = cx + 1.04 * side * scale;
      const height = scale * (0.42 + 0.26 * flicker + 0.2 * pulse) * fever;
      const flame = art.beams.get(colour)!.image;
      ctx.globalAlpha = fever * (0.5 + 0.3 * flicker);
      ctx.drawImage(flame, x - 0.13 * scale, y - height, 0.26 * scale, height);
      ctx.drawImage(flame, x - 0.06 * scale, y - 0.6 * height, 0.12 * scale, 0.6 * height);
      ctx.drawImage(art.glows.get(colour)!.image, x - 0.2 * scale, y - 0.12 * scale, 0.4 * scale, 0.2 * scale);
    }
  }
  ctx.globalAlpha = 1;
  ctx.globalCompositeOperation = "source-over";
}

/** Draws streaks of light that fly from the vanishing point of the road past the viewer. */
export function drawFeverStreaks(ctx: Ctx, { layout: { w, h, cx, hy, u }, calm, time }: BeatScene): void {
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
