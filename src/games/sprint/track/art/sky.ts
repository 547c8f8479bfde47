import { lerp } from "../../../../core/easing";
import { clamp } from "../../../../core/numbers";
import type { Steps } from "../../../../core/steps";
import { hash01 } from "../../../kit/numbers";
import { fillFacet, fillGlow, fillRays, radialFade, verticalFade, type Ctx, type Point } from "../../../kit/paint";
import { hexToRgba, mixHex } from "../../../kit/palette";
import type { SprintPalette } from "./sprintPalettes";

export interface Sun {
  x: number;
  y: number;
  r: number;
}

/** Place of the only light in the picture: a low sun in the evening, the moon at night. */
export function sunPlace(w: number, h: number, horizon: number, dark: boolean): Sun {
  return dark
    ? { x: 0.82 * w, y: 0.3 * horizon, r: 0.04 * Math.min(w, h) }
    : { x: 0.8 * w, y: horizon - 0.11 * h, r: 0.045 * Math.min(w, h) };
}

/** Middle, foot, width and height of each bank: shares of the view's width and of the horizon. */
const cloudBanks = [
  [0.62, 0.3, 0.22, 0.11],
  [0.8, 0.17, 0.16, 0.08],
  [0.93, 0.38, 0.13, 0.06],
  [0.27, 0.22, 0.12, 0.06],
  [0.46, 0.1, 0.1, 0.05],
  [0.08, 0.42, 0.1, 0.05],
] as const;

export function* paintSky(
  ctx: Ctx,
  w: number,
  h: number,
  horizon: number,
  sun: Sun,
  palette: SprintPalette,
  dark: boolean,
): Steps {
  ctx.fillStyle = verticalFade(ctx, 0, horizon, palette.sky);
  ctx.fillRect(0, 0, w, h);
  if (dark) {
    paintBeams(ctx, w, horizon);
    paintStars(ctx, w, horizon);
  }
  const { x, y, r } = sun;
  fillGlow(ctx, x, y, 0.5 * r, 10 * r, [
    [0, hexToRgba(palette.glow, dark ? 0.3 : 0.75)],
    [0.25, hexToRgba(palette.glow, dark ? 0.08 : 0.28)],
    [1, hexToRgba(palette.glow, 0)],
  ]);
  if (!dark) paintRays(ctx, sun, 1.1 * w);
  yield;
  for (const [i, [at, foot, width, height]] of cloudBanks.entries()) {
    paintCloudBank(
      ctx,
      at * w,
      foot * horizon,
      width * w,
      Math.min(height * horizon, 0.3 * width * w),
      11.3 * i + 2,
      horizon,
      palette,
    );
    yield;
  }
  paintDisc(ctx, sun, palette);
}

function paintDisc(ctx: Ctx, { x, y, r }: Sun, { disc, discLit }: SprintPalette): void {
  ctx.fillStyle = disc;
  ctx.beginPath();
  ctx.arc(x, y, r, 0, 2 * Math.PI);
  ctx.fill();
  ctx.globalAlpha = 0.6;
  ctx.fillStyle = discLit;
  ctx.beginPath();
  ctx.arc(x, y, r, -0.56 * Math.PI, 0.3 * Math.PI);
  ctx.fill();
  ctx.globalAlpha = 1;
}

function paintBeams(ctx: Ctx, w: number, horizon: number): void {
  ctx.fillStyle = verticalFade(ctx, 0, 0.8 * horizon, [
    [0, "rgba(45,212,191,0)"],
    [0.35, "rgba(45,212,191,0.08)"],
    [1, "rgba(45,212,191,0)"],
  ]);
  for (let n = 0; n < 4; n++) {
    const x = w * (0.1 + 0.22 * n + 0.08 * hash01(3.7 * n + 1));
    const top = w * (0.04 + 0.05 * hash01(5.9 * n + 2));
    ctx.beginPath();
    ctx.moveTo(x, 0);
    ctx.lineTo(x + top, 0);
    ctx.lineTo(x + 1.5 * top + 0.08 * w, 0.8 * horizon);
    ctx.lineTo(x - 0.5 * top + 0.08 * w, 0.8 * horizon);
    ctx.fill();
  }
}

function paintStars(ctx: Ctx, w: number, horizon: number): void {
  for (let n = 0; n < 170; n++) {
    ctx.fillStyle = `rgba(244,245,247,${(0.25 + 0.6 * hash01(7.7 * n + 3)).toFixed(2)})`;
    ctx.beginPath();
    ctx.arc(
      w * hash01(1.3 * n + 5),
      hash01(2.9 * n + 1) ** 1.4 * 0.85 * horizon,
      0.35 + 0.9 * hash01(4.1 * n + 7),
      0,
      2 * Math.PI,
    );
    ctx.fill();
  }
}

function paintRays(ctx: Ctx, { x, y }: Sun, length: number): void {
  ctx.fillStyle = radialFade(ctx, x, y, 0, length, [
    [0, "rgba(255,236,190,0.16)"],
    [1, "rgba(255,236,190,0)"],
  ]);
  fillRays(ctx, x, y, length, 9, (t) => [
    Math.PI * (1.02 + 0.06 * t) + 0.05 * (hash01(6.3 * t + 2) - 0.5),
    lerp(0.012, 0.032, hash01(2.1 * t + 4)),
  ]);
}

const columns = 10;
/** Colour of each facet in a column, from top to foot: how far it is on the way from `cloudTop` to `cloudBot`. */
const cloudShades = [0.1, 0.35, 0.7, 0.85];

function skyAt({ sky }: SprintPalette, share: number): string {
  const next = Math.max(
    1,
    sky.findIndex(([at]) => at >= share),
  );
  const [[from, above], [to, below]] = [sky[next - 1], sky[next]];
  return mixHex(above, below, (share - from) / (to - from));
}

function paintCloudBank(
  ctx: Ctx,
  x: number,
  foot: number,
  width: number,
  height: number,
  seed: number,
  horizon: number,
  palette: SprintPalette,
): void {
  const { cloudTop, cloudBot, cloudAlpha } = palette;
  // Clouds are mixed with the sky's colour instead of being translucent: translucent facets would show seams where they
  // meet.
  const behind = skyAt(palette, clamp(foot / horizon, 0, 1));
  const bottom = foot + 0.1 * height;
  const tops = Array.from({ length: columns }, (_, d): Point => {
    const f = d / (columns - 1);
    return [
      x + (f - 0.5) * width,
      foot - Math.sin(Math.PI * f) ** 0.7 * (0.35 + 0.65 * hash01(seed + 3.1 * d)) * height,
    ];
  });
  const waist = ([at, top]: Point, d: number): Point => [at, lerp(top, bottom, 0.4 + 0.2 * hash01(seed + 5.3 * d))];
  for (let d = 0; d < columns - 1; d++) {
    const [a, b] = [tops[d], tops[d + 1]];
    const [midA, midB] = [waist(a, d), waist(b, d + 1)];
    const facets: readonly (readonly Point[])[] = [
      [a, b, midA],
      [b, midB, midA],
      [midA, midB, [a[0], bottom]],
      [midB, [b[0], bottom], [a[0], bottom]],
    ];
    facets.forEach((facet, i) =>
      fillFacet(
        ctx,
        mixHex(
          behind,
          mixHex(cloudTop, cloudBot, Math.min(1, cloudShades[i] + 0.25 * hash01(seed + 7.9 * d + i))),
          cloudAlpha,
        ),
        facet,
      ),
    );
  }
}
