import {
  BoxGeometry,
  type BufferGeometry,
  ConeGeometry,
  CylinderGeometry,
  DodecahedronGeometry,
  TorusGeometry,
} from "three";
import { seededRandom } from "../../../core/random";
import type { Point } from "../../mesh/polygons";
import type { EggContext, EggSpot } from "./egg";
import { addStill, composeMatrix, localFrame, mixColour, paintGeometry, rodBetween } from "./eggShapes";

const wood = 0x5b3a22;
const steel = 0x777777;
const stones = 8;

/** A cross on a cairn, and the bicycle of somebody who came up here. */
export function buildSummitCross({ x, z, yaw }: EggSpot, context: EggContext): void {
  const leaning = composeMatrix(0.25, 0.55, 0.45, -0.18, 0, 0, 1.15);
  const parts = [
    ...cairn(seededRandom(Math.round(13 * x + 7 * z))),
    paintGeometry(new BoxGeometry(0.34, 7.6, 0.32), wood, composeMatrix(0, 3.9, 0)),
    paintGeometry(new BoxGeometry(3.4, 0.3, 0.3), wood, composeMatrix(0, 5.7, 0)),
    paintGeometry(new ConeGeometry(0.5, 0.35, 4), 0x3a2a1c, composeMatrix(0, 7.85, 0, 0, Math.PI / 4)),
    ...bicycle().map((part) => part.applyMatrix4(leaning)),
  ];
  addStill(context, parts, localFrame(x, context.placer.lowGround(x, z, 2.5), z, yaw, 1.2));
}

function cairn(random: () => number): BufferGeometry[] {
  return Array.from({ length: stones }, (_, k) => {
    const angle = (k / stones) * 2 * Math.PI;
    const awayM = k % 2 === 1 ? 1.3 : 0.9;
    const shape = new DodecahedronGeometry(0.6 + 0.4 * random());
    const colour = mixColour(0x7c7d78, 0x9c9c95, random());
    const height = 0.3 + 0.3 * random();
    return paintGeometry(
      shape,
      colour,
      composeMatrix(awayM * Math.cos(angle), height, awayM * Math.sin(angle), random(), random(), random()),
    );
  });
}

function bicycle(): BufferGeometry[] {
  const rear: Point = [0, 0.36, 0];
  const bracket: Point = [0.5, 0.36, 0];
  const saddle: Point = [0.35, 0.95, 0];
  const head: Point = [0.92, 0.95, 0];
  const front: Point = [1.05, 0.36, 0];
  const frame = [
    [rear, bracket],
    [rear, saddle],
    [bracket, saddle],
    [bracket, head],
    [saddle, head],
    [head, front],
  ] as const;
  return [
    ...[rear, front].flatMap(([x, y, z]) => [
      paintGeometry(new TorusGeometry(0.36, 0.045, 6, 24), 0x1a1a1a, composeMatrix(x, y, z)),
      paintGeometry(new CylinderGeometry(0.04, 0.04, 0.1, 8), steel, composeMatrix(x, y, z, Math.PI / 2)),
    ]),
    ...frame.map(([a, b]) => rodBetween(a, b, 0.035, 0x9a3d24)),
    paintGeometry(new BoxGeometry(0.28, 0.06, 0.12), 0x2a1d14, composeMatrix(0.32, 1.02, 0)),
    rodBetween([0.95, 1.08, -0.25], [0.95, 1.08, 0.25], 0.025, steel),
  ];
}
