import { hash01 } from "../../kit/numbers";
import type { FourShades } from "./avalancheThemes";
import { trianglePath } from "./shapes";

const corners = 7;
const [xs, ys, shades] = [new Float64Array(corners + 1), new Float64Array(corners + 1), new Uint8Array(corners)];

const shadeOf = (facing: number) => (facing > 0.6 ? 0 : facing > 0.1 ? 1 : facing > -0.5 ? 2 : 3);

/** Place and shape of a lump. Whoever draws many fills the same record each time. */
export interface Lump {
  x: number;
  y: number;
  radius: number;
  rotation: number;
  seed: number;
}

/** A lump of snow or rock with seven sides, lit from the upper right. */
export function drawFacetedLump(
  ctx: CanvasRenderingContext2D,
  { x, y, radius, rotation, seed }: Lump,
  colours: FourShades,
): void {
  for (let k = 0; k < corners; k++) {
    const angle = rotation + (2 * Math.PI * k) / corners + (hash01(3.1 * seed + k) - 0.5) * 0.5;
    const away = radius * (0.82 + 0.3 * hash01(5.7 * seed + k));
    xs[k] = x + away * Math.cos(angle);
    ys[k] = y + away * Math.sin(angle);
    shades[k] = shadeOf(Math.cos(angle + Math.PI / corners + Math.PI / 4));
  }
  xs[corners] = xs[0];
  ys[corners] = ys[0];
  ctx.fillStyle = colours[2];
  ctx.beginPath();
  for (let k = 0; k < corners; k++) {
    if (k === 0) ctx.moveTo(xs[0], ys[0]);
    else ctx.lineTo(xs[k], ys[k]);
  }
  ctx.fill();
  const innerX = x + 0.2 * radius;
  const innerY = y - 0.2 * radius;
  for (let shade = 0; shade < 4; shade++) {
    if (shade === 2) continue;
    ctx.fillStyle = colours[shade];
    ctx.beginPath();
    for (let k = 0; k < corners; k++)
      if (shades[k] === shade) trianglePath(ctx, innerX, innerY, xs[k], ys[k], xs[k + 1], ys[k + 1]);
    ctx.fill();
  }
}
