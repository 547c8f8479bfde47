import type { Point, Triple } from "./polygons";

/** Corner k of a box has the higher x with bit 1, y with bit 2, z with bit 4; a beam's follow its length, width and height. */
export const boxSides = ["-x", "+x", "-y", "+y", "-z", "+z"] as const;
export type BoxSide = (typeof boxSides)[number];
/** In the order of their names. Some look inwards: whoever uses them turns them. */
export const boxFaces: readonly (readonly number[])[] = [
  [0, 2, 6, 4],
  [1, 3, 7, 5],
  [0, 1, 5, 4],
  [2, 3, 7, 6],
  [0, 1, 3, 2],
  [4, 5, 7, 6],
];

export function boxCorners(x0: number, y0: number, z0: number, x1: number, y1: number, z1: number): Point[] {
  return [
    [x0, y0, z0],
    [x1, y0, z0],
    [x0, y1, z0],
    [x1, y1, z0],
    [x0, y0, z1],
    [x1, y0, z1],
    [x0, y1, z1],
    [x1, y1, z1],
  ];
}

/** Its width lies level. One that stands upright is wide along x. */
export function beamCorners(a: Point, b: Point, width: number, height: number): Point[] {
  const [dx, dy, dz] = unit([b[0] - a[0], b[1] - a[1], b[2] - a[2]]);
  const isUpright = Math.hypot(dx, dz) < 1e-6;
  const [sx, , sz] = isUpright ? [1, 0, 0] : unit([-dz, 0, dx]);
  const up = [dy * sz, dz * sx - dx * sz, -dy * sx];
  return boxCorners(0, -width / 2, -height / 2, 1, width / 2, height / 2).map(([end, aside, above]) => {
    const [x, y, z] = end ? b : a;
    return [x + sx * aside + up[0] * above, y + up[1] * above, z + sz * aside + up[2] * above];
  });
}

/** A level circle of points. Turned by half a side, four of them make a square along the axes. */
export function ringCorners(
  cx: number,
  cz: number,
  y: number,
  radius: number,
  sides: number,
  startRad = Math.PI / sides,
): Point[] {
  const corners: Point[] = [];
  for (let i = 0; i < sides; i++) {
    const angle = startRad + (i * 2 * Math.PI) / sides;
    corners.push([cx + Math.cos(angle) * radius, y, cz + Math.sin(angle) * radius]);
  }
  return corners;
}

/** Between a ring of points and a second one of as many, or one point above, that follow it in the list. */
export function ringFaces(sides: number, hasTip: boolean): number[][] {
  const faces: number[][] = [];
  for (let i = 0; i < sides; i++) {
    const next = (i + 1) % sides;
    faces.push(hasTip ? [i, next, sides] : [i, next, sides + next, sides + i]);
  }
  return faces;
}

/** The face over `count` points that begin with number `from`. */
export function capFace(from: number, count: number): number[] {
  const face: number[] = [];
  for (let i = 0; i < count; i++) face.push(from + i);
  return face;
}

export function unit([x, y, z]: Readonly<Triple>): Triple {
  const length = Math.hypot(x, y, z) || 1;
  return [x / length, y / length, z / length];
}
