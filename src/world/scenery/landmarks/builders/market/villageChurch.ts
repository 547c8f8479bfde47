import type { Steps } from "../../../../../core/steps";
import type { HeightAt } from "../../../../landscape/buildSite";
import type { Point } from "../../../../mesh/polygons";
import type { GroundPoint } from "../../../stone/stoneMeshBuilder";
import type { LandmarkBuilderSet } from "../../kit/assembleLandmark";
import { lantern } from "../../kit/details";
import { landmarkPalette, landmarkTiles } from "../../kit/landmarkPalette";
import { footBelow } from "../../kit/rings";
import { gableRoof } from "../../kit/towers";
import { type CastleWindow, houseWalls, quoins } from "../castle/castleWindows";
import { pavingM } from "./marketPaving";

const { granite, stoneLight, roofRed, slate: slateGrey, woodDark, dark, iron, gold } = landmarkPalette;
const { rough, fine, plain, slate, boards } = landmarkTiles;
const wall = 0xeee6d6;
const plinthM = 0.4;

const nave = { halfX: 6, z0: -24, z1: -4, eaves: 10, rise: 6.5 } as const;
/** Places of the windows along the nave, in metres from its middle. */
const naveWindows = [-7, -2.5, 2, 6.5];

export function* buildNave(set: LandmarkBuilderSet, groundAt: HeightAt, isHigh: boolean): Steps {
  const { stone: b } = set;
  const { halfX, z0, z1, eaves, rise } = nave;
  const middle = (z0 + z1) / 2;
  b.box(-6.6, footBelow(groundAt, -6.6, -29, 6.6, -3.6, 1.2), z0 - 0.5, 6.6, plinthM, -3.6, granite, rough, {
    top: fine,
  });
  const windows = (side: number): CastleWindow[] =>
    side % 2 === 0
      ? []
      : naveWindows.map((along, i) => ({
          x: side === 1 ? along : -along,
          sill: 3,
          halfWidth: 0.8,
          height: 3.4,
          isLit: i !== side,
        }));
  houseWalls(
    set,
    {
      cx: 0,
      cz: middle,
      halfX,
      halfZ: (z1 - z0) / 2,
      y0: plinthM,
      y1: eaves,
      colour: wall,
      tile: plain,
      thickness: 0.6,
      windows,
    },
    isHigh,
  );
  yield;
  for (const x of [-halfX, halfX]) {
    const out = Math.sign(x);
    b.box(Math.min(x, x + 0.25 * out), eaves - 0.45, z0, Math.max(x, x + 0.25 * out), eaves, z1, stoneLight, plain, {
      skip: [],
    });
    for (const along of isHigh ? naveWindows : []) {
      const z = middle + along;
      // Bars before the panes.
      const [near, far] = [x - 0.56 * out, x - 0.5 * out];
      b.box(Math.min(near, far), 3, z - 0.04, Math.max(near, far), 7.2, z + 0.04, iron, plain);
      for (const y of [4.1, 5.2, 6.3])
        b.box(Math.min(near, far), y - 0.03, z - 0.8, Math.max(near, far), y + 0.03, z + 0.8, iron, plain);
      const pilaster = Math.min(z + 2.1, z1 - 0.5);
      b.box(
        Math.min(x, x + 0.5 * out),
        plinthM,
        pilaster,
        Math.max(x, x + 0.5 * out),
        5.5,
        pilaster + 0.5,
        stoneLight,
        fine,
      );
    }
  }
  gableRoof(b, -halfX, halfX, z0, z1, eaves, rise, false, roofRed, slate, { color: wall, tile: plain }, 0.6);
  const pieces = isHigh ? 10 : 6;
  const ring = (grow: number): GroundPoint[] =>
    Array.from({ length: pieces + 1 }, (_, k) => {
      const rad = (Math.PI * k) / pieces;
      return [(5 + grow) * Math.cos(rad), z0 - (4.2 + grow) * Math.sin(rad)];
    });
  b.walls(ring(0.4), footBelow(groundAt, -5, -28.6, 5, z0, 1.2), plinthM, granite, rough, [0, z0]);
  b.walls(ring(0), plinthM, 9, b.varyColor(wall, 0.02), plain, [0, z0]);
  b.cone(ring(0.45), 8.9, [0, 14.5, z0], roofRed, slate);
  yield;
}

const tower = { z: -1, half: 3.2, clockM: 14.4, topM: 23.4 } as const;

export function* buildChurchTower(set: LandmarkBuilderSet, groundAt: HeightAt, isHigh: boolean): Steps {
  const { stone: b, glow } = set;
  const { z, half, topM } = tower;
  b.box(-3.6, footBelow(groundAt, -3.6, -4.6, 3.6, 2.6, 1.2), z - 3.6, 3.6, plinthM, z + 3.6, granite, rough, {
    top: fine,
  });
  const body = { cx: 0, cz: z, halfX: half, halfZ: half, colour: wall, tile: plain };
  const slit: CastleWindow = { x: 0, sill: 8, halfWidth: 0.3, height: 1.5 };
  houseWalls(
    set,
    {
      ...body,
      y0: plinthM,
      y1: 16.4,
      windows: (side) =>
        side === 2 ? [] : side === 0 ? [{ x: 0, sill: plinthM, halfWidth: 1.2, height: 2 }, slit] : [slit],
    },
    isHigh,
  );
  yield;
  const belfry = [-1.1, 1.1].map((x): CastleWindow => ({ x, sill: 17.4, halfWidth: 0.8, height: 3.6 }));
  houseWalls(set, { ...body, y0: 16.8, y1: 22.9, windows: () => belfry }, isHigh);
  yield;
  for (const [low, high] of [
    [16.4, 16.8],
    [22.9, topM],
  ])
    b.box(-3.45, low, z - 3.45, 3.45, high, z + 3.45, stoneLight, fine, { skip: [] });
  quoins(b, 0, z, half, half, plinthM, 16.4, isHigh);
  churchDoor(set);
  b.prism(0, z, topM, 36, 3.6, 0, 8, slateGrey, slate, { vary: 0.02 });
  for (let side = 0; side < 4; side++) {
    for (const builder of [b, glow]) builder.frame(0, 0, z, (side * Math.PI) / 2);
    clock(set, isHigh);
    b.gable(-1.75, 1.75, 0.6, half + 0.1, topM, 2.8, false, slateGrey, slate, { color: wall, tile: plain });
    for (const { x } of isHigh ? belfry : []) {
      for (let y = 17.6; y < 21.6; y += 0.55)
        b.box(x - 0.8, y, half - 0.6, x + 0.8, y + 0.3, half - 0.5, woodDark, plain, { vary: 0.03 });
    }
  }
  for (const builder of [b, glow]) builder.frame();
  b.prism(0, z, 35.6, 36.6, 0.22, 0.22, 8, gold, plain, { base: true, round: true });
  b.prism(0, z, 36.6, 37.9, 0.05, 0.05, 4, gold, plain);
  b.box(-0.35, 37.25, z - 0.05, 0.35, 37.35, z + 0.05, gold, plain, { skip: [] });
  yield;
}

/** The church's door, two steps above the square. */
function churchDoor({ stone: b, glow }: LandmarkBuilderSet): void {
  const front = tower.z + tower.half;
  b.box(-1.2, plinthM, front - 0.8, 1.2, 3.6, front - 0.7, woodDark, boards);
  b.box(-0.03, plinthM, front - 0.7, 0.03, 3.6, front - 0.66, dark, plain);
  b.box(-1.9, pavingM - 0.1, front + 0.3, 1.9, plinthM, front + 0.8, stoneLight, fine);
  b.box(-2.2, pavingM - 0.1, front + 0.3, 2.2, (plinthM + pavingM) / 2, front + 1.2, stoneLight, fine);
  for (const x of [-1.95, 1.95]) {
    b.box(x - 0.03, 3.05, front, x + 0.03, 3.11, front + 0.4, iron, plain, { skip: [] });
    lantern(glow, b, x, 2.62, front + 0.32, 0.3);
  }
}

const ringPoint = (radius: number, y: number, rad: number, z: number): Point => [
  radius * Math.cos(rad),
  y + radius * Math.sin(rad),
  z,
];

/** A clock on the wall that faces along the builders' z axis. */
function clock({ stone: b, glow }: LandmarkBuilderSet, isHigh: boolean): void {
  const { clockM, half } = tower;
  const segments = isHigh ? 24 : 12;
  const [back, face, front] = [half - 0.05, half + 0.08, half + 0.14];
  const disc = (radius: number, z: number) =>
    Array.from({ length: segments }, (_, k) => ringPoint(radius, clockM, (2 * Math.PI * k) / segments, z));
  glow.poly(disc(1.25, face), 0xd8d4c8, plain, { inside: [0, clockM, 0], vary: 0 });
  for (let k = 0; k < segments; k++) {
    const [from, to] = [k, k + 1].map((corner) => (2 * Math.PI * corner) / segments);
    const points = [back, front].flatMap((z) => [
      ringPoint(1.22, clockM, from, z),
      ringPoint(1.22, clockM, to, z),
      ringPoint(1.4, clockM, from, z),
      ringPoint(1.4, clockM, to, z),
    ]);
    b.hull(
      points,
      [
        [4, 5, 7, 6],
        [2, 3, 7, 6],
      ],
      gold,
      plain,
      { vary: 0 },
    );
  }
  const hand = (rad: number, from: number, to: number, width: number) => {
    const [x, y] = [Math.cos(rad), Math.sin(rad)];
    const corner = (out: number, aside: number): Point => [
      out * x - aside * y,
      clockM + out * y + aside * x,
      face + 0.03,
    ];
    b.poly([corner(from, -width), corner(from, width), corner(to, width), corner(to, -width)], dark, plain, {
      inside: [0, clockM, 0],
      vary: 0,
    });
  };
  // The hands show twenty to one.
  hand(Math.PI / 2 - 0.35, -0.2, 0.75, 0.06);
  hand(Math.PI / 2 + 2.1, -0.25, 1.05, 0.045);
  if (isHigh) for (let hour = 0; hour < 12; hour++) hand((hour * Math.PI) / 6, hour % 3 ? 1.03 : 0.95, 1.17, 0.04);
}
