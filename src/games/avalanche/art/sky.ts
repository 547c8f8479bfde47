import { hash01 } from "../../kit/numbers";
import { fillGlow, fillPolygon, fillRays, radialFade, verticalFade, type Ctx } from "../../kit/paint";
import { hexToRgba, mixHex } from "../../kit/palette";
import type { AvalancheTheme } from "./avalancheThemes";
import { diamondPath } from "./shapes";

export function paintAvalancheSky(ctx: Ctx, w: number, h: number, horizonY: number, theme: AvalancheTheme): void {
  ctx.fillStyle = verticalFade(ctx, 0, 1.05 * horizonY, theme.sky);
  ctx.fillRect(0, 0, w, h);
  paintSun(ctx, w, h, 0.78 * w, 0.62 * horizonY, theme);
  paintStars(ctx, w, horizonY, theme.stars);
  ctx.globalAlpha = theme.cloudAlpha;
  const short = Math.min(w, h);
  for (let i = 0; i < 4; i++) {
    const x = w * (0.1 + 0.25 * i + (hash01(9.1 * i) - 0.5) * 0.1);
    const width = Math.max(w * (0.12 + 0.14 * hash01(2.2 * i)), 0.35 * short);
    drawCloudBand(
      ctx,
      x,
      horizonY * (0.12 + 0.35 * hash01(4.4 * i)),
      width,
      short * (0.012 + 0.014 * hash01(6.6 * i)),
      theme.cloudLit,
      theme.cloudShade,
      17 * i + 3,
    );
  }
  ctx.globalAlpha = 1;
}

function paintSun(ctx: Ctx, w: number, h: number, x: number, y: number, { glow, sunCore }: AvalancheTheme): void {
  const reach = 0.6 * Math.max(w, h);
  fillGlow(ctx, x, y, 0, reach, [
    [0, hexToRgba(glow, 0.6)],
    [0.3, hexToRgba(glow, 0.2)],
    [1, hexToRgba(glow, 0)],
  ]);
  if (!sunCore) return;
  paintRays(ctx, x, y, 1.5 * reach);
  const radius = 0.045 * Math.min(w, h);
  for (const [size, colour] of [
    [1.7, hexToRgba(glow, 0.35)],
    [1, sunCore],
  ] as const) {
    ctx.fillStyle = colour;
    ctx.beginPath();
    ctx.arc(x, y, radius * size, 0, 2 * Math.PI);
    ctx.fill();
  }
}

function paintRays(ctx: Ctx, x: number, y: number, length: number): void {
  ctx.fillStyle = radialFade(ctx, x, y, 0, length, [
    [0, "rgba(255,228,184,0.16)"],
    [1, "rgba(255,228,184,0)"],
  ]);
  fillRays(ctx, x, y, length, 6, (k) => [
    Math.PI * (0.6 + 0.075 * k + 0.03 * hash01(3.3 * k)),
    0.018 + 0.02 * hash01(7.1 * k),
  ]);
}

function paintStars(ctx: Ctx, w: number, horizonY: number, count: number): void {
  ctx.fillStyle = "#ffffff";
  for (let k = 0; k < count; k++) {
    const y = hash01(2.71 * k + 4) * 0.9 * horizonY;
    ctx.globalAlpha = (0.3 + 0.7 * hash01(7.7 * k)) * (1 - y / horizonY);
    ctx.beginPath();
    diamondPath(ctx, hash01(1.31 * k) * w, y, (0.5 + 1.3 * hash01(5.3 * k)) * 0.54, 0.8);
    ctx.fill();
  }
  ctx.globalAlpha = 1;
}

/** Draws a flat, long cloud that is lit from above. */
export function drawCloudBand(
  ctx: Ctx,
  cx: number,
  cy: number,
  width: number,
  thickness: number,
  lit: string,
  shade: string,
  seed: number,
): void {
  const points = Array.from({ length: 8 }, (_, k) => {
    const swell = Math.sin((Math.PI * k) / 7);
    return {
      x: cx - width / 2 + (k / 7) * width,
      top: cy - thickness * swell * (0.55 + 0.6 * hash01(seed + 1.3 * k)),
      bottom: cy + 0.35 * thickness * swell,
    };
  });
  for (let k = 1; k < points.length; k++) {
    const [a, b] = [points[k - 1], points[k]];
    const rough = hash01(2.1 * seed + k - 1);
    fillPolygon(ctx, mixHex(lit, shade, 0.05 + 0.25 * rough), [
      [a.x, a.top],
      [b.x + 0.4, b.top],
      [b.x + 0.4, cy],
      [a.x, cy],
    ]);
    fillPolygon(ctx, mixHex(lit, shade, 0.65 + 0.3 * rough), [
      [a.x, cy],
      [b.x + 0.4, cy],
      [b.x + 0.4, b.bottom],
      [a.x, a.bottom],
    ]);
  }
}
