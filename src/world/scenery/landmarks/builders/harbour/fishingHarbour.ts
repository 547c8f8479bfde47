import type { Group } from "three";
import { lerp } from "../../../../../core/easing";
import type { Steps } from "../../../../../core/steps";
import type { HeightAt } from "../../../../landscape/buildSite";
import type { Point } from "../../../../mesh/polygons";
import type { StoneMeshBuilder } from "../../../stone/stoneMeshBuilder";
import { assembleLandmark, type LandmarkBuilderSet, landmarkBuilders } from "../../kit/assembleLandmark";
import { lantern } from "../../kit/details";
import { harbourLights, landmarkPalette, landmarkTiles } from "../../kit/landmarkPalette";
import { framedWindow } from "../../kit/openings";
import { footBelow } from "../../kit/rings";
import { gableRoof } from "../../kit/towers";
import type { LandmarkPlan } from "../landmarkBuilder";
import { boatHull } from "./boat";

const { white, red, granite, stoneLight, woodDark, woodGrey, iron, roofBrown, warmLight } = landmarkPalette;
const { rough, fine, plain, boards, pave } = landmarkTiles;

const quayY = 1.3;
const paving = 0x9e978a;
const wallBoards = 0x6e4a2e;
/** Colour of what grows on stone that waves wet. */
const weed = 0x5f6352;
const weedY = 0.25;
const seaward = -Math.PI / 2;

interface MooredBoat {
  x: number;
  z: number;
  yaw: number;
  length: number;
  beam: number;
  colour: number;
  mast?: boolean;
  isSmall?: boolean;
}

/** Boats of the harbour: two in the boathouses, two at the jetty and one at the quay. */
export const harbourBoats: readonly MooredBoat[] = [
  { x: -14.5, z: -5, yaw: seaward, length: 5.2, beam: 1.9, colour: 0x2f6d8a },
  { x: -5.5, z: -6, yaw: seaward, length: 5.6, beam: 2, colour: 0xb3402e },
  { x: 7, z: -14, yaw: seaward, length: 7.2, beam: 2.4, colour: white, mast: true },
  { x: 1, z: -22, yaw: seaward, length: 5, beam: 1.8, colour: 0x3e7d4a },
  { x: 16, z: -6, yaw: 0.3, length: 4.6, beam: 1.7, colour: 0xd0a04a, isSmall: true },
];

/** A quay with two boathouses, and a jetty at which boats lie. The lake is behind it as seen from the road. */
export function* buildFishingHarbour({ level, groundAt }: LandmarkPlan): Steps<Group> {
  const set = landmarkBuilders(9101);
  const { stone, cloth } = set;
  stone.sootH = 1;
  const isHigh = level === "high";
  quay(stone, groundAt, isHigh);
  yield;
  jetty(set, groundAt, isHigh);
  yield;
  for (const x of [-18, -9]) {
    boathouse(set, x, groundAt, isHigh);
    yield;
  }
  for (const { x, z, yaw, length, beam, colour, mast = false, isSmall } of harbourBoats) {
    if (isHigh || !isSmall) boatHull(stone, cloth, x, z, yaw, length, beam, colour, mast, isHigh);
  }
  yield;
  if (isHigh) {
    nets(set);
    onTheQuay(set);
    yield;
  }
  return yield* assembleLandmark("fischerhafen", set, level);
}

function quay(b: StoneMeshBuilder, groundAt: HeightAt, isHigh: boolean): void {
  const foot = footBelow(groundAt, -20, -0.5, 20, 8, 2.5);
  b.box(-20, weedY, 0, 20, quayY, 8, granite, rough, { top: pave, topColor: paving });
  b.box(-20.04, foot, -0.04, 20.04, weedY, 8, weed, rough);
  b.box(-20.2, quayY, -0.2, 20.2, quayY + 0.25, 0.7, stoneLight, fine, { skip: [] });
  // The way to the quay, built up as far as the land is lower.
  let end = 9;
  while (end < 18 && Math.min(groundAt(-3, end), groundAt(3, end)) < quayY) end++;
  b.box(-3, foot, 7.9, 3, quayY + 0.02, end, granite, rough, { top: pave, topColor: paving });
  if (!isHigh) return;
  for (let k = 1; k <= 4; k++) b.box(11, foot, -0.45 * k, 13, quayY - 0.35 * k, 0, k < 3 ? stoneLight : weed, fine);
}

function jetty({ stone: b, glow }: LandmarkBuilderSet, groundAt: HeightAt, isHigh: boolean): void {
  const post = (x: number, z: number, radius: number, top: number) =>
    b.prism(x, z, Math.min(-2.5, groundAt(x, z) - 0.5), top, radius, radius, isHigh ? 6 : 4, woodDark, boards, {
      vary: 0.1,
    });
  b.box(2.7, 0.75, -34, 5.3, 0.95, 0, woodGrey, boards, { skip: [] });
  b.box(2.7, 0.95, -0.55, 5.3, 1.25, -0.2, woodGrey, boards);
  for (let z = -1; z > -34; z -= isHigh ? 3 : 6) for (const x of [2.8, 5.2]) post(x, z, 0.14, 1.35);
  b.box(1.4, 0.75, -38, 6.6, 0.95, -34, woodGrey, boards, { skip: [] });
  for (const x of [1.5, 6.5]) for (const z of [-37.9, -34.1]) post(x, z, 0.16, 1.5);
  const light = (builder: StoneMeshBuilder, from: number, to: number, r0: number, r1: number, colour: number) =>
    builder.prism(5.4, -37, from, to, r0, r1, isHigh ? 12 : 8, colour, plain, { round: true, vary: 0, base: from > 1 });
  light(b, 0.95, 5.2, 0.5, 0.38, white);
  light(b, 5.2, 6.4, 0.45, 0.45, red);
  light(glow, 6.4, 7, 0.32, 0.32, harbourLights.red);
  light(b, 7, 7.5, 0.48, 0.05, red);
}

/** A boathouse, open towards the lake. Its floor runs around the boat that lies in it. */
function boathouse(set: LandmarkBuilderSet, x0: number, groundAt: HeightAt, isHigh: boolean): void {
  const { stone: b, glow } = set;
  const x1 = x0 + 7;
  const middle = (x0 + x1) / 2;
  const [floorY, eaveY, backZ, slipM] = [0.9, 4, -0.22, 1.5];
  b.box(x0, 0.7, -10, middle - slipM, floorY, backZ, woodGrey, boards, { skip: [] });
  b.box(middle + slipM, 0.7, -10, x1, floorY, backZ, woodGrey, boards, { skip: [] });
  b.box(middle - slipM, 0.7, -1.8, middle + slipM, floorY, backZ, woodGrey, boards, { skip: [] });
  for (const x of [x0 + 0.1, x1 - 0.1]) {
    for (let z = -9.8; z < 0; z += isHigh ? 3.2 : 9.6)
      b.prism(x, z, Math.min(-2.5, groundAt(x, z) - 0.5), 0.8, 0.15, 0.15, 5, woodDark, boards);
  }
  for (const x of [x0, x1 - 0.15]) b.box(x, 0.55, -10, x + 0.15, eaveY, backZ, wallBoards, boards, { skip: [] });
  b.box(x0, 0.55, backZ - 0.15, x1, eaveY, backZ, wallBoards, boards, { skip: [] });
  gableRoof(b, x0, x1, -10, backZ, eaveY, 2.6, false, roofBrown, boards, { color: wallBoards, tile: boards }, 0.5);
  // A beam across the open front, below the gable.
  b.box(x0, eaveY - 0.25, -10, x1, eaveY, -9.8, woodDark, boards, { skip: [] });
  b.box(middle - 0.55, quayY, backZ - 0.02, middle + 0.55, 3.5, backZ + 0.05, woodDark, boards);
  for (const x of [middle - 0.7, middle + 0.55])
    b.box(x, quayY, backZ - 0.02, x + 0.15, 3.65, backZ + 0.09, white, plain);
  b.box(middle - 0.55, 3.5, backZ - 0.02, middle + 0.55, 3.65, backZ + 0.09, white, plain, { skip: [] });
  if (!isHigh) return;
  for (const z of [-10.56, backZ + 0.5]) {
    for (const side of [-1, 1])
      b.beam([middle + side * 4.05, 3.5, z], [middle, 6.52, z], 0.06, 0.24, white, plain, true);
  }
  b.box(middle - 0.03, 3.62, -10.5, middle + 0.03, 3.68, -10, iron, plain, { skip: [] });
  lantern(glow, b, middle, 3.2, -10.4, 0.3);
  boathouseWindows(set, middle, backZ);
}

/** Windows beside the door, a hatch to the loft above it, and two windows on each long side. */
function boathouseWindows(set: LandmarkBuilderSet, middle: number, backZ: number): void {
  const { stone: b, glow } = set;
  for (const x of [-2.15, 2.15])
    framedWindow(set, middle + x, 2.15, backZ, 1, 1.1, { frame: white, light: x < 0 ? warmLight : undefined });
  framedWindow(set, middle, 4.5, backZ, 0.8, 0.8, { frame: white });
  for (const side of [-1, 1]) {
    for (const builder of [b, glow]) builder.frame(middle, 0, (backZ - 10) / 2, (-side * Math.PI) / 2);
    for (const along of [-2.3, 2.3]) framedWindow(set, along, 2.15, 3.5, 1.1, 1.1, { frame: white });
  }
  for (const builder of [b, glow]) builder.frame();
}

function nets(set: LandmarkBuilderSet): void {
  const { stone: b } = set;
  const poles = [14, 16.5, 19];
  for (const x of poles) b.prism(x, 4.5, quayY, 3.7, 0.07, 0.06, 6, woodDark, plain);
  b.beam([13.8, 3.6, 4.5], [19.2, 3.6, 4.5], 0.09, 0.09, woodDark, plain, true);
  for (const x of poles.slice(0, 2)) hangNet(set, x + 0.15);
}

const netRows = 10;
const netColumns = 15;

/** A net that hangs to dry, with floats along its lower edge. One sees the lake through it. */
function hangNet({ stone: b, cloth }: LandmarkBuilderSet, x0: number): void {
  const knots = Array.from({ length: netRows + 1 }, (_, row) =>
    Array.from({ length: netColumns + 1 }, (_, column): Point => {
      const [along, down] = [column / netColumns, row / netRows];
      const lowY = 2.15 - 0.35 * Math.sin(Math.PI * along) + 0.05 * Math.sin(9 * along + x0);
      return [x0 + 2.25 * along, lerp(3.55, lowY, down), 4.5 + 0.12 * down * Math.sin(11 * along + x0)];
    }),
  );
  for (let row = 0; row < netRows; row++) {
    for (let column = row % 2; column <= netColumns; column += 2) {
      if (column > 0) twine(cloth, knots[row][column], knots[row + 1][column - 1]);
      if (column < netColumns) twine(cloth, knots[row][column], knots[row + 1][column + 1]);
    }
  }
  for (const [column, [x, y, z]] of knots[netRows].entries()) {
    if (column > 0) twine(cloth, knots[netRows][column - 1], [x, y, z]);
    if (column % 3 === 0) b.prism(x, z, y - 0.07, y + 0.07, 0.07, 0.07, 6, 0xd98a3a, plain, { base: true });
  }
}

/** A thread of the net, wide enough to be seen from the road. */
function twine(cloth: StoneMeshBuilder, [ax, ay, az]: Point, [bx, by, bz]: Point): void {
  const half = 0.02 / Math.hypot(bx - ax, by - ay);
  const [x, y] = [(ay - by) * half, (bx - ax) * half];
  cloth.poly(
    [
      [ax - x, ay - y, az],
      [bx - x, by - y, bz],
      [bx + x, by + y, bz],
      [ax + x, ay + y, az],
    ],
    0x4f6a5c,
    plain,
  );
}

function onTheQuay({ stone: b, glow }: LandmarkBuilderSet): void {
  for (const x of [-16, -6, 8, 18]) {
    b.prism(x, 0.6, 1.55, 1.95, 0.13, 0.11, 8, iron, plain, { round: true });
    b.prism(x, 0.6, 1.95, 2.05, 0.2, 0.2, 8, iron, plain, { base: true });
  }
  for (const [x, z] of [
    [-1, 5],
    [-0.2, 5.6],
    [-1.4, 6.1],
  ]) {
    b.prism(x, z, quayY, 1.75, 0.26, 0.32, 10, 0x7a5232, boards, { top: null, round: true });
    b.prism(x, z, 1.75, 2.2, 0.32, 0.26, 10, 0x7a5232, boards, { round: true });
  }
  for (const x of [-10, 0, 10]) {
    b.prism(x, 1.4, quayY, 4.7, 0.08, 0.05, 8, iron, plain, { round: true });
    lantern(glow, b, x, 4.7, 1.4, 0.36);
  }
}
