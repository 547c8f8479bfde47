import { clamp } from "../../../core/numbers";
import type { Steps } from "../../../core/steps";
import { hash01 } from "../../kit/numbers";
import { fillFacet, type Ctx } from "../../kit/paint";
import { mixHex } from "../../kit/palette";
import type { RangeColours } from "./avalancheThemes";

/** Shape of a range of mountains. Heights are shares of the picture's height. */
export interface RangeShape {
  seed: number;
  peaks: number;
  peakH: number;
  minH: number;
  baseY: number;
  /** Points along the ridge, and rows of faces below it. */
  cols: number;
  rows: number;
  /** Snow lies above this share of the highest peak; −1 for everywhere. */
  snowLine: number;
  /** Opacity that the haze gains towards the foot of the range, and its opacity at the highest peak. */
  hazeAmt: number;
  fade: number;
  /** Width of the sunlit rim of the ridge, and its opacity on slopes that face away from the sun. */
  rimW: number;
  rimShade: number;
}

/**
 * A point of the ridge. `key` makes its faces look random. It is the same for the first and the last point, so that
 * copies of the range fit together without a seam.
 */
interface RidgePoint {
  x: number;
  y: number;
  key: number;
}

export interface MountainRange {
  ridgeY: (x: number) => number;
  paint: (ctx: Ctx) => Steps;
}

/** A range of flat faces under one low sun on the right. */
export function mountainRange(width: number, height: number, shape: RangeShape, colours: RangeColours): MountainRange {
  const ridge = ridgeOf(width, height, shape);
  return {
    ridgeY: (x) => {
      const at = ((x % width) + width) % width;
      const next = ridge.findIndex((point) => point.x > at);
      if (next <= 0) return ridge[0].y;
      const [a, b] = [ridge[next - 1], ridge[next]];
      return a.y + ((b.y - a.y) * (at - a.x)) / (b.x - a.x);
    },
    *paint(ctx) {
      const columns = ridge.map((point, i) =>
        faceColumn(point, nearestGap(ridge, i, width / (ridge.length - 1)), height, shape),
      );
      ctx.lineCap = "round";
      for (let i = 1; i < ridge.length; i++) {
        paintFaces(ctx, ridge, i, columns, height, shape, colours);
        if (i % 4 === 0) yield;
      }
      paintRim(ctx, ridge, shape, colours.rim);
    },
  };
}

function ridgeOf(width: number, height: number, { seed, peaks, peakH, minH, baseY, cols }: RangeShape): RidgePoint[] {
  const summits = Array.from({ length: peaks }, (_, k) => ({
    x: ((k + 0.5 + (hash01(13.1 * seed + 1.7 * k) - 0.5) * 0.5) / peaks) * width,
    height: height * (minH + (peakH - minH) * (0.45 + 0.55 * hash01(7.3 * seed + 3.1 * k))),
    half: (width / peaks) * (0.6 + 0.55 * hash01(3.7 * seed + 5.3 * k)),
  }));
  const ground = (x: number) =>
    summits.reduce(
      (highest, summit) => {
        const away = Math.abs(x - summit.x);
        return Math.max(highest, summit.height * Math.max(0, 1 - Math.min(away, width - away) / summit.half) ** 1.15);
      },
      0.7 * minH * height,
    );
  const columns = Math.max(6, cols);
  const base = baseY * height;
  const ridge = Array.from({ length: columns + 1 }, (_, r): RidgePoint => {
    const [x, key] = [(r / columns) * width, r % columns];
    return { x, key, y: base - ground(x) - (hash01(seed + 1.71 * key) - 0.5) * 0.04 * height };
  });
  summits.forEach(({ x }, k) => {
    const y = base - ground(x);
    const near = ridge.find((point) => Math.abs(point.x - x) < (0.22 * width) / columns);
    if (near) near.y = Math.min(near.y, y);
    else ridge.push({ x, y, key: 500 + k });
  });
  ridge.sort((a, b) => a.x - b.x);
  ridge[ridge.length - 1].y = ridge[0].y;
  return ridge;
}

/**
 * Distance to the nearest neighbour on the ridge, within which faces may be crooked. 0 at both ends, where the next
 * copy of the picture has to fit.
 */
const nearestGap = (ridge: readonly RidgePoint[], i: number, widest: number) =>
  i === 0 || i === ridge.length - 1 ? 0 : Math.min(widest, ridge[i].x - ridge[i - 1].x, ridge[i + 1].x - ridge[i].x);

/** Returns the corners of the faces below a point of the ridge, from the top down and denser towards it. */
function faceColumn(
  { x, y, key }: RidgePoint,
  gap: number,
  height: number,
  { seed, rows }: RangeShape,
): [x: number, y: number][] {
  const depth = height - y;
  return Array.from({ length: rows + 1 }, (_, j): [number, number] => {
    if (j === 0) return [x, y];
    if (j === rows) return [x, height + 2];
    return [
      x + (hash01(5.13 * key + 2.31 * j + seed) - 0.5) * gap * 0.5,
      y + depth * (j / rows) ** 1.25 + (((hash01(3.37 * key + 7.13 * j + seed) - 0.5) * depth) / rows) * 0.5,
    ];
  });
}

function paintFaces(
  ctx: Ctx,
  ridge: readonly RidgePoint[],
  i: number,
  columns: [number, number][][],
  height: number,
  shape: RangeShape,
  colours: RangeColours,
): void {
  const [from, to] = [ridge[i - 1], ridge[i]];
  const light = clamp(0.5 + (0.9 * (to.y - from.y)) / Math.max(1, to.x - from.x), 0.05, 0.95);
  for (let j = 0; j < shape.rows; j++) {
    const [a, b, c, d] = [columns[i - 1][j], columns[i][j], columns[i][j + 1], columns[i - 1][j + 1]];
    const falling = hash01(1.9 * from.key + 4.7 * j + shape.seed) > 0.5;
    const halves = falling
      ? [
          [a, b, c],
          [a, c, d],
        ]
      : [
          [a, b, d],
          [b, c, d],
        ];
    halves.forEach((face, half) => {
      fillFacet(ctx, faceColour(face, half, from.key, j, light, height, shape, colours), face);
    });
  }
}

function faceColour(
  face: [number, number][],
  half: number,
  key: number,
  row: number,
  light: number,
  height: number,
  shape: RangeShape,
  colours: RangeColours,
): string {
  const { seed, baseY, peakH, snowLine, hazeAmt, fade, rows } = shape;
  const rough = light + (hash01(2.3 * key + 5.9 * row + 11.1 * half + seed) - 0.5) * 0.24 + (half === 0 ? 0.05 : -0.05);
  const lit = clamp(rough + (0.45 - rough) * Math.min(1, (0.7 * row) / rows), 0, 1);
  const y = face.reduce((sum, point) => sum + point[1] / 3, 0);
  const snowy =
    (baseY * height - y) / Math.max(1, peakH * height) >
    snowLine + (hash01(4.1 * key + 1.3 * row + 2.9 * half + seed) - 0.5) * 0.14;
  const top = height * (baseY - peakH);
  const low = clamp((y - top) / Math.max(1, height - top), 0, 1);
  const colour = snowy
    ? mixHex(colours.snowShade, colours.snowLit, lit)
    : mixHex(colours.rockShade, colours.rockLit, lit);
  return mixHex(colour, colours.haze, clamp(fade + hazeAmt * low ** 1.5, 0, 1));
}

/** Draws the sunlit rim of the ridge. The sun stands on the right, so it reaches slopes that fall to that side. */
function paintRim(ctx: Ctx, ridge: readonly RidgePoint[], { rimW, rimShade }: RangeShape, colour: string): void {
  ctx.strokeStyle = colour;
  ctx.lineWidth = rimW;
  for (let i = 1; i < ridge.length; i++) {
    const [from, to] = [ridge[i - 1], ridge[i]];
    const isLit = to.y - from.y > 0.04 * Math.hypot(to.x - from.x, to.y - from.y);
    if (!isLit && rimShade <= 0) continue;
    ctx.globalAlpha = isLit ? 1 : rimShade;
    ctx.beginPath();
    ctx.moveTo(from.x, from.y);
    ctx.lineTo(to.x, to.y);
    ctx.stroke();
  }
  ctx.globalAlpha = 1;
}
