import { clamp } from "../../../core/numbers";
import { hash01 } from "../../kit/numbers";
import { rockSize } from "../art/rock";
import { beatDepthScale, depthY } from "../beatLayout";
import type { BeatScene } from "../beatScene";
import type { BeatState } from "../beatState";

const farthest = 4.2;

/** Draws rocks beside the road, which come closer as fast as the notes. */
export function drawRocks(ctx: CanvasRenderingContext2D, { layout, art, t, fever }: BeatScene, { p }: BeatState): void {
  if (!art) return;
  const { rocks } = fever > 0.5 ? art.feverWorld : art.world;
  const everyS = 120 / p.bpm;
  for (let k = Math.ceil((t + farthest * p.travel) / everyS); k >= Math.floor(t / everyS) - 1; k--) {
    const z = ((k + 0.8 * hash01(2.3 * k)) * everyS - t) / p.travel;
    if (z < -0.22 || z > farthest) continue;
    const scale = layout.half * beatDepthScale(z);
    const unit = (scale * (0.1 + 0.22 * hash01(4.7 * k))) / rockSize.r;
    const x = layout.cx + (k % 2 === 0 ? 1 : -1) * (1.75 + 3.4 * hash01(7.9 * k)) * scale;
    const rock = rocks[((k % rocks.length) + rocks.length) % rocks.length];
    ctx.globalAlpha = clamp((farthest - z) / 1.2, 0, 1);
    ctx.drawImage(
      rock.image,
      x - rockSize.x * unit,
      depthY(layout, z) - rockSize.y * unit,
      rockSize.w * unit,
      rockSize.h * unit,
    );
  }
  ctx.globalAlpha = 1;
}
