import type { Point } from "../../mesh/polygons";
import type { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import { addHead, addTorsoHull, shoeColor } from "../street/props/people";

export interface FigureOptions {
  /** Colours of jacket, trousers and hair. */
  top: number;
  leg: number;
  haar?: number;
  /** Of a skirt or a long coat. */
  rock?: number;
  arme?: "unten" | "vorn" | "hoch" | "beide";
  bauch?: boolean;
  /** Somebody cast in metal has the same colour all over. */
  haut?: number;
  /** The arm on the side of x is somebody else's. */
  einArm?: boolean;
}

export const skinColor = 0xE2B48E;

/** Shoulder, elbow and hand, on the side of x. */
const arms = {
  unten: [[0.235, 1.42, 0], [0.27, 1.02, 0.03], [0.26, 0.84, 0.06]],
  vorn: [[0.235, 1.42, 0], [0.22, 1.14, 0.16], [0.12, 1.16, 0.36]],
  hoch: [[0.235, 1.42, 0], [0.34, 1.76, 0.04], [0.38, 2.02, 0.06]],
} as const satisfies Record<string, readonly Point[]>;

/** Somebody in clothes of their own, 1.77 m tall, who looks along z of the frame it is given. */
export function addFigure(to: ColorMeshBuilder, x: number, y: number, z: number, yaw: number, options: FigureOptions, scale = 1): void {
  const { top, leg, haar = 0x4A3526, rock, arme = "unten", bauch, haut = skinColor, einArm } = options;
  to.frame(x, y, z, yaw, scale);
  for (const side of [-1, 1] as const) {
    const box = (inner: number, outer: number, y0: number, y1: number, z0: number, z1: number, color: number) => {
      to.box(side < 0 ? -outer : inner, y0, z0, side < 0 ? -inner : outer, y1, z1, color);
    };
    box(0.025, 0.16, 0, 0.07, -0.07, 0.15, shoeColor);
    box(0.03, 0.15, 0.07, 0.88, -0.075, 0.065, leg);
    if (einArm && side > 0) continue;
    const pose = arme === "beide" || (arme === "hoch" && side > 0) ? "hoch" : arme === "vorn" ? "vorn" : "unten";
    const [shoulder, elbow, hand] = arms[pose].map(([ax, ay, az]): Point => [side * ax, ay, az]);
    to.beam(shoulder, elbow, 0.09, 0.1, top);
    to.beam(elbow, hand, 0.075, 0.08, haut);
  }
  if (rock !== undefined) addTorsoHull(to, { y: 0.5, w: 0.22, d: 0.14 }, { y: 1, w: 0.2, d: 0.12 }, rock);
  const girth = bauch ? 1.25 : 1;
  addTorsoHull(to, { y: 0.86, w: 0.17 * girth, d: 0.13 * girth }, { y: 1.46, w: 0.215, d: 0.11 }, top);
  addHead(to, 1.5, 0, haut, haar);
  to.frame();
}

export const circlePoints = (cx: number, cy: number, radius: number, n: number): [x: number, y: number][] =>
  Array.from({ length: n }, (_, i) => [cx + radius * Math.cos(i * 2 * Math.PI / n), cy + radius * Math.sin(i * 2 * Math.PI / n)]);

/** A convex outline in x and y, as thick as from z0 to z1. */
export function addExtrudedPolygon(to: ColorMeshBuilder, outline: readonly (readonly [x: number, y: number])[], z0: number, z1: number, color: number): void {
  const n = outline.length;
  const at = (z: number) => outline.map(([x, y]): Point => [x, y, z]);
  const order = outline.map((_, i) => i);
  to.hull([...at(z0), ...at(z1)], [order, order.map((i) => n + i), ...order.map((i) => [i, (i + 1) % n, n + (i + 1) % n, n + i])], color);
}
