import type { Point } from "../../../mesh/polygons";
import { ModernCell } from "../../atlas/modernCells";
import { type AtlasMeshBuilder, modernCellSpec } from "../../mesh/atlasMeshBuilder";
import { brickMuseum, concreteMuseum } from "../../sites/plaza";
import type { GroundBelow } from "./paving";

const white = 0xffffff;
const brickColour = 0x9c5c46;
const metalColour = 0x8e979c;
const darkSteel = 0x3a3f43;
const concreteColour = 0xd3cab8;

const brick = modernCellSpec(ModernCell.BRICK, 2.4);
const gravel = modernCellSpec(ModernCell.KIES, 6);
const paint = (sizeM: number) => modernCellSpec(ModernCell.WEISS, sizeM);
const concrete = (across: number, up: number) => modernCellSpec(ModernCell.BETON, across, up);

/** An upright face between two places of the plan. */
function wall(
  b: AtlasMeshBuilder,
  [ax, az]: readonly [number, number],
  [bx, bz]: readonly [number, number],
  [y0, y1]: readonly [number, number],
  colour: number,
  cell: ReturnType<typeof modernCellSpec>,
  inside: Point,
): void {
  b.poly(
    [
      [ax, y0, az],
      [bx, y0, bz],
      [bx, y1, bz],
      [ax, y1, az],
    ],
    colour,
    cell,
    { inside },
  );
}

/** A museum of brick over glass. Nine teeth on its roof let in light from the north. */
export function sawtoothMuseum(b: AtlasMeshBuilder, below: GroundBelow): void {
  const {
    along: [x0, x1],
    across: [z0, z1],
  } = brickMuseum;
  const inside: Point = [(x0 + x1) / 2, 2, (z0 + z1) / 2];
  const [floor, roof, ridge] = [4.6, 10, 13.6];
  const curtain = modernCellSpec(ModernCell.CURTAIN, 1.5, floor, [x0, 0, z0]);
  wall(b, [x0, z0], [x1, z0], [0, floor], white, curtain, inside);
  wall(b, [x1, z0], [x1, z1], [0, floor], white, curtain, inside);
  const overX = x1 + 1.2;
  b.box(x0, floor, z0 - 1.2, overX, roof, z1, brickColour, brick, { top: gravel, topColor: 0x8f8a82, skip: [] });
  const foot = Math.min(below(x0, z1), below(x1, z1), -0.6);
  wall(b, [x0, z0], [x0, z1], [foot, floor], brickColour, brick, inside);
  wall(b, [x0, z1], [overX, z1], [foot, floor], brickColour, brick, inside);

  const [west, east] = [-202, -131];
  const sheet = modernCellSpec(ModernCell.BLECH, 0.6, 2);
  for (let z = 102; z < 147; z += 5) {
    const within: Point = [(west + east) / 2, roof, z + 2];
    b.poly(
      [
        [west, ridge, z],
        [east, ridge, z],
        [east, roof, z + 5],
        [west, roof, z + 5],
      ],
      metalColour,
      sheet,
      { inside: within },
    );
    wall(
      b,
      [west, z],
      [east, z],
      [roof, ridge],
      white,
      modernCellSpec(ModernCell.HALLE, 2.4, 3.6, [west, roof, z]),
      within,
    );
    for (const x of [west, east])
      b.poly(
        [
          [x, roof, z],
          [x, ridge, z],
          [x, roof, z + 5],
        ],
        metalColour,
        sheet,
        { inside: within },
      );
  }
  b.box(-130, 4.2, 108, -121, 4.5, 122, 0xdcdcd8, paint(2), { skip: [] });
  for (const z of [109, 121]) b.prism(-121.6, z, 0, 4.2, 0.14, 0.14, 6, darkSteel, paint(1));
}

/** A museum of concrete over glass, with four long roof lights. Its floor lies at the height of the builder's frame. */
export function skylightMuseum(b: AtlasMeshBuilder): void {
  const {
    along: [x0, x1],
    across: [z0, z1],
  } = concreteMuseum;
  const [floor, roof] = [4.2, 7];
  wall(b, [x0, z0], [x1, z0], [0, floor], white, modernCellSpec(ModernCell.CURTAIN, 1.5, floor, [x0, 0, z0]), [
    x0,
    0,
    z1,
  ]);
  b.box(x0, floor, z0 - 0.5, x1, roof, z1, concreteColour, concrete(3, 2.8), {
    top: gravel,
    topColor: 0x8d8a84,
    skip: [],
  });
  b.box(x0, -0.8, z0 + 0.01, x1, floor, z1, concreteColour, concrete(3, 2), { skip: ["-y", "+y", "-z"] });
  for (const x of [-342, -326, -310, -294])
    b.box(x, roof, 114, x + 6, roof + 0.9, 144, white, modernCellSpec(ModernCell.GLASDACH, 2.4));
}
