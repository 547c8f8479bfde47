import type { Group } from "three";
import { clamp } from "../../../../core/numbers";
import type { Steps } from "../../../../core/steps";
import { hash3 } from "../../../space/random";
import { assembleLandmark, landmarkBuilders } from "../kit/assembleLandmark";
import { rockLump } from "../kit/details";
import { growRock, rockNoise } from "../kit/grownRock";
import { landmarkPalette, landmarkTiles } from "../kit/landmarkPalette";
import type { LandmarkPlan } from "./landmarkBuilder";

const { sand, sandLight } = landmarkPalette;
const rust = 0xa95a37;
const layerM = 2.3;
const seed = 10121;
const halfSpanM = 17;
const riseM = 27;
const footY = -2;
/** Height at which the arch is cut off: a hard layer lies over it. */
const topY = 28;
const pillar = { x: 31, z: -9, topM: 16 };

const layerOf = (y: number) => Math.floor((y + 40) / layerM);

function layerColour(y: number): number {
  const chance = hash3(layerOf(y), 3, seed);
  return chance < 0.33 ? sand : chance < 0.66 ? rust : sandLight;
}

/**
 * How far the rock stands out at a height. Hard layers stand out over soft ones, which are hollowed out at their foot.
 */
function ledge(y: number): number {
  const share = (y + 40) / layerM - layerOf(y);
  return 1.9 * (hash3(layerOf(y), 5, seed) - 0.5) + 0.45 * Math.sin(Math.PI * share) - 0.2;
}

const bumps = (x: number, y: number, z: number) =>
  ledge(y) + 1.5 * rockNoise(x / 8, y / 9, z / 8, seed) + 0.6 * rockNoise(x / 3.5, y / 12, z / 3.5, seed + 1);

/** Depth of a place within the arch, which is thickest at its feet. One of them is the stronger. */
function archDepth(x: number, y: number, z: number): number {
  const up = Math.max(0, y - footY);
  const round = Math.max(0.01, Math.hypot(x / halfSpanM, up / riseM));
  const beyond =
    up > 0 ? ((round - 1) * round) / Math.hypot(x / halfSpanM ** 2, up / riseM ** 2) : Math.abs(x) - halfSpanM;
  const fromCrown = 0.5 - Math.atan2(up / riseM, Math.abs(x) / halfSpanM) / Math.PI;
  const strength = x < 0 ? 1 + 0.5 * fromCrown : 1;
  const thick = strength * (4 + 9.24 * fromCrown ** 1.6);
  const deep = strength * (5 + 7 * fromCrown);
  // Flat faces with round corners, as wind and frost leave them.
  const depth = Math.min(thick, deep) * (1 - (Math.abs(beyond / thick) ** 3 + Math.abs(z / deep) ** 3) ** (1 / 3));
  return Math.min(depth, topY - y);
}

/** Depth of a place within the sand and rubble that bury the arch's feet. */
const moundDepth = (x: number, y: number, z: number) =>
  4.5 * (1 - Math.hypot(x / 11, y / 4.5, z / 11)) + 0.7 * rockNoise(x / 3, y / 3, z / 3, seed + 2);

/** Depth of a place within what is left of the cliff that the arch was a part of. It breaks off in steps. */
function wallDepth(x: number, y: number, z: number): number {
  const share = clamp((x + 32) / 16, 0, 1);
  const topM = 3 + 5 * Math.floor(3.2 * share) + 2 * share;
  return Math.min(topM - y, 5.5 - 0.13 * y - Math.abs(z + 1.2 * Math.sin(x / 5)), x + 32, -10 - x);
}

/** Depth of a place within the pillar, which carries what is left of a harder layer. */
function pillarDepth(x: number, y: number, z: number): number {
  const share = clamp(y / pillar.topM, 0, 1);
  const beside = Math.hypot(x - 0.4 * Math.sin(y / 3), z - 0.4 * Math.cos(y / 2.3));
  return Math.max(
    Math.min(4.2 - 2.4 * share - beside, pillar.topM + 0.5 - y),
    1.6 * (1 - Math.hypot(x / 3.4, (y - pillar.topM - 1) / 1.6, z / 3)),
  );
}

/** A gate of sandstone that wind has cut into a cliff, with a pillar beside it. */
export function* buildRockArch({ level, groundAt }: LandmarkPlan): Steps<Group> {
  const isHigh = level === "high";
  const set = landmarkBuilders(10101);
  set.stone.sootH = 0;
  const feet = [-halfSpanM, halfSpanM].map((x) => ({ x, y: groundAt(x, 0) }));
  const rowM = layerM / (isHigh ? 2 : 1);
  // Rows lie within layers, so that no layer's edge runs through a facet.
  const firstRow = (y: number) => layerOf(y - 3) * layerM - 40 + rowM / 2;
  const rock = { colourAt: layerColour, footAt: (x: number, z: number) => groundAt(x, z) - 1.5 };
  yield* growRock(set.stone, {
    ...rock,
    depthAt(x, y, z) {
      const plain = Math.max(archDepth(x, y, z), wallDepth(x, y - feet[0].y, z));
      const rubble = Math.max(moundDepth(x - feet[0].x, y - feet[0].y, z), moundDepth(x - feet[1].x, y - feet[1].y, z));
      return Math.max(rubble, Math.abs(plain) > 4 ? plain : plain + bumps(x, y, z));
    },
    from: [-35, firstRow(Math.min(feet[0].y, feet[1].y)), -15],
    to: [32, 33, 15],
    cellM: [isHigh ? 1.6 : 2.4, rowM],
  });
  const { x: pillarX, z: pillarZ, topM } = pillar;
  const pillarY = groundAt(pillarX, pillarZ);
  yield* growRock(set.stone, {
    ...rock,
    depthAt: (x, y, z) => pillarDepth(x - pillarX, y - pillarY, z - pillarZ) + 0.35 * bumps(x, y, z),
    from: [pillarX - 7, firstRow(pillarY), pillarZ - 7],
    to: [pillarX + 7, pillarY + topM + 5, pillarZ + 7],
    cellM: [isHigh ? 1.1 : 1.5, layerM / 2],
  });

  for (const { x, side } of [
    { x: -halfSpanM, side: -1 },
    { x: halfSpanM, side: 1 },
  ]) {
    for (let k = 0; k < 5; k++) {
      const [turn, out] = [1.9 * k + side, 11 + 1.3 * k];
      const [atX, atZ] = [x + out * Math.cos(turn), out * Math.sin(turn)];
      rockLump(
        set.stone,
        atX,
        groundAt(atX, atZ) + 0.3,
        atZ,
        1.6 + (k % 3),
        1.5 + (k % 2),
        1.5 + (k % 2),
        k % 2 ? sandLight : rust,
        landmarkTiles.rock,
        10140 + 3 * k + side,
        isHigh ? 2 : 1,
      );
    }
    yield;
  }
  return yield* assembleLandmark("felsbogen", set, level);
}
