import { lerp } from "../../../core/easing";
import type { Steps } from "../../../core/steps";
import { hash01 } from "../../kit/numbers";
import { fillFacet, fillGlow, fillPolygon, tracePolygon, verticalFade, type Ctx, type Point } from "../../kit/paint";
import { hexToRgba, mixHex } from "../../kit/palette";
import { drawVignette } from "../../kit/panels";
import type { BeatLayout } from "../beatLayout";
import type { BeatTheme } from "./beatThemes";
import { shadeHex } from "./shapes";

export function* drawBeatSky(ctx: Ctx, layout: BeatLayout, theme: BeatTheme): Steps {
  const { w, hy } = layout;
  const h = hy + 2;
  ctx.fillStyle = verticalFade(ctx, 0, h, theme.sky);
  ctx.fillRect(0, 0, w, h);
  drawStars(ctx, w, h, theme.stars);
  drawStageBeams(ctx, w, h, theme);
  drawSynthSun(ctx, layout.sun, theme);
  yield;
  fillGlow(ctx, w / 2, h, 0, Math.max(0.42 * w, h), [
    [0, hexToRgba(theme.glow, 0.34)],
    [0.4, hexToRgba(theme.glow, 0.1)],
    [1, hexToRgba(theme.glow, 0)],
  ]);
  yield;
  const [far, middle, near] = theme.ranges;
  for (const range of [
    { height: 0.55 * h, seed: 17, colour: far, dip: 0.85, peaks: 4 },
    { height: 0.36 * h, seed: 41, colour: middle, dip: 0.7, peaks: 6 },
    { height: 0.2 * h, seed: 73, colour: near, dip: 0.92, peaks: 9 },
  ]) {
    drawMountainRange(ctx, w, h - 1, range, theme);
    yield;
  }
  drawVignette(ctx, w, h, theme.vignette);
}

function drawStars(ctx: Ctx, w: number, h: number, count: number): void {
  ctx.fillStyle = "#ffffff";
  for (let k = 0; k < count; k++) {
    const y = hash01(2.91 * k + 0.7) ** 1.5 * 0.8 * h;
    const size = hash01(7.7 * k) > 0.93 ? 1.8 : 1;
    ctx.globalAlpha = (0.25 + 0.6 * hash01(4.13 * k)) * (1 - y / h);
    ctx.fillRect(hash01(1.37 * k + 0.2) * w, y, size, size);
  }
  ctx.globalAlpha = 1;
}

/** Draws the beams of a stage somewhere behind the mountains. */
function drawStageBeams(ctx: Ctx, w: number, h: number, { beam, beamA }: BeatTheme): void {
  ctx.globalCompositeOperation = "lighter";
  for (const [x, angle, width, strength] of [
    [Math.min(0.1 * w, w / 2 - 150), 1.08, 0.05, 1],
    [Math.min(0.22 * w, w / 2 - 150), 1.02, 0.09, 0.7],
    [Math.min(0.3 * w, w / 2 - 150), 1.12, 0.035, 0.9],
    [Math.max(0.86 * w, w / 2 + 150), Math.PI - 1.1, 0.06, 0.6],
  ]) {
    const y = -0.05 * h;
    const [endX, endY] = [x + Math.cos(angle) * 1.6 * h, y + Math.sin(angle) * 1.6 * h];
    const fade = ctx.createLinearGradient(x, y, endX, endY);
    fade.addColorStop(0, hexToRgba(beam, beamA * strength));
    fade.addColorStop(0.55, hexToRgba(beam, beamA * strength * 0.45));
    fade.addColorStop(1, hexToRgba(beam, 0));
    ctx.fillStyle = fade;
    tracePolygon(ctx, [
      [x - 0.008 * w, y],
      [x + 0.008 * w, y],
      [endX + width * w, endY],
      [endX - width * w, endY],
    ]);
    ctx.fill();
  }
  ctx.globalCompositeOperation = "source-over";
}

/**
 * Draws a sun that is cut into slices, with wider gaps further down. The gaps begin high enough to be seen above the
 * mountains.
 */
function drawSynthSun(ctx: Ctx, { x, y, r }: BeatLayout["sun"], { sun, halo }: BeatTheme): void {
  fillGlow(ctx, x, y, 0.6 * r, 2.4 * r, [
    [0, hexToRgba(halo, 0.38)],
    [1, hexToRgba(halo, 0)],
  ]);
  ctx.save();
  ctx.beginPath();
  ctx.arc(x, y, r, 0, 2 * Math.PI);
  ctx.clip();
  ctx.fillStyle = verticalFade(ctx, y - r, y + r, [
    [0, sun[0]],
    [0.35, sun[1]],
    [0.65, sun[2]],
    [1, sun[3]],
  ]);
  let top = y - r;
  for (let n = 0; n < 7; n++) {
    const gap = y + (-0.42 + (n / 7) * 0.8) * r;
    ctx.fillRect(x - r, top, 2 * r, gap - top);
    top = gap + r * (0.018 + (0.06 * n) / 7);
  }
  ctx.fillRect(x - r, top, 2 * r, y + r - top);
  ctx.restore();
}

interface Range {
  height: number;
  seed: number;
  colour: string;
  dip: number;
  peaks: number;
}

function drawMountainRange(
  ctx: Ctx,
  w: number,
  baseY: number,
  { height, seed, colour, dip, peaks }: Range,
  { light, haze }: BeatTheme,
): void {
  const spacing = w / (2 * peaks);
  const crest = Array.from({ length: 2 * peaks + 3 }, (_, e): Point => {
    const x = (e - 1) * spacing + (hash01(seed + 3.7 * e) - 0.5) * 0.7 * spacing;
    // The road leaves through a valley.
    const valley = 1 - dip * Math.exp(-((x / w - 0.5) ** 2) / 0.01);
    const share = e % 2 === 1 ? 0.6 + 0.4 * hash01(seed + 1.3 * e) : 0.12 + 0.28 * hash01(seed + 2.1 * e);
    return [x, baseY - height * valley * share];
  });
  const outline: Point[] = [[crest[0][0], baseY + 2], ...crest, [crest.at(-1)![0], baseY + 2]];
  fillPolygon(ctx, colour, outline);
  for (let e = 1; e < crest.length - 1; e += 2)
    drawFacets(ctx, [crest[e - 1], crest[e], crest[e + 1]], baseY, 0.3 * spacing, seed + e, colour, light);

  ctx.lineJoin = "round";
  ctx.strokeStyle = light;
  for (const [alpha, width] of [
    [0.16, 5],
    [0.7, 1.3],
  ]) {
    ctx.globalAlpha = alpha;
    ctx.lineWidth = width;
    ctx.beginPath();
    crest.forEach(([x, y], i) => (i === 0 ? ctx.moveTo(x, y) : ctx.lineTo(x, y)));
    ctx.stroke();
  }
  ctx.globalAlpha = 1;
  tracePolygon(ctx, outline);
  ctx.fillStyle = verticalFade(ctx, baseY - 0.75 * height, baseY, [
    [0, hexToRgba(haze, 0)],
    [1, hexToRgba(haze, 0.8)],
  ]);
  ctx.fill();
}

function drawFacets(
  ctx: Ctx,
  [left, peak, right]: readonly [Point, Point, Point],
  baseY: number,
  jitter: number,
  seed: number,
  colour: string,
  light: string,
): void {
  const foot: Point = [peak[0] + (2 * hash01(5.1 * seed) - 1) * jitter, baseY];
  const inner: Point = [lerp(left[0], right[0], 0.45), lerp(peak[1], foot[1], 0.3 + 0.3 * hash01(6.3 * seed))];
  const lit = (k: number) => mixHex(colour, light, 0.22 + 0.12 * (hash01(seed + k) - 0.5));
  fillFacet(ctx, lit(0.3), [left, peak, inner]);
  fillFacet(ctx, lit(0.6), [left, inner, foot]);
  fillFacet(ctx, shadeHex(colour, -0.3), [peak, right, inner]);
  fillFacet(ctx, shadeHex(colour, -0.22), [inner, right, foot]);
}
