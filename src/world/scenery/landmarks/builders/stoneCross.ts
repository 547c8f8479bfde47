import type { Group } from "three";
import type { Steps } from "../../../../core/steps";
import type { Point } from "../../../mesh/polygons";
import { assembleLandmark, landmarkBuilders } from "../kit/assembleLandmark";
import { rockLump } from "../kit/details";
import { landmarkPalette, landmarkTiles } from "../kit/landmarkPalette";
import type { StoneMeshBuilder } from "../../stone/stoneMeshBuilder";
import type { LandmarkPlan } from "./landmarkBuilder";

const { stone: grey, stoneLight, wood, woodDark } = landmarkPalette;
const { fine, plain, rock } = landmarkTiles;
const carved = 0x8f8a80;
const halfDeepM = 0.18;

/** A stone cross on a summit, in a heap of stones that people have carried up. */
export function* buildStoneCross({ level, groundAt }: LandmarkPlan): Steps<Group> {
  const isHigh = level === "high";
  const set = landmarkBuilders(5401);
  const { stone } = set;
  const foot = groundAt(0, 0);
  stone.sootH = foot + 1.5;
  stone.frame(0, foot, 0);
  const lowest = Math.min(
    ...[
      [-1, -1],
      [1, -1],
      [-1, 1],
      [1, 1],
    ].map(([x, z]) => groundAt(x, z) - foot),
  );
  stone.box(-0.75, Math.min(0, lowest) - 0.3, -0.75, 0.75, 1.5, 0.75, grey, fine);
  stone.box(-0.6, 1.5, -0.6, 0.6, 1.75, 0.6, stoneLight, plain);
  stone.box(-0.24, 1.75, -halfDeepM, 0.24, 5.2, halfDeepM, carved, plain, { vary: 0 });
  for (const side of [-1, 1])
    stone.box(
      Math.min(0.24 * side, 1.05 * side),
      3.95,
      -halfDeepM,
      Math.max(0.24 * side, 1.05 * side),
      4.4,
      halfDeepM,
      carved,
      plain,
      { skip: [], vary: 0 },
    );
  if (isHigh) {
    flare(stone, [0, 5.2], [0, 1], 0.24);
    for (const side of [-1, 1]) flare(stone, [1.05 * side, 4.175], [side, 0], 0.22);
  }
  yield;
  for (let k = 0; k < 14; k++) {
    const [radius, up] = k < 8 ? [1.7, 0.1] : [1.05, 0.6];
    const [x, z] = [radius * Math.cos(2.4 * k), radius * Math.sin(2.4 * k)];
    rockLump(
      stone,
      x,
      groundAt(x, z) - foot + up,
      z,
      0.8,
      0.6,
      0.7,
      k % 2 ? 0x9d978d : 0x8e8a83,
      rock,
      5410 + k,
      isHigh ? 1 : 0,
    );
    if (k % 4 === 3) yield;
  }
  if (isHigh) bench(stone, groundAt(2.55, 0) - foot);
  stone.frame();
  return yield* assembleLandmark("steinkreuz", set, level);
}

/** The end of an arm: a little wider, then cut off at a slant. */
function flare(
  stone: StoneMeshBuilder,
  [x, y]: readonly [number, number],
  [outX, outY]: readonly [number, number],
  half: number,
): void {
  const ringAt = (out: number, size: number): Point[] =>
    [
      [-1, -1],
      [1, -1],
      [1, 1],
      [-1, 1],
    ].map(([across, deep]) => [
      x + outX * out + outY * across * half * size,
      y + outY * out + outX * across * half * size,
      deep * halfDeepM * size,
    ]);
  const rings = [ringAt(0, 1), ringAt(0.12, 0.7)];
  stone.hull(
    rings.flat(),
    [[4, 5, 6, 7], ...[0, 1, 2, 3].map((k) => [k, (k + 1) % 4, 4 + ((k + 1) % 4), 4 + k])],
    carved,
    plain,
    { vary: 0 },
  );
}

function bench(stone: StoneMeshBuilder, y: number): void {
  for (const z of [-1.3, 1.3]) stone.box(2.3, y - 0.3, z - 0.1, 2.8, y + 0.45, z + 0.1, woodDark, plain);
  for (const x of [2.25, 2.56]) stone.box(x, y + 0.45, -1.6, x + 0.29, y + 0.53, 1.6, wood, plain, { skip: [] });
}
