import type { Group, LOD } from "three";
import type { Steps } from "../../../core/steps";
import { ModernCell } from "../atlas/modernCells";
import { AtlasMeshBuilder, modernCellSpec } from "../mesh/atlasMeshBuilder";
import { builderMesh, type DetailLevel, namedGroup, twoLevelLod } from "../mesh/atlasMeshes";
import { fairStep } from "../sites/fairTower";
import { apron } from "./apron";
import { warningLight } from "./landmarkLights";
import { bricks, paint } from "./surfaces";

const brick = 0x9a4b36;
const pier = 0x7e3d2d;
const trim = 0xcfc3a8;
const glass = 0xffffff;
const gravel = 0x8f8c86;

const concrete = modernCellSpec(ModernCell.BETON, 3);
const windows = modernCellSpec(ModernCell.BRICKWIN, 2, 4.2, [-6, 0.6, -6]);

const [halfM, shaftM, crownM, hallM] = [6, 70, 76.5, 17];

export interface FairTowerOptions {
  /** Whether to build the exhibition hall along its +x side. */
  halle?: boolean;
}

/** The fair's brick tower under its glass crown, 80 m high. */
export function fairTower({ dist = 700, ...options }: FairTowerOptions & { dist?: number } = {}): Steps<LOD> {
  return twoLevelLod("city-messeturm", (detail) => buildFairTower(detail, options), dist);
}

export function* buildFairTower(detail: DetailLevel, { halle = true }: FairTowerOptions = {}): Steps<Group> {
  const isHigh = detail === "high";
  const builder = new AtlasMeshBuilder(7300);
  apron(builder, halle ? fairStep.tower : [-11, -11, 11, 11]);
  const square = (y0: number, y1: number, half: number, colour: number, cell = concrete) =>
    builder.box(-half, y0, -half, half, y1, half, colour, cell, { skip: [] });
  builder.box(-halfM, 0, -halfM, halfM, shaftM, halfM, brick, windows, { skip: ["-y", "+y"] });
  builder.box(
    -5.6,
    shaftM,
    -5.6,
    5.6,
    crownM,
    5.6,
    glass,
    modernCellSpec(ModernCell.CURTAIN, 1.3, 6.5, [-5.6, shaftM, -5.6]),
    { skip: ["-y", "+y"] },
  );
  square(69.2, shaftM, 6.4, trim);
  builder.box(-6.6, crownM, -6.6, 6.6, 77.6, 6.6, trim, concrete, {
    skip: [],
    top: modernCellSpec(ModernCell.KIES, 4),
    topColor: gravel,
  });
  builder.tube([0, 77.6, 0], [0, 80, 0], 0.12, 5, 0xe0e0e0, paint);
  warningLight(builder, 0, 80.2, 0, 0.25);
  for (const [x, z] of [
    [-5.8, -5.8],
    [5.8, -5.8],
    [-5.8, 5.8],
    [5.8, 5.8],
  ])
    builder.box(x - 0.4, 0, z - 0.4, x + 0.4, crownM, z + 0.4, pier, bricks, { skip: ["-y", "+y"] });
  if (isHigh) {
    square(0, 1.2, 6.9, trim);
    for (let side = 0; side < 4; side++) ribs(builder.frame(0, 0, 0, (side * Math.PI) / 2));
    builder.frame();
  }
  if (halle) hall(builder, isHigh);
  yield;
  const name = `messeturm-${detail}`;
  return namedGroup(name, [builderMesh(name, builder)]);
}

/** Upright ribs on one face of the tower and of its crown. */
function ribs(builder: AtlasMeshBuilder): void {
  for (const x of [-2.2, 2.2])
    builder.box(x - 0.3, 1.2, halfM, x + 0.3, 69.2, halfM + 0.35, pier, bricks, { skip: ["-y", "+y", "-z"] });
  for (const x of [-3.3, 0, 3.3])
    builder.box(x - 0.25, shaftM, 5.6, x + 0.25, crownM, 5.85, trim, concrete, { skip: ["-y", "+y", "-z"] });
}

function hall(builder: AtlasMeshBuilder, isHigh: boolean): void {
  const [x0, x1, z, eavesM, ridgeM] = [halfM, 70, 16, 18, 22];
  apron(builder, fairStep.hall);
  const [farX, eaveZ] = [x1 + 0.5, z + 0.5];
  builder.box(x0, 0, -z, x1, hallM, z, brick, modernCellSpec(ModernCell.BRICKWIN, 4.2, 5.6, [x0, 0.6, 0]), {
    skip: ["-y", "+y"],
  });
  builder.box(x0, hallM, -eaveZ, farX, eavesM, eaveZ, trim, concrete, { skip: ["+y"] });
  if (isHigh) {
    // Piers stand between the windows.
    for (let x = x0 + 4.2; x < x1; x += 4.2) {
      for (const side of [-1, 1])
        builder.box(
          x - 0.35,
          0,
          Math.min(side * z, side * (z + 0.3)),
          x + 0.35,
          hallM,
          Math.max(side * z, side * (z + 0.3)),
          pier,
          bricks,
          { skip: ["-y", "+y"] },
        );
    }
    builder.box(x0 - 0.4, 0, -z - 0.4, x1 + 0.4, 1.3, z + 0.4, trim, concrete);
  }
  const inside = [(x0 + x1) / 2, eavesM, 0] as const;
  for (const side of [-1, 1]) {
    builder.poly(
      [
        [x0, eavesM, side * eaveZ],
        [farX, eavesM, side * eaveZ],
        [farX, ridgeM, 0],
        [x0, ridgeM, 0],
      ],
      0x6c736f,
      modernCellSpec(ModernCell.BLECH, 2),
      { inside },
    );
  }
  // Both gables are needed: the tower covers only the middle of the near one.
  for (const x of [x0, farX])
    builder.poly(
      [
        [x, eavesM, -eaveZ],
        [x, eavesM, eaveZ],
        [x, ridgeM, 0],
      ],
      brick,
      bricks,
      { inside },
    );
}
