import type { Point } from "../../../mesh/polygons";
import { stoneCellSpec } from "../../../scenery/stone/stoneCells";
import type { GroundPoint, StoneMeshBuilder } from "../../../scenery/stone/stoneMeshBuilder";
import { finial } from "./finial";

const stone = stoneCellSpec("STONE", 2);

/**
 * A pierced gable from one point of the ground plan to another, `h` high: of tracery in `ow`, with crockets and a
 * flower of solid stone when `detailed`.
 */
export function gablet(
  b: StoneMeshBuilder,
  ow: StoneMeshBuilder,
  p0: GroundPoint,
  p1: GroundPoint,
  y: number,
  h: number,
  colour: number,
  detailed: boolean,
): void {
  const [dx, dz] = [p1[0] - p0[0], p1[1] - p0[1]];
  const width = Math.hypot(dx, dz);
  const feet = [p0, p1].map(([x, z]): Point => [x, y, z]);
  const apex: Point = [p0[0] + dx / 2, y + h, p0[1] + dz / 2];
  ow.poly([...feet, apex], colour, stoneCellSpec("STONE", Math.max(0.8, width / 3), undefined, feet[0]));
  if (!detailed) return;

  const m = Math.max(0.25, 0.05 * width);
  const crockets = Math.max(2, Math.round(h / 1.6));
  for (const foot of feet) {
    b.beam(foot, apex, m, 1.4 * m, colour, stone);
    for (let j = 1; j < crockets; j++) {
      const share = j / crockets;
      const at = foot[1] + share * h + 0.9 * m;
      const [x, z] = [0, 2].map((axis) => foot[axis] + share * (apex[axis] - foot[axis]));
      b.prism(x, z, at - 0.3 * m, at + 0.9 * m, 0.55 * m, 0, 3, colour, stone, { rot: Math.atan2(dz, dx) });
    }
  }
  finial(b, apex[0], apex[1] - 0.3 * m, apex[2], Math.max(1, 0.22 * width), colour, false);
}
