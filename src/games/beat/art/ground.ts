import { clamp } from "../../../core/numbers";
import type { Steps } from "../../../core/steps";
import { hash01 } from "../../kit/numbers";
import { fillFacet, radialFade, tracePolygon, verticalFade, type Ctx, type Point } from "../../kit/paint";
import { hexToRgba, mixHex } from "../../kit/palette";
import { drawVignette } from "../../kit/panels";
import { beatDepthScale, depthY, farDepth, laneCentre, nearDepth, roadX, type BeatLayout } from "../beatLayout";
import { laneColours, type BeatTheme } from "./beatThemes";
import { shadeHex } from "./shapes";

const terrainX = [1.06, 1.3, 1.65, 2.1, 2.7, 3.5, 4.6, 6, 8, 11, 15, 21, 30, 44, 66];
const gridX = [1.45, 1.9, 2.5, 3.3, 4.4, 6, 8.2, 11.5, 16, 23];

/** Paints the ground step by step, in screen coordinates. */
export function* drawBeatGround(ctx: Ctx, layout: BeatLayout, theme: BeatTheme): Steps {
  const { w, h, hy, hitY } = layout;
  ctx.fillStyle = theme.groundFar;
  ctx.fillRect(0, hy, w, h - hy);
  const depths = rowDepths(layout);
  for (const side of [-1, 1]) yield* drawTerrain(ctx, layout, theme, depths, side);
  drawRoad(ctx, layout, theme, depths);
  yield;
  drawGrid(ctx, layout, theme);
  ctx.fillStyle = verticalFade(ctx, hy, hy + 0.2 * (hitY - hy), [
    [0, hexToRgba(theme.haze, 0.9)],
    [1, hexToRgba(theme.haze, 0)],
  ]);
  ctx.fillRect(0, hy, w, h - hy);
  yield;
  drawVignette(ctx, w, h, theme.vignette);
}

/** Depths of the rows of facets, closer together the nearer they are. */
function rowDepths(layout: BeatLayout): number[] {
  const depths: number[] = [];
  for (
    let z = 32;
    depthY(layout, z) <= layout.h + 8 && 3 + 9 * z > 0.4;
    z = z > 1.5 ? 0.7 * z : z - (z > 0.3 ? 0.2 : 0.1)
  )
    depths.push(z);
  return [...depths, nearDepth];
}

function* drawTerrain(
  ctx: Ctx,
  layout: BeatLayout,
  { groundFar, groundNear, light }: BeatTheme,
  depths: readonly number[],
  side: number,
): Steps {
  const rows = depths.map((z, row) => {
    const scale = beatDepthScale(z);
    const spacing = row === 0 ? 0 : depthY(layout, z) - depthY(layout, depths[row - 1]);
    return terrainX.map((x, column): Point => {
      // The first column follows the road.
      const shift = column === 0 ? 0 : hash01(row * 17.3 + column * 3.1 + side) - 0.5;
      const rise =
        Math.max(0, x - 1.1) ** 0.75 *
        (0.25 + 0.75 * hash01(row * 5.7 + column * 9.1 + side)) *
        0.06 *
        layout.half *
        scale;
      return [
        roadX(layout, side * x * (1 + 0.16 * shift), z),
        Math.max(layout.hy, depthY(layout, z) + 0.4 * shift * spacing - rise),
      ];
    });
  });
  for (let row = 1; row < rows.length; row++) {
    const farness = clamp(1 - 1.15 * Math.sqrt(beatDepthScale(depths[row])), 0, 1);
    const base = mixHex(groundNear, groundFar, farness);
    for (let column = 1; column < terrainX.length; column++) {
      const [a, b, c, d] = [rows[row - 1][column - 1], rows[row - 1][column], rows[row][column], rows[row][column - 1]];
      const tinted = column <= 2 ? mixHex(base, light, column === 1 ? 0.1 : 0.04) : base;
      const shade = (k: number) => shadeHex(tinted, 0.12 * (hash01(row * 11.9 + column * 2.3 + k + side) - 0.5));
      const isEven = (row + column) % 2 === 0;
      fillFacet(ctx, shade(0.2), [a, b, isEven ? c : d]);
      fillFacet(ctx, shade(0.7), [isEven ? a : b, c, d]);
    }
    if (row % 4 === 0) yield;
  }
}

const roadPath = (ctx: Ctx, layout: BeatLayout, left: number, right: number) => {
  const [farY, nearY] = [depthY(layout, farDepth), depthY(layout, nearDepth)];
  tracePolygon(ctx, [
    [roadX(layout, left, farDepth), farY],
    [roadX(layout, right, farDepth), farY],
    [roadX(layout, right, nearDepth), nearY],
    [roadX(layout, left, nearDepth), nearY],
  ]);
};

function drawRoad(
  ctx: Ctx,
  layout: BeatLayout,
  { roadFar, roadNear, glow }: BeatTheme,
  depths: readonly number[],
): void {
  const { w, h, hy, hitY, cx } = layout;
  ctx.fillStyle = shadeHex(roadNear, -0.4);
  roadPath(ctx, layout, -1.07, 1.07);
  ctx.fill();
  ctx.fillStyle = verticalFade(ctx, hy, h, [
    [0, roadFar],
    [0.35, mixHex(roadFar, roadNear, 0.6)],
    [1, roadNear],
  ]);
  roadPath(ctx, layout, -1, 1);
  ctx.fill();
  for (let row = 1; row < depths.length; row++) {
    const [far, near] = [depths[row - 1], depths[row]];
    for (let column = 0; column < 4; column++) {
      const at = (x: number, z: number): Point => [roadX(layout, x, z), depthY(layout, z)];
      const left = -1 + 0.5 * column;
      const facet = (k: number) => {
        const dice = hash01(row * 7.7 + column * 3.3 + k);
        return dice > 0.73
          ? `rgba(255,255,255,${((0.03 * (dice - 0.73)) / 0.27).toFixed(3)})`
          : `rgba(0,0,0,${(0.08 * (1 - dice / 0.73)).toFixed(3)})`;
      };
      for (const [k, points] of [
        [at(left, far), at(left + 0.5, far), at(left, near)],
        [at(left + 0.5, far), at(left + 0.5, near), at(left, near)],
      ].entries()) {
        ctx.fillStyle = facet(0.4 * k);
        tracePolygon(ctx, points);
        ctx.fill();
      }
    }
  }
  laneColours.forEach((colour, lane) => {
    ctx.fillStyle = verticalFade(ctx, hy, hitY, [
      [0, hexToRgba(colour, 0)],
      [1, hexToRgba(colour, 0.16)],
    ]);
    roadPath(ctx, layout, laneCentre(lane) - 0.25, laneCentre(lane) + 0.25);
    ctx.fill();
  });
  ctx.save();
  ctx.translate(cx, hy);
  ctx.scale(0.32, 1);
  ctx.fillStyle = radialFade(ctx, 0, 0, 0, h - hy, [
    [0, hexToRgba(glow, 0.16)],
    [1, hexToRgba(glow, 0)],
  ]);
  ctx.fillRect(-w / 0.64, 0, w / 0.32, h - hy);
  ctx.restore();
}

function drawGrid(ctx: Ctx, layout: BeatLayout, { grid }: BeatTheme): void {
  const nearest = -0.72;
  ctx.strokeStyle = verticalFade(ctx, layout.hy, layout.h, [
    [0, hexToRgba(grid, 0)],
    [0.25, hexToRgba(grid, 0.22)],
    [1, hexToRgba(grid, 0.55)],
  ]);
  ctx.lineWidth = 1.3;
  ctx.beginPath();
  for (const x of gridX) {
    for (const side of [-1, 1]) {
      ctx.moveTo(roadX(layout, side * x, farDepth), depthY(layout, farDepth));
      ctx.lineTo(roadX(layout, side * x, nearest), depthY(layout, nearest));
    }
  }
  ctx.stroke();
}
