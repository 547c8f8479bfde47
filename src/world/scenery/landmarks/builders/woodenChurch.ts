import type { Group } from "three";
import type { Steps } from "../../../../core/steps";
import type { HeightAt } from "../../../landscape/buildSite";
import type { GroundPoint, StoneMeshBuilder } from "../../stone/stoneMeshBuilder";
import { assembleLandmark, type LandmarkBuilderSet, landmarkBuilders } from "../kit/assembleLandmark";
import { lantern, rockLump } from "../kit/details";
import { floodlight, groundRows, lightGround, litGround } from "../kit/floodlights";
import { landmarkPalette, landmarkTiles } from "../kit/landmarkPalette";
import { framedWindow } from "../kit/openings";
import { faceOutward, footBelow, frontSteps } from "../kit/rings";
import { gableRoof, tieredRoof } from "../kit/towers";
import type { LandmarkPlan } from "./landmarkBuilder";

const { white, granite, woodDark, woodGrey, copper, gold, iron, dark, snow, timber, warmLight } = landmarkPalette;
const { fine, plain, boards } = landmarkTiles;

const floorM = 0.6;
const eavesM = 6.2;
const towerZ = 6;
const towerTopM = 13.5;
/** Metres between a wall and what is painted on it, in the `low` model. Any closer, it would flicker from afar. */
const farLayerM = 0.12;

/** A timber church in the snow, its tower towards the road, in a fenced yard with graves. */
export function* buildWoodenChurch({ level, groundAt }: LandmarkPlan): Steps<Group> {
  const set = landmarkBuilders(8101);
  set.stone.sootH = 1.2;
  set.stone.undersideColor = woodDark;
  const isHigh = level === "high";
  nave(set, isHigh, groundAt);
  yield;
  apse(set.stone, isHigh, groundAt);
  yield;
  tower(set, isHigh, groundAt);
  yield;
  spire(set.stone, isHigh ? 12 : 8);
  yield;
  if (isHigh) {
    // Built as cloth: floodlight is for the walls, and would light all stone as brightly, wherever it stands.
    fence(set.cloth, groundAt);
    yield;
    graves(set.cloth, groundAt);
    yield;
  }
  for (const side of [-1, 1]) {
    floodlight(set, groundAt, side * 8, -4, (side * Math.PI) / 2, 6, isHigh);
    floodlight(set, groundAt, side * 4.6, 10.2, side * 2.3, 5, isHigh);
  }
  // Close by, the film of light lies lower, or the foot of each post would stand in it.
  lightGround(set.glow, groundAt, groundRows(-24, -22, 24, 26, 4), litGround.snow, isHigh ? 0.08 : undefined);
  yield;
  return yield* assembleLandmark("holzkirche", set, level);
}

function nave(set: LandmarkBuilderSet, isHigh: boolean, groundAt: HeightAt): void {
  const { stone: b, glow } = set;
  b.box(-4.4, footBelow(groundAt, -4.4, -10.4, 4.4, 4.4, 1.5), -10.4, 4.4, floorM, 4.4, granite, fine);
  b.box(-4, floorM, -10, 4, eavesM, 4, timber, boards, { skip: ["-y", "+y"] });
  gableRoof(b, -4, 4, -10, 4, eavesM, 5.2, false, woodDark, boards, { color: timber, tile: boards }, 0.75);
  gableRoof(b, -4, 4, -10, 4, eavesM + 0.24, 5.2, false, snow, plain, null, 0.66);
  for (const rad of [0, Math.PI]) {
    for (const builder of [b, glow]) faceOutward(builder, rad);
    const along = rad === 0 ? -1 : 1;
    for (const [k, z] of [-7.5, -4, -0.5].entries()) {
      framedWindow(set, along * z, 2.2, 4, 1, 2.4, {
        frame: white,
        light: k === 1 ? undefined : warmLight,
        isFlat: !isHigh,
      });
      if (!isHigh) flatFrame(b, along * z);
    }
  }
  for (const builder of [b, glow]) builder.frame();
  if (!isHigh) return;
  for (const x of [-4, 4])
    for (const z of [-10, 4]) b.box(x - 0.14, floorM, z - 0.14, x + 0.14, eavesM, z + 0.14, woodDark, plain);
}

/** The frame around a window of the nave, as it looks from afar. */
function flatFrame(b: StoneMeshBuilder, x: number): void {
  const z = 4 + farLayerM;
  for (const [x0, y0, x1, y1] of [
    [-0.64, 2.06, 0.64, 2.2],
    [-0.64, 4.6, 0.64, 4.74],
    [-0.64, 2.2, -0.5, 4.6],
    [0.5, 2.2, 0.64, 4.6],
  ]) {
    b.poly(
      [
        [x + x0, y0, z],
        [x + x1, y0, z],
        [x + x1, y1, z],
        [x + x0, y1, z],
      ],
      white,
      plain,
      { inside: [x, 3, 0], vary: 0 },
    );
  }
}

function apse(b: StoneMeshBuilder, isHigh: boolean, groundAt: HeightAt): void {
  const segments = isHigh ? 5 : 3;
  const ring = (wider: number): GroundPoint[] =>
    Array.from({ length: segments + 1 }, (_, k) => {
      const rad = (k / segments) * Math.PI;
      return [(3.2 + wider) * Math.cos(rad), -10 - (2.6 + wider) * Math.sin(rad)];
    });
  const foundation = ring(0.35);
  b.walls(foundation, footBelow(groundAt, -3.5, -13, 3.5, -10, 1.5), floorM, granite, fine, [0, -10]);
  b.poly(
    foundation.map(([x, z]) => [x, floorM, z]),
    granite,
    fine,
    { inside: [0, 0, -11] },
  );
  b.walls(ring(0), floorM, 5, timber, boards, [0, -10]);
  b.cone(ring(0.5), 4.85, [0, 8.4, -10], snow, plain);
}

function tower(set: LandmarkBuilderSet, isHigh: boolean, groundAt: HeightAt): void {
  const { stone: b, glow } = set;
  b.box(-2.3, footBelow(groundAt, -2.3, 3.7, 2.3, 8.3, 1.5), 3.7, 2.3, floorM, 8.3, granite, fine);
  b.box(-2, floorM, 4, 2, towerTopM, 8, timber, boards);
  b.box(-2.1, 11, 3.9, 2.1, 11.25, 8.1, woodDark, plain, { skip: [] });
  for (let side = 0; side < 4; side++) {
    b.frame(0, 0, towerZ, (side * Math.PI) / 2);
    belfryOpening(b, isHigh);
    // No clock on the back, which the nave's roof hides.
    if (side !== 2) clock(b, isHigh ? 0.03 : farLayerM);
  }
  b.frame();
  if (isHigh)
    for (const x of [-2, 2])
      for (const z of [4, 8]) b.box(x - 0.13, floorM, z - 0.13, x + 0.13, towerTopM, z + 0.13, woodDark, plain);

  b.box(-0.8, floorM, 7.9, 0.8, 3, 8.08, woodDark, boards);
  b.box(-1.3, 3.05, 7.9, 1.3, 3.2, 9.2, woodDark, plain, { skip: [] });
  b.box(-1.25, 3.2, 7.9, 1.25, 3.38, 9.14, snow, plain);
  frontSteps(b, groundAt, 0, 8.3, 2.2, floorM);
  lantern(glow, b, 1.3, 2.5, 8.25, 0.3);
  if (!isHigh) return;
  for (const x of [-1.15, 1.15]) b.beam([x, 2.2, 8], [x, 3.1, 9.05], 0.1, 0.1, woodDark, plain);
  for (const x of [-0.95, 0.8]) b.box(x, floorM, 7.9, x + 0.15, 3.05, 8.14, white, plain);
  b.box(0.5, 1.6, 8.08, 0.6, 1.85, 8.14, iron, plain);
}

/** A dark opening in the belfry, with slats that keep the snow out. */
function belfryOpening(b: StoneMeshBuilder, isHigh: boolean): void {
  const z = 2.03;
  b.poly(
    [
      [-0.5, 11.5, z],
      [0.5, 11.5, z],
      [0.5, 13, z],
      [-0.5, 13, z],
    ],
    dark,
    plain,
    { inside: [0, 12, 0], vary: 0 },
  );
  if (!isHigh) return;
  for (const x of [-0.62, 0.5]) b.box(x, 11.4, 1.95, x + 0.12, 13.1, 2.14, woodDark, plain);
  b.box(-0.62, 13, 1.95, 0.62, 13.12, 2.14, woodDark, plain, { skip: [] });
  for (let y = 11.65; y < 13; y += 0.27) b.box(-0.5, y, 2, 0.5, y + 0.07, 2.1, woodGrey, plain, { skip: ["-z"] });
}

function clock(b: StoneMeshBuilder, layerM: number): void {
  const face = (radius: number, z: number, colour: number) =>
    b.poly(
      Array.from({ length: 12 }, (_, k) => {
        const rad = ((k + 0.5) * Math.PI) / 6;
        return [radius * Math.cos(rad), 9.4 + radius * Math.sin(rad), z] as const;
      }),
      colour,
      plain,
      { inside: [0, 9.4, 0], vary: 0 },
    );
  face(0.82, 2 + layerM, woodDark);
  face(0.7, 2 + 2 * layerM, white);
  const handZ = 2.01 + 3 * layerM;
  b.beam([0, 9.4, handZ], [-0.28, 9.62, handZ], 0.05, 0.09, dark, plain, true);
  b.beam([0, 9.4, handZ], [0.12, 9.98, handZ], 0.06, 0.05, dark, plain, true);
}

/** Two onions of copper with a lantern between them. */
function spire(b: StoneMeshBuilder, sides: number): void {
  b.box(-2.35, towerTopM, towerZ - 2.35, 2.35, towerTopM + 0.4, towerZ + 2.35, woodDark, plain, { skip: [] });
  tieredRoof(
    b,
    0,
    towerZ,
    towerTopM + 0.4,
    [
      [0, 2.3],
      [1, 1.1],
      [1.6, 1.2],
      [2.4, 1.7],
      [3.2, 1.5],
      [3.9, 0.8],
      [4.4, 0.25],
      [4.7, 0.18],
    ],
    sides,
    copper,
  );
  b.prism(0, towerZ, 18.3, 19.6, 0.55, 0.55, sides, woodDark, plain, { base: true });
  tieredRoof(
    b,
    0,
    towerZ,
    19.6,
    [
      [0, 0.75],
      [0.5, 0.85],
      [1, 0.5],
      [1.4, 0.1],
      [1.6, 0.05],
    ],
    sides,
    copper,
  );
  b.box(-0.05, 21.1, towerZ - 0.05, 0.05, 22.6, towerZ + 0.05, gold, plain);
  b.box(-0.35, 22, towerZ - 0.04, 0.35, 22.1, towerZ + 0.04, gold, plain, { skip: [] });
}

/** The fence around the churchyard. Its gate is open towards the door. */
function fence(b: StoneMeshBuilder, groundAt: HeightAt): void {
  const lines: readonly (readonly [GroundPoint, GroundPoint])[] = [
    [
      [-9, -13.5],
      [9, -13.5],
    ],
    [
      [-9, -13.5],
      [-9, 11],
    ],
    [
      [9, -13.5],
      [9, 11],
    ],
    [
      [-9, 11],
      [-1.5, 11],
    ],
    [
      [1.5, 11],
      [9, 11],
    ],
  ];
  for (const [[ax, az], [bx, bz]] of lines) {
    const pieces = Math.round(Math.hypot(bx - ax, bz - az) / 2.4);
    const at = (k: number, up: number) => {
      const [x, z] = [ax + ((bx - ax) * k) / pieces, az + ((bz - az) * k) / pieces];
      return [x, groundAt(x, z) + up, z] as const;
    };
    for (let k = 0; k <= pieces; k++) {
      const [x, y, z] = at(k, 0);
      b.box(x - 0.07, y - 0.4, z - 0.07, x + 0.07, y + 1.1, z + 0.07, woodGrey, plain);
      b.box(x - 0.09, y + 1.1, z - 0.09, x + 0.09, y + 1.17, z + 0.09, snow, plain, { skip: [] });
      if (k < pieces) for (const up of [0.45, 0.95]) b.beam(at(k, up), at(k + 1, up), 0.05, 0.12, woodGrey, plain);
    }
  }
}

function graves(b: StoneMeshBuilder, groundAt: HeightAt): void {
  const places: readonly GroundPoint[] = [
    [-6.5, -6],
    [-6.5, -2],
    [-6.5, 2],
    [6.5, -7],
    [6.5, -3],
    [6.5, 1],
    [-4, -13],
    [4, -13],
  ];
  places.forEach(([x, z], k) => {
    const y = groundAt(x, z);
    b.box(x - 0.06, y - 0.3, z - 0.05, x + 0.06, y + 1.35, z + 0.05, woodDark, plain);
    b.box(x - 0.32, y + 0.83, z - 0.05, x + 0.32, y + 0.95, z + 0.05, woodDark, plain, { skip: [] });
    b.box(x - 0.33, y + 0.95, z - 0.06, x + 0.33, y + 1, z + 0.06, snow, plain);
    rockLump(b, x, y, z + 0.85, 0.5, 0.24, 0.85, snow, plain, 8110 + k, 1);
  });
  for (const side of [-5, 5])
    for (const z of [-9, -5, -1, 3]) rockLump(b, side, groundAt(side, z), z, 0.8, 0.35, 1.7, snow, plain, 8130 + z, 1);
}
