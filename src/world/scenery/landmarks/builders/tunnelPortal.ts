import type { Group } from "three";
import type { Steps } from "../../../../core/steps";
import type { Point } from "../../../mesh/polygons";
import type { StoneMeshBuilder } from "../../stone/stoneMeshBuilder";
import { assembleLandmark, landmarkBuilders } from "../kit/assembleLandmark";
import { lantern } from "../kit/details";
import { landmarkPalette, landmarkTiles } from "../kit/landmarkPalette";
import { ellipticArchOpening, wallWithOpenings } from "../kit/walls";
import type { LandmarkPlan } from "./landmarkBuilder";

const { stone, stoneLight, stoneDark, granite, iron } = landmarkPalette;
const { rubble, fine, plain } = landmarkTiles;
const hewn = 0xb5ab98;

const [footM, topM, frontZ] = [-2.5, 10.8, 1.2];
const [springM, riseM] = [-0.2, 7.3];
const wingM = 11;
const wingRad = (32 * Math.PI) / 180;

/**
 * Masonry in front of the road's own portal: a wall that holds back the mountain, and wings that open towards the road.
 */
export function* buildTunnelPortal({ placement: { p = {} }, level }: LandmarkPlan): Steps<Group> {
  const { w = 6.2, grade = 0 } = p;
  const isHigh = level === "high";
  const set = landmarkBuilders(5101);
  const { stone: b, glow } = set;
  b.sootH = 3;
  const halfArch = w + 0.12;
  const halfWall = halfArch + 4.6;
  const opening = ellipticArchOpening(0, halfArch, footM, springM, riseM, isHigh ? 24 : 12);
  wallWithOpenings(b, -halfWall, halfWall, footM, topM, frontZ, frontZ, [opening], granite, rubble, {
    caps: true,
    revealColor: stoneDark,
  });
  addVoussoirs(b, halfArch, isHigh ? 25 : 13);
  yield;

  b.box(-halfWall - 0.3, topM, -0.2, halfWall + 0.3, topM + 0.55, 1.65, stoneLight, fine, { skip: [], vary: 0.02 });
  b.box(-halfWall, topM + 0.55, 0.2, halfWall, topM + 1.5, 1.2, granite, rubble, { vary: 0.02 });
  b.box(-1.7, 8.7, frontZ - 0.05, 1.7, 10, 1.38, stoneLight, plain, { skip: ["-z"] });
  b.poly(
    [
      [-1.4, 8.9, 1.385],
      [1.4, 8.9, 1.385],
      [1.4, 9.8, 1.385],
      [-1.4, 9.8, 1.385],
    ],
    0xd3cbbb,
    plain,
    { inside: [0, 9.35, 0] },
  );
  for (const way of [-1, 1]) {
    const pilaster = way * (halfArch + 3.4);
    const blocks = isHigh ? 11 : 1;
    for (let k = 0; k < blocks; k++) {
      const [low, high, half] = [
        0.9 + ((topM - 0.9) * k) / blocks,
        0.9 + ((topM - 0.9) * (k + 1)) / blocks,
        k % 2 ? 0.6 : 0.68,
      ];
      b.box(pilaster - half, low, frontZ - 0.05, pilaster + half, high, k % 2 ? 1.46 : 1.5, stoneLight, plain, {
        skip: ["-y", "-z"],
        vary: 0.07,
      });
    }
    b.box(pilaster - 0.85, footM, frontZ - 0.05, pilaster + 0.85, 0.9, 1.7, stone, plain, {
      skip: ["-y", "-z"],
      vary: 0.02,
    });
    lantern(glow, b, pilaster, 5.2, 1.95, 0.42);
    if (isHigh) b.beam([pilaster, 5.88, 1.45], [pilaster, 5.88, 2], 0.08, 0.08, iron, plain, true);
    addWing(b, way, halfWall, grade, isHigh);
    yield;
  }
  if (isHigh) {
    const caps = Math.round((2 * halfWall) / 1.25);
    for (let k = 0; k < caps; k++) {
      const [from, to] = [k, k + 1].map((end) => -halfWall - 0.1 + ((2 * halfWall + 0.2) * end) / caps);
      b.box(from + 0.01, topM + 1.5, 0.08, to - 0.01, topM + 1.72, 1.32, stoneLight, plain, { vary: 0.06 });
    }
  } else {
    b.box(-halfWall - 0.1, topM + 1.5, 0.08, halfWall + 0.1, topM + 1.72, 1.32, stoneLight, plain);
  }
  return yield* assembleLandmark("tunnelportal", set, level, true);
}

/** Hewn stones around the arch, the middle one the largest. */
function addVoussoirs(b: StoneMeshBuilder, halfArch: number, stones: number): void {
  const at = (k: number, out: number, z: number): Point => {
    const rad = Math.PI * (1 - k / stones);
    const [x, y] = [Math.cos(rad), Math.sin(rad)];
    // The joints stand at right angles to the arch.
    const steep = Math.hypot(x / halfArch, y / riseM);
    return [halfArch * x + (out * x) / halfArch / steep, springM + riseM * y + (out * y) / riseM / steep, z];
  };
  for (let k = 0; k < stones; k++) {
    const isKey = 2 * k + 1 === stones;
    const [deep, front] = isKey ? [1.6, 1.55] : [k % 2 ? 1.15 : 0.95, 1.42];
    const points = [frontZ - 0.05, front].flatMap((z) => [
      at(k + 0.012, 0, z),
      at(k + 0.988, 0, z),
      at(k + 0.012, deep, z),
      at(k + 0.988, deep, z),
    ]);
    b.hull(
      points,
      [
        [4, 5, 7, 6],
        [0, 1, 5, 4],
        [2, 3, 7, 6],
        [0, 2, 6, 4],
        [1, 3, 7, 5],
      ],
      k % 2 ? hewn : stoneLight,
      plain,
      { vary: 0.08 },
    );
  }
}

/** A wing wall that steps down with the slope behind it, and with the road. */
function addWing(b: StoneMeshBuilder, way: number, halfWall: number, grade: number, isHigh: boolean): void {
  const steps = 4;
  const turn = way > 0 ? Math.PI / 2 - wingRad : Math.PI / 2 + wingRad;
  b.frame(way * (halfWall - 0.3), 0, 0.4, turn);
  // The wall's thickness lies towards the slope.
  const [z0, z1] = way > 0 ? [-1, 0] : [0, 1];
  for (let k = 1; k <= steps; k++) {
    const [from, to] = [(wingM * (k - 1)) / steps, (wingM * k) / steps];
    const top = 9.8 - (7.8 * k) / steps + grade * to;
    b.box(from, footM, z0, to, top, z1, granite, rubble, { vary: 0 });
    b.box(from - (isHigh ? 0.06 : 0), top, z0 - 0.12, to + 0.12, top + 0.3, z1 + 0.12, stoneLight, plain, {
      skip: [],
      vary: 0.03,
    });
  }
  b.frame();
}
