import { clamp } from "../../../core/numbers";
import type { Steps } from "../../../core/steps";
import { hash01 } from "../../kit/numbers";
import { fillFacet, verticalFade, type Ctx, type Point } from "../../kit/paint";
import { hexToRgba, mixHex } from "../../kit/palette";
import { layerColour, type ToneSet } from "./flightPalettes";
import { periodicNoise } from "./periodicNoise";
import { wrapDraw } from "./shapes";

export interface RidgeOptions {
  seed: number;
  columns: number;
  rows: number;
  /** Highest crest and how far down others lie, as shares of the picture's height. */
  top: number;
  vary: number;
  peaks: number;
  tone: ToneSet;
  haze: number;
  snow?: { line: number; colour: string };
  rim?: string;
}

/**
 * Paints a ridge of lit triangles whose left and right ends join. Returns its crest, so that trees can be put on it.
 */
export function* paintRidge(ctx: Ctx, w: number, h: number, options: RidgeOptions): Steps<readonly Point[]> {
  const { rows, columns, seed, rim } = options;
  const grid = ridgeGrid(w, h, options);
  const [crest] = grid;
  const highest = Math.min(...crest.map(([, y]) => y));
  ctx.lineJoin = "round";
  for (let r = 0; r < rows; r++) {
    for (let j = 0; j < columns; j++) {
      const [a, b, c, d] = [grid[r][j], grid[r][j + 1], grid[r + 1][j], grid[r + 1][j + 1]];
      const light = cellLight(crest, j, r, w / columns, options);
      const halves =
        (r + j) % 2 === 0
          ? ([
              [a, b, d],
              [a, d, c],
            ] as const)
          : ([
              [a, b, c],
              [b, d, c],
            ] as const);
      halves.forEach(([p, q, s], k) => {
        const t = clamp(
          light + (k === 0 ? 0.08 : -0.08) + 0.12 * (hash01(9.7 * j + 1.3 * r + 5.1 * k + seed) - 0.5),
          0,
          1,
        );
        const colour = facetColour((p[1] + q[1] + s[1]) / 3, t, j, h, highest, options);
        fillFacet(ctx, colour, [p, q, s]);
        // Triangles that reach over one edge are painted again at the other one, so that the ends join.
        if (j === 0) fillFacet(ctx, colour, [aside(p, w), aside(q, w), aside(s, w)]);
        if (j === columns - 1) fillFacet(ctx, colour, [aside(p, -w), aside(q, -w), aside(s, -w)]);
      });
    }
    yield;
  }
  if (rim) paintRim(ctx, w, crest, rim);
  layHaze(ctx, w, h, highest, options);
  return crest;
}

const aside = ([x, y]: Point, by: number): Point => [x + by, y];

function ridgeGrid(w: number, h: number, { seed, columns, rows, top, vary, peaks }: RidgeOptions): readonly Point[][] {
  const noise = periodicNoise(columns, seed, peaks, 3);
  const [least, most] = [Math.min(...noise), Math.max(...noise)];
  // The crest stays within the picture, or it would lose its peak.
  const crestY = noise.map((value, j) =>
    Math.max(
      2,
      h * (top + (1 - ((value - least) / (most - least || 1)) ** 1.6) * vary) +
        (hash01(7.1 * j + seed) - 0.5) * h * vary * 0.22,
    ),
  );
  const columnW = w / columns;
  return Array.from({ length: rows + 1 }, (_, r) => {
    const row = crestY.map((crest, j): Point => {
      const x = (j + (hash01(3.7 * j + 11.3 * r + seed) - 0.5) * (r === 0 ? 0.35 : 0.8)) * columnW;
      if (r === rows) return [x, h + 2];
      const down = r === 0 ? 0 : ((hash01(5.3 * j + 2.9 * r + seed) - 0.5) * 0.75 * (h - crest)) / rows;
      return [x, crest + (h + 2 - crest) * (r / rows) ** 1.15 + down];
    });
    return [...row, aside(row[0], w)];
  });
}

/** Light on a cell of the ridge, 0 to 1. High up, slopes that face the low sun shine; further down, chance decides. */
function cellLight(
  crest: readonly Point[],
  j: number,
  r: number,
  columnW: number,
  { rows, seed }: RidgeOptions,
): number {
  const depth = (r + 0.5) / rows;
  const slope = (crest[j + 1][1] - crest[j][1]) / columnW;
  const chance = (hash01(3.1 * j + 7.7 * r + seed) - 0.5) * 1.6;
  return 0.5 + 0.45 * Math.tanh(1.5 * (slope * Math.sqrt(1 - depth) + chance * depth));
}

function facetColour(
  y: number,
  light: number,
  j: number,
  h: number,
  highest: number,
  { tone, haze, snow, seed }: RidgeOptions,
): string {
  let colour = layerColour(tone, light);
  if (snow && y < h * snow.line + (hash01(1.9 * j + seed) - 0.5) * 0.08 * h)
    colour = mixHex(colour, snow.colour, 0.15 + 0.6 * light * light);
  const depth = clamp((y - highest) / (h - highest), 0, 1);
  return mixHex(colour, tone.haze, haze * depth ** 1.5);
}

function paintRim(ctx: Ctx, w: number, crest: readonly Point[], colour: string): void {
  ctx.strokeStyle = colour;
  ctx.lineWidth = 1.1;
  ctx.beginPath();
  for (let t = 1; t < crest.length; t++) {
    if (crest[(t + 1) % crest.length][1] < crest[t][1]) continue;
    wrapDraw(w, crest[t][0], (2 * w) / crest.length, (x) => {
      ctx.moveTo(x + crest[t - 1][0] - crest[t][0], crest[t - 1][1]);
      ctx.lineTo(x, crest[t][1]);
    });
  }
  ctx.stroke();
}

/** Paints haze on the ridge, not beside it, thicker towards its foot. */
function layHaze(ctx: Ctx, w: number, h: number, highest: number, { tone, haze }: RidgeOptions): void {
  ctx.globalCompositeOperation = "source-atop";
  ctx.fillStyle = verticalFade(ctx, highest + 0.35 * (h - highest), h, [
    [0, hexToRgba(tone.haze, 0)],
    [1, hexToRgba(tone.haze, 0.7 * haze)],
  ]);
  ctx.fillRect(0, 0, w, h);
  ctx.globalCompositeOperation = "source-over";
}

/** Height of a crest at `x`, counted from the top of the picture; beyond its ends, that of the nearest end. */
export function profileAt(crest: readonly Point[], x: number): number {
  const next = crest.findIndex(([at]) => at >= x);
  if (next <= 0) return crest[next === 0 ? 0 : crest.length - 1][1];
  const [[x0, y0], [x1, y1]] = [crest[next - 1], crest[next]];
  return y0 + ((y1 - y0) * (x - x0)) / (x1 - x0 || 1);
}
