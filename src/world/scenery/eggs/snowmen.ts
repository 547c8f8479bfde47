import {
  BoxGeometry,
  type BufferGeometry,
  CircleGeometry,
  ConeGeometry,
  CylinderGeometry,
  SphereGeometry,
  TorusGeometry,
} from "three";
import type { EggContext, EggSpot } from "./egg";
import { addStill, ball, composeMatrix, localFrame, paintGeometry, rodBetween, shaded } from "./eggShapes";

interface Snowman {
  x: number;
  z: number;
  scale: number;
  turn: number;
  scarf: number;
  hat: "top" | "bobble" | "none";
}

const quarter = Math.PI / 2;
const coal = 0x1d1e22;
const stick = 0x5a3d26;
const red = 0xb8282e;
const block = 0xe9f1f7;
const iglooM = 3.2;

const family: readonly Snowman[] = [
  { x: 0, z: 0, scale: 1.25, turn: 0.15, scarf: 0xc22b30, hat: "top" },
  { x: 2.9, z: -0.4, scale: 1.05, turn: -0.1, scarf: 0x2f8a4c, hat: "bobble" },
  { x: 1.5, z: 1.6, scale: 0.62, turn: 0.05, scarf: 0xe6a21a, hat: "none" },
];

/** A family of snowmen beside their igloo. */
export function buildSnowmen({ x, z, yaw }: EggSpot, context: EggContext): void {
  const { placer } = context;
  const base = context.placer.lowGround(x, z, 6);
  const frame = localFrame(x, base, z, yaw);
  const groundAt = (right: number, ahead: number) => placer.groundAt(...frame.world(right, ahead)) - base - 0.15;
  const parts = family.flatMap((one) => {
    const place = composeMatrix(one.x, groundAt(one.x, one.z), one.z, 0, one.turn, 0, one.scale);
    return snowmanParts(one).map((part) => part.applyMatrix4(place));
  });
  const igloo = composeMatrix(-6.5, groundAt(-6.5, -1.5) + 0.1, -1.5, 0, 0.5);
  addStill(context, [...parts, ...iglooParts().map((part) => part.applyMatrix4(igloo))], frame);
}

function snowmanParts({ scarf, hat }: Snowman): BufferGeometry[] {
  const snow = shaded(0xf6f9fc, 0xd3dee8);
  return [
    ...(
      [
        [1, 0.85],
        [0.72, 2.226],
        [0.5, 3.202],
      ] as const
    ).map(([radius, y]) => ball(snow, radius, [0, y, 0], undefined, [20, 14])),
    paintGeometry(new ConeGeometry(0.11, 0.75, 10), 0xf07a1c, composeMatrix(0, 3.202, 0.8, quarter)),
    ...(
      [
        [1.926, 0.656],
        [2.206, 0.706],
        [2.486, 0.656],
      ] as const
    ).map(([y, z]) => ball(coal, 0.08, [0, y, z])),
    paintGeometry(new TorusGeometry(0.46, 0.13, 8, 20), scarf, composeMatrix(0, 2.734, 0, quarter)),
    paintGeometry(new BoxGeometry(0.24, 0.75, 0.1), scarf, composeMatrix(0.28, 2.354, 0.42, 0.15, 0, 0.12)),
    ...[-1, 1].flatMap((side) => [
      ball(coal, 0.075, [0.18 * side, 3.342, 0.46]),
      rodBetween([0.612 * side, 2.376, 0], [1.72 * side, 2.926, 0.1], 0.045, stick),
      rodBetween([1.3876 * side, 2.761, 0.07], [1.87 * side, 3.226, 0.1], 0.03, stick),
    ]),
    ...hatParts(hat),
  ];
}

function hatParts(hat: Snowman["hat"]): BufferGeometry[] {
  if (hat === "none") return [];
  if (hat === "bobble")
    return [
      paintGeometry(hemisphere(0.47, 16, 8), 0x2e6fb8, composeMatrix(0, 3.322, 0)),
      ball(0xffffff, 0.16, [0, 3.802, 0]),
    ];
  const ring = (radius: number, height: number, y: number, colour: number) =>
    paintGeometry(new CylinderGeometry(radius, radius, height, 16), colour, composeMatrix(0, y, 0));
  return [ring(0.36, 0.6, 3.922, coal), ring(0.56, 0.05, 3.612, coal), ring(0.365, 0.1, 3.677, red)];
}

function iglooParts(): BufferGeometry[] {
  return [
    paintGeometry(hemisphere(iglooM, 28, 12), block),
    ...[0.8, 1.6, 2.4].map((y) =>
      paintGeometry(
        new TorusGeometry(Math.sqrt(iglooM ** 2 - y ** 2) + 0.02, 0.06, 4, 40),
        0xc4d3df,
        composeMatrix(0, y, 0, quarter),
      ),
    ),
    paintGeometry(
      new CylinderGeometry(1, 1, 1.8, 16, 1, false, quarter, Math.PI),
      block,
      composeMatrix(0, 0, 3.1, quarter),
    ),
    paintGeometry(new CircleGeometry(0.75, 16, 0, Math.PI), 0x2a3440, composeMatrix(0, 0, 4.02)),
  ];
}

const hemisphere = (radius: number, around: number, up: number) =>
  new SphereGeometry(radius, around, up, 0, 2 * Math.PI, 0, quarter);
