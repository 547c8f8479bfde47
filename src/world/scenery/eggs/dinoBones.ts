import {
  BoxGeometry,
  type BufferGeometry,
  CatmullRomCurve3,
  ConeGeometry,
  TorusGeometry,
  TubeGeometry,
  Vector3,
} from "three";
import type { EggContext, EggSpot } from "./egg";
import { addStill, ball, composeMatrix, localFrame, paintGeometry, rodBetween } from "./eggShapes";

const bone = 0xece4cf;
const joint = 0xd8ccb0;
const back = [
  [-11, 0.3],
  [-8, 1.6],
  [-5, 3.4],
  [-2.5, 4.3],
  [0, 4.45],
  [2.5, 4.35],
  [4.5, 5.2],
  [6.2, 7],
  [7.4, 8.6],
  [8.3, 9.2],
] as const;
const vertebrae = 37;
const ribs = 8;

export function buildDinoBones({ x, z, yaw }: EggSpot, context: EggContext): void {
  const legs = [-2.5, 2.5].flatMap((along) => [-1, 1].flatMap((side) => leg(along, side)));
  addStill(
    context,
    [...spine(), ...trunk(), ...legs, ...skull()],
    localFrame(x, context.placer.lowGround(x, z, 6), z, yaw),
  );
}

function spine(): BufferGeometry[] {
  const curve = new CatmullRomCurve3(back.map(([x, y]) => new Vector3(x, y, 0)));
  return [
    paintGeometry(new TubeGeometry(curve, 80, 0.18, 6), bone),
    ...Array.from({ length: vertebrae }, (_, k) => {
      const share = k / (vertebrae - 1);
      const { x, y } = curve.getPointAt(share);
      const one = ball(joint, 0.18 + 0.2 * Math.sin(Math.PI * Math.min(1, 1.25 * share)), [x, y, 0], undefined, [8, 6]);
      return share > 0.25 && share < 0.62
        ? [one, paintGeometry(new ConeGeometry(0.12, 0.7, 5), bone, composeMatrix(x, y + 0.45, 0))]
        : [one];
    }).flat(),
  ];
}

function trunk(): BufferGeometry[] {
  return [
    ...Array.from({ length: ribs }, (_, k) => {
      const x = -2.3 + 0.65 * k;
      const rib = new TorusGeometry(1.25 + 0.45 * Math.sin((k * Math.PI) / 7), 0.11, 5, 14, 0.95 * Math.PI);
      return paintGeometry(rib, bone, composeMatrix(x, 4.4 - 0.05 * Math.abs(x), 0, 0, Math.PI / 2, 1.025 * Math.PI));
    }),
    ball(bone, [1, 0.55, 1.15], [-2.5, 4, 0]),
    ...[-1, 1].map((side) => ball(bone, [0.9, 0.6, 0.12], [2.6, 3.9, 0.9 * side], [0.3 * side, 0, 0.3])),
  ];
}

function leg(x: number, side: number): BufferGeometry[] {
  return [
    rodBetween([x, 3.9, side], [x + 0.25, 2, 1.1 * side], 0.24, bone),
    rodBetween([x + 0.25, 2, 1.1 * side], [x, 0.3, 1.1 * side], 0.19, bone),
    ball(joint, 0.3, [x + 0.25, 2, 1.1 * side]),
    ball(joint, [0.55, 0.22, 0.45], [x + 0.15, 0.15, 1.1 * side]),
  ];
}

function skull(): BufferGeometry[] {
  return [
    ball(bone, [0.95, 0.45, 0.45], [8.9, 9.35, 0], [0, 0, -0.2], [14, 10]),
    paintGeometry(new BoxGeometry(1.3, 0.14, 0.55), bone, composeMatrix(9.1, 8.9, 0, 0, 0, -0.35)),
    ...[-1, 1].map((side) => ball(0x3a2e24, 0.13, [8.8, 9.5, 0.36 * side])),
  ];
}
