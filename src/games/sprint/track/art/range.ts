import { lerp } from "../../../../core/easing";
import { clamp } from "../../../../core/numbers";
import type { Steps } from "../../../../core/steps";
import { hash01 } from "../../../kit/numbers";
import { fillFacet, tracePolygon, verticalFade, type Ctx, type Point } from "../../../kit/paint";
import { hexToRgba, mixHex } from "../../../kit/palette";
import { toneAt, type RangeTones, type Tones } from "./sprintPalettes";

export interface Range {
  /** Length of the strip, after which it repeats, and the greatest height of a top above `foot`. */
  length: number;
  height: number;
  /** Row of the picture on which the mountains stand, and its last row. */
  foot: number;
  bottom: number;
  segments: number;
  seed: number;
  /** 0 for peaks, 1 for soft hills. */
  roughness: number;
  tones: RangeTones;
  trees?: { count: number; tones: Tones };
}

interface Ridge {
  tops: readonly Point[];
  waists: readonly Point[];
}

function ridgeOf({ length, height, foot, segments, seed, roughness }: Range): Ridge {
  const each = length / segments;
  const jitter = (i: number, salt: number) => (hash01(seed + 1.7 * i + salt) - 0.5) * 0.4 * each;
  const tops: Point[] = [];
  const waists: Point[] = [];
  for (let i = 0; i < segments; i++) {
    const a = (2 * Math.PI * i) / segments;
    const wild = 1 - roughness;
    const share =
      0.5 +
      0.24 * Math.sin(2 * a + seed) +
      0.16 * Math.sin(5 * a + 2.3 * seed) +
      (hash01(seed + 3.3 * i) - 0.5) * 0.34 * wild -
      (i % 2) * 0.07 * wild;
    const top = foot - clamp(share, 0.06, 1) * height;
    tops.push([i * each + (i === 0 ? 0 : jitter(i, 11)), top]);
    waists.push([i * each + jitter(i, 23), lerp(top, foot, 0.3 + 0.3 * hash01(seed + 4.9 * i))]);
  }
  // The strip repeats, so it ends at the height at which it begins.
  tops.push([length, tops[0][1]]);
  waists.push([waists[0][0] + length, waists[0][1]]);
  return { tops, waists };
}

/** Light on a slope, 0 to 1. The sun shines on slopes that fall to the right. */
const lightOf = ([ax, ay]: Point, [bx, by]: Point): number => clamp(0.5 + (1.6 * (by - ay)) / (bx - ax), 0, 1);

/** Paints mountains or hills, with `glow` between them and the haze. */
export function* paintRange(ctx: Ctx, range: Range, glow?: (ctx: Ctx) => void): Steps {
  const { length, segments, foot, height, bottom, tones, trees } = range;
  const ridge = ridgeOf(range);
  for (let i = 0; i < segments; i++) {
    for (const shift of [-length, 0, length]) paintSegment(ctx, range, ridge, i, shift);
    if (i % 8 === 7) yield;
  }
  if (trees) yield* paintTrees(ctx, range, ridge, trees);
  const outline = [-length, 0, length].flatMap((shift) =>
    ridge.tops.slice(0, -1).map(([x, y]): Point => [x + shift, y]),
  );
  ctx.save();
  tracePolygon(ctx, [...outline, [2 * length, bottom], [-length, bottom]]);
  ctx.clip();
  glow?.(ctx);
  ctx.fillStyle = verticalFade(ctx, foot - height, foot, [
    [0, hexToRgba(tones.haze, tones.hazeTop)],
    [1, hexToRgba(tones.haze, tones.hazeBot)],
  ]);
  ctx.fillRect(0, 0, length, bottom);
  ctx.restore();
  paintRims(ctx, range, ridge);
  yield;
}

function paintSegment(
  ctx: Ctx,
  { seed, tones, bottom }: Range,
  { tops, waists }: Ridge,
  i: number,
  shift: number,
): void {
  const moved = ([x, y]: Point): Point => [x + shift, y];
  const [a, b, p, q] = [tops[i], tops[i + 1], waists[i], waists[i + 1]].map(moved);
  const light = lightOf(a, b);
  const jitter = (hash01(seed + 6.7 * i) - 0.5) * 0.25;
  const lower = toneAt(tones, 0.7 * light + 0.12 - 0.6 * jitter);
  fillFacet(ctx, toneAt(tones, light + jitter), [a, b, p]);
  fillFacet(ctx, lower, [b, q, p]);
  fillFacet(ctx, mixHex(tones.base, lower, 0.3 + jitter), [p, q, [p[0], bottom]]);
  fillFacet(ctx, mixHex(tones.base, tones.shade, 0.25 + jitter), [q, [q[0], bottom], [p[0], bottom]]);
}

function paintRims(ctx: Ctx, { length, tones: { rim } }: Range, { tops }: Ridge): void {
  ctx.strokeStyle = rim;
  ctx.lineWidth = 1.4;
  ctx.lineCap = "round";
  for (let i = 0; i + 1 < tops.length; i++) {
    const [a, b] = [tops[i], tops[i + 1]];
    const light = lightOf(a, b);
    if (light < 0.58) continue;
    ctx.globalAlpha = Math.min(1, 1.4 * (light - 0.58));
    for (const shift of [-length, 0]) {
      ctx.beginPath();
      ctx.moveTo(a[0] + shift, a[1]);
      ctx.lineTo(b[0] + shift, b[1]);
      ctx.stroke();
    }
  }
  ctx.globalAlpha = 1;
}

function topAt({ tops }: Ridge, x: number): number {
  const next = Math.max(
    1,
    tops.findIndex(([at]) => at >= x),
  );
  const [[ax, ay], [bx, by]] = [tops[next - 1], tops[next]];
  return lerp(ay, by, clamp((x - ax) / (bx - ax), 0, 1));
}

/** Paints trees in groups of five, like the edge of a wood. */
function* paintTrees(
  ctx: Ctx,
  { length, height, bottom, seed }: Range,
  ridge: Ridge,
  { count, tones }: NonNullable<Range["trees"]>,
): Steps {
  const list = Array.from({ length: count }, (_, i) => {
    const at = hash01(seed + 9.1 * Math.floor(i / 5)) + 0.04 * (hash01(seed + 2.3 * i) - 0.5);
    const depth = 0.1 + 0.8 * hash01(seed + 5.7 * i);
    return {
      x: ((at + 1) % 1) * length,
      depth,
      size: lerp(0.05, 0.09, hash01(seed + 8.3 * i)) * height * (0.7 + 0.5 * depth),
      pointed: hash01(seed + 3.9 * i) < 0.6,
    };
  }).sort((a, b) => a.depth - b.depth);
  for (const [i, { x, depth, size, pointed }] of list.entries()) {
    const y = lerp(topAt(ridge, x), bottom, depth);
    for (const shift of [-length, 0, length])
      if (Math.abs(x + shift - length / 2) < length / 2 + size) paintFarTree(ctx, x + shift, y, size, pointed, tones);
    if (i % 40 === 39) yield;
  }
}

function paintFarTree(ctx: Ctx, x: number, y: number, size: number, pointed: boolean, { lit, shade }: Tones): void {
  const [half, top] = [0.42 * size, y - 1.5 * size];
  if (pointed) {
    fillFacet(ctx, shade, [
      [x, top],
      [x - half, y],
      [x, y],
    ]);
    fillFacet(ctx, lit, [
      [x, top],
      [x + half, y],
      [x, y],
    ]);
    return;
  }
  const middle = y - 0.6 * size;
  fillFacet(ctx, shade, [
    [x, y - 1.15 * size],
    [x - 1.15 * half, middle],
    [x - 0.6 * half, y],
    [x, y],
  ]);
  fillFacet(ctx, lit, [
    [x, y - 1.15 * size],
    [x + 1.15 * half, middle],
    [x + 0.6 * half, y],
    [x, y],
  ]);
}
