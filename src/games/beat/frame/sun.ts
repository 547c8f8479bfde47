import { clamp } from "../../../core/numbers";
import type { Ctx } from "../../kit/paint";
import { beatColours, feverRainbow } from "../art/beatThemes";
import { beatConstants } from "../beatLevels";
import type { BeatScene } from "../beatScene";
import type { BeatState } from "../beatState";
import { drawGlow } from "./light";

/** Draws the glow of the sun, which pulses with the music, more strongly the longer the combo. */
export function drawSunGlow(ctx: Ctx, scene: BeatScene, { feverT, t, p }: BeatState): void {
  const {
    layout: { w, hy, sun },
    energy,
    pulse,
    calm,
    theme,
    time,
    accent,
  } = scene;
  const inFever = feverT > 0;
  ctx.globalCompositeOperation = "lighter";
  drawRays(ctx, scene, inFever);
  const reach = sun.r * (2.2 + 0.6 * energy + (calm ? 0 : 0.15 * pulse));
  drawGlow(
    ctx,
    scene,
    inFever ? beatColours.gold : theme.halo,
    sun.x,
    sun.y,
    reach,
    reach,
    (0.16 + 0.3 * energy) * (0.55 + 0.45 * pulse),
  );
  if (energy > 0.5 && !inFever && !calm) {
    const beat = ((t - beatConstants.firstNoteS) * p.bpm) / 60;
    const inBar = ((beat % 4) + 4) % 4;
    const strength = inBar < 1 ? Math.exp(-4 * inBar) : 0;
    if (strength > 0.02) {
      ctx.globalAlpha = strength * (energy - 0.5) * 0.22;
      ctx.fillStyle = accent;
      ctx.fillRect(0, 0, w, hy + 2);
    }
  }
  if (inFever) drawRainbowRing(ctx, sun.x, sun.y, sun.r * (1.12 + 0.05 * pulse), sun.r, calm ? 0 : 1.5 * time);
  ctx.globalAlpha = 1;
  ctx.globalCompositeOperation = "source-over";
}

function drawRays(
  ctx: Ctx,
  { layout: { w, hy, sun }, energy, stageFlash, pulse, calm, time, accent, art }: BeatScene,
  inFever: boolean,
): void {
  const strength = (0.55 * energy + 0.35 * stageFlash) * (0.65 + 0.35 * pulse) * (calm ? 0.6 : 1);
  const ray = art?.rays.get(accent);
  if (!ray || strength <= 0.04) return;
  const count = inFever ? 7 : 3 + Math.round(5 * energy);
  const length = Math.max(0.5 * w, 1.3 * hy);
  const width = length * (inFever ? 0.17 : 0.13);
  const turn = calm ? 0.3 : time * (inFever ? 0.35 : 0.12);
  ctx.globalAlpha = clamp(strength, 0, 1);
  for (let j = 0; j < count; j++) {
    const angle = turn + (2 * Math.PI * j) / count;
    if (-Math.cos(angle) > 0.2) continue;
    ctx.save();
    ctx.translate(sun.x, sun.y);
    ctx.rotate(angle);
    ctx.drawImage(ray.image, -width / 2, -length, width, length);
    ctx.restore();
  }
}

function drawRainbowRing(ctx: Ctx, x: number, y: number, r: number, sunR: number, turn: number): void {
  ctx.globalAlpha = 0.75;
  ctx.lineWidth = Math.max(2, 0.05 * sunR);
  ctx.lineCap = "butt";
  const part = (2 * Math.PI) / feverRainbow.length;
  for (let k = 0; k < feverRainbow.length; k++) {
    ctx.strokeStyle = feverRainbow[k];
    ctx.beginPath();
    ctx.arc(x, y, r, turn + k * part, turn + (k + 0.8) * part);
    ctx.stroke();
  }
}
