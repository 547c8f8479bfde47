import type { Point } from "../../mesh/polygons";
import type { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import { barCorners, strokeLetters, wordWidth } from "../mesh/strokeLetters";
import type { Bay } from "./groundFloor";
import { type HousePlot, plotChance } from "./houseParts";
import { addBoard, letterM, shopName } from "./shopSign";

/** Colours of the woodwork, and of the letters on it. */
const paints = [
  [0x2e4a3c, 0xf2e6c4],
  [0x7a1f24, 0xf6efe0],
  [0x243a5a, 0xf2efe8],
  [0x2a2a2c, 0xe8c878],
  [0xe9e2d0, 0x4a2a1c],
  [0x5a3a22, 0xf2dfb0],
  [0x1f7274, 0xf4efe2],
  [0x3f5e7c, 0xf4efe2],
  [0xc8963a, 0x33261a],
] as const;
const boardM = 0.52;
const upright = { skip: ["+z", "-y", "+y"] } as const;

interface ShopFront {
  /** Altitude of the board with its name. */
  signY: number;
  /** Whether an awning hides that board. */
  hasAwning: boolean;
}

/** Adds posts between a shop's windows, its name above them, and a sign that one sees from along the street. */
export function addShopFront(
  to: ColorMeshBuilder,
  plot: HousePlot,
  bays: readonly Bay[],
  { signY, hasAwning }: ShopFront,
): void {
  const { half, base } = plot;
  const name = shopName(plot, bays[0].cell);
  const [wood, paint] = paints[Math.floor(plotChance(plot, 2) * paints.length)];
  const [left, right] = [bays[0].x0 + 0.04, bays.at(-1)!.x1 - 0.04];
  const front = -half;
  const hasRoom = wordWidth(name) * letterM + 0.2 < right - left;
  if (!hasAwning && hasRoom)
    addBoard(to, name, (left + right) / 2, (right - left) / 2, signY, front - 0.1, wood, paint);
  else if (!hasAwning) to.box(left, signY, front - 0.2, right, signY + boardM, front, wood, { skip: ["+z"] });
  const posts = [left + 0.13, ...bays.slice(1).map(({ x0 }) => x0), right - 0.13];
  if (to.isPlain) {
    addFlatWood(
      to,
      [...posts.map((x) => [x - 0.17, base - 0.3, x + 0.17, signY] as const), [left, base - 0.3, right, base + 0.24]],
      front - 0.09,
      wood,
    );
    return;
  }

  for (const x of posts) to.box(x - 0.17, base - 0.3, front - 0.15, x + 0.17, signY, front, wood, upright);
  to.box(left, base - 0.3, front - 0.11, right, base + 0.24, front, wood, { skip: ["+z", "-y", "-x", "+x"] });
  if (hasAwning) return;
  to.box(left - 0.03, signY + boardM, front - 0.3, right + 0.03, signY + boardM + 0.09, front, wood, { skip: ["+z"] });
  if (plotChance(plot, 3) < 0.7)
    addHangingSign(to, plotChance(plot, 4) < 0.5 ? left + 0.1 : right - 0.1, signY - 0.4, front - 0.35, name[0], [
      paint,
      wood,
    ]);
}

/** Boards without depth, which give the shop its colour in low graphics. */
function addFlatWood(
  to: ColorMeshBuilder,
  boards: readonly (readonly [x0: number, y0: number, x1: number, y1: number])[],
  z: number,
  wood: number,
): void {
  for (const [x0, y0, x1, y1] of boards)
    to.panel(
      [
        [x0, y0, z],
        [x1, y0, z],
        [x1, y1, z],
        [x0, y1, z],
      ],
      wood,
      [0, 0, -1],
    );
}

/** Adds a sign across the pavement, with one letter on both sides. */
function addHangingSign(
  to: ColorMeshBuilder,
  x: number,
  y: number,
  z: number,
  letter: string,
  [board, paint]: readonly [number, number],
): void {
  const size = 0.64;
  to.box(x - 0.03, y, z - size, x + 0.03, y + size, z, board);
  to.box(x - 0.015, y + size + 0.03, z - size - 0.05, x + 0.015, y + size + 0.06, z + 0.3, 0x26282a, { skip: ["+z"] });
  const [high, barM] = [0.4, 0.07];
  for (const side of [-1, 1]) {
    for (const stroke of strokeLetters[letter]) {
      const corners = barCorners(stroke, barM / high).map(([along, up]): Point => [
        x + side * 0.04,
        y + 0.12 + up * high,
        z - size / 2 + side * (0.3 - along) * high,
      ]);
      to.panel(corners, paint, [side, 0, 0]);
    }
  }
}
