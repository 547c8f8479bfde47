import { lerp } from "../../../../core/easing";
import type { Point } from "../../../mesh/polygons";
import { FacadeCell } from "../../atlas/facadeCells";
import { ShopGoods } from "../../atlas/shopGoods";
import { type ColorMeshBuilder, shining } from "../../mesh/colorMeshBuilder";
import { pickColor } from "./furniture";
import { litShopSeed } from "./litShopSeed";

// What stands where people eat, drink and buy.

const { PUTZ, SHOP } = FacadeCell;
const wood = 0xb08a5a;
const steel = 0x3b3f42;
const dark = 0x3a3d40;

/** A table with two benches, along x. */
export function addBeerTableSet(to: ColorMeshBuilder): void {
  to.box(-1.1, 0.74, -0.25, 1.1, 0.78, 0.25, wood);
  for (const x of [-0.85, 0.85]) to.box(x - 0.03, 0, -0.2, x + 0.03, 0.74, 0.2, steel);
  for (const z of [-0.6, 0.6]) {
    to.box(-1.1, 0.44, z - 0.12, 1.1, 0.47, z + 0.12, wood);
    for (const x of [-0.85, 0.85]) to.box(x - 0.03, 0, z - 0.08, x + 0.03, 0.44, z + 0.08, steel);
  }
}

export function addUmbrella(to: ColorMeshBuilder, x: number, z: number, color: number, radius = 1.6): void {
  to.ring(x, z, 0, 2.45, 0.03, 0.03, 4, 0xd8d6d0);
  to.ring(x, z, 2, 2.2, radius, 0.96 * radius, 8, color, { keepDown: true });
  to.ring(x, z, 2.2, 2.7, 0.96 * radius, 0.05, 8, color);
}

const [bulbM, sagM, bulbsInSpan] = [0.17, 0.5, 9];

/** Bulbs on a cord from one mast to the next. By night they shine. */
export function addLightChain(to: ColorMeshBuilder, masts: readonly Point[], heightM: number): void {
  for (const [x, y, z] of masts) to.ring(x, z, y, y + heightM + 0.05, 0.05, 0.04, 4, steel);
  for (let i = 1; i < masts.length; i++) {
    const [[ax, ay, az], [bx, by, bz]] = [masts[i - 1], masts[i]];
    const at = (share: number): Point => [
      lerp(ax, bx, share),
      lerp(ay, by, share) + heightM - 4 * sagM * share * (1 - share),
      lerp(az, bz, share),
    ];
    for (let k = 0; k < 4; k++) to.beam(at(k / 4), at((k + 1) / 4), 0.025, 0.025, steel);
    for (let k = 0; k < bulbsInSpan; k++) {
      const [x, y, z] = at((k + 0.5) / bulbsInSpan);
      to.box(x - bulbM / 2, y - bulbM, z - bulbM / 2, x + bulbM / 2, y, z + bulbM / 2, 0xffce85, {
        ...shining(1),
        skip: ["-y", "+y"],
      });
    }
  }
}

/** Cloth over a shop window, which leans out along -z. */
export function addAwning(
  to: ColorMeshBuilder,
  x0: number,
  x1: number,
  y: number,
  z: number,
  depth: number,
  color: number,
): void {
  const end = (x: number): Point[] => [
    [x, y, z],
    [x, y - 0.7, z - depth],
    [x, y - 0.95, z - depth],
    [x, y - 0.25, z],
  ];
  to.hull(
    [...end(x0), ...end(x1)],
    [
      [0, 1, 5, 4],
      [1, 2, 6, 5],
      [2, 3, 7, 6],
      [0, 1, 2, 3],
      [4, 5, 6, 7],
    ],
    color,
  );
}

/** Adds a hut whose counter looks along -z. */
export function addServingHut(to: ColorMeshBuilder): void {
  to.box(-1.8, 0, -1.3, 1.8, 2.5, 1.3, 0x7b5a3c, { uv: { cell: PUTZ, su: 1.2, sv: 2.5, y0: to.groundY } });
  to.box(-2.2, 2.5, -1.7, 2.2, 2.7, 1.7, 0x3b3530);
  to.box(-1.6, 1, -1.45, 1.6, 1.1, -1.3, wood);
  // Goods on a shop window's shelves, without its frame and board, serve as what a bar has behind its counter.
  const tileM = 2.06;
  to.box(-1.5, 1.1, -1.32, 1.5, 2.2, -1.29, 0xffffff, {
    uv: { cell: SHOP, su: 3, sv: tileM, y0: to.groundY + 0.96 - ShopGoods.JARS * tileM, fit: false },
  });
}

const kioskWallColors = [0xe8dcc4, 0xd9e2dc, 0xf0e4b8, 0xe4cfc0, 0xd5dbe6];
const awningColors = [0xc23b2e, 0x2f6e4a, 0x2b4f86, 0xd9a43a, 0x7a2f55];
const papers = [0xd94c3d, 0xeeeeee, 0x2e7dc1, 0xf2c43c];

/** Adds a kiosk whose window looks along -z. */
export function addKiosk(to: ColorMeshBuilder, random: () => number): void {
  to.box(-1.7, 0, -1.2, 1.7, 2.7, 1.2, pickColor(kioskWallColors, random()), {
    uv: { cell: PUTZ, su: 1.1, sv: 2.7, y0: to.groundY },
  });
  to.box(-1.95, 2.7, -1.45, 1.95, 2.92, 1.45, 0x4a4640);
  const seed = litShopSeed(SHOP, 3 + 60 * random());
  to.box(-1.45, 0.75, -1.26, 1.45, 2.35, -1.2, 0xffffff, {
    uv: { cell: SHOP, su: 2.9, sv: 1.66, y0: to.groundY + 0.73, fit: false, seed },
  });
  to.box(-1.6, 0.7, -1.5, 1.6, 0.78, -1.2, 0x8a7a64);
  addAwning(to, -1.75, 1.75, 2.62, -1.2, 0.9, pickColor(awningColors, random()));
  to.box(-2.35, 0, -0.9, -1.75, 1.25, -0.2, dark);
  papers.forEach((paper, j) => to.box(-2.38, 0.3 + 0.24 * j, -0.85, -2.35, 0.48 + 0.24 * j, -0.25, paper));
  to.box(1.8, 0, -1, 2.5, 0.85, -0.2, 0xf2f2ee, { top: 0x9fb4c0 });
}
