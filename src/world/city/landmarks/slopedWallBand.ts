import type { Point } from "../../mesh/polygons";
import type { ModernCell } from "../atlas/modernCells";
import { type AtlasMeshBuilder, type GroundPoint, modernCellSpec } from "../mesh/atlasMeshBuilder";

/**
 * Leaning walls between two outlines with the same number of points. Their tiles run on around the corners, and storeys
 * stay level.
 */
export function slopedWallBand(
  builder: AtlasMeshBuilder,
  lower: readonly GroundPoint[],
  upper: readonly GroundPoint[],
  y0: number,
  y1: number,
  colour: number,
  cell: ModernCell,
  su: number,
  sv: number,
  open = false,
): void {
  const tiles = modernCellSpec(cell, su, sv);
  const mean = (values: readonly number[]) => values.reduce((sum, value) => sum + value, 0) / values.length;
  const inside: Point = [mean(lower.map(([x]) => x)), (y0 + y1) / 2, mean(lower.map(([, z]) => z))];
  const top = mean(lower.map(([x, z], i) => Math.hypot(upper[i][0] - x, y1 - y0, upper[i][1] - z))) / sv;
  let u = 0;
  for (let i = 0; i < lower.length - (open ? 1 : 0); i++) {
    const next = (i + 1) % lower.length;
    const end = u + Math.hypot(lower[next][0] - lower[i][0], lower[next][1] - lower[i][1]) / su;
    const at = ([x, z]: GroundPoint, y: number): Point => [x, y, z];
    const [a, b, c, d] = [at(lower[i], y0), at(lower[next], y0), at(upper[next], y1), at(upper[i], y1)];
    builder.poly([a, b, c], colour, tiles, {
      inside,
      uvs: [
        [u, 0],
        [end, 0],
        [end, top],
      ],
    });
    builder.poly([a, c, d], colour, tiles, {
      inside,
      uvs: [
        [u, 0],
        [end, top],
        [u, top],
      ],
    });
    u = end;
  }
}
