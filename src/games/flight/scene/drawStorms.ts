import { clamp } from "../../../core/numbers";
import { hash01 } from "../../kit/numbers";
import type { Ctx } from "../../kit/paint";
import type { Sprite } from "../../kit/sprites";
import { flightBackdrop } from "../art/flightBackdrop";
import { dangerColour, flightGold } from "../art/flightPalettes";
import { boltPath } from "../art/shapes";
import type { FlightState, FlightStorm } from "../flightState";
import { screenX, screenY, shownY, type FlightScene } from "./flightScene";

export function drawStorms(ctx: Ctx, scene: FlightScene, { storms }: FlightState): void {
  const {
    layout: { w, ppx },
  } = scene;
  for (let i = 0; i < storms.length; i++) {
    const storm = storms[i];
    const x = screenX(scene, storm.x);
    const beyond = 1.6 * storm.r * ppx;
    if (scene.courseAlpha > 0 && x > -beyond && x < w + beyond)
      drawStorm(ctx, scene, storm, i, x, screenY(scene, storm.y));
  }
  ctx.globalAlpha = 1;
}

function drawStorm(
  ctx: Ctx,
  scene: FlightScene,
  { r, hit, x: seed }: FlightStorm,
  i: number,
  x: number,
  y: number,
): void {
  const {
    layout: { ppu, ppx },
    time,
    calm,
    courseAlpha,
  } = scene;
  const tall = (r + 1.5) * ppu;
  const wide = (r + 1.5) * ppx;
  const slot = Math.floor(7 * time);
  const flashes = !hit && hash01(slot + 13.7 * seed) > 0.8;
  const alpha = courseAlpha * (hit ? 0.3 : 1);
  drawRain(ctx, scene, x, y, wide, tall, seed, alpha);
  if (flashes && !calm) drawLightning(ctx, x, y, wide, tall, seed, slot);
  const pictures = flightBackdrop.current;
  if (!pictures) {
    ctx.globalAlpha = alpha;
    ctx.fillStyle = "#433b5c";
    ctx.beginPath();
    ctx.ellipse(x, y, wide, tall, 0, 0, 2 * Math.PI);
    ctx.fill();
    return;
  }
  const top = y - 1.2 * tall + 0.03 * tall * Math.sin(0.9 * time + i);
  if (!hit) drawRim(ctx, pictures.stormRim, scene, x, top, wide, tall, alpha);
  ctx.globalAlpha = alpha;
  ctx.drawImage(pictures.storm.image, x - 1.3 * wide, top, 2.6 * wide, 2.3 * tall);
  if (hit) return;
  ctx.globalCompositeOperation = "lighter";
  ctx.globalAlpha = courseAlpha * (flashes ? (calm ? 0.35 : 0.85) : 0.28 + 0.1 * Math.sin(3.1 * time + 2 * i));
  ctx.drawImage(pictures.stormGlow.image, x - 1.3 * wide, top, 2.6 * wide, 2.3 * tall);
  ctx.globalCompositeOperation = "source-over";
}

/** The nearer the storm, the broader and brighter its rim. */
function drawRim(
  ctx: Ctx,
  { image }: Sprite,
  { column, layout: { ppx }, time, calm }: FlightScene,
  x: number,
  top: number,
  wide: number,
  tall: number,
  alpha: number,
): void {
  const near = clamp(1.1 - (x - column) / (90 * ppx), 0.45, 1);
  const grown = 1 + 0.1 * near;
  ctx.globalAlpha = alpha * near * (calm ? 0.9 : 0.85 + 0.15 * Math.sin(9 * time));
  ctx.drawImage(image, x - 1.3 * wide * grown, top + 1.2 * tall * (1 - grown), 2.6 * wide * grown, 2.3 * tall * grown);
}

function drawRain(
  ctx: Ctx,
  { layout: { ppu }, time }: FlightScene,
  x: number,
  y: number,
  wide: number,
  tall: number,
  seed: number,
  alpha: number,
): void {
  ctx.globalAlpha = 0.35 * alpha;
  ctx.strokeStyle = "#b4c6e2";
  ctx.lineWidth = Math.max(1, 0.18 * ppu);
  ctx.lineCap = "round";
  ctx.beginPath();
  for (let k = 0; k < 12; k++) {
    const fallen = (2.6 * tall * time + tall * hash01(3 * k + seed)) % (0.9 * tall);
    const fromX = x - 0.8 * wide + 1.6 * wide * hash01(k + seed) - 0.2 * fallen;
    const fromY = y + 0.7 * tall + fallen;
    ctx.moveTo(fromX, fromY);
    ctx.lineTo(fromX - 0.08 * wide, fromY + 0.28 * tall);
  }
  ctx.stroke();
}

function drawLightning(ctx: Ctx, x: number, y: number, wide: number, tall: number, seed: number, slot: number): void {
  ctx.globalAlpha = 1;
  ctx.lineJoin = "miter";
  ctx.lineCap = "butt";
  ctx.beginPath();
  let atX = x + 0.8 * wide * (hash01(seed + slot) - 0.5);
  for (let k = 0; k < 6; k++) {
    ctx.lineTo(atX, y + 0.5 * tall + 0.28 * tall * k);
    atX += 0.6 * wide * (hash01(3.3 * k + slot) - 0.5);
  }
  for (const [colour, width] of bolts) {
    ctx.strokeStyle = colour;
    ctx.lineWidth = width * tall;
    ctx.stroke();
  }
}

const bolts = [
  ["rgba(139,108,255,0.3)", 0.22],
  [flightGold, 0.07],
  ["#ffffff", 0.025],
] as const;

/** A tag at the right edge for storms that aren't on the screen yet. */
export function drawStormWarnings(ctx: Ctx, scene: FlightScene, { storms, speed }: FlightState): void {
  const {
    layout: { w, hu: a, ppx, bandTop, bandBottom },
    time,
  } = scene;
  for (const storm of storms) {
    const seconds = (storm.x - scene.x) / Math.max(1, speed);
    if (storm.hit || seconds <= 0 || seconds >= 7 || screenX(scene, storm.x) - storm.r * ppx <= w) continue;
    const y = clamp(shownY(scene, storm.y), bandTop + a, bandBottom - a);
    const left = w - 3.9 * a;
    const right = w - 0.5 * a;
    const half = 1.35 * a;
    ctx.globalAlpha = clamp((7 - seconds) / 2, 0.3, 1);
    ctx.lineJoin = "round";
    ctx.beginPath();
    ctx.moveTo(left, y - half);
    ctx.lineTo(right - 0.9 * a, y - half);
    ctx.lineTo(right, y);
    ctx.lineTo(right - 0.9 * a, y + half);
    ctx.lineTo(left, y + half);
    ctx.closePath();
    ctx.fillStyle = "#1e1636";
    ctx.fill();
    ctx.globalAlpha *= 0.6 + 0.4 * Math.sin(8 * time);
    ctx.strokeStyle = dangerColour;
    ctx.lineWidth = 0.2 * a;
    ctx.stroke();
    ctx.globalAlpha = clamp((7 - seconds) / 2, 0.3, 1);
    boltPath(ctx, left + 1.35 * a, y, 0.95 * a);
    ctx.fillStyle = dangerColour;
    ctx.fill();
  }
  ctx.globalAlpha = 1;
}
