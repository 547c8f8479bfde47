import { clamp } from "../../../core/numbers";
import { horizontalFade, type Ctx } from "../../kit/paint";
import { hexToRgba, mixHex } from "../../kit/palette";
import { beatColours, laneColours } from "../art/beatThemes";
import { drawLaneSign, laneLooks, traceScaled } from "../art/laneSigns";
import { laneCentre, laneSkew, roadX, type BeatLayout } from "../beatLayout";
import type { BeatScene } from "../beatScene";
import type { BeatState } from "../beatState";
import { drawBeam, drawGlow } from "./light";

const litColours = laneColours.map((colour) => mixHex(colour, "#ffffff", 0.5));
const lines = new WeakMap<BeatLayout, CanvasGradient>();

function lineFade(ctx: Ctx, layout: BeatLayout): CanvasGradient {
  let fade = lines.get(layout);
  if (!fade) {
    const { off } = beatColours;
    fade = horizontalFade(ctx, layout.cx - layout.half, layout.cx + layout.half, [
      [0, hexToRgba(off, 0.08)],
      [0.5, hexToRgba(off, 0.75)],
      [1, hexToRgba(off, 0.08)],
    ]);
    lines.set(layout, fade);
  }
  return fade;
}

export function drawHitLine(ctx: Ctx, scene: BeatScene, state: BeatState): void {
  const { layout } = scene;
  ctx.fillStyle = lineFade(ctx, layout);
  ctx.fillRect(layout.cx - layout.half, layout.hitY - 1, 2 * layout.half, 2);
  for (let lane = 0; lane < laneColours.length; lane++) drawReceptor(ctx, scene, state, lane);
  ctx.globalCompositeOperation = "lighter";
  for (let lane = 0; lane < laneColours.length; lane++) drawHitBeam(ctx, scene, lane);
  drawRings(ctx, scene);
  ctx.globalCompositeOperation = "source-over";
  ctx.globalAlpha = 1;
}

function drawReceptor(ctx: Ctx, scene: BeatScene, { lanePress }: BeatState, lane: number): void {
  const pressed = Math.max(0, 1 - lanePress[lane] / 0.1);
  const { layout, laneLight, lanePerfect, noteNear } = scene;
  const { half, u, hitY } = layout;
  const light = laneLight[lane];
  const near = noteNear[lane];
  const colour = laneColours[lane];
  const x = laneCentre(lane);
  const f = 0.22 * half * (1 - 0.08 * pressed);
  const px = roadX(layout, x, 0);
  const py = hitY + 0.15 * u * pressed;
  ctx.globalCompositeOperation = "lighter";
  const reach = 2 * f * (0.8 + 0.25 * near);
  drawGlow(
    ctx,
    scene,
    colour,
    px,
    py,
    reach,
    0.5 * reach,
    clamp(0.22 + 0.35 * near + 0.5 * pressed + 0.5 * light, 0, 1),
  );
  ctx.globalCompositeOperation = "source-over";

  ctx.save();
  ctx.transform(1, 0, laneSkew(layout, x), 1, px, py);
  traceScaled(ctx, laneLooks[lane].outline, f, 0.42 * f);
  const isLit = light > 0.3 && lanePerfect[lane];
  ctx.globalAlpha = isLit ? 0.5 + 0.4 * light : pressed > 0 ? 0.55 + 0.35 * pressed : 0.78;
  ctx.fillStyle = isLit ? litColours[lane] : pressed > 0 ? colour : "#0d0a1c";
  ctx.fill();
  ctx.globalAlpha = 1;
  ctx.strokeStyle = colour;
  ctx.lineWidth = Math.max(1.5, ((2 + 1.2 * near) * u) / 14);
  ctx.stroke();
  traceScaled(ctx, laneLooks[lane].outline, 0.86 * f, 0.8 * 0.42 * f);
  ctx.globalAlpha = clamp(0.35 + 0.4 * light + 0.25 * near, 0, 1);
  ctx.lineWidth = Math.max(1, u / 14);
  ctx.stroke();
  ctx.restore();

  ctx.globalAlpha = 1;
  ctx.save();
  ctx.translate(px, py);
  drawLaneSign(ctx, lane, scene.device, Math.max(10, 0.44 * f), isLit || pressed > 0 ? "#140d26" : beatColours.off);
  ctx.restore();
}

/** Draws the beam of light that shoots up the lane after a hit: high and white if it was perfect. */
function drawHitBeam(ctx: Ctx, scene: BeatScene, lane: number): void {
  const { layout, laneLight, lanePerfect } = scene;
  const light = laneLight[lane];
  if (light <= 0) return;
  const { half, hy, hitY } = layout;
  const x = laneCentre(lane);
  const width = 0.44 * half;
  const way = hitY - hy;
  ctx.save();
  ctx.transform(1, 0, laneSkew(layout, x), 1, roadX(layout, x, 0), hitY);
  if (lanePerfect[lane]) {
    const height = way * Math.min(1, 1.6 * light);
    drawBeam(ctx, scene, laneColours[lane], 0, 0, 0.9 * width, height, 0.8 * light);
    drawBeam(ctx, scene, beatColours.off, 0, 0, 0.27 * width, 0.8 * height, 0.8 * light);
  } else drawBeam(ctx, scene, laneColours[lane], 0, 0, 0.6 * width, 0.4 * way * light, 0.45 * light);
  ctx.restore();
}

function drawRings(ctx: Ctx, { layout, rings }: BeatScene): void {
  const { half, u, hitY } = layout;
  for (const { lane, age, life, big } of rings) {
    const p = age / life;
    const r = 0.5 * half * (big ? 0.45 + 1.05 * p : 0.35 + 0.45 * p);
    ctx.globalAlpha = (1 - p) * (big ? 0.95 : 0.6);
    ctx.strokeStyle = laneColours[lane];
    ctx.lineWidth = Math.max(1, u * (big ? 0.55 : 0.3) * (1 - p));
    traceRing(ctx, roadX(layout, laneCentre(lane), 0), hitY, r);
    if (!big) continue;
    ctx.strokeStyle = "#ffffff";
    traceRing(ctx, roadX(layout, laneCentre(lane), 0), hitY, 0.7 * r);
  }
}

function traceRing(ctx: Ctx, x: number, y: number, r: number): void {
  ctx.beginPath();
  ctx.ellipse(x, y, r, 0.3 * r, 0, 0, 2 * Math.PI);
  ctx.stroke();
}
