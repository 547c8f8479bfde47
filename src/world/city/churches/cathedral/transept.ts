import { stoneCellSpec } from "../../../scenery/stone/stoneCells";
import { pinnacle } from "../gothic/pinnacle";
import { pointedPortal, type PortalShape } from "../gothic/pointedPortal";
import {
  type CathedralContext,
  cathedralGablet,
  crossing,
  eaves,
  frontWall,
  palette,
  parapet,
  type Side,
  stoneTone,
  tallPanels,
  transeptZ,
} from "./cathedralContext";

const middleX = 11;
const portal: PortalShape = { w: 4.6, a: 7.5, n: 5, s: 0.6, c: 5.7, l: 16.5 };

/** The front of one arm, with its door, its window, and towers for the stairs. */
export function transeptFront(context: CathedralContext, s: Side): void {
  const { b, hi } = context;
  const front = transeptZ * s;
  frontWall(context, [crossing.from, crossing.to], front, [-0.5, eaves], s, {
    cell: "BLIND",
    across: 3.75,
    up: 7.5,
    from: 0,
  });
  if (hi) pointedPortal(b, middleX, front, 0, 0, s, portal, palette.main, true);
  else frontWall(context, [5.3, 16.7], front + 0.15 * s, [0, 17], s, { cell: "PORTAL" });
  frontWall(context, [4.9, 17.1], front + 0.15 * s, [19, 43.5], s, { cell: "LANCET4" });
  if (hi) parapet(context, [crossing.from, front + 0.6 * s], [crossing.to, front + 0.6 * s], eaves, 1.4);
  cathedralGablet(context, [5, front + 1.2 * s], [17, front + 1.2 * s], 40, 21);
  cathedralGablet(context, [5.7, front + 3.4 * s], [16.3, front + 3.4 * s], 15, 11);
  for (const x of [crossing.from, crossing.to]) stairTurret(context, x, front, s);
  for (const x of [crossing.aisleFrom, crossing.aisleTo]) cornerButtress(context, x, front);
}

function stairTurret(context: CathedralContext, x: number, front: number, s: Side): void {
  const { b, hi } = context;
  const colour = stoneTone(context);
  const [back, out] = [front - 1.6 * s, front + 2.2 * s];
  b.box(
    x - 1.6,
    -0.5,
    Math.min(back, out),
    x + 1.6,
    46,
    Math.max(back, out),
    colour,
    tallPanels(3.2, 46.5 / 4, [x - 1.6, -0.5, back]),
  );
  const z = front + 0.3 * s;
  b.prism(x, z, 46, 56, 1.6, 1.6, 8, colour, stoneCellSpec("BLIND", 1.25, 2.5, [x, 46, z]));
  pinnacle(b, x, 56, z, 12, 1.4, colour, hi);
}

function cornerButtress(context: CathedralContext, x: number, z: number): void {
  const { b, hi } = context;
  const colour = stoneTone(context);
  b.box(x - 1.3, -0.5, z - 1.3, x + 1.3, 30, z + 1.3, colour, tallPanels(2.6, 30.5 / 3, [x - 1.3, -0.5, z - 1.3]));
  pinnacle(b, x, 30, z, 12, 1.1, colour, hi);
}
