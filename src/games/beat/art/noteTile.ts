import { edgeLight, octagon, polygonPath, shadeHex, type Point } from "./shapes";

type Ctx = CanvasRenderingContext2D;

/** In tile units: the octagon, how thick it is, and the picture with the octagon's middle in it. */
export const tileSize = { w: 100, h: 42, thick: 14, pictureW: 104, pictureH: 60, middleX: 52, middleY: 23 } as const;
const missedColour = "#4a5262";

interface TileLook { colour: string; sides: readonly [number, number, number]; facets: number; highlight: number; upperRim: number; rim: number }

const live = (colour: string): TileLook => ({ colour, sides: [-0.3, 0, 0.17], facets: 1, highlight: 0.28, upperRim: 0.8, rim: 0.3 });
const missed: TileLook = { colour: missedColour, sides: [-0.55, -0.4, -0.3], facets: 0.4, highlight: 0.06, upperRim: 0.15, rim: 0.08 };

/** A cut stone, seen from above. Without a colour it is one that was missed. */
export function drawNoteTile(ctx: Ctx, laneColour?: string): void {
  const { colour, sides, facets, highlight, upperRim, rim } = laneColour ? live(laneColour) : missed;
  const { w, h, thick, middleX, middleY } = tileSize;
  const outline = octagon(w, h);
  ctx.save();
  ctx.translate(middleX, middleY);
  ctx.lineJoin = "round";
  // The lower edges run from right to left.
  sides.forEach((shade, i) => {
    const [from, to] = [outline[5 - i], outline[6 - i]];
    ctx.fillStyle = shadeHex(colour, shade);
    polygonPath(ctx, [from, to, [to[0], to[1] + thick], [from[0], from[1] + thick]]);
    ctx.fill();
  });
  strokeAlong(ctx, outline.slice(3, 7).map(([x, y]): Point => [x, y + thick]), 1.4, 0.5 * upperRim);

  const apex: Point = [-5, -2.52];
  outline.forEach((from, k) => {
    const to = outline[(k + 1) % outline.length];
    const facing = edgeLight(from, to);
    ctx.fillStyle = ctx.strokeStyle = shadeHex(colour, facing > 0 ? (0.04 + 0.26 * facing) * facets : 0.24 * facing * facets);
    ctx.lineWidth = 0.6;
    polygonPath(ctx, [from, to, apex]);
    ctx.fill();
    ctx.stroke();
  });
  ctx.fillStyle = shadeHex(colour, 0.12 * facets);
  polygonPath(ctx, octagon(0.46 * w, 0.46 * h));
  ctx.fill();
  ctx.fillStyle = `rgba(255,255,255,${highlight})`;
  polygonPath(ctx, [outline[7], outline[0], [6, -0.5 * h], [-16, -0.06 * h], [-0.42 * w, 0.02 * h]]);
  ctx.fill();
  strokeAlong(ctx, [...outline, outline[0]], 1.2, rim);
  strokeAlong(ctx, [outline[6], outline[7], outline[0], outline[1]], 2.2, upperRim);
  ctx.restore();
}

function strokeAlong(ctx: Ctx, points: readonly Point[], width: number, alpha: number): void {
  ctx.strokeStyle = `rgba(255,255,255,${alpha})`;
  ctx.lineWidth = width;
  ctx.beginPath();
  points.forEach(([x, y], i) => i === 0 ? ctx.moveTo(x, y) : ctx.lineTo(x, y));
  ctx.stroke();
}
