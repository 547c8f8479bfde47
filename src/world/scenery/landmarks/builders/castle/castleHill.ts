import type { HeightAt } from "../../../../landscape/buildSite";
import type { Point } from "../../../../mesh/polygons";
import { hash3 } from "../../../../space/random";
import type { GroundPoint, StoneMeshBuilder } from "../../../stone/stoneMeshBuilder";
import { rockLump } from "../../kit/details";
import { landmarkPalette, landmarkTiles } from "../../kit/landmarkPalette";

const { stoneDark, stoneLight, stone } = landmarkPalette;
const { rubble, fine, pave, rock } = landmarkTiles;
const rockColour = 0x8b8172;
const paving = 0x9c917c;

/** Height of the courtyard and of the way through the gate. */
export const floorY = 0.25;

/** Corners of the ring wall. The gatehouse stands between the last and the first. */
export const castleOutline: readonly GroundPoint[] = [
  [5, 22.5],
  [16, 19],
  [24, 6],
  [22, -10],
  [12, -21],
  [-6, -24],
  [-20, -15],
  [-25, 2],
  [-16, 18],
  [-5, 22.5],
];

const pieceM = 4.5;
/** Ledges of the rock below the wall: metres out from it, and share of the way down to the ground. */
const ledges = [
  [1.7, 0],
  [2.3, 0.3],
  [3.7, 0.38],
  [4.2, 0.72],
  [5.6, 0.8],
  [6.6, 1.15],
] as const;

/** The rock that the castle stands on, down into the ground, and its courtyard. */
export function buildHill(b: StoneMeshBuilder, groundAt: HeightAt): void {
  const ring = subdivided([[0, 23], ...castleOutline, [0, 23]]);
  b.poly(
    [...castleOutline, [0, 23] as const].map(([x, z]): Point => [x, floorY, z]),
    paving,
    pave,
    { inside: [0, -5, 0] },
  );
  const rows = ring.map((point, i) => slopeBelow(point, i % (ring.length - 1), groundAt));
  for (let i = 1; i < rows.length; i++) {
    for (let k = 1; k < rows[i].length; k++) {
      const [a, c, d, e] = [rows[i - 1][k - 1], rows[i][k - 1], rows[i][k], rows[i - 1][k]];
      const inside: Point = [0, -25, 0];
      b.poly([a, c, d], rockColour, rock, { inside, vary: 0.05 });
      b.poly([a, d, e], rockColour, rock, { inside, vary: 0.05 });
    }
  }
}

function slopeBelow([x, z]: GroundPoint, seed: number, groundAt: HeightAt): Point[] {
  const away = Math.hypot(x, z + 1);
  const [outX, outZ] = [x / away, (z + 1) / away];
  const at = (m: number): GroundPoint => [x + outX * m, z + outZ * m];
  const drop = Math.max(1, floorY - groundAt(...at(6)));
  const wide = 0.7 + 0.08 * Math.min(drop, 9);
  return [
    [x, floorY, z],
    ...ledges.map(([m, down], k): Point => {
      const bump = hash3(seed, k, 31) - 0.5;
      const [px, pz] = at(m * (k ? wide : 1) + 0.9 * bump);
      return [
        px,
        k === ledges.length - 1
          ? Math.min(floorY, groundAt(px, pz)) - 1
          : floorY - drop * down + (k ? 0.14 * drop * bump : 0),
        pz,
      ];
    }),
  ];
}

function subdivided(points: readonly GroundPoint[]): GroundPoint[] {
  return points.slice(1).reduce<GroundPoint[]>(
    (ring, [x, z], i) => {
      const [fromX, fromZ] = points[i];
      const pieces = Math.ceil(Math.hypot(x - fromX, z - fromZ) / pieceM);
      for (let k = 1; k <= pieces; k++)
        ring.push([fromX + ((x - fromX) * k) / pieces, fromZ + ((z - fromZ) * k) / pieces]);
      return ring;
    },
    [points[0]],
  );
}

const boulders = 16;

/** Boulders around the castle, half sunk into the slope. None lies on the way to the gate. */
export function buildBoulders(b: StoneMeshBuilder, groundAt: HeightAt): void {
  for (let k = 0; k < boulders; k++) {
    const rad = (k / boulders) * 2 * Math.PI + 0.3;
    const away = 28 + 2 * (k % 3);
    const [x, z] = [away * Math.cos(rad), away * Math.sin(rad)];
    if (z > 20) continue;
    const [sx, sy, sz] = [2 + (k % 4) * 0.7, 2.2 + (k % 3) * 0.7, 2 + ((k + 1) % 3) * 0.7];
    rockLump(b, x, groundAt(x, z) + 0.1 * sy, z, sx, sy, sz, rockColour, rock, 400 + k);
  }
}

const rampZ = [27.6, 32.4] as const;
const landingX = 3.2;
const rampGrade = 0.11;
const stepM = 3;
const longestM = 36;
const parapetM = 0.95;

/** A walled way up to the gate, from the side on which the ground is higher. */
export function buildRamp(b: StoneMeshBuilder, groundAt: HeightAt): void {
  const middle = (rampZ[0] + rampZ[1]) / 2;
  const way = groundAt(-22, middle) > groundAt(22, middle) ? -1 : 1;
  const topAt = (m: number) => floorY - rampGrade * Math.max(0, m - landingX);
  const footAt = (x: number, z: number) => Math.min(groundAt(x, z), groundAt(x + 1, z), groundAt(x - 1, z)) - 1.2;
  foundation(b, groundAt);
  // The ramp begins beyond the gate and runs along the wall until it is below the ground.
  let from = -landingX;
  for (let isAbove = true; isAbove && from < longestM; from += stepM) {
    const to = from + stepM;
    const [xa, xb] = [way * from, way * to];
    const [ya, yb] = [topAt(from), topAt(to)];
    const inside: Point = [(xa + xb) / 2, Math.min(ya, yb) - 1, middle];
    const gateSide = to <= landingX + 0.1;
    b.poly(
      [
        [xa, ya, rampZ[0] - (gateSide ? 1.4 : 0)],
        [xb, yb, rampZ[0] - (gateSide ? 1.4 : 0)],
        [xb, yb, rampZ[1]],
        [xa, ya, rampZ[1]],
      ],
      paving,
      pave,
      { inside, vary: 0.02 },
    );
    for (const z of rampZ) {
      b.poly(
        [
          [xa, footAt(xa, z), z],
          [xb, footAt(xb, z), z],
          [xb, yb, z],
          [xa, ya, z],
        ],
        stone,
        rubble,
        { inside, vary: 0.015 },
      );
      if (gateSide && z === rampZ[0]) continue;
      const edge = z + (z === rampZ[0] ? 0.25 : -0.25);
      b.beam([xa, ya + parapetM / 2, edge], [xb, yb + parapetM / 2, edge], 0.5, parapetM, stone, rubble, true);
      b.beam([xa, ya + parapetM + 0.08, edge], [xb, yb + parapetM + 0.08, edge], 0.66, 0.16, stoneLight, fine, true);
    }
    isAbove = yb > groundAt(xb, middle) - 0.3;
  }
  const end = -way * landingX;
  b.poly(
    [
      [end, footAt(end, rampZ[0]), rampZ[0]],
      [end, footAt(end, rampZ[1]), rampZ[1]],
      [end, floorY, rampZ[1]],
      [end, floorY, rampZ[0]],
    ],
    stone,
    rubble,
    { inside: [0, -1, middle] },
  );
  b.beam(
    [end + way * 0.25, floorY + parapetM / 2, rampZ[0] - 0.9],
    [end + way * 0.25, floorY + parapetM / 2, rampZ[1]],
    0.5,
    parapetM,
    stone,
    rubble,
    true,
  );
  b.beam(
    [end + way * 0.25, floorY + parapetM + 0.08, rampZ[0] - 0.9],
    [end + way * 0.25, floorY + parapetM + 0.08, rampZ[1]],
    0.66,
    0.16,
    stoneLight,
    fine,
    true,
  );
  for (const m of [-landingX + 0.6, landingX, 9.5])
    buttress(b, way * m, rampZ[1], footAt(way * m, rampZ[1] + 1), topAt(m) - 0.6);
}

function buttress(b: StoneMeshBuilder, x: number, z: number, foot: number, top: number): void {
  if (top - foot < 2.5) return;
  const points = [-0.6, 0.6].flatMap((side): Point[] => [
    [x + side, foot, z],
    [x + side, foot, z + 1.5],
    [x + side, top - 0.7, z + 0.6],
    [x + side, top, z],
  ]);
  b.hull(
    points,
    [
      [0, 1, 2, 3],
      [4, 5, 6, 7],
      [1, 5, 6, 2],
      [2, 6, 7, 3],
    ],
    stone,
    rubble,
  );
}

/** The gatehouse's foundation, wider towards its foot. */
function foundation(b: StoneMeshBuilder, groundAt: HeightAt): void {
  const foot = Math.min(groundAt(-7, 28), groundAt(7, 28)) - 1.5;
  const block = (half: number, front: number, y: number): Point[] => [
    [-half, y, 19.5],
    [half, y, 19.5],
    [half, y, front],
    [-half, y, front],
  ];
  b.hull(
    [...block(6.9, 28.2, foot), ...block(5.7, 26.7, floorY - 0.02)],
    [
      [0, 1, 5, 4],
      [1, 2, 6, 5],
      [2, 3, 7, 6],
      [3, 0, 4, 7],
      [4, 5, 6, 7],
    ],
    stoneDark,
    rubble,
  );
}
