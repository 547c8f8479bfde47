import type { Point } from "../../../../mesh/polygons";
import type { StoneCellSpec } from "../../../stone/stoneCells";
import type { StoneMeshBuilder } from "../../../stone/stoneMeshBuilder";
import type { LandmarkBuilderSet } from "../../kit/assembleLandmark";
import { landmarkPalette, landmarkTiles } from "../../kit/landmarkPalette";
import { roundArchOpening, wallWithOpenings } from "../../kit/walls";

const { stone, stoneLight, dark } = landmarkPalette;
const { rubble, fine, plain } = landmarkTiles;
/** Colour of lit window panes. */
export const lamplight = 0x9c691c;

/** A window: a slit, or one with a round arch if its half width is at least 0.4 m. */
export interface CastleWindow {
  x: number;
  sill: number;
  halfWidth: number;
  /** Height without the arch. */
  height: number;
  isLit?: boolean;
}

export interface HouseWalls {
  cx: number;
  cz: number;
  halfX: number;
  halfZ: number;
  y0: number;
  y1: number;
  colour?: number;
  thickness?: number;
  tile?: StoneCellSpec;
  /** Windows of one side: 0 is the front, then left, back and right, as seen by someone who faces the front. */
  windows: (side: number) => readonly CastleWindow[];
}

const isArched = ({ halfWidth }: CastleWindow): boolean => halfWidth >= 0.4;

/** Four walls of a house, with window panes set back by the walls' thickness. */
export function houseWalls(
  set: LandmarkBuilderSet,
  { cx, cz, halfX, halfZ, y0, y1, colour = stone, thickness = 0.9, tile = rubble, windows }: HouseWalls,
  isHigh: boolean,
): void {
  for (let side = 0; side < 4; side++) {
    const [half, front] = side % 2 ? [halfZ, halfX] : [halfX, halfZ];
    for (const b of [set.stone, set.glow]) b.frame(cx, 0, cz, (side * Math.PI) / 2);
    const own = windows(side);
    const openings = own.map((one) => {
      const { x, sill, halfWidth, height } = one;
      return isArched(one)
        ? roundArchOpening(x, halfWidth, sill, sill + height, isHigh ? 6 : 2)
        : { x0: x - halfWidth, x1: x + halfWidth, sill, top: () => sill + height, segs: 1 };
    });
    wallWithOpenings(set.stone, -half, half, y0, y1, front, thickness, openings, colour, tile, {
      back: false,
      revealColor: stoneLight,
      reveal: fine,
    });
    for (const one of own) {
      pane(set, one, front - thickness);
      if (isHigh) surround(set.stone, one, front);
    }
  }
  for (const b of [set.stone, set.glow]) b.frame();
}

function pane({ stone: b, glow }: LandmarkBuilderSet, one: CastleWindow, z: number): void {
  const { x, sill, halfWidth, height, isLit } = one;
  const top = sill + height + (isArched(one) ? halfWidth : 0);
  const corners: Point[] = [
    [x - halfWidth, sill, z],
    [x + halfWidth, sill, z],
    [x + halfWidth, top, z],
    [x - halfWidth, top, z],
  ];
  (isLit ? glow : b).poly(corners, isLit ? lamplight : dark, plain, { inside: [x, sill, z - 1], vary: 0 });
}

function surround(b: StoneMeshBuilder, one: CastleWindow, z: number): void {
  const { x, sill, halfWidth, height } = one;
  const [frameM, proud] = [isArched(one) ? 0.28 : 0.2, 0.07];
  const top = sill + height;
  b.box(x - halfWidth - 0.3, sill - 0.24, z - 0.05, x + halfWidth + 0.3, sill, z + 0.16, stoneLight, fine, {
    skip: ["-z"],
  });
  for (const way of [-1, 1]) {
    const [near, far] = [x + way * halfWidth, x + way * (halfWidth + frameM)];
    b.box(Math.min(near, far), sill, z - 0.05, Math.max(near, far), top, z + proud, stoneLight, fine, {
      skip: ["-y", "-z"],
    });
  }
  if (isArched(one)) archRing(b, x, halfWidth, top, frameM, z, proud, 5);
  else
    b.box(x - halfWidth - frameM, top, z - 0.05, x + halfWidth + frameM, top + 0.26, z + proud, stoneLight, fine, {
      skip: ["-z"],
    });
}

/** Hewn stones around an arch. They stand out a little from the wall. */
export function archRing(
  b: StoneMeshBuilder,
  cx: number,
  radius: number,
  springY: number,
  widthM: number,
  z: number,
  proud: number,
  stones: number,
): void {
  const at = (out: number, k: number, depth: number): Point => {
    const rad = Math.PI * (1 - k / stones);
    return [cx + out * Math.cos(rad), springY + out * Math.sin(rad), depth];
  };
  for (let k = 0; k < stones; k++) {
    const points = [z - 0.05, z + proud].flatMap((depth) => [
      at(radius, k, depth),
      at(radius, k + 1, depth),
      at(radius + widthM, k, depth),
      at(radius + widthM, k + 1, depth),
    ]);
    b.hull(
      points,
      [
        [4, 5, 7, 6],
        [0, 1, 5, 4],
        [2, 3, 7, 6],
      ],
      stoneLight,
      fine,
      { vary: 0.09 },
    );
  }
}

/** Corners of lighter blocks, alternately long and short. */
export function quoins(
  b: StoneMeshBuilder,
  cx: number,
  cz: number,
  halfX: number,
  halfZ: number,
  y0: number,
  y1: number,
  isHigh: boolean,
): void {
  const blocks = isHigh ? Math.round((y1 - y0) / 0.95) : 1;
  const proud = 0.05;
  for (const wayX of [-1, 1]) {
    for (const wayZ of [-1, 1]) {
      for (let k = 0; k < blocks; k++) {
        const [longX, longZ] = !isHigh ? [0.85, 0.85] : k % 2 ? [1.15, 0.6] : [0.6, 1.15];
        const [x, z] = [cx + wayX * (halfX + proud), cz + wayZ * (halfZ + proud)];
        const [inX, inZ] = [x - wayX * longX, z - wayZ * longZ];
        const [low, high] = [y0 + ((y1 - y0) * k) / blocks, y0 + ((y1 - y0) * (k + 1)) / blocks];
        b.box(Math.min(x, inX), low, Math.min(z, inZ), Math.max(x, inX), high, Math.max(z, inZ), stoneLight, fine, {
          skip: ["-y", "+y", wayX > 0 ? "-x" : "+x", wayZ > 0 ? "-z" : "+z"],
          vary: 0.08,
        });
      }
    }
  }
}
