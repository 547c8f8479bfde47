import type { Point } from "../../mesh/polygons";
import type { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import { pickColor } from "../street/props/furniture";
import { addAwning } from "../street/props/tables";
import { type HouseBuilders, type HousePlot, plotChance } from "./houseParts";

const cloth = [0xb8322c, 0x2f6e4a, 0x2b4f86, 0xd9a43a, 0x6b4a8a, 0xe8e4da, 0x3a3d42];
const [pale, dark] = [0xf1ece0, 0x7a2f2c];
const stripeM = 0.5;

/** Adds an awning all along a front, plain or striped. */
export function addShopAwning(
  { detail }: HouseBuilders,
  plot: HousePlot,
  y: number,
  deepM: number,
  random: () => number,
): void {
  const { x0, x1, half } = plot;
  const color = pickColor(cloth, random());
  const isStriped = plotChance(plot, 30) < 0.55;
  (isStriped ? addStripedAwning : addAwning)(detail, x0 + 0.3, x1 - 0.3, y, -half, deepM, color);
}

/** Adds a striped awning in the shape of a plain one. */
function addStripedAwning(
  to: ColorMeshBuilder,
  x0: number,
  x1: number,
  y: number,
  z: number,
  deepM: number,
  color: number,
): void {
  const out = z - deepM;
  const end = (x: number): Point[] => [
    [x, y, z],
    [x, y - 0.7, out],
    [x, y - 0.95, out],
    [x, y - 0.25, z],
  ];
  to.hull(
    [...end(x0), ...end(x1)],
    [
      [2, 3, 7, 6],
      [0, 1, 2, 3],
      [4, 5, 6, 7],
    ],
    color,
  );
  // An odd number of stripes, so that both ends have the same colour.
  const count = 2 * Math.round((x1 - x0) / stripeM / 2) + 1;
  const between = color === cloth[5] ? dark : pale;
  for (let i = 0; i < count; i++) {
    const [left, right] = [i, i + 1].map((edge) => end(x0 + ((x1 - x0) * edge) / count));
    const paint = i % 2 === 0 ? color : between;
    to.panel([left[0], right[0], right[1], left[1]], paint, [0, deepM, -0.7]);
    to.panel([left[1], right[1], right[2], left[2]], paint, [0, 0, -1]);
  }
}
