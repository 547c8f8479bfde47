import type { Steps } from "../../../../core/steps";
import { stoneCellSpec } from "../../../scenery/stone/stoneCells";
import {
  aisleEaves,
  aisleZ,
  type CathedralContext,
  cathedralGablet,
  choirX,
  clerestoryZ,
  crossing,
  eaves,
  flatRoof,
  frontWall,
  palette,
  parapet,
  ridgeRise,
  roofing,
  type Side,
  sides,
  sideWall,
  transeptZ,
  type WallSurface,
} from "./cathedralContext";

/** Nave and choir, west and east of the transept, with the width of their bays. */
const bays = [
  { from: -47, to: crossing.aisleFrom, bayM: 8.6 },
  { from: crossing.aisleTo, to: choirX, bayM: 8 },
] as const;
/** The upper walls run on through the transept's aisles. */
const upperBays = [
  ...bays,
  { from: crossing.aisleFrom, to: crossing.from, bayM: 7.5 },
  { from: crossing.to, to: crossing.aisleTo, bayM: 7.5 },
] as const;
const transeptAisles = [
  [crossing.aisleFrom, crossing.from],
  [crossing.to, crossing.aisleTo],
] as const;

/** Height at which walls begin: below the floor, as the ground is uneven. Windows begin a little higher. */
const foot = -0.5;
const wall = [foot, aisleEaves] as const;
const upperWall = [19, eaves] as const;
const aisleWindows = (across: number): WallSurface => ({ cell: "LANCET2", across, up: 19.7, from: -0.2 });
const upperWindows = (across: number, up: number): WallSurface => ({ cell: "LANCET4", across, up, from: 19.3 });

/** The low outer walls on both sides, with their roofs. */
export function aisles(context: CathedralContext): void {
  const { b, hi } = context;
  for (const s of sides) {
    const outer = aisleZ * s;
    const front = transeptZ * s;
    for (const { from, to, bayM } of bays) frontWall(context, [from, to], outer, wall, s, aisleWindows(bayM));
    for (const [x, side] of [
      [crossing.aisleFrom, -1],
      [crossing.aisleTo, 1],
    ])
      sideWall(context, x, [outer, front], wall, side, aisleWindows(10.25));
    for (const ends of transeptAisles) frontWall(context, ends, front, wall, s, { cell: "LANCET2" });
    for (const { from, to } of bays) flatRoof(context, [from, to], [clerestoryZ * s, outer], aisleEaves);
    for (const ends of transeptAisles) flatRoof(context, ends, [clerestoryZ * s, front], aisleEaves);
    if (!hi) continue;
    for (const { from, to } of bays) {
      parapet(context, [from, outer + 0.1 * s], [to, outer + 0.1 * s], aisleEaves, 1.5);
      b.walls(
        [
          [from, outer + 0.35 * s],
          [to, outer + 0.35 * s],
        ],
        foot,
        1.6,
        palette.dark,
        stoneCellSpec("PLINTH", 3, 2.1, [from, foot, outer]),
        [from, 0],
      );
    }
    for (const x of [crossing.aisleFrom - 0.1, crossing.aisleTo + 0.1])
      parapet(context, [x, outer], [x, front], aisleEaves, 1.5);
    for (const [from, to] of transeptAisles)
      parapet(context, [from, front + 0.1 * s], [to, front + 0.1 * s], aisleEaves, 1.5);
  }
  for (const s of sides) sideWall(context, choirX, [15 * s, aisleZ * s], wall, 1, { cell: "LANCET2" });
}

/** The high windows of nave, choir and transept. */
export function clerestory(context: CathedralContext): void {
  for (const s of sides) {
    for (const { from, to, bayM } of upperBays)
      frontWall(context, [from, to], clerestoryZ * s, upperWall, s, upperWindows(bayM, 25.9));
    for (const [x, side] of [
      [crossing.from, -1],
      [crossing.to, 1],
    ]) {
      sideWall(context, x, [clerestoryZ * s, aisleZ * s], upperWall, side, upperWindows(7.5, 25.7));
      sideWall(context, x, [aisleZ * s, transeptZ * s], upperWall, side, upperWindows(10.25, 25.7));
    }
  }
}

export function* roofs(context: CathedralContext): Steps {
  const { b } = context;
  b.gable(-69, choirX, -clerestoryZ, clerestoryZ, eaves, ridgeRise, true, palette.roof, roofing);
  const ends = { color: palette.main, tile: stoneCellSpec("BLIND", 3.75, 7.5, [crossing.from, eaves, 0]) };
  b.gable(crossing.from, crossing.to, -transeptZ, transeptZ, eaves, ridgeRise, false, palette.roof, roofing, ends);
  for (const s of sides) yield* eavesOf(context, s);
}

/** Parapets with a gablet over each window. */
function* eavesOf(context: CathedralContext, s: Side): Steps {
  const z = (clerestoryZ + 0.5) * s;
  for (const { from, to, bayM } of upperBays) {
    parapet(context, [from, z], [to, z], eaves, 1.3);
    for (const [left, right] of gabletsAlong(from, to, Math.round((to - from) / bayM)))
      cathedralGablet(context, [left, z + 0.3 * s], [right, z + 0.3 * s], eaves - 3.5, 10);
    yield;
  }
  for (const [x, side] of [
    [crossing.from - 0.5, -1],
    [crossing.to + 0.5, 1],
  ]) {
    parapet(context, [x, clerestoryZ * s], [x, transeptZ * s], eaves, 1.3);
    const spans = [...gabletsAlong(clerestoryZ, aisleZ, 2), ...gabletsAlong(aisleZ, transeptZ, 2)];
    for (const [near, far] of spans)
      cathedralGablet(context, [x + 0.3 * side, near * s], [x + 0.3 * side, far * s], eaves - 3.5, 10);
    yield;
  }
}

/** Ends of the gablets along a wall: one in the middle of each bay, over most of its width. */
function gabletsAlong(from: number, to: number, count: number): (readonly [from: number, to: number])[] {
  const bay = (to - from) / count;
  return Array.from({ length: count }, (_, i) => [from + (i + 0.14) * bay, from + (i + 0.86) * bay] as const);
}
