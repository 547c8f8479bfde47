import { hexColour, linearColour, mixColours } from "../../../core/colour";
import { hash3 } from "../../../core/random";
import { type BoxSide, boxSides } from "../../mesh/solids";
import type { Side } from "../../records";
import { FacadeCell } from "../atlas/facadeCells";
import type { BoxOptions, ColorMeshBuilder, WallTiles } from "../mesh/colorMeshBuilder";
import type { CityHouse, Sides } from "./houseReach";

/** What a row of houses is built into: walls and roofs, glass, small ornament, and pavement. */
export interface HouseBuilders {
  main: ColorMeshBuilder;
  glass: ColorMeshBuilder;
  detail: ColorMeshBuilder;
  walk: ColorMeshBuilder;
}

/** One house of a row, in its block's frame: x along the street, -z towards it, all heights those of the world. */
export interface HousePlot {
  x0: number;
  x1: number;
  /** Half of its depth: the front stands at -half. */
  half: number;
  height: number;
  /** Where its walls begin, below all ground. */
  y0: number;
  /** Where its floor lies. */
  base: number;
  /**
   * Where its block stands along the street, in whole metres. `plotChance` draws from it, so that other random choices
   * stay as they are.
   */
  key: number;
  side: Side;
  /** Whether its left and its right side look out on a lane. */
  isFree: Sides;
}

export const plotOf = (
  { w, d, h, at, side, isFree }: Pick<CityHouse, "w" | "d" | "h" | "at" | "side" | "isFree">,
  y0: number,
  base: number,
): HousePlot => ({ x0: -w / 2, x1: w / 2, half: d / 2, height: h, y0, base, key: Math.round(at), side, isFree });

/** Random number from 0 to 1: the same for a house whenever it is built, and another one for each `n`. */
export const plotChance = ({ key, x0 }: Pick<HousePlot, "key" | "x0">, n: number): number =>
  hash3(key, Math.round(10 * x0), 400 + n);

export const slateColors = [0x4a4d55, 0x55575e, 0x3f434a];
export const darkTop = 0x6c6a66;
const warmWhite = linearColour(0xf7f1e3);

/** Colour of cornices: that of the wall, mixed with warm white, as painted stone. */
export function trimShade(wall: number, strength: number): number {
  return hexColour(mixColours(linearColour(wall), warmWhite, strength));
}

export function darkenColor(color: number, amount: number): number {
  return [16, 8, 0].reduce((dark, shift) => dark | (Math.round(((color >> shift) & 255) * (1 - amount)) << shift), 0);
}

export const wallTiles = (cell: FacadeCell, su: number, sv: number, y0: number, seed = 0): WallTiles => ({
  cell,
  su,
  sv,
  y0,
  seed,
});

const cement = linearColour(0x9c968b);
/** Colour and tiles of a side that no paint was wasted on, as the next house was to hide it: bricks or plain render. */
export function fireWall(plot: HousePlot, wall: number, y0: number): { color: number; uv: WallTiles } {
  if (plotChance(plot, 31) < 0.4) return { color: 0x9b6350, uv: wallTiles(FacadeCell.BRICK, 1.2, 1, y0) };
  return { color: hexColour(mixColours(linearColour(wall), cement, 0.6)), uv: wallTiles(FacadeCell.PUTZ, 2.4, 3, y0) };
}

/**
 * Adds the storeys above the street, with windows on all free sides. There are none where another house adjoins: its
 * roof would cut them in two. `front` is for a street side that differs.
 */
export function addStoreys(
  to: ColorMeshBuilder,
  plot: HousePlot,
  low: number,
  high: number,
  wall: number,
  uv: WallTiles,
  options: Omit<BoxOptions, "uv"> = {},
  front?: WallTiles,
): void {
  const { x0, x1, half, isFree } = plot;
  const blind = (["-x", "+x"] as const).filter((_, i) => !isFree[i]);
  to.box(x0, low, -half, x1, high, half, wall, {
    ...options,
    uv,
    skip: ["-y", ...(options.skip ?? []), ...blind, ...(front ? (["-z"] as const) : [])],
  });
  if (front)
    to.box(x0, low, -half, x1, high, half, wall, { uv: front, skip: boxSides.filter((side) => side !== "-z") });
  if (blind.length === 0) return;
  const bare = fireWall(plot, wall, low);
  to.box(x0, low, -half, x1, high, half, bare.color, {
    uv: bare.uv,
    skip: boxSides.filter((side) => side !== blind[0] && side !== blind[1]),
  });
}

/**
 * Sides of a box to leave out where it hangs over the street. Nobody down there sees its upper side, so low graphics
 * save the memory.
 */
export const withoutTop = ({ isPlain }: ColorMeshBuilder, ...skip: readonly BoxSide[]): readonly BoxSide[] =>
  isPlain ? [...skip, "+y"] : skip;

/** A band along a front, `out` metres before it. It begins `deepM` behind the front. */
export function addBand(
  to: ColorMeshBuilder,
  { x0, x1, half }: Pick<HousePlot, "x0" | "x1" | "half">,
  y: number,
  high: number,
  out: number,
  color: number,
  deepM = 0.02,
): void {
  to.box(x0, y, -half - out, x1, y + high, -half + deepM, color, { skip: withoutTop(to, "+z") });
}

/** Adds a dormer whose front stands at `z`. */
export function addDormer(
  to: ColorMeshBuilder,
  x: number,
  y: number,
  z: number,
  { wide, high, deep, roofM }: Record<"wide" | "high" | "deep" | "roofM", number>,
  roof: number,
  roofCell: FacadeCell,
): void {
  const half = wide / 2;
  to.box(x - half, y, z, x + half, y + high, z + deep, 0xe9e6de, {
    uv: wallTiles(FacadeCell.NK_WIN, wide, high, y),
    skipDown: true,
  });
  to.gable(
    x - half - 0.08,
    x + half + 0.08,
    z - 0.1,
    z + deep + 0.6,
    y + high,
    roofM,
    false,
    roof,
    undefined,
    roofCell,
    0xe9e6de,
  );
}

export function addChimney(to: ColorMeshBuilder, x: number, z: number, y0: number, y1: number, color: number): void {
  to.box(x - 0.3, y0, z, x + 0.3, y1, z + 0.6, color, { top: 0x3a3a3a, skipDown: true });
  to.box(x - 0.38, y1, z - 0.08, x + 0.38, y1 + 0.12, z + 0.68, darkTop);
}

const behind = { skip: ["+z"] } as const;
/** Bars of a railing only show their front. */
const frontOnly = { skip: ["+z", "-y", "+y", "-x", "+x"] } as const;

const sidesOnly = { skip: ["+z", "-z", "-y", "+y"] } as const;

/** A solid parapet shows its outside alone: nobody on the street looks into a balcony. */
const parapet = { skip: ["+z", "-y", "+y"] } as const;

/** Adds a small balcony with a parapet or railing. Its floor lies at `y`. */
export function addBalcony(to: ColorMeshBuilder, x: number, y: number, half: number): void {
  const iron = 0x2b2e31;
  const front = -half - 0.75;
  to.box(x - 0.85, y - 0.16, front, x + 0.85, y, -half, 0xd8d2c4, behind);
  if (to.isPlain) {
    // In low graphics, thin bars would break up into loose pieces: a solid parapet stays whole. It is light, as bars
    // with the wall behind them are from afar.
    to.box(x - 0.85, y, front, x + 0.85, y + 0.82, -half, 0xb8b2a6, parapet);
    to.box(x - 0.85, y + 0.82, front, x + 0.85, y + 0.9, -half, iron, parapet);
    return;
  }
  to.box(x - 0.85, y + 0.86, front, x + 0.85, y + 0.9, front + 0.04, iron);
  to.box(x - 0.85, y + 0.05, front, x + 0.85, y + 0.08, front + 0.03, iron, frontOnly);
  for (let i = 1; i <= 5; i++) {
    const bar = x - 0.85 + (1.7 * i) / 6;
    to.box(bar - 0.012, y + 0.05, front, bar + 0.012, y + 0.88, front + 0.025, iron, frontOnly);
  }
  for (const end of [x - 0.85, x + 0.81]) {
    to.box(end, y + 0.86, front + 0.04, end + 0.04, y + 0.9, -half, iron, behind);
    to.box(end, y, front, end + 0.04, y + 0.95, front + 0.04, iron);
    for (let i = 1; i <= 3; i++)
      to.box(end, y, front + 0.19 * i - 0.012, end + 0.024, y + 0.88, front + 0.19 * i + 0.012, iron, sidesOnly);
  }
}
