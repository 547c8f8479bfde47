import type { Point } from "../../../mesh/polygons";
import { type StoneCellSpec, stoneCellSpec } from "../../../scenery/stone/stoneCells";
import type { StoneMeshBuilder } from "../../../scenery/stone/stoneMeshBuilder";

/** Where leaves spread, how far, and how high they curl. All shares of the finial's size. */
type Tier = readonly [at: number, reach: number, rise: number];
const richTiers: readonly Tier[] = [
  [0.26, 0.42, 0.1],
  [0.52, 0.31, 0.08],
  [0.72, 0.19, 0.06],
];
const simpleTiers: readonly Tier[] = [
  [0.3, 0.4, 0.11],
  [0.62, 0.25, 0.08],
];
/** Faces of a leaf, by the numbers of its corners: two at its base, its tip, its back, and where it leaves the stem. */
const leafFaces = [
  [0, 1, 2],
  [0, 2, 3],
  [1, 3, 2],
  [0, 3, 4],
  [1, 4, 3],
];

/** A stone flower on the top of a spire or gable. `s` is its height. */
export function finial(
  b: StoneMeshBuilder,
  x: number,
  y: number,
  z: number,
  s: number,
  colour: number,
  rich: boolean,
): void {
  const stone = stoneCellSpec("STONE", Math.max(0.5, s / 2));
  b.prism(x, z, y, y + 0.82 * s, 0.075 * s, 0.06 * s, 8, colour, stone, { top: null });
  for (const [at, reach, rise] of rich ? richTiers : simpleTiers) {
    const foot = y + s * at;
    const turn = rich && at > 0.41 ? Math.PI / 4 : 0;
    for (let leaf = 0; leaf < 4; leaf++) {
      const angle = turn + (leaf * Math.PI) / 2;
      const [ux, uz] = [Math.cos(angle), Math.sin(angle)];
      const point = (out: number, aside: number, up: number): Point => [
        x + s * (out * ux - aside * uz),
        foot + s * up,
        z + s * (out * uz + aside * ux),
      ];
      b.hull(
        [
          point(0.07, -0.1, 0),
          point(0.07, 0.1, 0),
          point(reach, 0, 0.2 * rise),
          point(0.55 * reach, 0, rise),
          point(0.07, 0, 0.7 * rise),
        ],
        leafFaces,
        colour,
        stone,
        { vary: 0 },
      );
      if (rich) bud(b, point(reach - 0.04, 0, 0.35 * rise), 0.3 * reach * s, colour, stone);
    }
  }
  b.prism(x, z, y + 0.8 * s, y + 0.88 * s, 0.06 * s, 0.1 * s, 8, colour, stone, { top: null });
  b.prism(x, z, y + 0.88 * s, y + s, 0.1 * s, 0, 8, colour, stone);
}

/** The curled bud in which a leaf ends. */
function bud(b: StoneMeshBuilder, [x, y, z]: Point, size: number, colour: number, stone: StoneCellSpec): void {
  const half = size / 2;
  b.hull(
    [
      [x - half, y, z],
      [x, y, z - half],
      [x + half, y, z],
      [x, y, z + half],
      [x, y - 0.7 * half, z],
      [x, y + 0.9 * half, z],
    ],
    [0, 1, 2, 3].flatMap((corner) => [
      [corner, (corner + 1) % 4, 4],
      [corner, (corner + 1) % 4, 5],
    ]),
    colour,
    stone,
    { vary: 0 },
  );
}
