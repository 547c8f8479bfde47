import type { Point } from "../../../mesh/polygons";
import { type StoneCell, type StoneCellSpec, stoneCellSpec } from "../../../scenery/stone/stoneCells";
import { type GroundPoint, StoneMeshBuilder } from "../../../scenery/stone/stoneMeshBuilder";
import type { DetailLevel } from "../../mesh/atlasMeshes";
import { gablet } from "../gothic/gablet";
import { mullions } from "./mullions";

/** The cathedral lies along x with its west front at -69 and its choir ahead. Its platform is at height 0. */
export interface CathedralContext {
  /** Collects all solid stone. */
  b: StoneMeshBuilder;
  /** Collects the tracery, through which one sees. */
  ow: StoneMeshBuilder;
  /** Whether to build details that only riders nearby can see. */
  hi: boolean;
}

export function cathedralContext(level: DetailLevel): CathedralContext {
  const b = new StoneMeshBuilder(1248);
  b.sootH = 14;
  return { b, ow: new StoneMeshBuilder(1249), hi: level === "high" };
}

export const palette = {
  main: 0x9a9284,
  dark: 0x6c665d,
  light: 0xc4baa8,
  tower: 0xaaa293,
  roof: 0x50565c,
  gold: 0xe0b850,
  paving: 0xc7c0b4,
  skirt: 0x8f887d,
  pedestal: 0x8a8378,
} as const;

/** Distances of the walls from the church's axis, in metres. */
export const clerestoryZ = 7.5;
export const aisleZ = 22.5;
export const transeptZ = 43;
/** Where the arms of the transept begin and end, and where its aisles do. */
export const crossing = { from: 3.5, to: 18.5, aisleFrom: -4, aisleTo: 26 } as const;
export const choirX = 50;
export const aisleEaves = 19.5;
export const eaves = 45;
export const ridgeRise = 16.5;

/** The sides of the axis. */
export const sides = [1, -1] as const;
export type Side = (typeof sides)[number];

export const roofing = stoneCellSpec("ROOF", 3);

/** Picks the colour of a stone at random, as they come from different quarries and ages. */
export function stoneTone({ b }: CathedralContext): number {
  const r = b.rnd();
  return r < 0.1 ? palette.light : r < 0.3 ? palette.dark : palette.main;
}

/**
 * A picture on a wall. `across` and `up` are the metres that it takes before it repeats; without them, the wall shows
 * it once.
 */
export interface WallSurface {
  cell: StoneCell;
  across?: number;
  up?: number;
  /** Height at which the picture begins, by default that of the wall's foot. */
  from?: number;
  colour?: number;
}

type Ends = readonly [from: number, to: number];

/** A wall along x that faces +z or -z, as `side` says. Its picture begins at the first end. */
export function frontWall(
  context: CathedralContext,
  [x0, x1]: Ends,
  z: number,
  height: Ends,
  side: number,
  surface: WallSurface,
): void {
  wall(context, [x0, z], [x1, z], height, [0, side], surface);
}

/** A wall along z that faces +x or -x, as `side` says. */
export function sideWall(
  context: CathedralContext,
  x: number,
  [z0, z1]: Ends,
  height: Ends,
  side: number,
  surface: WallSurface,
): void {
  wall(context, [x, z0], [x, z1], height, [side, 0], surface);
}

function wall(
  { b, hi }: CathedralContext,
  from: GroundPoint,
  to: GroundPoint,
  [y0, y1]: Ends,
  outward: GroundPoint,
  surface: WallSurface,
): void {
  const { cell, across, up = across ?? 1, from: start = y0, colour = palette.main } = surface;
  const isOne = across === undefined;
  b.walls(
    [from, to],
    y0,
    y1,
    colour,
    stoneCellSpec(cell, across ?? 1, up, [from[0], start, from[1]]),
    [from[0] - outward[0], from[1] - outward[1]],
    isOne,
  );
  // Rows of narrow windows with four lights stand too high for their bars to be seen.
  if (!hi || !(cell === "LANCET2" || (cell === "LANCET4" && isOne))) return;
  mullions(
    b,
    cell,
    from,
    to,
    start,
    isOne ? Math.hypot(to[0] - from[0], to[1] - from[1]) : across,
    isOne ? y1 - y0 : up,
    outward,
    colour,
  );
}

/** Blind tracery with one arch on each side of a pier. Smaller panels, in many rows, look like cloth from the road. */
export const tallPanels = (widthM: number, heightM: number, anchor: Point): StoneCellSpec =>
  stoneCellSpec("BLIND", 2 * widthM, heightM, anchor);

export function flatRoof({ b }: CathedralContext, [x0, x1]: Ends, [z0, z1]: Ends, y: number): void {
  b.poly(
    [
      [x0, y, z0],
      [x1, y, z0],
      [x1, y, z1],
      [x0, y, z1],
    ],
    palette.roof,
    roofing,
    { inside: [x0, y - 1, z0] },
  );
}

/** Pierced stone along an eave, `h` high. From nearby, with a rail. */
export function parapet({ b, ow, hi }: CathedralContext, [x0, z0]: Ends, [x1, z1]: Ends, y: number, h: number): void {
  ow.walls(
    [
      [x0, z0],
      [x1, z1],
    ],
    y,
    y + h,
    palette.main,
    stoneCellSpec("STONE", h, undefined, [x0, y, z0]),
    [x0, z0],
  );
  if (hi) b.beam([x0, y + h, z0], [x1, y + h, z1], 0.45, 0.3, palette.main, stoneCellSpec("STONE", 2));
}

export function cathedralGablet(
  { b, ow, hi }: CathedralContext,
  from: Ends,
  to: Ends,
  y: number,
  h: number,
  colour: number = palette.main,
): void {
  gablet(b, ow, from, to, y, h, colour, hi);
}
