import type { Steps } from "../../../core/steps";
import { hash01 } from "../../kit/numbers";
import { fillFacet, fillPolygon, type Ctx, type Point } from "../../kit/paint";
import { hexToRgba, hudPalette, mixHex } from "../../kit/palette";
import { layerColour, type FlightPalette, type ToneSet } from "./flightPalettes";
import { paintRidge, profileAt } from "./ridge";
import { drawPine, strokePoly, wrapDraw } from "./shapes";

export function* paintFarRidge(ctx: Ctx, w: number, h: number, { far, snow, rim }: FlightPalette): Steps {
  yield* paintRidge(ctx, w, h, {
    seed: 3,
    columns: Math.round(w / 34),
    rows: 6,
    top: 0.04,
    vary: 0.62,
    peaks: 3,
    tone: far,
    haze: 0.75,
    snow: { line: 0.24, colour: snow },
    rim,
  });
}

export function* paintMidRidge(ctx: Ctx, w: number, h: number, { mid, rim, stars }: FlightPalette): Steps {
  yield* paintRidge(ctx, w, h, {
    seed: 9,
    columns: Math.round(w / 30),
    rows: 5,
    top: 0.22,
    vary: 0.45,
    peaks: 4,
    tone: mid,
    haze: 0.6,
    rim,
  });
  if (!stars) return;
  for (let k = 0; k < 40; k++) {
    ctx.fillStyle = hexToRgba(k % 3 === 0 ? hudPalette.orangeHi : hudPalette.gold, 0.85);
    ctx.fillRect(hash01(3.3 * k) * w, h * (0.8 + 0.16 * hash01(1.9 * k + 5)), 1.6, 1.6);
  }
}

export function* paintHills(ctx: Ctx, w: number, h: number, { hills }: FlightPalette): Steps {
  const crest = yield* paintRidge(ctx, w, h, {
    seed: 21,
    columns: Math.round(w / 46),
    rows: 4,
    top: 0.25,
    vary: 0.4,
    peaks: 3,
    tone: hills,
    haze: 0.35,
  });
  for (let k = Math.round(w / 22); k > 0; k--) {
    const [x, size] = [hash01(5.1 * k + 1) * w, h * (0.08 + 0.08 * hash01(2.3 * k))];
    plant(ctx, w, x, profileAt(crest, x) + 0.5 * size + 0.2 * h * hash01(7.7 * k), size, hills, -0.1);
  }
}

function plant(ctx: Ctx, w: number, x: number, baseY: number, size: number, tone: ToneSet, light: number): void {
  wrapDraw(w, x, 0.4 * size, (at) => drawPine(ctx, at, baseY, size, tone, light));
}

/** Three rows of trees, the first of them in the haze. */
export function* paintForest(ctx: Ctx, w: number, h: number, { forest }: FlightPalette): Steps {
  const crest = yield* paintRidge(ctx, w, h, {
    seed: 5,
    columns: Math.round(w / 60),
    rows: 2,
    top: 0.55,
    vary: 0.25,
    peaks: 2,
    tone: forest,
    haze: 0.2,
  });
  const misty = {
    ...forest,
    base: mixHex(forest.base, forest.haze, 0.45),
    lit: mixHex(forest.lit, forest.haze, 0.45),
    shade: mixHex(forest.shade, forest.haze, 0.45),
  };
  for (let row = 0; row < 3; row++) {
    const count = Math.round(w / (14 + 4 * row));
    for (let k = 0; k < count; k++) {
      const x = ((k + hash01(3.1 * k + 17 * row)) / count) * w;
      const size = (0.28 + 0.3 * hash01(5.7 * k + 3 * row)) * h * (0.75 + 0.15 * row);
      plant(
        ctx,
        w,
        x,
        profileAt(crest, x) + (0.04 + 0.12 * row) * h,
        size,
        row === 0 ? misty : forest,
        row === 2 ? -0.15 : 0,
      );
    }
    yield;
  }
}

export function* paintGround(ctx: Ctx, w: number, h: number, { ground, forest, river }: FlightPalette): Steps {
  yield* paintRidge(ctx, w, h, {
    seed: 8,
    columns: Math.round(w / 55),
    rows: 3,
    top: 0,
    vary: 0.12,
    peaks: 3,
    tone: ground,
    haze: 0,
  });
  const riverY = (x: number) =>
    h * (0.5 + 0.18 * Math.sin((4 * Math.PI * x) / w) + 0.06 * Math.sin((10 * Math.PI * x) / w + 1));
  const course = Array.from({ length: Math.ceil((w + 20) / 8) + 1 }, (_, i): Point => [8 * i - 10, riverY(8 * i - 10)]);
  ctx.lineCap = ctx.lineJoin = "round";
  for (const [width, alpha] of [
    [0.16 * h, 0.12],
    [0.07 * h, 0.3],
    [Math.max(1.5, 0.025 * h), 0.9],
  ])
    strokePoly(ctx, course, hexToRgba(river, alpha), width);
  const trees = Array.from({ length: Math.round(w / 50) }, (_, k) => ({
    x: hash01(4.3 * k + 2) * w,
    y: h * (0.2 + 0.7 * hash01(6.7 * k)),
    size: h * (0.18 + 0.16 * hash01(2.1 * k)),
  }));
  for (const { x, y, size } of trees
    .filter((tree) => Math.abs(tree.y - riverY(tree.x)) >= 0.12 * h)
    .toSorted((a, b) => a.y - b.y))
    plant(ctx, w, x, y, size, forest, -0.2);
}

/** Paints rocks and grass close to the viewer, dark so that the eye finds the sky. */
export function paintRocks(ctx: Ctx, w: number, h: number, { rock, rockRim, grass }: FlightPalette): void {
  const count = Math.max(4, Math.round(w / 260));
  for (let k = 0; k < count; k++) {
    const half = w * (0.05 + 0.06 * hash01(3.7 * k + 1));
    const height = h * (0.45 + 0.4 * hash01(5.3 * k + 2));
    wrapDraw(w, ((k + 0.5 + 0.5 * (hash01(7.9 * k) - 0.5)) / count) * w, 1.3 * half, (x) =>
      drawRock(ctx, x, half, height, h, k, rock, rockRim),
    );
  }
  const tufts = Math.round(w / 40);
  for (let k = 0; k < tufts; k++) {
    const height = h * (0.12 + 0.16 * hash01(4.9 * k));
    wrapDraw(w, hash01(9.1 * k + 3) * w, height, (x) => {
      for (let blade = 0; blade < 4; blade++) {
        const [foot, lean] = [x + (blade - 1.5) * 0.16 * height, (blade - 1.5) * 0.3 * height];
        fillPolygon(ctx, grass[blade % 2], [
          [foot - 0.07 * height, h + 1],
          [foot + lean, h - height * (0.7 + 0.3 * hash01(blade + 3 * k))],
          [foot + 0.07 * height, h + 1],
        ]);
      }
    });
  }
}

const arch = [
  [-1, 0],
  [-0.62, 0.62],
  [-0.2, 0.96],
  [0.3, 1],
  [0.72, 0.55],
  [1, 0],
] as const;

function drawRock(
  ctx: Ctx,
  x: number,
  half: number,
  height: number,
  h: number,
  k: number,
  tone: ToneSet,
  rim: string,
): void {
  const jitter = (i: number, seed: number) => (i === 0 || i === arch.length - 1 ? 0 : hash01(seed * i + 13 * k) - 0.5);
  const outline = arch.map(([dx, dy], i): Point => [
    x + (dx + 0.2 * jitter(i, 2.3)) * half,
    h + 2 - (dy + 0.24 * jitter(i, 5.9)) * height,
  ]);
  const inner: Point = [x + 0.1 * half, h + 2 - 0.45 * height];
  ctx.lineJoin = ctx.lineCap = "round";
  outline.slice(1).forEach((to, i) => {
    const from = outline[i];
    const [nx, ny] = [to[1] - from[1], from[0] - to[0]];
    const facing = (nx * -0.6 + ny * 0.8) / (Math.hypot(nx, ny) || 1);
    fillFacet(ctx, layerColour(tone, 0.5 - 0.45 * facing), [inner, from, to]);
  });
  fillFacet(ctx, layerColour(tone, 0.08), [inner, outline[0], outline[outline.length - 1]]);
  strokePoly(ctx, outline.slice(1, -1), rim, Math.max(1, 0.02 * height));
}
