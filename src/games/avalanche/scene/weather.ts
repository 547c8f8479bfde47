import { clamp } from "../../../core/numbers";
import { hash01 } from "../../kit/numbers";
import type { Ctx } from "../../kit/paint";
import { tileSprite } from "../../kit/sprites";
import type { AvalancheState } from "../avalancheState";
import { avalancheMetresScale } from "../avalancheView";
import type { AvalancheScene } from "./avalancheScene";
import { paintAurora } from "./aurora";

/** Draws all that is far away: sky, northern lights, mountains and forest. */
export function drawDistance(ctx: Ctx, scene: AvalancheScene): void {
  const { backdrop, w, h, anchorY, shades } = scene;
  if (!backdrop) {
    ctx.fillStyle = shades.theme.sky[2][1];
    ctx.fillRect(-4, -4, w + 8, h + 8);
    return;
  }
  ctx.drawImage(backdrop.sky.image, -4, -4, w + 8, h + 8);
  if (scene.dark) {
    paintAurora(backdrop.aurora, w, h, scene.time);
    ctx.globalCompositeOperation = "lighter";
    ctx.drawImage(backdrop.aurora.picture.image, 0, 0, w, h);
    ctx.globalCompositeOperation = "source-over";
  }
  // If the window has grown since the pictures were painted, the same mountains are drawn larger.
  const k = h / backdrop.sky.h;
  const travelled = (scene.x * avalancheMetresScale(w, h)) / k;
  const width = w / k;
  const ground = anchorY / k;
  const { far, mid, forest, hazeBand } = backdrop;
  ctx.save();
  ctx.scale(k, k);
  tileSprite(ctx, far, 0.03 * travelled, ground - 0.98 * far.h - 0.05 * backdrop.sky.h, width);
  tileSprite(ctx, mid, 0.1 * travelled, ground - 0.97 * mid.h, width);
  ctx.restore();
  ctx.globalAlpha = 0.9;
  ctx.drawImage(hazeBand.image, -4, anchorY - 0.2 * h, w + 8, 0.22 * h);
  ctx.globalAlpha = 1;
  const forestY = ground - 0.97 * forest.h + 0.03 * backdrop.sky.h;
  ctx.fillStyle = shades.hillFoot;
  ctx.fillRect(-4, k * (forestY + forest.h) - 2, w + 8, h);
  ctx.save();
  ctx.scale(k, k);
  tileSprite(ctx, forest, 0.3 * travelled, forestY, width);
  ctx.restore();
}

/** Draws snow banks close to the camera, which pass faster than the road. */
export function drawNearBanks(ctx: Ctx, { backdrop, w, h, x }: AvalancheScene): void {
  if (!backdrop) return;
  const k = h / backdrop.sky.h;
  ctx.save();
  ctx.scale(k, k);
  tileSprite(ctx, backdrop.banks, (1.3 * x * avalancheMetresScale(w, h)) / k, h / k - 0.5 * backdrop.banks.h, w / k);
  ctx.restore();
}

const snowDrift = ({ w, ppm }: AvalancheScene, v: number) => -(0.02 * w + 0.12 * v * ppm);

export function drawSnowfall(ctx: Ctx, scene: AvalancheScene, { v }: AvalancheState): void {
  const { flakes, w, h, dt, danger, random, dark } = scene;
  if (flakes.list.length < flakes.cap && random() < dt * (25 + 40 * danger)) {
    const size = 0.6 + 0.9 * random();
    flakes.add({
      x: 1.3 * w * random(),
      y: -6,
      vx: snowDrift(scene, v),
      vy: h * (0.05 + 0.04 * random()),
      life: 14,
      max: 14,
      size,
      color: "",
      gravity: 0,
      drag: 0,
      shape: 0,
    });
  }
  ctx.fillStyle = dark ? "rgba(210,220,255,0.55)" : "rgba(255,255,255,0.7)";
  ctx.beginPath();
  for (const flake of flakes.list) {
    if (flake.y > h) flake.life = 0;
    ctx.rect(flake.x, flake.y, 1.4 * flake.size, 1.4 * flake.size);
  }
  ctx.fill();
}

/** Draws large soft flakes close to the camera. */
export function drawNearSnow(ctx: Ctx, scene: AvalancheScene, { v }: AvalancheState): void {
  const { dust, backdrop, w, h, u, dt, danger, random, dark } = scene;
  if (dust.list.length < dust.cap && random() < dt * (4 + 10 * danger)) {
    const size = 3 + 5 * random();
    dust.add({
      x: w * (0.3 + random()),
      y: -20,
      vx: 3 * snowDrift(scene, v) - 0.15 * w * danger,
      vy: h * (0.12 + 0.1 * random()),
      life: 6,
      max: 6,
      size,
      color: "",
      gravity: 0,
      drag: 0,
      shape: 0,
    });
  }
  if (!backdrop) return;
  ctx.globalAlpha = dark ? 0.5 : 0.75;
  for (const flake of dust.list) {
    if (flake.y > h + 20 || flake.x < -20) flake.life = 0;
    const r = (flake.size * u) / 12;
    ctx.drawImage(backdrop.dust.image, flake.x - r, flake.y - r, 2 * r, 2 * r);
  }
  ctx.globalAlpha = 1;
}

export function drawSpeedLines(ctx: Ctx, scene: AvalancheScene, { v, result }: AvalancheState): void {
  if (v <= 3.5 || result || !(scene.isLive || scene.isIntro)) return;
  const { w, h, u, ppm, time } = scene;
  const k = clamp((v - 3.5) / 8, 0, 1);
  ctx.strokeStyle = "#ffffff";
  ctx.globalAlpha = 0.1 + 0.22 * k;
  ctx.lineWidth = Math.max(1, 0.12 * u);
  ctx.lineCap = "round";
  ctx.beginPath();
  for (let i = 5 + Math.round(8 * k); i > 0; i--) {
    const length = (1.5 + 3 * hash01(2.3 * i)) * (0.6 + k) * ppm;
    const span = w + 2 * length;
    const passed = (time * (10 + 2 * v) * (0.7 + 0.6 * hash01(4.7 * i)) * ppm + 977 * i) % span;
    const x = w + length - passed;
    const y = (0.14 + 0.6 * hash01(8.9 * i)) * h;
    ctx.moveTo(x, y);
    ctx.lineTo(x - length, y);
  }
  ctx.stroke();
  ctx.globalAlpha = 1;
}
