import type { Group } from "three";
import type { Steps } from "../../../../core/steps";
import type { HeightAt } from "../../../landscape/buildSite";
import type { Point } from "../../../mesh/polygons";
import type { StoneMeshBuilder } from "../../stone/stoneMeshBuilder";
import { assembleLandmark, landmarkBuilders, type LandmarkBuilderSet } from "../kit/assembleLandmark";
import { lantern, rockLump } from "../kit/details";
import { landmarkPalette, landmarkTiles } from "../kit/landmarkPalette";
import type { LandmarkPlan } from "./landmarkBuilder";

const { iron, wood, woodDark, woodGrey, sand, sandLight, stone: grey, dark } = landmarkPalette;
const { rough, fine, plain, rock } = landmarkTiles;
const deckY = 0.35;
const railY = 1.45;
const edgeX = 4.4;
const edgeZ = -7.4;
/** Corners of the railing around the deck's three open sides. */
const railing: readonly (readonly [x: number, z: number])[] = [
  [-edgeX, 1.4],
  [-edgeX, edgeZ],
  [edgeX, edgeZ],
  [edgeX, 1.4],
];

/** A platform of boards that stands out over a slope, away from the road. */
export function* buildViewpoint({ level, groundAt }: LandmarkPlan): Steps<Group> {
  const isHigh = level === "high";
  const set = landmarkBuilders(10201);
  const { stone } = set;
  stone.sootH = 0;
  deck(stone, isHigh);
  legs(stone, groundAt, isHigh);
  yield;
  landing(stone, groundAt);
  rails(stone, isHigh);
  yield;
  furniture(set, isHigh);
  yield;
  if (isHigh) {
    // Rocks beside the landing. The way to its steps stays free.
    for (const [k, x] of [-6.5, -3.6, 3.4, 6.4].entries()) {
      const z = 4.6 + (k % 2);
      rockLump(stone, x, groundAt(x, z), z, 0.9, 0.5, 0.8, k % 2 ? sand : sandLight, rock, 10210 + k, 2);
    }
  }
  return yield* assembleLandmark("aussichtspunkt", set, level);
}

function deck(stone: StoneMeshBuilder, isHigh: boolean): void {
  const boards = isHigh ? 30 : 1;
  const boardM = 9 / boards;
  for (let k = 0; k < boards; k++) {
    const z = -7.5 + k * boardM;
    stone.box(-4.5, 0.1, z, 4.5, deckY, z + boardM - (isHigh ? 0.025 : 0), woodGrey, plain, {
      skip: [],
      vary: isHigh ? 0.14 : 0,
    });
  }
  for (const z of [-7.55, 1.45]) stone.box(-4.6, -0.2, z - 0.08, 4.6, 0.1, z + 0.08, iron, plain, { skip: [] });
  for (const x of isHigh ? [-4.5, -2.2, 0, 2.2, 4.5] : [-4.5, 4.5])
    stone.box(x - 0.08, -0.2, -7.5, x + 0.08, 0.1, 1.5, iron, plain, { skip: [] });
}

/** Legs that reach down to the slope, each on a foot of its own. */
function legs(stone: StoneMeshBuilder, groundAt: HeightAt, isHigh: boolean): void {
  const tops = [
    [-4.2, -7.2],
    [4.2, -7.2],
    [-4.2, -3],
    [4.2, -3],
  ] as const;
  const feet = tops.map(([x, z]): Point => [x, Math.min(-0.3, groundAt(x, z)), z]);
  for (const [x, y, z] of feet) {
    stone.prism(x, z, y - 0.5, -0.15, 0.16, 0.16, isHigh ? 8 : 4, iron, plain, { round: true });
    stone.box(x - 0.4, y - 1, z - 0.4, x + 0.4, y + 0.2, z + 0.4, grey, plain);
  }
  if (!isHigh) return;
  const brace = (from: number, to: number) => {
    const [x, y, z] = feet[from];
    stone.beam([x, y + 0.3, z], [feet[to][0], -0.25, feet[to][2]], 0.12, 0.12, iron, plain);
  };
  for (const [from, to] of [
    [0, 1],
    [1, 0],
    [2, 0],
    [3, 1],
  ])
    if (feet[from][1] < -1) brace(from, to);
}

/** Solid ground before the boards, with as many steps as it takes. */
function landing(stone: StoneMeshBuilder, groundAt: HeightAt): void {
  const [stepM, riseM] = [0.34, 0.17];
  const corners = [
    [-5, 1.5],
    [5, 1.5],
    [-5, 3.5],
    [5, 3.5],
  ].map(([x, z]) => groundAt(x, z));
  const foot = Math.min(0, ...corners) - 1;
  stone.box(-5, foot, 1.5, 5, deckY, 3.5, sand, rough, { top: fine, topColor: sandLight });
  for (let k = 1; k < 20; k++) {
    const z = 3.5 + (k - 1) * stepM;
    const top = deckY - k * riseM;
    const ground = groundAt(0, z + stepM);
    if (top < ground) return;
    stone.box(-1.4, ground - 0.6, z, 1.4, top, z + stepM, sandLight, fine);
  }
}

function rails(stone: StoneMeshBuilder, isHigh: boolean): void {
  for (let i = 1; i < railing.length; i++) {
    const [[ax, az], [bx, bz]] = [railing[i - 1], railing[i]];
    const rail = (y: number, width: number, height: number, colour: number) =>
      stone.beam([ax, y, az], [bx, y, bz], width, height, colour, plain, true);
    rail(railY, 0.14, 0.07, wood);
    if (isHigh) for (const y of [0.55, 0.78, 1, 1.22]) rail(y, 0.025, 0.025, iron);
    const pieces = isHigh ? Math.max(1, Math.round(Math.hypot(bx - ax, bz - az) / 1.5)) : 1;
    for (let k = i === 1 ? 0 : 1; k <= pieces; k++) {
      const [x, z] = [ax + ((bx - ax) * k) / pieces, az + ((bz - az) * k) / pieces];
      stone.box(x - 0.04, deckY, z - 0.04, x + 0.04, railY - 0.03, z + 0.04, iron, plain);
    }
  }
}

function furniture({ stone, glow }: LandmarkBuilderSet, isHigh: boolean): void {
  stone.prism(1.8, -6.4, deckY, 1.5, 0.07, 0.07, 6, iron, plain, { round: true });
  stone.beam([1.8, 1.6, -6.1], [1.8, 1.7, -6.9], 0.22, 0.22, 0x3b6a8a, plain, true);
  stone.beam([1.8, 1.7, -6.9], [1.8, 1.72, -7.05], 0.16, 0.16, dark, plain, true);

  for (const x of [-4.2, -2.2]) stone.box(x - 0.07, deckY, 2.93, x + 0.07, 2.1, 3.07, woodDark, plain);
  stone.box(-5, 1, 3.07, -1.6, 2.1, 3.15, woodDark, plain, { skip: [] });
  stone.box(-5.15, 2.1, 2.8, -1.45, 2.22, 3.4, woodDark, plain, { skip: [] });
  stone.box(-4.88, 1.1, 3.15, -1.72, 2, 3.17, 0xe4dccb, plain, { skip: ["-z"], vary: 0 });
  panorama(stone, -4.8, 1.16, 3.18, isHigh);

  stone.prism(4.2, 2.6, deckY, 3.55, 0.06, 0.05, 6, iron, plain, { round: true });
  lantern(glow, stone, 4.2, 3.55, 2.6, 0.34);

  if (!isHigh) return;
  for (const x of [-3, -1.2]) stone.box(x - 0.05, deckY, 0.55, x + 0.05, 0.75, 1, iron, plain);
  for (const z of [0.5, 0.78]) stone.box(-3.2, 0.75, z, -1, 0.8, z + 0.25, wood, plain, { skip: [] });
  for (const y of [0.95, 1.15]) stone.box(-3.2, y, 1.02, -1, y + 0.15, 1.07, wood, plain, { skip: [] });
  for (const x of [-3, -1.2]) stone.box(x - 0.04, 0.75, 1.07, x + 0.04, 1.3, 1.11, iron, plain);
}

/** A picture of the view for the information board, with a few lines of text. */
function panorama(stone: StoneMeshBuilder, x: number, y: number, z: number, isHigh: boolean): void {
  // From afar, layers so close to each other would flicker.
  const layerM = isHigh ? 0.002 : 0.05;
  const paint = (points: readonly (readonly [number, number])[], colour: number, layer: number) =>
    stone.poly(
      points.map(([px, py]) => [x + px, y + py, z + layerM * (layer + 1)] as const),
      colour,
      plain,
      { inside: [x, y, z - 1], vary: 0 },
    );
  paint(
    [
      [0, 0.3],
      [3, 0.3],
      [3, 0.78],
      [0, 0.78],
    ],
    0xa9c6d6,
    0,
  );
  for (const [from, top, to, high] of [
    [0, 0.5, 1.3, 0.66],
    [0.9, 1.6, 2.3, 0.72],
    [1.9, 2.5, 3, 0.62],
  ])
    paint(
      [
        [from, 0.3],
        [to, 0.3],
        [top, high],
      ],
      0xa8644a,
      1,
    );
  paint(
    [
      [0, 0.3],
      [3, 0.3],
      [3, 0.4],
      [1.4, 0.46],
      [0, 0.38],
    ],
    0x7f8f5a,
    2,
  );
  for (let k = 0; isHigh && k < 6; k++) {
    const [left, low] = [(k % 2) * 1.6, 0.2 - 0.08 * Math.floor(k / 2)];
    paint(
      [
        [left, low],
        [left + 1.3 - 0.17 * (k % 3), low],
        [left + 1.3 - 0.17 * (k % 3), low + 0.025],
        [left, low + 0.025],
      ],
      0x5a5248,
      0,
    );
  }
}
