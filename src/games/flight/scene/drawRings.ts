import { clamp } from "../../../core/numbers";
import type { Ctx } from "../../kit/paint";
import { hudPalette } from "../../kit/palette";
import type { Sprite } from "../../kit/sprites";
import { flightGold } from "../art/flightPalettes";
import { ringAspect, ringSprites, type RingSprites } from "../art/ringArt";
import { propeller } from "../art/gliderShape";
import { ringStates, type FlightRing, type FlightState } from "../flightState";
import type { FlightWay } from "../way";
import { screenX, screenY, type FlightScene } from "./flightScene";

const up = hudPalette.orangeHi;
const down = "#8fd0ff";
export const guideColours = { up, down } as const;

const tenth = (value: number) => Math.round(10 * value) / 10;

/** Pictures of the rings, which all have the same size in a game. */
export const ringPictures = ({ layout: { ppu } }: FlightScene, { p }: FlightState, dpr: number): RingSprites =>
  ringSprites(Math.max(1, tenth(p.ringR * ppu)), tenth(Math.max(3, 1.8 * ppu)), dpr);

function drawCentred(ctx: Ctx, sprite: Sprite | null, x: number, y: number, wide = 1, tall = 1): void {
  if (sprite)
    ctx.drawImage(sprite.image, x - (sprite.w * wide) / 2, y - (sprite.h * tall) / 2, sprite.w * wide, sprite.h * tall);
}

const isSeen = (x: number, { layout: { w } }: FlightScene) => x > -80 && x < w + 80;

/** The far half of each ring, behind the glider. */
export function drawRingBacks(
  ctx: Ctx,
  scene: FlightScene,
  { rings }: FlightState,
  next: FlightRing | null,
  sprites: RingSprites,
): void {
  for (const ring of rings) {
    const x = screenX(scene, ring.x);
    if (ring.state === ringStates.hit || !isSeen(x, scene)) continue;
    const y = screenY(scene, ring.y);
    if (ring.state === ringStates.missed) {
      drawOutline(ctx, scene, ring, x, y, -Math.PI / 2);
      continue;
    }
    ctx.globalCompositeOperation = "lighter";
    ctx.globalAlpha = scene.courseAlpha * (ring === next ? 0.8 + 0.2 * Math.sin(6 * scene.time) : 0.4);
    drawCentred(ctx, sprites.glow, x, y);
    ctx.globalCompositeOperation = "source-over";
    ctx.globalAlpha = scene.courseAlpha;
    drawCentred(ctx, sprites.back, x, y);
  }
  ctx.globalAlpha = 1;
}

/** Draws the near half of each ring in front of the glider, which thus flies through the ring. */
export function drawRingFronts(ctx: Ctx, scene: FlightScene, { rings }: FlightState, sprites: RingSprites): void {
  for (const ring of rings) {
    const x = screenX(scene, ring.x);
    if (ring.state === ringStates.hit || !isSeen(x, scene)) continue;
    const y = screenY(scene, ring.y);
    if (ring.state === ringStates.missed) {
      drawOutline(ctx, scene, ring, x, y, Math.PI / 2);
      continue;
    }
    ctx.globalAlpha = scene.courseAlpha;
    drawCentred(ctx, sprites.front, x, y);
    drawRunningLights(ctx, scene, ring, x, y);
  }
}

function drawOutline(
  ctx: Ctx,
  { layout: { ppu } }: FlightScene,
  { r }: FlightRing,
  x: number,
  y: number,
  from: number,
): void {
  ctx.strokeStyle = "rgba(214,218,228,0.3)";
  ctx.lineWidth = Math.max(1, 0.5 * ppu);
  ctx.beginPath();
  ctx.ellipse(x, y, r * ppu * ringAspect, r * ppu, 0, from, from + Math.PI);
  ctx.stroke();
}

function drawRunningLights(
  ctx: Ctx,
  { layout: { ppu }, time, courseAlpha }: FlightScene,
  { r, series }: FlightRing,
  x: number,
  y: number,
): void {
  const size = Math.max(2, 0.9 * ppu);
  ctx.fillStyle = series ? flightGold : "#d7fff6";
  ctx.globalAlpha = courseAlpha * (series ? 0.55 + 0.4 * Math.sin(9 * time) : 0.45 + 0.45 * Math.sin(7 * time));
  ctx.beginPath();
  for (let k = 0; k < 4; k++) {
    const angle = Math.PI / 2 + ((k + ((1.2 * time) % 1)) / 4) * Math.PI;
    traceDiamond(ctx, x + Math.cos(angle) * r * ppu * ringAspect, y + Math.sin(angle) * r * ppu, size);
  }
  ctx.fill();
  ctx.globalAlpha = 1;
}

export function traceDiamond(ctx: Ctx, x: number, y: number, size: number): void {
  ctx.moveTo(x, y - size);
  ctx.lineTo(x + size, y);
  ctx.lineTo(x, y + size);
  ctx.lineTo(x - size, y);
  ctx.closePath();
}

const solid: number[] = [];
const dashes = [0, 0];

/**
 * Draws the line to fly: from the propeller past the storm that lies in between, and only then to the ring's height.
 */
export function drawGuideLine(ctx: Ctx, scene: FlightScene, { ring, storm, y: altitude }: FlightWay): void {
  if (!ring) return;
  const {
    layout: { u, ppu, ppx },
    gliderX,
    size,
    time,
  } = scene;
  const from = gliderX + propeller.hub[0] * size;
  const to = screenX(scene, ring.x) - ring.r * ppu * ringAspect;
  if (to <= from) return;
  const y = screenY(scene, ring.y);
  dashes[0] = 0.7 * u;
  dashes[1] = 0.55 * u;
  ctx.setLineDash(dashes);
  ctx.lineDashOffset = -3 * u * time;
  ctx.strokeStyle = storm ? "rgba(210,255,247,0.95)" : "rgba(210,255,247,0.55)";
  ctx.lineWidth = Math.max(1.5, (storm ? 0.22 : 0.13) * u);
  ctx.lineCap = "butt";
  ctx.beginPath();
  if (storm) {
    const passY = screenY(scene, altitude);
    const past = clamp(screenX(scene, storm.x) + 0.7 * storm.r * ppx, from, to);
    const middle = (past + to) / 2;
    ctx.moveTo(from, passY);
    ctx.lineTo(past, passY);
    ctx.bezierCurveTo(middle, passY, middle, y, to, y);
  } else {
    ctx.moveTo(from, y);
    ctx.lineTo(to, y);
  }
  ctx.stroke();
  ctx.setLineDash(solid);
}

/** Draws arrows ahead of the glider that tell whether to climb or to sink. */
export function drawChevrons(
  ctx: Ctx,
  scene: FlightScene,
  { ring, storm, side: outOfStorm, y: altitude }: FlightWay,
): void {
  const away = altitude - scene.alt;
  if (!ring || (storm ? away * outOfStorm <= 1 : Math.abs(away) <= 0.55 * ring.r)) return;
  const {
    layout: { u },
    size,
    gliderX,
    gliderY,
    time,
  } = scene;
  const side = Math.sign(away);
  const wide = Math.max(0.8 * u, 0.75 * size) * (storm ? 1.4 : 1);
  const y = gliderY - side * (1.6 * size + 0.25 * wide * Math.sin(7 * time));
  ctx.lineCap = ctx.lineJoin = "round";
  for (let k = 0; k < 2; k++) {
    const top = y - side * 0.7 * wide * k;
    ctx.globalAlpha = k === 0 ? 1 : 0.55;
    traceChevron(ctx, gliderX + 5.6 * size, top, wide, side);
    ctx.strokeStyle = "rgba(10,14,24,0.5)";
    ctx.lineWidth = 0.62 * wide;
    ctx.stroke();
    ctx.strokeStyle = side > 0 ? up : down;
    ctx.lineWidth = 0.36 * wide;
    ctx.stroke();
  }
  ctx.globalAlpha = 1;
}

function traceChevron(ctx: Ctx, x: number, y: number, wide: number, side: number): void {
  ctx.beginPath();
  ctx.moveTo(x - wide, y + side * 0.6 * wide);
  ctx.lineTo(x, y - side * 0.2 * wide);
  ctx.lineTo(x + wide, y + side * 0.6 * wide);
}

/** Rings that were flown through burst outwards. */
export function drawFlashes(ctx: Ctx, scene: FlightScene, { p }: FlightState, sprites: RingSprites): void {
  for (const { x, y, age, great } of scene.flashes) {
    const atX = screenX(scene, x);
    const atY = screenY(scene, y);
    const share = age / 0.6;
    if (share < 1) {
      const sprite = great ? sprites.gold : sprites.coral;
      ctx.globalAlpha = 1 - share;
      drawCentred(ctx, sprite, atX, atY, 1 + 0.8 * share, 1 + 0.6 * share);
      // Only part of the flash is added as light: in front of a bright sky, all of it would look white.
      ctx.globalCompositeOperation = "lighter";
      ctx.globalAlpha *= scene.dark ? 0.7 : 0.3;
      drawCentred(ctx, sprite, atX, atY, 1 + 0.8 * share, 1 + 0.6 * share);
      ctx.globalCompositeOperation = "source-over";
    }
    if (great) drawShock(ctx, atX, atY, p.ringR * scene.layout.ppu, clamp(age / 0.8, 0, 1), scene.layout.u);
  }
  ctx.globalAlpha = 1;
}

function drawShock(ctx: Ctx, x: number, y: number, r: number, share: number, u: number): void {
  const grown = 1 + 1.6 * share;
  ctx.globalAlpha = 0.8 * (1 - share);
  ctx.strokeStyle = "#fff0cf";
  ctx.lineWidth = 0.35 * u * (1 - 0.7 * share);
  ctx.beginPath();
  ctx.ellipse(x, y, r * grown * ringAspect, r * grown, 0, 0, 2 * Math.PI);
  ctx.stroke();
}
