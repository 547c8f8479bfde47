import type { Point } from "../../mesh/polygons";
import { ModernCell } from "../atlas/modernCells";
import { type AtlasMeshBuilder, modernCellSpec } from "../mesh/atlasMeshBuilder";
import { bricks, sheets } from "./surfaces";

const brick = 0xa4553d;
const stone = 0xd8ccb2;
const roofMetal = 0x5d646b;

const dressed = modernCellSpec(ModernCell.BETON, 3);

const [x0, x1, halfZ, wallM, eavesM, ridgeM] = [-62, -22.3, 12.5, 13.2, 13.8, 21.2];
const [ridgeX0, ridgeX1] = [-53, -28.3];
const windows = modernCellSpec(ModernCell.BRICKWIN, 3.2, 4.2, [x0, 1, 0]);

/** The harbour's old brick warehouse, which the museum grew out of. */
export function museumWarehouse(builder: AtlasMeshBuilder, isHigh: boolean): void {
  builder.box(x0 - 0.15, 0, -halfZ - 0.15, x1, 1, halfZ + 0.15, stone, dressed);
  builder.box(x0, 1, -halfZ, x1, wallM, halfZ, brick, windows, { skip: ["-y", "+y"] });
  builder.box(x0 - 0.5, wallM, -halfZ - 0.5, x1, eavesM, halfZ + 0.5, stone, dressed, { skip: [] });
  hippedRoof(builder);
  for (const side of [-1, 1]) risalit(builder, side);
  if (!isHigh) return;
  for (const y of [5.1, 9.3])
    builder.box(x0 - 0.12, y, -halfZ - 0.12, x1, y + 0.3, halfZ + 0.12, stone, dressed, { skip: [] });
  for (const x of [x0, x1 - 0.8]) {
    for (const z of [-halfZ - 0.2, halfZ - 0.6])
      builder.box(x - 0.2, 1, z, x + 0.8, wallM, z + 0.8, brick, bricks, { skip: ["-y", "+y"] });
  }
  for (const x of [-58, -54, -29, -25]) for (const side of [-1, 1]) dormer(builder, x, side);
  for (const x of [-52, -32]) builder.box(x - 0.6, eavesM + 4, 1.4, x + 0.6, 23, 2.6, brick, bricks);
}

function hippedRoof(builder: AtlasMeshBuilder): void {
  const z = halfZ + 0.5;
  const inside: Point = [(x0 + x1) / 2, eavesM, 0];
  const [left, right] = [x0 - 0.5, x1];
  for (const side of [-1, 1]) {
    builder.poly(
      [
        [left, eavesM, side * z],
        [right, eavesM, side * z],
        [ridgeX1, ridgeM, 0],
        [ridgeX0, ridgeM, 0],
      ],
      roofMetal,
      sheets,
      { inside },
    );
  }
  builder.poly(
    [
      [left, eavesM, -z],
      [left, eavesM, z],
      [ridgeX0, ridgeM, 0],
    ],
    roofMetal,
    sheets,
    { inside },
  );
  builder.poly(
    [
      [right, eavesM, -z],
      [right, eavesM, z],
      [ridgeX1, ridgeM, 0],
    ],
    roofMetal,
    sheets,
    { inside },
  );
}

/** The middle of a long side stands forward under a gable of its own. */
function risalit(builder: AtlasMeshBuilder, side: number): void {
  const [from, to, foot, top, gable] = [-48, -36, halfZ + 1.2, 14.6, 19.7];
  const [middle, back] = [(from + to) / 2, 2];
  const inside: Point = [middle, top, (side * halfZ) / 2];
  const [near, far] = side < 0 ? [-foot, -halfZ] : [halfZ, foot];
  builder.box(from, 0, near, to, top, far, brick, { ...windows, su: 3, anchor: [from, 1, 0] }, { skip: ["-y", "+y"] });
  const z = side * foot;
  builder.poly(
    [
      [from, top, z],
      [to, top, z],
      [middle, gable, z],
    ],
    brick,
    bricks,
    { inside },
  );
  for (const eave of [from, to]) {
    builder.poly(
      [
        [eave, top, z],
        [middle, gable, z],
        [middle, gable, side * back],
        [eave, top, side * back],
      ],
      roofMetal,
      sheets,
      { inside: [middle, top - 5, z] },
    );
  }
}

function dormer(builder: AtlasMeshBuilder, x: number, side: number): void {
  const [halfM, sill, head, front, back] = [0.8, eavesM + 0.6, eavesM + 2.6, halfZ - 0.6, halfZ - 5];
  const [near, far] = side < 0 ? [-front, -back] : [back, front];
  builder.box(x - halfM, sill, near, x + halfM, head, far, stone, dressed, { top: sheets, topColor: roofMetal });
  const z = side * (front + 0.04);
  const glass = modernCellSpec(ModernCell.CURTAIN, 1.3, 1.6, [x - 0.65, sill + 0.2, 0]);
  builder.poly(
    [
      [x - 0.65, sill + 0.2, z],
      [x + 0.65, sill + 0.2, z],
      [x + 0.65, head - 0.2, z],
      [x - 0.65, head - 0.2, z],
    ],
    0xffffff,
    glass,
    { inside: [x, sill, 0] },
  );
}
