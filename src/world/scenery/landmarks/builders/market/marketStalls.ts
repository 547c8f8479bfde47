import type { Point } from "../../../../mesh/polygons";
import type { LandmarkBuilderSet } from "../../kit/assembleLandmark";
import { rockLump } from "../../kit/details";
import { landmarkPalette, landmarkTiles } from "../../kit/landmarkPalette";
import { pavingM } from "./marketPaving";

interface MarketStall {
  x: number;
  z: number;
  colours: readonly [number, number];
}

const cream = 0xeee6d6;
export const marketStalls: readonly MarketStall[] = [
  { x: -10, z: 6, colours: [0xb3362b, cream] },
  { x: -10, z: 13, colours: [0x2f6d4a, cream] },
  { x: 10, z: 6, colours: [0x2f5d9a, cream] },
  { x: 10, z: 13, colours: [0xd09a2a, 0x8a3a2a] },
];
const goods = [0xc0392b, 0xe0a030, 0x6a9a3a, 0xd06a2a];
const { wood, woodDark, woodGrey } = landmarkPalette;
const { plain, boards } = landmarkTiles;
const halfLength = 2.6;
const tableM = 0.95;

/** A table below a striped awning, which comes down towards the middle of the square. */
export function buildMarketStall(
  { stone: b, cloth }: LandmarkBuilderSet,
  { x, z, colours }: MarketStall,
  isHigh: boolean,
): void {
  // Turns the stall's own x axis towards the middle of the square.
  const yaw = x > 0 ? Math.PI : 0;
  for (const builder of [b, cloth]) builder.frame(x, pavingM, z, yaw);
  b.box(-1.5, 0, -halfLength + 0.1, 1.5, tableM - 0.08, halfLength - 0.1, woodGrey, boards);
  b.box(-1.6, tableM - 0.08, -halfLength, 1.6, tableM, halfLength, wood, plain, { skip: [] });
  for (const [postX, top] of [
    [-1.5, 3],
    [1.5, 2.5],
  ]) {
    for (const postZ of [-halfLength, halfLength])
      b.box(postX - 0.05, 0, postZ - 0.05, postX + 0.05, top, postZ + 0.05, woodDark, plain);
  }
  const strips = isHigh ? 8 : 4;
  const [outer, inner]: [number, number][] = [
    [-1.8, 3.1],
    [2.5, 2.3],
  ];
  for (let k = 0; k < strips; k++) {
    const [from, to] = [k, k + 1].map((edge) => ((edge / strips) * 2 - 1) * (halfLength + 0.25));
    const strip = (a: readonly [number, number], c: readonly [number, number]) => {
      const points: Point[] = [
        [...a, from],
        [...a, to],
        [...c, to],
        [...c, from],
      ];
      cloth.poly(points, colours[k % 2], plain, { inside: [0, 0, 0], vary: 0.02 });
    };
    strip(outer, inner);
    strip(inner, [inner[0] + 0.03, inner[1] - 0.32]);
    strip(outer, [outer[0] - 0.03, outer[1] - 0.32]);
  }
  for (let k = 0; k < 8 && isHigh; k++) {
    const [crateX, crateZ] = [k % 2 ? 1 : 0.1, -1.9 + 1.25 * Math.floor(k / 2)];
    const lift = k % 2 ? 0 : 0.18;
    b.box(crateX - 0.4, tableM, crateZ - 0.5, crateX + 0.4, tableM + 0.24 + lift, crateZ + 0.5, wood, boards);
    rockLump(
      b,
      crateX,
      tableM + 0.24 + lift,
      crateZ,
      0.38,
      0.2,
      0.48,
      goods[(k + Math.floor(k / 2)) % 4],
      plain,
      11120 + k,
      0,
    );
  }
  for (const builder of [b, cloth]) builder.frame();
}
