import { clamp, fract } from "../../../core/numbers";
import { hash01 } from "../../kit/numbers";
import type { Ctx } from "../../kit/paint";
import { drawSprite, tileSprite, type Sprite } from "../../kit/sprites";
import { flightBackdrop, type FlightPictures } from "../art/flightBackdrop";
import { flightPalette } from "../art/flightPalettes";
import type { FlightState } from "../flightState";
import { drawFarBirds } from "./birds";
import type { FlightScene } from "./flightScene";

const duskColour = "#38285c";

export function drawSky(ctx: Ctx, { layout: { w, h, groundY }, dark, time }: FlightScene): void {
  const pictures = flightBackdrop.current;
  const palette = flightPalette(dark);
  if (pictures) {
    drawSprite(ctx, pictures.sky, 0, 0, w, h);
    ctx.globalCompositeOperation = "lighter";
    ctx.globalAlpha = 0.72 + 0.28 * Math.sin(0.45 * time);
    drawSprite(ctx, pictures.beams, -0.03 * w + 0.025 * w * Math.sin(0.12 * time), 0, 1.06 * w, h);
    ctx.globalCompositeOperation = "source-over";
    ctx.globalAlpha = 1;
  } else {
    ctx.fillStyle = palette.sky[2][1];
    ctx.fillRect(0, 0, w, groundY);
  }
  ctx.fillStyle = palette.ground.shade;
  ctx.fillRect(0, groundY, w, h - groundY);
}

/** Draws the landscape back to front. The nearer a layer, the faster it passes. */
export function drawLand(ctx: Ctx, scene: FlightScene, state: FlightState): void {
  const pictures = flightBackdrop.current;
  if (pictures) drawLayers(ctx, scene, pictures);
  if (scene.dark) return;
  // Morning comes during the first part of the flight.
  const dusk = 0.3 * (1 - clamp(state.t / (0.6 * state.p.duration), 0, 1));
  if (dusk > 0) {
    ctx.globalAlpha = dusk;
    ctx.fillStyle = duskColour;
    ctx.fillRect(-0.1 * scene.layout.w, -0.1 * scene.layout.h, 1.2 * scene.layout.w, 1.2 * scene.layout.h);
    ctx.globalAlpha = 1;
  }
}

function drawLayers(ctx: Ctx, scene: FlightScene, pictures: FlightPictures): void {
  const {
    layout: { w, u, groundY, bandTop, ppu },
    follow: f,
    time,
    x,
  } = scene;
  const scroll = x * ppu;
  // The view may have changed its size since the pictures were painted.
  const k = groundY / pictures.groundY;
  const band = groundY - bandTop;
  const { clouds, far, mid, hills, cloudSea, forest, ground } = pictures;
  for (let i = 0; i < 3; i++) {
    const at = hash01(4.1 * i + 1) - (0.02 * scroll + 3 * time) / (w + 2 * clouds[i].w);
    drawCloud(ctx, clouds[i], at, w + 2 * clouds[i].w, bandTop + band * (0.02 + 0.12 * i) + 0.15 * f, 0.8, 0.5, 0.5);
  }
  tileSprite(ctx, far, 0.04 * scroll, groundY - 0.97 * far.h * k + 0.25 * f, w, k);
  drawFarBirds(ctx, scene);
  tileSprite(ctx, mid, 0.1 * scroll, groundY - 0.96 * mid.h * k + 0.35 * f, w, k);
  for (let i = 0; i < 4; i++) {
    const cloud = clouds[(i + 1) % 4];
    const at = hash01(7.3 * i) - (0.14 * scroll + 7 * time) / (w + 2.5 * cloud.w);
    const scale = 0.7 + 0.5 * hash01(9.9 * i);
    drawCloud(
      ctx,
      cloud,
      at,
      w + 2.5 * cloud.w,
      bandTop + band * (0.1 + 0.4 * hash01(2.3 * i)) + 0.4 * f,
      scale,
      scale,
      0.8,
    );
  }
  tileSprite(ctx, hills, 0.22 * scroll, groundY - 0.92 * hills.h * k + 0.5 * f, w, k);
  ctx.globalAlpha = 0.95;
  tileMist(
    ctx,
    scene,
    cloudSea,
    0.32 * scroll + 0.6 * u * time,
    groundY - ((hills.h + cloudSea.h) / 2) * k + 0.6 * f,
    k,
  );
  ctx.globalAlpha = 1;
  tileSprite(ctx, forest, 0.5 * scroll, groundY - 0.86 * forest.h * k + 0.75 * f, w, k);
  tileSprite(ctx, ground, scroll, groundY - 2 + f, w, k);
}

/** Repeats a translucent picture side by side. The copies must meet on whole pixels, or a line shows between them. */
function tileMist(
  ctx: Ctx,
  { layout: { w }, dpr }: FlightScene,
  { image, w: spriteW, h }: Sprite,
  offset: number,
  y: number,
  scale: number,
): void {
  const each = Math.round(spriteW * scale * dpr) / dpr;
  for (let x = -Math.round(fract(offset / each) * each * dpr) / dpr; x < w; x += each)
    ctx.drawImage(image, x, y, each, h * scale);
}

/** Draws a drifting cloud. `at` is its place as a share of `period`, the distance after which it comes round again. */
function drawCloud(
  ctx: Ctx,
  cloud: Sprite,
  at: number,
  period: number,
  y: number,
  wide: number,
  tall: number,
  alpha: number,
): void {
  ctx.globalAlpha = alpha;
  drawSprite(ctx, cloud, fract(at) * period - cloud.w * Math.max(1, wide), y, cloud.w * wide, cloud.h * tall);
  ctx.globalAlpha = 1;
}

/** Draws two clouds that now and then pass in front of the glider. */
export function drawNearClouds(ctx: Ctx, { layout: { w, bandTop, groundY, ppu }, time, x }: FlightScene): void {
  const pictures = flightBackdrop.current;
  if (!pictures) return;
  for (let i = 0; i < 2; i++) {
    const cloud = pictures.clouds[2 * i + 1];
    const period = w + 6 * cloud.w;
    drawCloud(
      ctx,
      cloud,
      0.2 + 0.55 * i - (1.15 * x * ppu + 12 * time) / period,
      period,
      bandTop + (groundY - bandTop) * (0.04 + 0.7 * i),
      1.5,
      1.3,
      0.28,
    );
  }
}

export function drawFront(ctx: Ctx, scene: FlightScene): void {
  const pictures = flightBackdrop.current;
  if (!pictures) return;
  const {
    layout: { w, h, groundY, ppu },
    x,
    follow,
  } = scene;
  const k = groundY / pictures.groundY;
  tileSprite(ctx, pictures.rocks, 1.35 * x * ppu, h - 0.62 * pictures.rocks.h * k + 1.2 * follow, w, k);
}

export function drawLens(ctx: Ctx, { layout: { w, h }, redS, whiteS }: FlightScene): void {
  const pictures = flightBackdrop.current;
  if (pictures) drawSprite(ctx, pictures.vignette, 0, 0, w, h);
  if (redS > 0) wash(ctx, w, h, "#ff2a2a", 0.5 * redS);
  if (whiteS > 0) wash(ctx, w, h, "#fff4dc", 1.2 * whiteS);
}

function wash(ctx: Ctx, w: number, h: number, colour: string, alpha: number): void {
  ctx.globalAlpha = Math.min(1, alpha);
  ctx.fillStyle = colour;
  ctx.fillRect(0, 0, w, h);
  ctx.globalAlpha = 1;
}
