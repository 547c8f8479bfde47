import type { Group } from "three";
import type { Steps } from "../../../../core/steps";
import type { HeightAt } from "../../../landscape/buildSite";
import type { Point } from "../../../mesh/polygons";
import type { StoneMeshBuilder } from "../../stone/stoneMeshBuilder";
import { assembleLandmark, type LandmarkBuilderSet, landmarkBuilders } from "../kit/assembleLandmark";
import { lampion, rockLump } from "../kit/details";
import { groundRows, lightGround, litGround } from "../kit/floodlights";
import { landmarkPalette, landmarkTiles } from "../kit/landmarkPalette";
import { framedWindow } from "../kit/openings";
import { footBelow } from "../kit/rings";
import { gableRoof } from "../kit/towers";
import type { LandmarkPlan } from "./landmarkBuilder";

const { granite, stoneDark, wood, woodDark, iron, snow, white, timber, warmLight } = landmarkPalette;
const { fine, plain, boards } = landmarkTiles;

const sheetIce = 0xcfe3ee;
const [halfLongM, halfWideM] = [17, 4.5];
const iceM = 0.1;
const mastsX = [-16, 16];
const mastsZ = 6.1;

/** A sheet of swept ice on a frozen lake. Its hut stands behind it: from the road, one sees all of the ice. */
export function* buildCurlingRink({ level, groundAt }: LandmarkPlan): Steps<Group> {
  const set = landmarkBuilders(8201);
  const { stone } = set;
  stone.sootH = 0;
  stone.undersideColor = woodDark;
  const isHigh = level === "high";
  sheet(stone, isHigh);
  yield;
  snowBanks(stone, isHigh);
  yield;
  hut(set, isHigh, groundAt);
  yield;
  masts(set, isHigh);
  stringLights(set, isHigh);
  yield;
  if (isHigh) {
    curlingStones(stone);
    for (const x of [-2, 4, 10]) bench(stone, x);
    yield;
  }
  const { lamps } = set.glow;
  for (const side of [-1, 1]) {
    for (const x of mastsX) lamps.push({ at: [0.98 * x, 7.2, side * (mastsZ - 0.6)], reachM: 8, brightness: 0.8 });
    // These stand for the string lights between the masts.
    for (const x of [-8, 0, 8]) lamps.push({ at: [x, 5.3, side * mastsZ], reachM: 4, brightness: 0.5 });
  }
  // Light falls on the lake's ice, which is level with the rink, and on the bank above it.
  lightGround(set.glow, (x, z) => Math.max(0.03, groundAt(x, z)), groundRows(-33, -20, 33, 20, 4), litGround.ice, 0.02);
  yield;
  return yield* assembleLandmark("eisstockbahn", set, level);
}

/** The sheet of ice, in pieces so that lamps can light its ends more than its middle. */
function sheet(b: StoneMeshBuilder, isHigh: boolean): void {
  const [along, across] = isHigh ? [17, 5] : [9, 3];
  const at = (i: number, k: number): Point => [
    halfLongM * ((2 * i) / along - 1),
    iceM,
    halfWideM * ((2 * k) / across - 1),
  ];
  for (let i = 0; i < along; i++)
    for (let k = 0; k < across; k++)
      b.poly([at(i, k), at(i + 1, k), at(i + 1, k + 1), at(i, k + 1)], sheetIce, plain, {
        inside: [0, -9, 0],
        vary: 0,
      });
  const outer = 0.12;
  for (const side of [-1, 1]) {
    const [z0, z1] = [side * halfWideM, side * (halfWideM + outer)].toSorted((a, b) => a - b);
    for (let x = -halfLongM; x < halfLongM; x += 3.4) b.box(x, -0.1, z0, x + 3.38, 0.3, z1, wood, boards);
    const [x0, x1] = [side * halfLongM, side * (halfLongM + outer)].toSorted((a, b) => a - b);
    b.box(x0, -0.1, -halfWideM - outer, x1, 0.3, halfWideM + outer, wood, boards);
  }
  const rings = [
    [1.8, 0xc0433a],
    [1.35, 0xe4eef3],
    [0.7, 0x2f5d9a],
    [0.25, 0xe4eef3],
  ] as const;
  for (const x of [-14, 14])
    rings.forEach(([radius, colour], k) => {
      disc(b, x, iceM + 0.006 * (k + 1), radius, colour, isHigh ? 20 : 12);
    });
  b.poly(
    [
      [-0.06, iceM + 0.01, -halfWideM],
      [0.06, iceM + 0.01, -halfWideM],
      [0.06, iceM + 0.01, halfWideM],
      [-0.06, iceM + 0.01, halfWideM],
    ],
    0x2f5d9a,
    plain,
    { inside: [0, -9, 0], vary: 0 },
  );
}

function disc(b: StoneMeshBuilder, x: number, y: number, radius: number, colour: number, sides: number): void {
  const rim = Array.from({ length: sides }, (_, k): Point => [
    x + radius * Math.cos((2 * Math.PI * k) / sides),
    y,
    radius * Math.sin((2 * Math.PI * k) / sides),
  ]);
  b.poly(rim, colour, plain, { inside: [x, -9, 0], vary: 0 });
}

/** Heaps of snow that was swept off the ice. */
function snowBanks(b: StoneMeshBuilder, isHigh: boolean): void {
  const lumps = isHigh ? 8 : 5;
  for (const side of [-1, 1]) {
    for (let k = 0; k < lumps; k++)
      rockLump(
        b,
        -18 + (36 * (k + 0.5)) / lumps,
        0,
        side * 5.4,
        18 / lumps + 0.6,
        0.45,
        0.8,
        snow,
        plain,
        8210 + 3 * k + side,
      );
  }
}

/** The hut looks over the ice towards the road, with its back to the lake. */
function hut(set: LandmarkBuilderSet, isHigh: boolean, groundAt: HeightAt): void {
  const { stone: b, glow } = set;
  for (const builder of [b, glow]) builder.frame(0, 0, 0, Math.PI);
  b.box(-11, footBelow(groundAt, 5, -11.1, 11, -6.7, 0.4), 6.7, -5, 0.3, 11.1, granite, fine);
  b.box(-10.8, 0.3, 6.9, -5.2, 2.9, 10.9, timber, boards, { skip: ["-y", "+y"] });
  gableRoof(b, -10.8, -5.2, 6.9, 10.9, 2.9, 1.6, true, woodDark, boards, { color: timber, tile: boards }, 0.66);
  gableRoof(b, -10.8, -5.2, 6.9, 10.9, 3.12, 1.6, true, snow, plain, null, 0.6);
  b.box(-6.8, 3.4, 8.1, -6.3, 5.1, 8.6, stoneDark, fine);
  b.box(-6.88, 5.1, 8.02, -6.22, 5.2, 8.68, snow, plain, { skip: [] });
  for (const builder of [b, glow]) builder.frame(0, 0, -6.9);
  for (const x of [9.6, 7.9])
    framedWindow(set, x, 1.2, 0, 0.95, 1, { frame: white, light: warmLight, isFlat: !isHigh });
  b.box(5.4, 0.3, -0.1, 6.2, 2.3, 0.06, woodDark, boards);
  for (const builder of [b, glow]) builder.frame();
}

function masts({ stone: b, glow }: LandmarkBuilderSet, isHigh: boolean): void {
  for (const x of mastsX) {
    for (const side of [-1, 1]) {
      const z = side * mastsZ;
      b.prism(x, z, -0.3, 7.5, 0.12, 0.09, isHigh ? 8 : 4, iron, plain, { round: isHigh });
      // The lamp's housing leans over the ice and shines down.
      const [back, front] = [z - 0.1 * side, z - 0.7 * side];
      const corners = [x - 0.45, x + 0.45].flatMap((cx): Point[] => [
        [cx, 7.45, back],
        [cx, 7.8, back],
        [cx, 7.6, front],
        [cx, 7.2, front],
      ]);
      b.hull(
        corners,
        [
          [0, 1, 2, 3],
          [4, 5, 6, 7],
          [1, 2, 6, 5],
          [2, 3, 7, 6],
          [0, 1, 5, 4],
          [0, 3, 7, 4],
        ],
        iron,
        plain,
      );
      glow.poly(
        [
          [x - 0.4, 7.4, back],
          [x + 0.4, 7.4, back],
          [x + 0.4, 7.17, front],
          [x - 0.4, 7.17, front],
        ],
        0xfff2d0,
        plain,
        { inside: [x, 9, z], vary: 0 },
      );
    }
  }
}

const spans = 16;
const sag = (k: number) => 6.6 - 1.1 * Math.sin((Math.PI * k) / spans);

/** Strings of lights along both sides of the ice, from mast to mast. */
function stringLights({ stone: b, glow }: LandmarkBuilderSet, isHigh: boolean): void {
  for (const z of [-mastsZ, mastsZ]) {
    for (let k = 0; k < spans; k++) {
      const x = -16 + 2 * k;
      if (isHigh) b.beam([x, sag(k) + 0.2, z], [x + 2, sag(k + 1) + 0.2, z], 0.025, 0.025, iron, plain);
      if (k === 0) continue;
      if (isHigh) lampion(glow, b, x, sag(k), z, 0.14);
      else glow.prism(x, z, sag(k), sag(k) + 0.17, 0.1, 0.1, 3, 0xffd9a0, plain, { vary: 0, top: null });
    }
  }
}

function curlingStones(b: StoneMeshBuilder): void {
  const [red, blue, green, yellow] = [0xb8312a, 0x2c5ca0, 0x2a7a3c, 0xd6a12a];
  const places = [
    [-13.6, -0.9, red],
    [-14.4, 0.6, blue],
    [-12.8, 0.2, red],
    [-15.1, -0.4, blue],
    [13.2, 0.4, green],
    [14.6, -0.6, yellow],
    [10, 1.4, green],
  ] as const;
  for (const [x, z, colour] of places) {
    b.prism(x, z, iceM, 0.2, 0.15, 0.15, 12, 0x2a2826, plain, { round: true });
    b.prism(x, z, 0.2, 0.28, 0.15, 0.11, 12, colour, plain, { round: true });
    b.prism(x, z, 0.28, 0.6, 0.02, 0.02, 5, woodDark, plain);
    b.beam([x - 0.09, 0.6, z], [x + 0.09, 0.6, z], 0.04, 0.04, woodDark, plain, true);
  }
}

/** A bench beside the ice, for spectators. */
function bench(b: StoneMeshBuilder, x: number): void {
  for (const end of [x - 1, x + 0.9]) b.box(end, -0.1, 6.62, end + 0.1, 0.42, 6.95, woodDark, plain);
  b.box(x - 1.2, 0.42, 6.58, x + 1.2, 0.49, 7, wood, plain, { skip: [] });
  b.box(x - 1.15, 0.49, 6.62, x + 1.15, 0.54, 6.96, snow, plain);
}
