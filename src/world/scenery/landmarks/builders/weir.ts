import type { Group } from "three";
import type { Steps } from "../../../../core/steps";
import type { HeightAt } from "../../../landscape/buildSite";
import type { Point } from "../../../mesh/polygons";
import type { StoneMeshBuilder } from "../../stone/stoneMeshBuilder";
import { assembleLandmark, type LandmarkBuilderSet, landmarkBuilders } from "../kit/assembleLandmark";
import { lantern } from "../kit/details";
import { runWater } from "../kit/fallingWater";
import { landmarkPalette, landmarkTiles } from "../kit/landmarkPalette";
import { framedWindow } from "../kit/openings";
import { footBelow, frontSteps } from "../kit/rings";
import { gableRoof } from "../kit/towers";
import type { LandmarkPlan } from "./landmarkBuilder";

const { stone, stoneLight, stoneWarm, granite, plaster, roofRed, wood, woodDark, white, iron, warmLight } =
  landmarkPalette;
const { rough, fine, plain, boards, slate } = landmarkTiles;
/** Colour of deep water, through which one sees the dark sill. */
const glassy = 0x5f7f78;
/**
 * Profile of the water's surface as z and y: from under the gates over the sill, down the apron and on along the river.
 */
const waterProfile = [
  [-1.5, 0.72],
  [-0.5, 0.73],
  [0, 0.71],
  [0.5, 0.64],
  [1.1, 0.52],
  [2, 0.34],
  [3, 0.14],
  [3.8, 0],
  [4.6, 0.02],
  [6, -0.05],
  [9, -0.1],
  [16, -0.12],
] as const;

const crestM = 0.6;
const footM = -3;
/** The underside of the walkway, on top of the piers. */
const pierM = 5.2;
const deckM = 5.5;
const endPierM = 2.2;
const innerPierM = 1.4;
const stairRiseM = 0.2;
const stairTreadM = 0.3;
const longestM = 9;

/** A dam across a river with gates between its piers, and the keeper's house on the bank. */
export function* buildWeir({ placement: { p = {} }, level, groundAt }: LandmarkPlan): Steps<Group> {
  const set = landmarkBuilders(7201);
  set.stone.sootH = 1.5;
  const isHigh = level === "high";
  const { width = 30, bank = 0 } = p;
  dam(set, width / 2);
  yield;
  piersAndGates(set, width, isHigh);
  yield;
  walkway(set, width / 2, isHigh, groundAt);
  yield;
  house(set, -width / 2 - 7, Math.max(0, bank), isHigh, groundAt);
  yield;
  const model = yield* assembleLandmark("wehr", set, level);
  model.userData.tick = runWater;
  return model;
}

function dam({ stone: b, foam }: LandmarkBuilderSet, half: number): void {
  b.box(-half, footM, -2.2, half, crestM, 0, stone, rough, { top: fine, topColor: stoneLight });
  const apron = [-half, half].flatMap((x): Point[] => [
    [x, crestM, 0],
    [x, -0.6, 6],
    [x, footM, 6],
    [x, footM, 0],
  ]);
  b.hull(
    apron,
    [
      [0, 1, 5, 4],
      [1, 2, 6, 5],
      [0, 1, 2, 3],
      [4, 5, 6, 7],
    ],
    0x8a857b,
    rough,
  );
  overflow(foam, half - 0.02);
}

/** The water that runs over the dam, as one sheet. Its material draws how it changes on its way. */
function overflow(foam: StoneMeshBuilder, half: number): void {
  const slopeAt = (i: number): Point => {
    const [[z0, y0], [z1, y1]] = [
      waterProfile[Math.max(0, i - 1)],
      waterProfile[Math.min(waterProfile.length - 1, i + 1)],
    ];
    const length = Math.hypot(z1 - z0, y1 - y0);
    return [0, (z1 - z0) / length, (y0 - y1) / length];
  };
  for (let i = 1; i < waterProfile.length; i++) {
    const [[z0, y0], [z1, y1]] = [waterProfile[i - 1], waterProfile[i]];
    const [from, to] = [z0 - waterProfile[0][0], z1 - waterProfile[0][0]];
    foam.poly(
      [
        [-half, y0, z0],
        [half, y0, z0],
        [half, y1, z1],
        [-half, y1, z1],
      ],
      glassy,
      plain,
      {
        inside: [0, -50, 0],
        vary: 0,
        uvs: [
          [-half, from],
          [half, from],
          [half, to],
          [-half, to],
        ],
        normals: [slopeAt(i - 1), slopeAt(i - 1), slopeAt(i), slopeAt(i)],
      },
    );
  }
}

function piersAndGates({ stone: b }: LandmarkBuilderSet, width: number, isHigh: boolean): void {
  const bays = Math.max(2, Math.round(width / 9));
  const half = width / 2;
  const pierX = (k: number) => -half + (width * k) / bays;
  for (const [x0, x1] of [
    [-half - endPierM, -half],
    [half, half + endPierM],
  ])
    b.box(x0, footM, -3.4, x1, pierM, 1.6, stoneWarm, rough, { top: fine });
  for (let k = 1; k < bays; k++) {
    const x = pierX(k);
    const [x0, x1] = [x - innerPierM / 2, x + innerPierM / 2];
    b.box(x0, footM, -3.4, x1, pierM, 1.6, stoneWarm, rough, { top: fine });
    const ring = (y: number): Point[] => [
      [x0, y, -3.4],
      [x, y, -5.2],
      [x1, y, -3.4],
    ];
    b.hull(
      [...ring(footM), ...ring(2)],
      [
        [0, 1, 4, 3],
        [1, 2, 5, 4],
        [3, 4, 5],
      ],
      stone,
      rough,
    );
    if (isHigh) gearHut(b, x);
  }
  for (let k = 0; k < bays; k++) {
    const x0 = pierX(k) + (k > 0 ? innerPierM / 2 : 0);
    const x1 = pierX(k + 1) - (k + 1 < bays ? innerPierM / 2 : 0);
    b.box(x0, crestM, -1.7, x1, 2, -1.45, woodDark, boards, { skip: [] });
    if (!isHigh) continue;
    for (const share of [0.25, 0.75])
      b.prism(x0 + share * (x1 - x0), -1.58, 2, pierM, 0.06, 0.06, 6, iron, plain, { vary: 0, top: null });
    // The gates hang from a beam between the piers.
    b.box(x0, pierM - 0.35, -1.8, x1, pierM, -1.35, woodDark, boards, { skip: [] });
  }
}

function gearHut(b: LandmarkBuilderSet["stone"], x: number): void {
  b.box(x - 1.1, pierM, -2.5, x + 1.1, pierM + 0.2, -0.1, stoneLight, fine, { skip: [] });
  b.box(x - 1, pierM + 0.2, -2.4, x + 1, 7.2, -0.4, plaster, plain, { vary: 0.03 });
  gableRoof(b, x - 1, x + 1, -2.4, -0.4, 7.2, 1, false, roofRed, slate, { color: plaster, tile: plain }, 0.25);
}

/**
 * A walkway from the house to the other bank. It runs on until it meets the slope, or ends in a stair where the land is
 * lower.
 */
function walkway({ stone: b, glow }: LandmarkBuilderSet, half: number, isHigh: boolean, groundAt: HeightAt): void {
  const from = -half - 3.6;
  const pierEnd = half + endPierM;
  const middle = 0.8;
  let to = pierEnd;
  while (to < pierEnd + longestM && groundAt(to, middle) < deckM - 0.1) to += 0.5;
  const meetsSlope = to < pierEnd + longestM;
  to = meetsSlope ? to + 0.5 : pierEnd;
  b.box(from, pierM, 0, to, deckM, 1.6, wood, boards, { skip: [] });
  const ends: [number, number][] = [
    [from, deckM],
    [to, deckM],
  ];
  if (!meetsSlope) {
    let [x, y] = [to, deckM];
    while (y > groundAt(x, middle) && x < to + 4 * longestM) {
      y -= stairRiseM;
      x += stairTreadM;
      b.box(x - stairTreadM, y - 0.08, 0, x + 0.04, y, 1.6, wood, boards, { skip: [] });
    }
    for (const z of [0.05, 1.55]) b.beam([to, deckM - 0.25, z], [x, y - 0.25, z], 0.1, 0.3, woodDark, boards, true);
    ends.push([x, y]);
  }
  if (!isHigh) return;
  for (let i = 1; i < ends.length; i++) {
    const [[x0, y0], [x1, y1]] = [ends[i - 1], ends[i]];
    const posts = Math.max(1, Math.round((x1 - x0) / 2.4));
    for (const up of [0.5, 1]) b.beam([x0, y0 + up, 1.5], [x1, y1 + up, 1.5], 0.07, 0.07, iron, plain, true);
    for (let k = 0; k <= posts; k++) {
      const [x, y] = [x0 + ((x1 - x0) * k) / posts, y0 + ((y1 - y0) * k) / posts];
      b.prism(x, 1.5, y, y + 1, 0.04, 0.04, 4, iron, plain, { vary: 0, top: null });
    }
  }
  b.prism(0, 1.5, deckM, deckM + 2.2, 0.05, 0.05, 6, iron, plain, { vary: 0 });
  lantern(glow, b, 0, deckM + 2.2, 1.5, 0.3);
}

function house(set: LandmarkBuilderSet, x: number, bank: number, isHigh: boolean, groundAt: HeightAt): void {
  const { stone: b, glow } = set;
  const [floor, eaves] = [bank + 0.6, bank + 4.4];
  const foot = Math.min(-2, bank - 3, footBelow(groundAt, x - 3.5, -3.5, x + 3.5, 3.5, 0));
  b.box(x - 3.5, foot, -3.5, x + 3.5, floor, 3.5, granite, rough, { top: fine });
  b.box(x - 3.1, floor, -3.1, x + 3.1, eaves, 3.1, plaster, plain, { vary: 0.03 });
  gableRoof(b, x - 3.1, x + 3.1, -3.1, 3.1, eaves, 2.8, false, roofRed, slate, { color: plaster, tile: plain }, 0.5);
  b.box(x - 0.55, floor, 2.9, x + 0.55, floor + 2.1, 3.16, woodDark, boards);
  b.box(x - 1.9, eaves + 0.6, -1.6, x - 1.2, eaves + 3.3, -0.9, granite, fine);
  frontSteps(b, groundAt, x, 3.5, 1.5, floor);
  // From here on, the front looks towards the river.
  for (const builder of [b, glow]) builder.frame(x, 0, 0, -Math.PI / 2);
  for (const [at, light] of [
    [-1.4, warmLight],
    [1.4, undefined],
  ] as const)
    framedWindow(set, at, floor + 1.1, 3.1, 0.9, 1.2, { frame: white, light, isFlat: !isHigh });
  for (const builder of [b, glow]) builder.frame();
  if (isHigh) lantern(glow, b, x + 1, floor + 2, 3.3, 0.3);
}
