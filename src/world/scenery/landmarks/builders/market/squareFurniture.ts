import type { Point } from "../../../../mesh/polygons";
import type { LandmarkBuilderSet } from "../../kit/assembleLandmark";
import { lantern, rockLump } from "../../kit/details";
import { landmarkPalette, landmarkTiles } from "../../kit/landmarkPalette";
import { aroundAxis } from "../../kit/rings";
import { pavingM } from "./marketPaving";

const { stone, stoneLight, copper, iron, wood, white } = landmarkPalette;
const { fine, plain } = landmarkTiles;
const fountainZ = 11;
const rimM = 0.95;

export function buildFountain({ stone: b, foam }: LandmarkBuilderSet, isHigh: boolean): void {
  for (const builder of [b, foam]) builder.frame(0, 0, fountainZ);
  const sides = isHigh ? 16 : 8;
  b.prism(0, 0, pavingM - 0.1, pavingM + 0.14, 3.2, 3.2, sides, stone, fine);
  b.prism(0, 0, pavingM, rimM, 2.8, 2.8, sides, stoneLight, fine, { top: null });
  for (let k = 0; k < sides; k++) {
    const at = (radius: number, y: number, corner: number): Point =>
      aroundAxis(radius, y, ((2 * corner + 1) * Math.PI) / sides);
    b.poly([at(2.8, rimM, k), at(2.8, rimM, k + 1), at(2.5, rimM, k + 1), at(2.5, rimM, k)], stoneLight, fine, {
      inside: [0, 0, 0],
      vary: 0.03,
    });
    b.poly([at(2.5, rimM, k), at(2.5, rimM, k + 1), at(2.5, 0.4, k + 1), at(2.5, 0.4, k)], stone, fine, {
      inside: at(4, 0.6, k + 0.5),
      vary: 0.03,
    });
  }
  b.prism(0, 0, 0.3, 0.5, 2.5, 2.5, sides, 0x5b7f8c, plain);
  foam.prism(0, 0, 0.55, 0.62, 2.5, 2.5, sides, 0x8fb2c0, plain);
  b.prism(0, 0, 0.5, 3.4, 0.38, 0.3, 8, stoneLight, fine);
  b.prism(0, 0, 3.4, 3.7, 0.4, 0.65, 8, stoneLight, fine, { base: true });
  if (isHigh) {
    b.prism(0, 0, 3.7, 4.9, 0.16, 0.1, 8, copper, plain, { round: true });
    rockLump(b, 0, 5.2, 0, 0.35, 0.4, 0.35, copper, plain, 11150, 1);
    for (let k = 0; k < 4; k++) {
      const rad = ((k + 0.5) * Math.PI) / 2;
      b.beam(aroundAxis(0.3, 2.5, rad), aroundAxis(0.75, 2.6, rad), 0.08, 0.08, copper, plain, true);
      const fall = [
        [0.75, 2.58],
        [1.05, 2.45],
        [1.3, 2],
        [1.48, 1.3],
        [1.58, 0.6],
      ].map(([out, y]) => aroundAxis(out, y, rad));
      for (let i = 1; i < fall.length; i++) foam.beam(fall[i - 1], fall[i], 0.07, 0.07, white, plain);
    }
  }
  for (const builder of [b, foam]) builder.frame();
}

export function buildSquareLamps({ stone: b, glow }: LandmarkBuilderSet, isHigh: boolean): void {
  for (const x of [-6, 6]) {
    for (const z of [19, 3]) {
      b.prism(x, z, pavingM, pavingM + 0.5, 0.16, 0.12, 6, iron, plain);
      b.prism(x, z, pavingM, 3.6, 0.07, 0.05, 6, iron, plain);
      lantern(glow, b, x, 3.6, z, 0.4);
    }
  }
  for (const x of isHigh ? [-3.5, 3.5] : []) {
    b.box(x - 0.9, 0.54, 15.3, x + 0.9, 0.6, 15.75, wood, plain, { skip: [] });
    b.box(x - 0.9, 0.78, 15.75, x + 0.9, 1.05, 15.8, wood, plain, { skip: [] });
    for (const leg of [-0.75, 0.75]) {
      b.box(x + leg - 0.04, pavingM, 15.35, x + leg + 0.04, 0.54, 15.7, iron, plain);
      b.box(x + leg - 0.03, pavingM, 15.78, x + leg + 0.03, 1, 15.84, iron, plain);
    }
  }
}
