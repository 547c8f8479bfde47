import { tracePolygon, type Ctx, type Point } from "../../kit/paint";
import type { GameDevice } from "../../records";
import { laneColours } from "./beatThemes";
import { drawLaneSign, laneLooks } from "./laneSigns";
import { edgeLight, octagon, shadeHex } from "./shapes";

/** Sizes in units of the tile: its top, its thickness, the whole picture, and the top's centre within the picture. */
export const tileSize = { w: 100, h: 42, thick: 14, pictureW: 104, pictureH: 60, middleX: 52, middleY: 23 } as const;
const missedColour = "#4a5262";

interface TileLook {
  colour: string;
  sides: readonly [number, number, number];
  facets: number;
  highlight: number;
  upperRim: number;
  rim: number;
}

const live = (colour: string): TileLook => ({
  colour,
  sides: [-0.3, 0, 0.17],
  facets: 1,
  highlight: 0.28,
  upperRim: 0.8,
  rim: 0.3,
});
const missed: TileLook = {
  colour: missedColour,
  sides: [-0.55, -0.4, -0.3],
  facets: 0.4,
  highlight: 0.06,
  upperRim: 0.15,
  rim: 0.08,
};

/** Draws a note as a cut stone with the sign of its button, seen from above. Without `lane` it is a missed note. */
export function drawNoteTile(ctx: Ctx, lane?: number, device: GameDevice = "buttons"): void {
  const { colour, sides, facets, highlight, upperRim, rim } = lane === undefined ? missed : live(laneColours[lane]);
  const { w, h, thick, middleX, middleY } = tileSize;
  const outline =
    lane === undefined ? octagon(w, h) : laneLooks[lane].outline.map(([x, y]): Point => [(x * w) / 2, (y * h) / 2]);
  ctx.save();
  ctx.translate(middleX, middleY);
  ctx.lineJoin = "round";
  // The outline runs clockwise, so its lower edges go from right to left.
  sides.forEach((shade, i) => {
    const [from, to] = [outline[5 - i], outline[6 - i]];
    ctx.fillStyle = shadeHex(colour, shade);
    tracePolygon(ctx, [from, to, [to[0], to[1] + thick], [from[0], from[1] + thick]]);
    ctx.fill();
  });
  strokeAlong(
    ctx,
    outline.slice(3, 7).map(([x, y]): Point => [x, y + thick]),
    1.4,
    0.5 * upperRim,
  );

  const apex: Point = [-5, -2.52];
  outline.forEach((from, k) => {
    const to = outline[(k + 1) % outline.length];
    const facing = edgeLight(from, to);
    ctx.fillStyle = ctx.strokeStyle = shadeHex(
      colour,
      facing > 0 ? (0.04 + 0.26 * facing) * facets : 0.24 * facing * facets,
    );
    ctx.lineWidth = 0.6;
    tracePolygon(ctx, [from, to, apex]);
    ctx.fill();
    ctx.stroke();
  });
  if (lane === undefined) {
    ctx.fillStyle = shadeHex(colour, 0.12 * facets);
    tracePolygon(ctx, octagon(0.46 * w, 0.46 * h));
    ctx.fill();
  }
  ctx.fillStyle = `rgba(255,255,255,${highlight})`;
  tracePolygon(ctx, [outline[7], outline[0], [6, -0.5 * h], [-16, -0.06 * h], [-0.42 * w, 0.02 * h]]);
  ctx.fill();
  strokeAlong(ctx, [...outline, outline[0]], 1.2, rim);
  strokeAlong(ctx, [outline[6], outline[7], outline[0], outline[1]], 2.2, upperRim);
  if (lane !== undefined) drawFace(ctx, lane, device, outline);
  ctx.restore();
}

const ink = "#120822";

function drawFace(ctx: Ctx, lane: number, device: GameDevice, outline: readonly Point[]): void {
  const { isDark } = laneLooks[lane];
  ctx.fillStyle = isDark ? ink : shadeHex(laneColours[lane], 0.3);
  tracePolygon(
    ctx,
    outline.map(([x, y]): Point => [0.88 * x, 0.8 * y]),
  );
  ctx.fill();
  drawLaneSign(ctx, lane, device, 0.66 * tileSize.h, isDark ? "#ffffff" : ink);
}

function strokeAlong(ctx: Ctx, points: readonly Point[], width: number, alpha: number): void {
  ctx.strokeStyle = `rgba(255,255,255,${alpha})`;
  ctx.lineWidth = width;
  ctx.beginPath();
  points.forEach(([x, y], i) => (i === 0 ? ctx.moveTo(x, y) : ctx.lineTo(x, y)));
  ctx.stroke();
}
