import type { Group } from "three";
import type { Steps } from "../../../../core/steps";
import { assembleLandmark, landmarkBuilders } from "../kit/assembleLandmark";
import { bandAlong, type PathLine, type PathRow } from "../kit/bandAlong";
import { landmarkPalette, landmarkTiles } from "../kit/landmarkPalette";
import type { LandmarkPlan } from "./landmarkBuilder";

const { stone, stoneLight, dark, snow } = landmarkPalette;
const { rubble, plain } = landmarkTiles;
/** Rows of the path further apart than this belong to different walls. */
const gapM = 9;
const [aboveGroundM, buriedM, thickM] = [0.85, 1.5, 0.45];
const batter = 0.1;
type Place = readonly [out: number, up: number];
const coping: readonly Place[] = [
  [-thickM - 0.07, -0.02],
  [-thickM - 0.07, 0.2],
  [0.1, 0.2],
  [0.1, -0.02],
];
/** Profile of the snow on the coping. Its sloping edges are narrow, as a low sun leaves one of them in the shade. */
const cushion: readonly Place[] = [
  [-thickM - 0.1, 0.14],
  [-thickM - 0.09, 0.32],
  [-thickM - 0.05, 0.35],
  [0.08, 0.35],
  [0.12, 0.32],
  [0.13, 0.14],
];
/**
 * Factors on the brightness of the snow's edges and of its top. Snow all around lights them: without these, the level
 * top would look grey beside the land.
 */
const [edgeLight, topLight] = [1.15, 1.9];

/** Splits a path into the rows of each wall. A row is x, z, top, foot, and the direction away from the road. */
function runsOf(path: readonly PathRow[]): PathRow[][] {
  const runs: PathRow[][] = [];
  path.forEach((row, i) => {
    if (i === 0 || Math.hypot(row[0] - path[i - 1][0], row[1] - path[i - 1][1]) > gapM) runs.push([]);
    runs.at(-1)!.push(row);
  });
  return runs.filter(({ length }) => length > 1);
}

/** Walls on the outside of bends, as high above the ground as a parapet. The path may lead along several. */
export function* buildRetainingWall({
  placement: { path = [], p: { snowy = 0 } = {} },
  level,
  groundAt,
}: LandmarkPlan): Steps<Group> {
  const isHigh = level === "high";
  const set = landmarkBuilders(5501);
  const { stone: b } = set;
  b.sootH = 0;
  for (const whole of runsOf(path)) {
    const run = isHigh ? whole : whole.filter((_, i) => i % 2 === 0 || i === whole.length - 1);
    const grounds = run.map(([x, z, , , outX, outZ]) => [
      groundAt(x - outX, z - outZ),
      groundAt(x + 1.2 * outX, z + 1.2 * outZ),
    ]);
    const rows = run.map(([x, z, , , outX, outZ], i): PathRow => {
      // Averages the ground, so that copings run on evenly over humps.
      const near = grounds.slice(Math.max(0, i - 2), i + 3);
      const top = Math.max(
        grounds[i][0] + 0.6,
        near.reduce((sum, [ground]) => sum + ground, 0) / near.length + aboveGroundM,
      );
      return [x, z, top, Math.min(...grounds[i]) - buriedM, outX, outZ];
    });
    const at =
      (out: number, up: number): PathLine =>
      ([x, z, top, , outX, outZ]) => [x + out * outX, top + up, z + out * outZ];
    const foot =
      (out: number, lean: number): PathLine =>
      ([x, z, top, low, outX, outZ]) => {
        const away = out + lean * (top - low);
        return [x + away * outX, low, z + away * outZ];
      };
    const middle = at(-thickM / 2, -0.1);
    bandAlong(b, rows, foot(0, batter), at(0, 0), middle, stone, rubble);
    bandAlong(b, rows, foot(-thickM, 0), at(-thickM, 0), middle, stone, rubble);
    for (let k = 1; k < coping.length; k++)
      bandAlong(b, rows, at(...coping[k - 1]), at(...coping[k]), at(-0.2, 0.08), stoneLight, plain);
    for (let k = 1; snowy && k < cushion.length; k++) {
      const light = k === 1 || k === cushion.length - 1 ? edgeLight : topLight;
      bandAlong(b, rows, at(...cushion[k - 1]), at(...cushion[k]), at(-0.2, 0.1), snow, plain, () => [light, light]);
    }
    yield;
    for (const end of [rows[0], rows.at(-1)!]) {
      const [x, z, top, low, outX, outZ] = end;
      b.frame(x - (outX * thickM) / 2, 0, z - (outZ * thickM) / 2, Math.atan2(outZ, outX));
      b.box(-0.42, low, -0.42, 0.42, top + 0.3, 0.42, stone, rubble, { vary: 0.02 });
      b.box(-0.5, top + 0.3, -0.5, 0.5, top + 0.46, 0.5, stoneLight, plain, { skip: [], vary: 0.02 });
      if (snowy) {
        b.box(-0.53, top + 0.42, -0.53, 0.53, top + 0.6, 0.53, snow, plain, { vary: 0 });
        b.box(-0.4, top + 0.6, -0.4, 0.4, top + 0.68, 0.4, snow, plain, { vary: 0 });
      }
    }
    if (isHigh) {
      rows.forEach(([x, z, top, low, outX, outZ], i) => {
        const ground = grounds[i][1];
        if (i % 3 !== 1 || top - ground < 1.6) return;
        const y = ground + 0.5;
        b.frame(x, 0, z, Math.atan2(outZ, outX));
        const out = (up: number) => batter * (top - up) + 0.02;
        b.poly(
          [
            [out(y), y, -0.16],
            [out(y), y, 0.16],
            [out(y + 0.3), y + 0.3, 0.16],
            [out(y + 0.3), y + 0.3, -0.16],
          ],
          dark,
          plain,
          { inside: [-1, (top + low) / 2, 0] },
        );
      });
    }
    b.frame();
    yield;
  }
  return yield* assembleLandmark("stuetzmauer", set, level);
}
