import { clamp } from "../../../core/numbers";
import { hash01 } from "../../kit/numbers";
import type { Ctx } from "../../kit/paint";
import type { AvalancheState } from "../avalancheState";
import { trianglePath } from "../art/shapes";
import { screenX, screenY, type AvalancheScene } from "./avalancheScene";

const columnM = 3.2;
/** Depths of the mesh's rows below the road, in metres. One more row lies below the picture. */
const depthsM = [0, 1.4, 3.6, 7, 12.5];
const rows = depthsM.length + 1;
const shadesPerBand = 6;

// Vertices of the mesh and the height of the snow there, column by column. The arrays grow with the widest picture.
let xs = new Float64Array(0);
let ys = new Float64Array(0);
let heaps = new Float64Array(0);
/** Shade of each triangle, from 0 (dark) to `shadesPerBand` − 1. */
let lights = new Uint8Array(0);

/** The snow field below the road. */
export function drawSlope(ctx: Ctx, scene: AvalancheScene, state: AvalancheState): void {
  const first = Math.floor(scene.fromM / columnM) - 1;
  const columns = Math.ceil(scene.toM / columnM) + 2 - first;
  if (xs.length < columns * rows) {
    [xs, ys, heaps] = [
      new Float64Array(columns * rows),
      new Float64Array(columns * rows),
      new Float64Array(columns * rows),
    ];
    lights = new Uint8Array(2 * columns * rows);
  }
  for (let c = 0; c < columns; c++) placeColumn(scene, state, first + c, c * rows);
  ctx.lineWidth = 0.8;
  ctx.lineJoin = "round";
  for (let band = 0; band < rows - 1; band++) {
    let highest = scene.h;
    for (let c = 0; c < columns; c++) highest = Math.min(highest, ys[c * rows + band]);
    if (highest >= scene.h) break;
    lightBand(first, columns, band);
    for (let shade = 0; shade < shadesPerBand; shade++)
      fillShade(ctx, scene.shades.slope[band][shade], first, columns, band, shade);
  }
}

function placeColumn(scene: AvalancheScene, state: AvalancheState, column: number, at: number): void {
  const { ppm, roadT, h } = scene;
  for (let row = 0; row < rows; row++) {
    const rough = hash01(3.7 * column + 11.3 * row);
    const x = columnM * (column + (row === 0 ? 0 : (hash01(5.1 * column + 7.9 * row) - 0.5) * 0.6));
    xs[at + row] = screenX(scene, x);
    heaps[at + row] = hash01(1.3 * column + 17.7 * row);
    ys[at + row] =
      row === rows - 1
        ? Math.max(h + 12, ys[at + row - 1] + ppm)
        : screenY(scene, state, columnM * column) +
          0.6 * roadT +
          (depthsM[row] + (row === 0 ? 0 : (rough - 0.5) * 0.8)) * ppm;
  }
}

/** Whether the diagonal that cuts a cell into two triangles falls to the right. */
const isFalling = (column: number, band: number) => hash01(2.9 * column + 13.1 * band) > 0.5;

/**
 * Chooses the shades of a band's triangles. The sun is low and on the right, so faces that fall away to the right are
 * lit.
 */
function lightBand(first: number, columns: number, band: number): void {
  for (let c = 0; c < columns - 1; c++) {
    const a = c * rows + band;
    const b = a + rows;
    const d = a + 1;
    const e = b + 1;
    const falling = isFalling(first + c, band);
    lights[2 * a] = falling ? lightOf(a, b, e) : lightOf(a, b, d);
    lights[2 * a + 1] = falling ? lightOf(a, e, d) : lightOf(b, e, d);
  }
}

function lightOf(a: number, b: number, c: number): number {
  const abX = xs[b] - xs[a];
  const abY = ys[b] - ys[a];
  const abZ = heaps[b] - heaps[a];
  const acX = xs[c] - xs[a];
  const acY = ys[c] - ys[a];
  const acZ = heaps[c] - heaps[a];
  const area = abX * acY - abY * acX || 1;
  // Slope of the triangle to the right and downwards, as if heaps of snow were as high as a column is wide.
  const width = Math.abs(xs[rows] - xs[0]) || 1;
  const toRight = ((abZ * acY - acZ * abY) / area) * width;
  const toFoot = ((acZ * abX - abZ * acX) / area) * width;
  return clamp(Math.round(2.5 - 2.2 * toRight + 0.8 * toFoot), 0, shadesPerBand - 1);
}

function fillShade(ctx: Ctx, colour: string, first: number, columns: number, band: number, shade: number): void {
  let isEmpty = true;
  for (let c = 0; c < columns - 1; c++) {
    const a = c * rows + band;
    if (lights[2 * a] !== shade && lights[2 * a + 1] !== shade) continue;
    if (isEmpty) {
      ctx.fillStyle = ctx.strokeStyle = colour;
      ctx.beginPath();
      isEmpty = false;
    }
    const b = a + rows;
    const d = a + 1;
    const e = b + 1;
    const falling = isFalling(first + c, band);
    if (lights[2 * a] === shade)
      trianglePath(ctx, xs[a], ys[a], xs[b], ys[b], xs[falling ? e : d], ys[falling ? e : d]);
    if (lights[2 * a + 1] === shade)
      trianglePath(ctx, xs[falling ? a : b], ys[falling ? a : b], xs[e], ys[e], xs[d], ys[d]);
  }
  if (isEmpty) return;
  ctx.fill();
  // Closes the seams between the faces.
  ctx.stroke();
}
