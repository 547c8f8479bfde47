import type { Steps } from "../../../../core/steps";
import { stoneCellSpec } from "../../../scenery/stone/stoneCells";
import type { GroundPoint } from "../../../scenery/stone/stoneMeshBuilder";
import { pinnacle } from "../gothic/pinnacle";
import { pointedPortal, type PortalShape } from "../gothic/pointedPortal";
import {
  type CathedralContext,
  cathedralGablet,
  eaves,
  frontWall,
  palette,
  parapet,
  sides,
  sideWall,
  stoneTone,
  tallPanels,
  type WallSurface,
} from "./cathedralContext";
import { towerSpire } from "./towerSpire";
import { westX } from "./westFront";

export const towerX = -58;
export const towerZ = 19.5;

interface Storey {
  y0: number;
  y1: number;
  halfM: number;
  /** Metres by which its buttresses stand out. */
  outM: number;
  cell: "LANCET2" | "LANCET4" | "BELFRY";
  colour: number;
}

const storeys: readonly Storey[] = [
  { y0: 0, y1: 33, halfM: 11, outM: 3.4, cell: "LANCET2", colour: palette.main },
  { y0: 33, y1: 62, halfM: 10.6, outM: 2.6, cell: "LANCET4", colour: palette.dark },
  { y0: 62, y1: 96, halfM: 10.2, outM: 1.8, cell: "BELFRY", colour: palette.main },
];
const portal: PortalShape = { w: 4.2, a: 6.5, n: 4, s: 0.6, c: 5.2, l: 15 };
const stone = stoneCellSpec("STONE", 2);
const buttressM = 2.7;
const fromCornerM = 0.9;

/** One of the two towers in the west: three square storeys, an octagon and a pierced spire. */
export function* cathedralTower(context: CathedralContext, z: number): Steps {
  for (const [i, storey] of storeys.entries()) {
    storeyWalls(context, storey, z);
    middlePiers(context, storey, z);
    if (i > 0) storeyGablets(context, storey, z);
    yield;
    cornerButtresses(context, storey, storeys.at(i + 1), z);
    yield;
  }
  yield* towerSpire(context, towerX, z);
}

function storeyWalls(context: CathedralContext, { y0, y1, halfM, cell, colour }: Storey, z: number): void {
  const [west, east] = [towerX - halfM, towerX + halfM];
  const acrossEnds = [z - halfM, z + halfM] as const;
  const height = [y0, y1] as const;
  const windows: WallSurface = { cell, across: halfM, up: y1 - y0, colour };
  for (const s of sides) {
    // Up to the nave's roof, the wall towards the other tower lies within the nave.
    if (s !== Math.sign(z) && y1 <= eaves) continue;
    frontWall(context, [west, east], z + halfM * s, height, s, windows);
  }
  sideWall(context, east, acrossEnds, height, 1, windows);
  if (y0 === 0) entrance(context, z, acrossEnds);
  else sideWall(context, west, acrossEnds, height, -1, windows);
  context.b.poly(
    [
      [west, y1, acrossEnds[0]],
      [east, y1, acrossEnds[0]],
      [east, y1, acrossEnds[1]],
      [west, y1, acrossEnds[1]],
    ],
    colour,
    stone,
    { inside: [towerX, y0, z] },
  );
}

function entrance(context: CathedralContext, z: number, ends: readonly [number, number]): void {
  const { b, hi } = context;
  sideWall(context, westX, ends, [0, 33], -1, { cell: "BLIND", across: 2.75, up: 5.5 });
  if (hi) pointedPortal(b, westX, z, 0, -1, 0, portal, palette.main, true);
  else sideWall(context, westX - 0.15, [z - 4.6, z + 4.6], [0, 12.5], -1, { cell: "PORTAL" });
  cathedralGablet(context, [-71.7, z - 4.6], [-71.7, z + 4.6], 13.5, 9);
  sideWall(context, westX - 0.15, [z - 4.8, z + 4.8], [16.5, 32], -1, { cell: "LANCET4" });
}

/** Piers between the two windows of each side, except over the door and where the wall lies within the nave. */
function middlePiers({ b, hi }: CathedralContext, { y0, y1, halfM, colour }: Storey, z: number): void {
  const [halfWidth, outM, top] = [1.1, 1, y1 - 5];
  for (const s of sides) {
    const sidesOf: readonly (readonly [GroundPoint, isAlongX: boolean])[] = [
      [[towerX, z + halfM * s], false],
      [[towerX + halfM * s, z], true],
    ];
    for (const [[x, pz], isAlongX] of sidesOf) {
      const isDoor = y0 === 0 && isAlongX && s < 0;
      const isWithin = y1 <= eaves && !isAlongX && s !== Math.sign(z);
      if (isDoor || isWithin) continue;
      const [dx, dz] = isAlongX ? [outM, halfWidth] : [halfWidth, outM];
      b.box(
        x - dx,
        y0,
        pz - dz,
        x + dx,
        top,
        pz + dz,
        colour,
        tallPanels(2 * halfWidth, (top - y0) / 2, [x - dx, y0, pz - dz]),
      );
      const out = 0.4 * s;
      pinnacle(b, x + (isAlongX ? out : 0), top, pz + (isAlongX ? 0 : out), 9, 0.7, colour, hi);
    }
  }
}

/** Two gablets on each side, over its windows. */
function storeyGablets(context: CathedralContext, { y1, halfM }: Storey, z: number): void {
  const out = halfM + 0.6;
  for (const s of sides) {
    const faces = [
      (share: number): GroundPoint => [towerX + halfM * (2 * share - 1), z + out * s],
      (share: number): GroundPoint => [towerX + out * s, z + halfM * (2 * share - 1)],
    ];
    for (const at of faces) {
      if (context.hi) parapet(context, at(0), at(1), y1, 1.4);
      for (const middle of [0.25, 0.75]) cathedralGablet(context, at(middle - 0.17), at(middle + 0.17), y1 - 6, 11);
    }
  }
}

/** Two buttresses at each corner, one towards x and one towards z. */
function cornerButtresses(
  context: CathedralContext,
  { y0, y1, halfM, outM }: Storey,
  next: Storey | undefined,
  z: number,
): void {
  const { b, hi } = context;
  const isTop = !next;
  const topAt = halfM + (next ? (outM + next.outM) / 2 + 0.2 : outM / 2);
  const aside = halfM - fromCornerM - buttressM / 2;
  for (const sx of sides) {
    for (const sz of sides) {
      for (const isAlongX of [true, false]) {
        const colour = b.varyColor(stoneTone(context), 0.05);
        const at = (out: number, side: number): GroundPoint =>
          isAlongX ? [towerX + out * sx, z + side * sz] : [towerX + side * sx, z + out * sz];
        const [from, to] = [at(halfM, aside - buttressM / 2), at(halfM + outM, aside + buttressM / 2)];
        const [[x0, x1], [z0, z1]] = [0, 1].map((axis) => [from[axis], to[axis]].toSorted((one, other) => one - other));
        b.box(x0, y0, z0, x1, y1, z1, colour, tallPanels(buttressM, (y1 - y0) / 3, [x0, y0, z0]), { vary: 0 });
        const [px, pz] = at(topAt, aside);
        pinnacle(b, px, y1, pz, isTop ? 13 : 8, isTop ? 1.05 : 0.75, colour, hi);
      }
    }
  }
}
