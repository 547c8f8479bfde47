import type { Steps } from "../../../../../core/steps";
import type { Point } from "../../../../mesh/polygons";
import type { StoneMeshBuilder } from "../../../stone/stoneMeshBuilder";
import type { LandmarkBuilderSet } from "../../kit/assembleLandmark";
import { landmarkFlag } from "../../kit/details";
import { landmarkPalette, landmarkTiles } from "../../kit/landmarkPalette";
import { gableRoof } from "../../kit/towers";
import { crenellations } from "../../kit/walls";
import { finial, turret } from "./castleWalls";
import { type CastleWindow, houseWalls, lamplight, quoins } from "./castleWindows";

const {
  stone,
  stoneLight,
  stoneDark,
  stoneWarm,
  slate: slateGrey,
  roofRed,
  plaster,
  red,
  white,
  dark,
  woodDark,
} = landmarkPalette;
const { rubble, fine, plinth, slate, plain, boards } = landmarkTiles;

const keep = { x: -7, z: -9, half: 4.6, ledge: 5.3 } as const;
/** Floors of the keep, with the windows on each side. The higher the floor, the larger its windows. */
const keepFloors: readonly { y0: number; y1: number; window: (side: number) => CastleWindow[] }[] = [
  { y0: 3, y1: 11.5, window: () => [{ x: 0, sill: 8, halfWidth: 0.16, height: 1.6 }] },
  { y0: 11.5, y1: 17.5, window: () => [{ x: 1.2, sill: 13.6, halfWidth: 0.2, height: 1.8 }] },
  { y0: 17.5, y1: 23.5, window: (side) => [{ x: -1.3, sill: 19.4, halfWidth: 0.45, height: 1.7, isLit: side === 0 }] },
  {
    y0: 23.5,
    y1: 30,
    window: (side) =>
      [-1.5, 1.5].map((x) => ({ x, sill: 25, halfWidth: 0.5, height: 1.7, isLit: side === 3 && x > 0 })),
  },
];

export function* buildKeep(set: LandmarkBuilderSet, isHigh: boolean): Steps {
  const { stone: b } = set;
  const { x, z, half } = keep;
  b.box(x - 4.9, -1, z - 4.9, x + 4.9, 3, z + 4.9, stoneDark, plinth, { top: fine });
  for (const { y0, y1, window } of keepFloors) {
    houseWalls(set, { cx: x, cz: z, halfX: half, halfZ: half, y0, y1, thickness: 1.1, windows: window }, isHigh);
    if (y0 > 3)
      b.box(
        x - half - 0.12,
        y0 - 0.15,
        z - half - 0.12,
        x + half + 0.12,
        y0 + 0.15,
        z + half + 0.12,
        stoneLight,
        fine,
        { skip: [], vary: 0.02 },
      );
    yield;
  }
  quoins(b, x, z, half, half, 3, 28.6, isHigh);
  yield;
}

export function buildKeepTop({ stone: b, cloth }: LandmarkBuilderSet, isHigh: boolean): void {
  const { x, z, half, ledge } = keep;
  b.box(x - ledge, 30, z - ledge, x + ledge, 30.5, z + ledge, stoneLight, fine, { skip: [] });
  if (!isHigh)
    b.prism(x, z, 28.6, 30, half * Math.SQRT2, (ledge - 0.1) * Math.SQRT2, 4, stoneDark, fine, { top: null });
  for (let side = 0; side < 4; side++) {
    b.frame(x, 0, z, (side * Math.PI) / 2);
    crenellations(b, -ledge, ledge, 30.5, ledge - 0.6, ledge, stone, rubble, 1, 0.7, 1, 0.95);
    for (let along = -3.6; isHigh && along <= 3.7; along += 0.9) corbel(b, along);
  }
  b.frame();
  for (const wayX of [-5.1, 5.1])
    for (const wayZ of [-5.1, 5.1]) turret(b, x + wayX, z + wayZ, [27.5, 29, 32.6, 35.4], 1.1);
  b.box(x - 3.4, 30, z - 3.4, x + 3.4, 33.2, z + 3.4, stoneWarm, rubble, { skip: ["-y", "+y"] });
  b.prism(x, z, 33.2, 39.5, 3.4 * Math.SQRT2 + 0.5, 0, 4, slateGrey, slate, { vary: 0.02 });
  landmarkFlag(cloth, b, x, 39.2, z, 3.4, 2, [red, white], 0.6, isHigh ? 8 : 3);
}

function corbel(b: StoneMeshBuilder, along: number): void {
  const { half, ledge } = keep;
  const points = [along - 0.18, along + 0.18].flatMap((x): Point[] => [
    [x, 28.6, half],
    [x, 30, half],
    [x, 30, ledge - 0.1],
    [x, 29.5, ledge - 0.1],
  ]);
  b.hull(
    points,
    [
      [0, 1, 2, 3],
      [4, 5, 6, 7],
      [2, 3, 7, 6],
      [0, 3, 7, 4],
    ],
    stoneLight,
    fine,
  );
}

const hall = { x0: 10.5, x1: 19.5, z0: -10, z1: 10, eaves: 12, rise: 7 } as const;

export function buildHall(set: LandmarkBuilderSet, isHigh: boolean): void {
  const { stone: b } = set;
  const { x0, x1, z0, z1, eaves, rise } = hall;
  const house = { cx: (x0 + x1) / 2, cz: (z0 + z1) / 2, halfX: (x1 - x0) / 2, halfZ: (z1 - z0) / 2 };
  const row = (side: number): readonly number[] => (side % 2 ? [-7.5, -4.5, -1.5, 1.5, 4.5, 7.5] : [-2.2, 2.2]);
  houseWalls(
    set,
    {
      ...house,
      y0: -0.5,
      y1: 5,
      windows: (side) => row(side).map((x) => ({ x, sill: 2.2, halfWidth: 0.25, height: 1.2 })),
    },
    false,
  );
  houseWalls(
    set,
    {
      ...house,
      y0: 5,
      y1: eaves,
      colour: stoneWarm,
      windows: (side) =>
        row(side).map((x, i) => ({ x, sill: 6.6, halfWidth: 0.6, height: 2.2, isLit: (i + side) % 4 === 1 })),
    },
    isHigh,
  );
  b.box(x0 - 0.12, 4.9, z0 - 0.12, x1 + 0.12, 5.3, z1 + 0.12, stoneLight, fine, { skip: [] });
  quoins(b, house.cx, house.cz, house.halfX, house.halfZ, 5.3, eaves - 0.6, false);
  gableRoof(b, x0, x1, z0, z1, eaves, rise, false, slateGrey, slate, { color: stoneWarm, tile: rubble }, 0.6);
}

export function buildHallRoof({ stone: b, glow }: LandmarkBuilderSet, isHigh: boolean): void {
  for (const z of [-6, 0, 6]) dormer(b, z === 6 ? glow : b, z);
  for (const z of [-7, 7]) {
    b.box(17.3, 13.5, z - 0.5, 18.3, 20.2, z + 0.5, stoneWarm, fine);
    b.box(17.15, 20.2, z - 0.65, 18.45, 20.45, z + 0.65, stoneLight, fine, { skip: [] });
  }
  b.prism(9.3, -11.5, -1, 14, 1.8, 1.8, 10, stone, rubble, { top: null });
  b.prism(9.3, -11.5, 14, 19, 2.2, 0, 10, slateGrey, slate, { vary: 0.02 });
  if (isHigh) finial(b, 9.3, -11.5, 19);
}

/** A dormer that looks into the courtyard. */
function dormer(b: StoneMeshBuilder, pane: StoneMeshBuilder, z: number): void {
  b.box(11, 12.4, z - 0.85, 12.8, 14.8, z + 0.85, stoneWarm, fine, { skip: ["-y", "+y", "+x"] });
  b.poly(
    [
      [11, 14.8, z - 0.85],
      [11, 14.8, z + 0.85],
      [11, 15.7, z],
    ],
    stoneWarm,
    fine,
    { inside: [12, 15, z] },
  );
  b.gable(10.7, 13.5, z - 1.1, z + 1.1, 14.55, 1.25, true, slateGrey, slate);
  pane.poly(
    [
      [10.96, 13.2, z - 0.4],
      [10.96, 13.2, z + 0.4],
      [10.96, 14.5, z + 0.4],
      [10.96, 14.5, z - 0.4],
    ],
    pane === b ? dark : lamplight,
    plain,
    { inside: [12, 13, z], vary: 0 },
  );
}

/** The lodge beside the gate, and the well. */
export function buildLodge({ stone: b }: LandmarkBuilderSet, isHigh: boolean): void {
  b.box(-17, -1, 3, -10, 5, 13, plaster, plain, { skip: ["-y", "+y"] });
  gableRoof(b, -17, -10, 3, 13, 5, 3.6, false, roofRed, slate, { color: plaster, tile: plain }, 0.4);
  if (!isHigh) return;
  b.box(-10.05, 0.2, 7.4, -9.92, 2.5, 8.6, woodDark, boards);
  b.prism(2, 4, 0, 1.1, 1.3, 1.3, 10, stone, fine, { topColor: dark, top: plain });
  for (const x of [0.9, 3.1]) b.box(x - 0.08, 1, 3.92, x + 0.08, 3, 4.08, woodDark, plain);
  b.gable(0.5, 3.5, 3, 5, 2.8, 0.9, true, roofRed, slate);
}
