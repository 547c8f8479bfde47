import type { Point, Triple } from "./polygons";

/**
 * Sides of a box. Its corner k has the higher x if k has bit 1, the higher y with bit 2, and the higher z with bit 4. A
 * beam's corners follow its length, width and height in the same way.
 */
export const boxSides = ["-x", "+x", "-y", "+y", "-z", "+z"] as const;
export type BoxSide = (typeof boxSides)[number];
/** Corners of each side, in the order of `boxSides`. Some look inwards: whoever uses them turns them. */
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

/** Corners of a beam from `a` to `b`. Its width lies level; that of an upright beam runs along x. */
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

/**
 * Faces between a ring of points and what follows it in the list: a second ring of as many points, or one point above.
 */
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
