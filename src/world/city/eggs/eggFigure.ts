import type { Point } from "../../mesh/polygons";
import { capFace, ringFaces } from "../../mesh/solids";
import type { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import { shoeColor } from "../street/props/people";

export interface FigureOptions {
  /** Colours of jacket, trousers and hair. */
  top: number;
  leg: number;
  haar?: number;
  /** Colour of a skirt or a long coat. */
  rock?: number;
  arme?: "unten" | "vorn" | "hoch" | "beide";
  bauch?: boolean;
  /** Colour of the skin. Somebody cast in metal has the same colour all over. */
  haut?: number;
  /** Leaves out the arm on the side of x, for a scene that builds and moves it by itself. */
  einArm?: boolean;
}

export const skinColor = 0xe2b48e;

/** Shoulder, elbow and hand, on the side of x. */
const arms = {
  unten: [
    [0.2, 1.41, 0],
    [0.255, 1.1, -0.01],
    [0.25, 0.84, 0.07],
  ],
  vorn: [
    [0.2, 1.41, 0],
    [0.23, 1.13, 0.07],
    [0.1, 1.16, 0.34],
  ],
  hoch: [
    [0.2, 1.42, 0],
    [0.33, 1.68, 0.04],
    [0.36, 1.96, 0.06],
  ],
} as const satisfies Record<string, readonly Point[]>;

/** A slice of a round body: its height, half of its width and depth, and how far it is moved forward. */
type Slice = readonly [y: number, w: number, d: number, z?: number];

const sides = 8;

/** Adds a round body that runs through slices from below, and is closed above. */
export function addRound(to: ColorMeshBuilder, slices: readonly Slice[], color: number, cx = 0): void {
  const ring = ([y, w, d, z = 0]: Slice) =>
    Array.from({ length: sides }, (_, i): Point => {
      const angle = ((i + 0.5) * 2 * Math.PI) / sides;
      return [cx + w * Math.cos(angle), y, z + d * Math.sin(angle)];
    });
  const around = ringFaces(sides, false);
  for (let k = 1; k < slices.length; k++) {
    to.hull(
      [...ring(slices[k - 1]), ...ring(slices[k])],
      k === slices.length - 1 ? [...around, capFace(sides, sides)] : around,
      color,
    );
  }
}

/** A limb that grows thinner, of six sides. */
function addLimb(to: ColorMeshBuilder, a: Point, b: Point, r0: number, r1: number, color: number): void {
  const way: Point = [b[0] - a[0], b[1] - a[1], b[2] - a[2]];
  const length = Math.hypot(...way) || 1;
  const [dx, dy, dz] = way.map((part) => part / length);
  // Two directions at right angles to the limb and to each other.
  const side = Math.hypot(dx, dy) < 0.2 ? [1, 0, 0] : [dy / Math.hypot(dx, dy), -dx / Math.hypot(dx, dy), 0];
  const out = [dy * side[2] - dz * side[1], dz * side[0] - dx * side[2], dx * side[1] - dy * side[0]];
  const ring = (end: Point, r: number) =>
    Array.from({ length: 6 }, (_, i): Point => {
      const [c, s] = [Math.cos((i * Math.PI) / 3) * r, Math.sin((i * Math.PI) / 3) * r];
      return [end[0] + side[0] * c + out[0] * s, end[1] + side[1] * c + out[1] * s, end[2] + side[2] * c + out[2] * s];
    });
  to.hull([...ring(a, r0), ...ring(b, r1)], [...ringFaces(6, false), capFace(6, 6)], color);
}

/** Adds somebody in clothes of their own, 1.8 m tall times `scale`, who looks along z unless `yaw` turns them. */
export function addFigure(
  to: ColorMeshBuilder,
  x: number,
  y: number,
  z: number,
  yaw: number,
  options: FigureOptions,
  scale = 1,
): void {
  const { top, leg, haar = 0x4a3526, rock, arme = "unten", bauch, haut = skinColor, einArm } = options;
  const shoes = haut === skinColor ? shoeColor : leg;
  to.frame(x, y, z, yaw, scale);
  for (const side of [-1, 1] as const) {
    addRound(
      to,
      [
        [0, 0.045, 0.12, 0.04],
        [0.05, 0.045, 0.12, 0.04],
        [0.09, 0.04, 0.07, 0.01],
      ],
      shoes,
      0.09 * side,
    );
    addRound(
      to,
      [
        [0.07, 0.05, 0.06],
        [0.45, 0.06, 0.07, 0.01],
        [0.88, 0.085, 0.095],
      ],
      leg,
      0.09 * side,
    );
    if (einArm && side > 0) continue;
    const pose = arme === "beide" || (arme === "hoch" && side > 0) ? "hoch" : arme === "vorn" ? "vorn" : "unten";
    const [shoulder, elbow, hand] = arms[pose].map(([ax, ay, az]): Point => [side * ax, ay, az]);
    const wrist: Point = [
      elbow[0] + 0.75 * (hand[0] - elbow[0]),
      elbow[1] + 0.75 * (hand[1] - elbow[1]),
      elbow[2] + 0.75 * (hand[2] - elbow[2]),
    ];
    addLimb(to, shoulder, elbow, 0.065, 0.05, top);
    addLimb(to, elbow, wrist, 0.05, 0.04, top);
    addLimb(to, wrist, hand, 0.036, 0.03, haut);
  }
  if (rock !== undefined)
    addRound(
      to,
      [
        [0.5, 0.23, 0.17],
        [0.8, 0.19, 0.14],
        [1, 0.16, 0.12],
      ],
      rock,
    );
  const belly = bauch ? 0.09 : 0;
  addRound(
    to,
    [
      [0.84, 0.17, 0.12],
      [1.04, 0.165 + 0.5 * belly, 0.115 + belly, 0.6 * belly],
      [1.28, 0.205, 0.125 + 0.4 * belly, 0.3 * belly],
      [1.42, 0.2, 0.1],
      [1.48, 0.08, 0.065],
    ],
    top,
  );
  addRound(
    to,
    [
      [1.46, 0.05, 0.05],
      [1.53, 0.05, 0.05],
      [1.57, 0.078, 0.09, 0.01],
      [1.66, 0.088, 0.102, 0.005],
      [1.74, 0.07, 0.085],
    ],
    haut,
  );
  to.box(-0.014, 1.6, 0.09, 0.014, 1.65, 0.125, haut);
  for (const side of [-1, 1])
    to.box(
      0.034 * side - 0.012,
      1.655,
      0.094,
      0.034 * side + 0.012,
      1.672,
      0.108,
      haut === skinColor ? 0x2a2420 : haut,
    );
  addRound(
    to,
    [
      [1.6, 0.092, 0.06, -0.05],
      [1.7, 0.1, 0.092, -0.025],
      [1.76, 0.09, 0.095, -0.01],
      [1.8, 0.045, 0.05, -0.01],
    ],
    haar,
  );
  to.frame();
}

export const circlePoints = (cx: number, cy: number, radius: number, n: number): [x: number, y: number][] =>
  Array.from({ length: n }, (_, i) => [
    cx + radius * Math.cos((i * 2 * Math.PI) / n),
    cy + radius * Math.sin((i * 2 * Math.PI) / n),
  ]);

/** Adds a convex outline in x and y that is as thick as from z0 to z1. */
export function addExtrudedPolygon(
  to: ColorMeshBuilder,
  outline: readonly (readonly [x: number, y: number])[],
  z0: number,
  z1: number,
  color: number,
): void {
  const n = outline.length;
  const at = (z: number) => outline.map(([x, y]): Point => [x, y, z]);
  to.hull([...at(z0), ...at(z1)], [capFace(0, n), capFace(n, n), ...ringFaces(n, false)], color);
}
