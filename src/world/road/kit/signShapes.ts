import { type BufferGeometry, CylinderGeometry, PlaneGeometry, Shape, ShapeGeometry, Vector2 } from "three";
import type { Side } from "../../records";
import { boxAt, type ColouredPart, mergeColoured } from "./colouredParts";

/** Metres from the middle of a sign before a crossing to each of its two posts. */
export const signPostM = 0.8;

const [steel, red, white, green] = [0x9aa0a6, 0xd8262e, 0xf6f6f2, 0x1f6e45];

/** All signs stand on the origin and are read from +z. */
export function buildSignBoard(isLeft: boolean, isRight: boolean): BufferGeometry {
  const arrows = [signArrow(0, 1.93, 0, 3.21, 0.036)];
  if (isLeft) arrows.push(signArrow(0, 2.43, -0.78, 2.93, 0.036));
  if (isRight) arrows.push(signArrow(0, 2.43, 0.78, 2.93, 0.036));
  return mergeColoured([
    [pole(0.055, 3.35, -signPostM, -0.05), steel],
    [pole(0.055, 3.35, signPostM, -0.05), steel],
    [boxAt(2.1, 1.6, 0.04, 0, 2.55, 0), white],
    [boxAt(2, 1.5, 0.05, 0, 2.55, 0.006), green],
    ...arrows.flat().map((part): ColouredPart => [part, white]),
    [boxAt(2, 1.5, 0.01, 0, 2.55, -0.026), steel],
  ]);
}

/** Builds an arrow of shaft and head, from one place of the board to another. */
function signArrow(x0: number, y0: number, x1: number, y1: number, z: number): BufferGeometry[] {
  const length = Math.hypot(x1 - x0, y1 - y0);
  const shaft = Math.max(0.01, length - 0.27);
  const head = flat([
    [0, -0.2],
    [0.3, 0],
    [0, 0.2],
  ]).translate(length - 0.3, 0, 0);
  return [new PlaneGeometry(shaft, 0.15).translate(shaft / 2, 0, 0), head].map((part) =>
    part.rotateZ(Math.atan2(y1 - y0, x1 - x0)).translate(x0, y0, z),
  );
}

export function buildForkSign(dir: Side): BufferGeometry {
  const arrow = flat([
    [-0.06, -0.24],
    [0.06, -0.24],
    [0.06, 0.07],
    [0.19, 0.07],
    [0, 0.28],
    [-0.19, 0.07],
    [-0.06, 0.07],
  ]);
  return mergeColoured([
    [pole(0.05, 2.5, 0, -0.04), steel],
    [boxAt(0.96, 0.74, 0.04, 0, 2.05, 0), white],
    [boxAt(0.86, 0.64, 0.05, 0, 2.05, 0.006), green],
    [arrow.rotateZ((-dir * Math.PI) / 4).translate(0, 2.05, 0.036), white],
  ]);
}

export function buildCurveWarning(): BufferGeometry {
  const triangle = (radius: number, thick: number, y: number, z: number) =>
    new CylinderGeometry(radius, radius, thick, 3).rotateX(-Math.PI / 2).translate(0, y, z);
  return mergeColoured([
    [pole(0.04, 2.2, 0, 0), steel],
    [triangle(0.62, 0.04, 2.35, 0.03), red],
    [triangle(0.44, 0.05, 2.33, 0.045), white],
  ]);
}

export function buildChevron(): BufferGeometry {
  return mergeColoured([
    [boxAt(0.06, 1.3, 0.06, -0.55, 0.65, 0), steel],
    [boxAt(0.06, 1.3, 0.06, 0.55, 0.65, 0), steel],
    [boxAt(1.4, 0.55, 0.04, 0, 1.25, 0.04), steel],
    [new PlaneGeometry(1.36, 0.51).translate(0, 1.25, 0.075), red],
    [new PlaneGeometry(0.22, 0.47).translate(-0.3, 1.25, 0.09), white],
    [new PlaneGeometry(0.22, 0.47).translate(0.3, 1.25, 0.09), white],
  ]);
}

function pole(radius: number, height: number, x: number, z: number): BufferGeometry {
  return new CylinderGeometry(radius, radius, height, 6).translate(x, height / 2, z);
}

function flat(outline: readonly (readonly [x: number, y: number])[]): BufferGeometry {
  return new ShapeGeometry(new Shape(outline.map(([x, y]) => new Vector2(x, y))));
}
