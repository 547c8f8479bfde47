import type { Point } from "../../../mesh/polygons";
import { ModernCell } from "../../atlas/modernCells";
import { type AtlasMeshBuilder, modernCellSpec } from "../../mesh/atlasMeshBuilder";
import { layFlowerBed } from "../../street/props/flowerBed";
import { pitM } from "../../sites/treePits";
import { bedHalf, fountainM } from "./plazaPlaces";

const paint = modernCellSpec(ModernCell.WEISS, 1);
const [wood, darkSteel] = [0x7d5b3d, 0x3a3f43];

/** A bench at the origin of the builder's frame. Whoever sits on it looks towards -z. */
export function plazaBench(b: AtlasMeshBuilder): void {
  b.box(-0.9, 0.42, -0.22, 0.9, 0.48, 0.22, wood, paint);
  b.box(-0.9, 0.5, 0.18, 0.9, 0.86, 0.24, wood, paint);
  for (const x of [-0.75, 0.75])
    b.box(x - 0.04, 0, -0.2, x + 0.04, 0.42, 0.22, darkSteel, paint, { skip: ["-y", "+y"] });
}

export function plazaBollard(b: AtlasMeshBuilder, along: number, across: number): void {
  b.prism(along, across, 0, 0.85, 0.11, 0.1, 6, 0x4a4f53, paint, { topColor: 0xb8bcbf });
}

const stone = modernCellSpec(ModernCell.BETON, 2, 0.6);
const [stoneColour, rimColour] = [0xa79f91, 0xc9c2b4];

/**
 * A square of earth around a tree's foot, like those of the street. It is level, so that nothing flickers from afar.
 */
export function plazaTreePit(b: AtlasMeshBuilder, along: number, y: number, across: number): void {
  const [top, halfM] = [y + 0.05, pitM.square / 2];
  const square = (half: number) =>
    [
      [-1, -1],
      [1, -1],
      [1, 1],
      [-1, 1],
    ].map(([a, c]): Point => [along + a * half, top, across + c * half]);
  const [outer, inner] = [square(halfM), square(halfM - 0.15)];
  const inside: Point = [along, y - 1, across];
  b.box(along - halfM, y, across - halfM, along + halfM, top, across + halfM, 0x55595c, paint, { skip: ["-y", "+y"] });
  b.poly(inner, 0x4a3b2c, paint, { inside });
  for (const i of outer.keys())
    b.poly([outer[i], outer[(i + 1) % 4], inner[(i + 1) % 4], inner[i]], 0x55595c, paint, { inside });
}

/** Flowers in a trough of stone. `pick` chooses the first colour. */
export function flowerBed(b: AtlasMeshBuilder, along: number, across: number, pick: number): void {
  layFlowerBed(
    {
      box: (x0, y0, z0, x1, y1, z1, hex, topColor) => {
        b.box(along + x0, y0, across + z0, along + x1, y1, across + z1, hex, stone, { top: paint, topColor });
      },
      cone: (x, z, y0, y1, radius, hex, rot) => {
        b.prism(along + x, across + z, y0, y1, radius, 0, 5, hex, paint, { rot });
      },
    },
    bedHalf,
    0.45,
    pick,
  );
}

/** Three bowls, one above the other, and a jet. */
export function plazaFountain(b: AtlasMeshBuilder, along: number, across: number): void {
  const water = 0x6fa3b5;
  const bowl = (y0: number, y1: number, r0: number, r1: number, sides: number) => {
    b.prism(along, across, y0, y1, r0, r1, sides, stoneColour, stone, { topColor: rimColour });
    b.prism(along, across, y1, y1 + 0.012, r1 - 0.3, r1 - 0.3, sides, water, paint);
  };
  bowl(0, 0.5, fountainM, fountainM, 20);
  b.prism(along, across, 0.5, 1.7, 0.5, 0.32, 8, stoneColour, stone);
  bowl(1.6, 2, 0.5, 1.9, 14);
  b.prism(along, across, 2, 2.9, 0.26, 0.2, 8, stoneColour, stone);
  bowl(2.8, 3.1, 0.25, 0.95, 10);
  b.prism(along, across, 3.1, 4, 0.14, 0, 6, 0xdcebf0, paint);
}

/** What the museum shows, on a tall banner across the way to it. */
export function museumBanner(b: AtlasMeshBuilder, along: number, across: number, colour: number): void {
  b.prism(along, across, 0, 7.2, 0.08, 0.06, 6, darkSteel, paint);
  b.box(along + 0.1, 2.6, across - 0.02, along + 1.5, 7, across + 0.02, colour, paint, { skip: [] });
  b.box(along + 0.3, 5.2, across - 0.03, along + 1.3, 6.2, across + 0.03, 0xf2efe6, paint, { skip: [] });
  for (const y of [4.6, 4.2, 3.8])
    b.box(along + 0.3, y, across - 0.03, along + (y === 3.8 ? 0.9 : 1.3), y + 0.14, across + 0.03, 0xf2efe6, paint, {
      skip: [],
    });
}

export const bannerColours = [0xb8322a, 0x2d5f8b, 0xd9a11e] as const;
