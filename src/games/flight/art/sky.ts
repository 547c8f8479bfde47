import { hash01 } from "../../kit/numbers";
import {
  fillGlow,
  fillPolygon,
  fillRays,
  horizontalFade,
  radialFade,
  verticalFade,
  type Ctx,
  type Point,
} from "../../kit/paint";
import { hexToRgba, hudPalette } from "../../kit/palette";
import type { FlightLayout } from "../flightLayout";
import type { FlightPalette } from "./flightPalettes";

export function paintFlightSky(
  ctx: Ctx,
  w: number,
  h: number,
  { bandTop, groundY }: FlightLayout,
  { sky, stars }: FlightPalette,
): void {
  ctx.fillStyle = verticalFade(ctx, 0, groundY, sky);
  ctx.fillRect(0, 0, w, h);
  const [x, radius] = [0.8 * w, Math.min(w, h)];
  if (stars) {
    paintStars(ctx, w, groundY);
    paintMoon(ctx, x, bandTop + 0.14 * (groundY - bandTop), 0.045 * radius);
  } else paintSun(ctx, x, bandTop + 0.6 * (groundY - bandTop), 0.05 * radius);
}

function paintStars(ctx: Ctx, w: number, groundY: number): void {
  for (let k = 0; k < 240; k++) {
    const [x, y] = [hash01(1.37 * k) * w, hash01(2.71 * k + 4) ** 1.6 * 0.85 * groundY];
    const size = 0.5 + 0.9 * hash01(5.3 * k + 2);
    ctx.fillStyle = `rgba(226,238,255,${(0.25 + 0.65 * hash01(8.1 * k + 1)).toFixed(2)})`;
    if (hash01(3.9 * k) <= 0.93) {
      ctx.fillRect(x - size / 2, y - size / 2, size, size);
      continue;
    }
    ctx.beginPath();
    for (let p = 0; p < 8; p++) {
      const [angle, reach] = [(p * Math.PI) / 4, p % 2 === 0 ? 2.4 * size : 0.5 * size];
      ctx.lineTo(x + Math.cos(angle) * reach, y + Math.sin(angle) * reach);
    }
    ctx.fill();
  }
}

const craters = [
  [-0.32, -0.28, 0.2],
  [0.3, -0.38, 0.13],
  [0.05, 0.1, 0.16],
  [-0.42, 0.32, 0.12],
  [0.42, 0.3, 0.18],
  [0.02, 0.56, 0.1],
] as const;

function paintMoon(ctx: Ctx, x: number, y: number, r: number): void {
  fillGlow(ctx, x, y, 0.8 * r, 9 * r, [
    [0, "rgba(190,226,255,0.32)"],
    [0.25, "rgba(130,190,225,0.1)"],
    [1, "rgba(90,160,200,0)"],
  ]);
  const disc = ctx.createRadialGradient(x + 0.35 * r, y - 0.3 * r, 0.1 * r, x, y, 1.1 * r);
  disc.addColorStop(0, "#fdfbf2");
  disc.addColorStop(0.7, "#dfe7ee");
  disc.addColorStop(1, "#93a8bd");
  ctx.fillStyle = disc;
  ctx.beginPath();
  ctx.arc(x, y, r, 0, 2 * Math.PI);
  ctx.fill();
  craters.forEach(([dx, dy, size], i) => {
    const rim = Array.from({ length: 5 }, (_, p): Point => {
      const [angle, reach] = [p * 0.4 * Math.PI + i, size * r * (0.8 + 0.4 * hash01(7 * i + p))];
      return [x + dx * r + Math.cos(angle) * reach, y + dy * r + Math.sin(angle) * reach];
    });
    fillPolygon(ctx, "rgba(130,150,172,0.38)", rim);
  });
}

function paintSun(ctx: Ctx, x: number, y: number, r: number): void {
  fillGlow(ctx, x, y, 0, 12 * r, [
    [0, "rgba(255,244,205,0.95)"],
    [0.09, "rgba(255,226,160,0.72)"],
    [0.3, "rgba(255,196,120,0.3)"],
    [1, "rgba(255,170,110,0)"],
  ]);
  fillGlow(ctx, x, y, 0, r, [
    [0, "#fffdf2"],
    [0.85, "#fff0c4"],
    [1, "rgba(255,232,170,0)"],
  ]);
}

const stripHeight = 4;

/** Paints the light that is added to the sky: beams, and rays of the sun by day or northern lights at night. */
export function paintLightBeams(
  ctx: Ctx,
  w: number,
  h: number,
  { bandTop, groundY }: FlightLayout,
  { beam, stars }: FlightPalette,
): void {
  for (let k = 0; k < 4; k++) {
    const x = w * (0.28 + 0.12 * k + 0.05 * hash01(3.3 * k));
    const top = w * (0.03 + 0.04 * hash01(6.1 * k));
    // Strips that lie side by side: many faint layers on each other would show a grid.
    for (let y = 0; y < groundY; y += stripHeight) {
      const down = y / groundY;
      const left = x + 0.08 * w * down;
      const wide = top * (1 + 1.4 * down);
      const strength = ((stars ? 0.1 : 0.05) * (1 - down)).toFixed(4);
      ctx.fillStyle = horizontalFade(ctx, left, left + wide, [
        [0, `rgba(${beam},0)`],
        [0.5, `rgba(${beam},${strength})`],
        [1, `rgba(${beam},0)`],
      ]);
      ctx.fillRect(left, y, wide, stripHeight);
    }
  }
  if (stars) for (const curtain of [0, 1]) paintAurora(ctx, w, h, groundY, curtain);
  else paintRays(ctx, 0.8 * w, bandTop + 0.6 * (groundY - bandTop), Math.hypot(w, h));
}

function paintAurora(ctx: Ctx, w: number, h: number, groundY: number, curtain: number): void {
  const colour = curtain === 0 ? "#3fe0b0" : hudPalette.violet;
  const strength = curtain === 0 ? 0.34 : 0.24;
  for (let x = 0; x < w; x += 4) {
    const share = x / w;
    const wave = 0.5 + 0.5 * Math.sin(9 * share + 2.4 * curtain + 1.6 * Math.sin(5 * share));
    const top =
      h * (0.03 + 0.08 * curtain) +
      0.05 * h * Math.sin(5.2 * share + 1.7 * curtain) +
      0.015 * h * Math.sin(23 * share + curtain);
    const length = groundY * (0.22 + 0.12 * wave);
    const alpha = strength * Math.sin(Math.PI * share) * (0.45 + 0.55 * wave);
    ctx.fillStyle = verticalFade(
      ctx,
      top,
      top + length,
      (
        [
          [0, 0],
          [0.55, 0.55],
          [0.86, 1],
          [1, 0],
        ] as const
      ).map(([at, share]) => [at, hexToRgba(colour, share * alpha)]),
    );
    ctx.fillRect(x, top, 4, length);
  }
}

function paintRays(ctx: Ctx, x: number, y: number, length: number): void {
  ctx.fillStyle = radialFade(ctx, x, y, 0, 0.75 * length, [
    [0, "rgba(255,222,160,0.11)"],
    [1, "rgba(255,222,160,0)"],
  ]);
  // The rays fan out to the left, from almost straight up to obliquely down.
  fillRays(ctx, x, y, length, 7, (k) => [
    -Math.PI * (0.62 + (0.6 * k) / 6 + 0.02 * hash01(4.7 * k)),
    0.03 + 0.025 * hash01(2.9 * k),
  ]);
}
