import type { Point } from "../../../mesh/polygons";
import type { StoneCellSpec } from "../../stone/stoneCells";
import type { StoneMeshBuilder } from "../../stone/stoneMeshBuilder";

/** A door, window or arch. Its upper edge is cut into `segs` pieces. */
export interface WallOpening {
  x0: number;
  x1: number;
  sill: number;
  top: (x: number) => number;
  segs: number;
}

/** An opening with straight sides and a half circle above them. */
export const roundArchOpening = (
  cx: number,
  halfWidth: number,
  sill: number,
  springY: number,
  segs = 8,
): WallOpening => ({
  x0: cx - halfWidth,
  x1: cx + halfWidth,
  sill,
  segs,
  top: (x) => springY + Math.sqrt(Math.max(0, halfWidth ** 2 - (x - cx) ** 2)),
});

export const ellipticArchOpening = (
  cx: number,
  halfWidth: number,
  sill: number,
  springY: number,
  rise: number,
  segs = 12,
): WallOpening => ({
  x0: cx - halfWidth,
  x1: cx + halfWidth,
  sill,
  segs,
  top: (x) => springY + rise * Math.sqrt(Math.max(0, 1 - ((x - cx) / halfWidth) ** 2)),
});

export interface WallOptions {
  /** Stone on the sides of openings. */
  reveal?: StoneCellSpec;
  revealColor?: number;
  back?: boolean;
  /** Whether the wall has a top and ends. */
  caps?: boolean;
}

const thinnest = 0.001;

/** Places of an opening's corners, closer together where an arch is steep. */
function samplesOf({ x0, x1, segs }: WallOpening): number[] {
  return Array.from(
    { length: segs + 1 },
    (_, k) => x0 + (x1 - x0) * (segs > 1 ? (1 - Math.cos((Math.PI * k) / segs)) / 2 : k / segs),
  );
}

/**
 * A wall along x with its front at `zFront`. All its pieces have one colour: in different ones, its strips would look
 * like boards.
 */
export function wallWithOpenings(
  b: StoneMeshBuilder,
  x0: number,
  x1: number,
  y0: number,
  y1: number,
  zFront: number,
  thickness: number,
  openings: readonly WallOpening[],
  colour: number,
  tile: StoneCellSpec,
  { reveal = tile, revealColor = colour, back = true, caps = false }: WallOptions = {},
): void {
  const zBack = zFront - thickness;
  const zMiddle = zFront - thickness / 2;
  const own = b.varyColor(colour, 0.03);
  const face = (points: readonly Point[], inside: Point, faceColour = own, cell = tile) =>
    b.poly(points, faceColour, cell, { inside, vary: 0 });
  /** A strip of the wall on both faces, between heights at its two ends. */
  const strip = (xa: number, xb: number, low: readonly [number, number], high: readonly [number, number]) => {
    if (high[0] - low[0] < thinnest && high[1] - low[1] < thinnest) return;
    const inside: Point = [(xa + xb) / 2, (low[0] + high[0]) / 2, zMiddle];
    for (const z of back ? [zFront, zBack] : [zFront])
      face(
        [
          [xa, low[0], z],
          [xb, low[1], z],
          [xb, high[1], z],
          [xa, high[0], z],
        ],
        inside,
      );
  };
  /** A face through the wall's thickness, between two points of its front. */
  const through = (
    from: readonly [number, number],
    to: readonly [number, number],
    inside: readonly [number, number],
    faceColour = own,
    cell = tile,
  ) =>
    face(
      [
        [...from, zFront],
        [...to, zFront],
        [...to, zBack],
        [...from, zBack],
      ],
      [...inside, zMiddle],
      faceColour,
      cell,
    );

  const breaks = [x0, x1, ...openings.flatMap(samplesOf)]
    .filter((x) => x >= x0 && x <= x1)
    .sort((a, c) => a - c)
    .filter((x, i, all) => i === 0 || x - all[i - 1] > 1e-6);
  for (let i = 1; i < breaks.length; i++) {
    const [xa, xb] = [breaks[i - 1], breaks[i]];
    const middle = (xa + xb) / 2;
    const opening = openings.find((one) => one.x0 < middle && middle < one.x1);
    if (!opening) {
      strip(xa, xb, [y0, y0], [y1, y1]);
      continue;
    }
    const { sill } = opening;
    const [topA, topB] = [Math.min(y1, opening.top(xa)), Math.min(y1, opening.top(xb))];
    strip(xa, xb, [topA, topB], [y1, y1]);
    if (Math.min(topA, topB) < y1)
      through([xa, topA], [xb, topB], [middle, Math.max(topA, topB) + 1], revealColor, reveal);
    if (sill <= y0) continue;
    strip(xa, xb, [y0, y0], [sill, sill]);
    through([xa, sill], [xb, sill], [middle, sill - 1], revealColor, reveal);
  }
  for (const { x0: left, x1: right, sill, top } of openings) {
    for (const [x, away] of [
      [left, -1],
      [right, 1],
    ]) {
      const high = Math.min(y1, top(x));
      if (high - sill >= thinnest) through([x, sill], [x, high], [x + away, (sill + high) / 2], revealColor, reveal);
    }
  }
  if (!caps) return;
  through([x0, y1], [x1, y1], [(x0 + x1) / 2, y0]);
  for (const [x, away] of [
    [x0, 1],
    [x1, -1],
  ])
    through([x, y0], [x, y1], [x + away, (y0 + y1) / 2]);
}

/** Battlements along x, on a parapet. */
export function crenellations(
  b: StoneMeshBuilder,
  x0: number,
  x1: number,
  y: number,
  z0: number,
  z1: number,
  colour: number,
  tile: StoneCellSpec,
  merlonWidth = 1.1,
  gap = 0.75,
  merlonHeight = 1.1,
  baseHeight = 0.9,
): void {
  if (baseHeight > 0) b.box(x0, y, z0, x1, y + baseHeight, z1, colour, tile);
  const count = Math.max(1, Math.floor((x1 - x0 + gap) / (merlonWidth + gap)));
  const first = (x0 + x1 - count * merlonWidth - (count - 1) * gap) / 2;
  for (let k = 0; k < count; k++) {
    const x = first + k * (merlonWidth + gap);
    b.box(x, y + baseHeight, z0, x + merlonWidth, y + baseHeight + merlonHeight, z1, colour, tile);
  }
}

/** Battlements around a tower. */
export function crenellatedRing(
  b: StoneMeshBuilder,
  cx: number,
  cz: number,
  y: number,
  outerRadius: number,
  merlons: number,
  colour: number,
  tile: StoneCellSpec,
  thickness = 0.55,
  merlonHeight = 1,
  wallHeight = 0.9,
): void {
  const innerRadius = outerRadius - thickness;
  const at = (rad: number, radius: number, height: number): Point => [
    cx + radius * Math.cos(rad),
    height,
    cz + radius * Math.sin(rad),
  ];
  /** A piece of the ring; those of the parapet are open at their ends and below. */
  const block = (from: number, to: number, low: number, high: number, isWhole: boolean, own: number) => {
    const points = [
      at(from, outerRadius, low),
      at(to, outerRadius, low),
      at(from, innerRadius, low),
      at(to, innerRadius, low),
    ];
    points.push(...points.map(([x, , z]): Point => [x, high, z]));
    const faces = [
      [0, 1, 5, 4],
      [2, 3, 7, 6],
      [4, 5, 7, 6],
      ...(isWhole
        ? [
            [0, 2, 6, 4],
            [1, 3, 7, 5],
          ]
        : []),
    ];
    b.hull(points, faces, own, tile, { vary: 0 });
  };
  const segments = Math.max(8, 2 * merlons);
  for (let k = 0; k < segments; k++)
    block((k / segments) * 2 * Math.PI, ((k + 1) / segments) * 2 * Math.PI, y, y + wallHeight, false, colour);
  const halfRad = (0.55 * Math.PI) / merlons;
  for (let k = 0; k < merlons; k++) {
    const middle = (k / merlons) * 2 * Math.PI;
    block(
      middle - halfRad,
      middle + halfRad,
      y + wallHeight,
      y + wallHeight + merlonHeight,
      true,
      b.varyColor(colour, 0.03),
    );
  }
}
