import type { Point } from "../../../mesh/polygons";
import { ringCorners } from "../../../mesh/solids";
import { stoneCellSpec } from "../../../scenery/stone/stoneCells";
import type { GroundPoint } from "../../../scenery/stone/stoneMeshBuilder";
import { gablet } from "../gothic/gablet";
import { pinnacle } from "../gothic/pinnacle";
import { type CathedralContext, palette } from "./cathedralContext";

const x = 11;
const [foot, top, tip] = [70, 104, 109];
const lanternR = 3.3;
const starY = 106.6;
const metal = stoneCellSpec("PLAIN", 1);

/** A slender spire of lead over the crossing, with a gilded star. */
export function crossingTurret({ b, ow, hi }: CathedralContext): void {
  const { roof, gold } = palette;
  b.prism(x, 0, 54, foot, lanternR, lanternR, 8, roof, stoneCellSpec("LANCET4", 2.53, 8, [x, 54, 0]), { top: null });
  if (hi) {
    const ring = (radius: number) => ringCorners(x, 0, 0, radius, 8).map(([px, , pz]): GroundPoint => [px, pz]);
    const corners = ring(lanternR + 0.3);
    corners.forEach((corner, k) => {
      gablet(b, ow, corner, corners[(k + 1) % 8], 68.5, 5, roof, true);
    });
    for (const [px, pz] of ring(lanternR + 0.2)) pinnacle(b, px, 69, pz, 5, 0.3, roof, true);
    for (const y of [80, 90]) {
      const radius = lanternR * (1 - (y - foot) / (top - foot)) + 0.12;
      b.prism(x, 0, y, y + 0.5, radius, radius, 8, gold, metal);
    }
  }
  b.prism(x, 0, foot, top, lanternR, 0, 8, roof, stoneCellSpec("ROOF", 1.5));
  b.beam([x, 103, 0], [x, tip, 0], 0.3, 0.3, gold, metal);
  for (const degrees of [0, 45, 135]) {
    const [out, up] = [2.1 * Math.cos((degrees * Math.PI) / 180), 2.1 * Math.sin((degrees * Math.PI) / 180)];
    const rays: Point[] = [
      [out, up, 0],
      [0, up, out],
    ];
    for (const [dx, dy, dz] of rays)
      b.beam([x - dx, starY - dy, -dz], [x + dx, starY + dy, dz], 0.22, 0.22, gold, metal, true);
  }
}
