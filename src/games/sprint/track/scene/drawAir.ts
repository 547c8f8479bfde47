import { clamp } from "../../../../core/numbers";
import { hash01 } from "../../../kit/numbers";
import type { Ctx } from "../../../kit/paint";
import type { SprintState } from "../../sprintState";
import { projectPoint, shown } from "../camera";
import { slingLeft, type SprintScene } from "./sprintScene";

/** Dashes of the line that is being drawn. One array will do, because canvases copy it. */
const dash = [0.5, 0.35];
const points = 10;

/** For the lines that are being drawn: how much of this slipstream reaches the rider, and the opacity. */
const air = { strength: 0.5, alpha: 0.5 };

/** How far beside a rider the air passes, `a` metres ahead of them. */
const asideAt = (a: number): number =>
  a > 0.35 ? 0.2 + 0.34 * (1 - a) : a >= -0.5 ? 0.42 : 0.14 + 0.28 * Math.exp((a + 0.5) / 1.1);

/** Draws the air around a fast racer; `strength` is how much of this slipstream reaches the rider, 0 to 1. */
export function drawAirflow(ctx: Ctx, scene: SprintScene, { racers }: SprintState, id: number, strength: number): void {
  const { camera, at, time } = scene;
  const { v } = racers[id];
  const aheadM = at[id] - camera.x;
  const alpha =
    clamp((aheadM - 2.5) / 3, 0, 1) *
    clamp((60 - aheadM) / 30, 0, 1) *
    (0.22 + 0.6 * strength) *
    clamp((v - 4) / 4, 0, 1);
  if (alpha < 0.02 || !projectPoint(camera, at[id], 0, 0)) return;
  const { k } = shown;
  ctx.strokeStyle = strength > 0.05 ? "rgb(120,240,225)" : "#ffffff";
  ctx.lineWidth = Math.max(1, (0.018 + 0.014 * strength) * k);
  ctx.lineCap = "butt";
  dash[0] = 0.5 * k;
  dash[1] = 0.35 * k;
  ctx.setLineDash(dash);
  ctx.lineDashOffset = -((time * (3 + 0.25 * v)) % 0.85) * k;
  air.strength = strength;
  air.alpha = alpha;
  strokeAir(ctx, scene, id, true);
  air.alpha = (0.4 + 0.4 * strength) * alpha;
  strokeAir(ctx, scene, id, false);
  dash.length = 0;
  ctx.setLineDash(dash);
  ctx.globalAlpha = 1;
}

/** Draws the air beside a racer, or its tail behind them. */
function strokeAir(ctx: Ctx, { camera, at, aside }: SprintScene, id: number, isFront: boolean): void {
  const { strength } = air;
  ctx.globalAlpha = air.alpha;
  ctx.beginPath();
  for (let line = 0; line < 4; line++) {
    const side = line < 2 ? -1 : 1;
    const isUpper = line % 2 === 1;
    let isDrawing = false;
    for (let j = 0; j <= points; j++) {
      const a = 1 - (j / points) * (4.5 + 3 * strength);
      const next = 1 - ((j + 1) / points) * (4.5 + 3 * strength);
      if (isFront ? a < -0.5 : next >= -0.5) continue;
      // Two in a row are one body for the air: it closes behind the second.
      if (strength > 0 && at[id] + a < at[0] - 0.9) break;
      const asideM = side * Math.max(asideAt(a), strength > 0 ? 0.42 : 0);
      const lowers = 1 - clamp(0.06 * (-0.5 - a), 0, 0.25);
      if (!projectPoint(camera, at[id] + a, aside[id] + asideM * (isUpper ? 1.1 : 1), (isUpper ? 1.2 : 0.7) * lowers))
        break;
      if (isDrawing) ctx.lineTo(shown.x, shown.y);
      else ctx.moveTo(shown.x, shown.y);
      isDrawing = true;
    }
  }
  ctx.stroke();
}

const [streaks, brightnesses] = [22, 8];
interface Streak {
  cos: number;
  sin: number;
  perS: number;
  from: number;
  width: number;
}

/** Streaks in all directions but down the middle, where they would cover the road and the riders. */
const speedStreaks: readonly Streak[] = Array.from({ length: streaks }, (_, i): Streak => {
  const angle = (2 * Math.PI * i) / streaks + 0.2 * hash01(3.1 * i + 1);
  return {
    cos: Math.cos(angle),
    sin: Math.sin(angle),
    perS: 2.4 + 1.5 * hash01(5.3 * i + 2),
    from: hash01(7.9 * i + 3),
    width: 1 + 2 * hash01(2.3 * i + 4),
  };
}).filter(({ cos, sin }) => !(sin > 0.25 && Math.abs(cos) < 0.6));

/** Draws streaks of the world rushing by: the faster the rider, the more. */
export function drawSpeedLines(ctx: Ctx, { w, h, camera, time, calm }: SprintScene, state: SprintState): void {
  const isBoosting = state.boostT > 0;
  const rush =
    clamp((state.racers[0].v - 11) / 7, 0, 1) * 0.8 + (isBoosting || slingLeft(state) * 2.5 > 0.5 ? 0.35 : 0);
  const intensity = rush * (calm ? 0.35 : 1);
  if (intensity < 0.01) return;
  const reach = 0.6 * Math.hypot(w, h);
  const length = 0.12 * reach * intensity;
  ctx.fillStyle = isBoosting ? "rgba(255,195,107,0.5)" : "rgba(244,245,247,0.28)";
  for (let brightness = 1; brightness <= brightnesses; brightness++) {
    let isEmpty = true;
    for (const { cos, sin, perS, from, width } of speedStreaks) {
      const cycle = (time * perS + from) % 1;
      if (Math.min(brightnesses, Math.round(intensity * (1 - cycle) * 0.9 * brightnesses)) !== brightness) continue;
      if (isEmpty) ctx.beginPath();
      isEmpty = false;
      const near = reach * (0.55 + 0.5 * cycle);
      const x = camera.cx + cos * near;
      const y = camera.hy + 0.7 * sin * near;
      const endX = x + cos * length;
      const endY = y + 0.7 * sin * length;
      // Each streak begins as a point and widens outwards.
      ctx.moveTo(x, y);
      ctx.lineTo(endX - sin * width, endY + cos * width);
      ctx.lineTo(endX + sin * width, endY - cos * width);
    }
    if (isEmpty) continue;
    ctx.globalAlpha = brightness / brightnesses;
    ctx.fill();
  }
  ctx.globalAlpha = 1;
}
