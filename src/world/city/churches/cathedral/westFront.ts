import type { Point } from "../../../mesh/polygons";
import { stoneCellSpec } from "../../../scenery/stone/stoneCells";
import { pointedPortal, type PortalShape } from "../gothic/pointedPortal";
import {
  type CathedralContext,
  cathedralGablet,
  clerestoryZ,
  eaves,
  flatRoof,
  palette,
  parapet,
  sides,
  sideWall,
} from "./cathedralContext";

export const westX = -69;
const halfM = 8.5;
const portal: PortalShape = { w: 6, a: 9, n: 5, s: 0.7, c: 7.2, l: 21.5 };

/** Between the towers: the main door under the great window. */
export function westFront(context: CathedralContext): void {
  const { b, hi } = context;
  // The towers are slimmer above their first storey.
  for (const [edge, ends] of [
    [halfM, [-0.5, 33]],
    [halfM + 0.5, [33, eaves]],
  ] as const) {
    sideWall(context, westX, [-edge, edge], ends, -1, { cell: "BLIND", across: 2.8, up: 5.6, from: 0 });
  }
  for (const s of sides) flatRoof(context, [westX, -47], [clerestoryZ * s, (halfM + 0.5) * s], eaves - 0.05);
  if (hi) pointedPortal(b, westX, 0, 0, -1, 0, portal, palette.main, true);
  else sideWall(context, westX - 0.2, [-6, 6], [0, 19.5], -1, { cell: "PORTAL" });
  sideWall(context, westX - 0.2, [-6.4, 6.4], [23, 44], -1, { cell: "LANCET4" });
  const feet = [-halfM, halfM].map((z): Point => [westX, eaves, z]);
  b.poly([...feet, [westX, 62, 0]], palette.main, stoneCellSpec("BLIND", 2.8, 5.6, feet[0]), { inside: [0, eaves, 0] });
  cathedralGablet(context, [-70.2, -7], [-70.2, 7], 40, 24);
  cathedralGablet(context, [-72.9, -6.6], [-72.9, 6.6], 19.5, 13);
  if (hi) parapet(context, [-69.5, -halfM], [-69.5, halfM], eaves, 1.4);
}
