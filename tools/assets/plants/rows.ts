import { lerp } from "../../../src/core/easing";
import { goldenAngle } from "../../../src/core/numbers";
import { type Chance, chance } from "../kit/chance";
import { barked } from "../kit/growth/bark";
import { blossoms, type Blossoms } from "../kit/growth/blossoms";
import { foliageOn } from "../kit/growth/foliage";
import type { Clump, Outline } from "../kit/growth/leaves";
import { addVertex, boxOf, emptyMesh, fitted, joined, type Mesh, triangleCount, tube } from "../kit/mesh";
import type { Part } from "../kit/model";
import { noise3 } from "../kit/noise";
import type { Ramp } from "../kit/ramp";
import { type Point, unit } from "../kit/vectors";

const bark: Ramp = [0x35291f, 0x63503c, 0x8a745a];
const post: Ramp = [0x6a5a46, 0x9a876c, 0xc0ae90];
const vineLeaves: Ramp = [0x27431a, 0x4f782c, 0x85a444, 0xbccb6c];
const grapes: Blossoms = {
  material: "frucht",
  colours: [0x2a1838, 0x4a2a60, 0x6c4684],
  count: 40,
  sizeM: [0.07, 0.11],
};

const lengthM = 12;
const heightM = 2.06;

/** Vines on wires, in rows along Z that are 2 m apart. */
export function vines(name: string, { rows }: { rows: number }, isLow: boolean): Part[] {
  const draw = chance(name);
  const most = 2460 / rows;
  const parts = Array.from({ length: rows }, (_, row) => {
    const x = (row - (rows - 1) / 2) * 2;
    return isLow ? [{ material: "leaves", mesh: leafyWall(x), paint: { ramp: vineLeaves } }] : vineRow(draw, x, most);
  });
  const block = parts[0].map((part, i) => ({ ...part, mesh: joined(...parts.map((own) => own[i].mesh)) }));
  // Stretched to the exact length and height, since leaves reach further than their vines: the program scales a block
  // by its height, and lays blocks side by side.
  const from = boxOf(block.map(({ mesh }) => mesh));
  const to = { min: [from.min[0], from.min[1], -lengthM / 2], max: [from.max[0], heightM, lengthM / 2] } as const;
  return block.map((part) => ({ ...part, mesh: fitted(part.mesh, from, to) }));
}

/** A row of vines as it looks from far away. */
function leafyWall(x: number): Mesh {
  const mesh = emptyMesh();
  const steps = 6;
  /** One of the four corners of the cross-section, counted from the left foot over the top to the right foot. */
  const at = (corner: number, step: number): Point => {
    const [side, isTop] = [corner < 2 ? -1 : 1, corner === 1 || corner === 2];
    const z = (step / steps - 0.5) * lengthM;
    const uneven = 0.24 * (noise3(x * 3, isTop ? 1 : 5, step * 1.7) - 0.5);
    return [x + side * (isTop ? 0.2 : 0.3), (isTop ? heightM - 0.14 : 0.5) + uneven, z];
  };
  for (let step = 0; step < steps; step++) {
    // Left side, top and right side.
    for (const [from, to, normal] of [
      [0, 1, [-1, 0.4, 0]],
      [1, 2, [0, 1, 0]],
      [2, 3, [1, 0.4, 0]],
    ] as const) {
      const [a, b, c, d] = [at(from, step), at(to, step), at(to, step + 1), at(from, step + 1)];
      for (const corners of [
        [a, c, b],
        [a, d, c],
      ]) {
        const shade =
          0.3 + 0.2 * normal[1] + 0.4 * (noise3(corners[1][0] * 9, corners[1][1] * 5, corners[0][2] * 3) - 0.4);
        mesh.indices.push(...corners.map((corner) => addVertex(mesh, corner, unit(normal), shade)));
      }
    }
  }
  return mesh;
}

function vineRow(draw: Chance, x: number, most: number): Part[] {
  const isDetailed = most > 1000;
  const count = isDetailed ? 22 : 12;
  const clumps = Array.from({ length: count }, (_, i): Clump => ({
    at: [x + draw.between(-0.04, 0.04), 1.32 + draw.between(-0.06, 0.06), ((i + 0.5) / count - 0.5) * (lengthM - 0.25)],
    radius: [0.27, 0.58 * draw.between(0.88, 1.08), (lengthM / count) * 0.62],
  }));
  const outline: Outline = { middle: [x, 1.1, 0], reach: [0.45, 1, lengthM] };
  const posts = Array.from({ length: 5 }, (_, i) => {
    const z = (i / 4 - 0.5) * (lengthM - 0.1);
    return tube(
      [
        [x, 0, z],
        [x, heightM, z],
      ],
      [0.045, 0.04],
      4,
    );
  });
  const stems = Array.from({ length: isDetailed ? 10 : 6 }, (_, i) => {
    const z = ((i + 0.5) / (isDetailed ? 10 : 6) - 0.5) * lengthM;
    return tube(
      [
        [x, 0, z],
        [x + 0.05, 0.45, z + 0.05],
        [x, 0.95, z],
      ],
      [0.045, 0.03, 0.025],
      3,
    );
  });
  const hanging = clumps.map(({ at: [cx, , z], radius }) => ({
    at: [cx, 0.98, z] as const,
    radius: [radius[0], 0.16, radius[2]] as const,
  }));
  const fruit = isDetailed ? blossoms(draw, hanging, grapes, "full") : [];
  const triangles = Math.floor(most - triangleCount(...posts, ...stems, ...fruit.map(({ mesh }) => mesh)));
  return [
    {
      material: "leaves",
      mesh: foliageOn(draw, clumps, outline, { triangles, cover: 0.7 }),
      paint: { ramp: vineLeaves },
    },
    { material: "rebstamm", mesh: barked(...stems), paint: { ramp: bark } },
    { material: "pfahl", mesh: barked(...posts), paint: { ramp: post } },
    ...fruit,
  ];
}

/** Five young fruit trees along Z, each tied to its post. */
export function orchard(name: string, { leaves, fruit }: { leaves: Ramp; fruit?: Blossoms }): Part[] {
  const draw = chance(name);
  const trees = Array.from({ length: 5 }, (_, i) => {
    const z = (i - 2) * 3.85;
    const [topM, radiusM, lean, first] = [
      draw.between(2.7, 3.16),
      draw.between(0.9, 1.05),
      draw.between(-0.18, 0.18),
      6 * draw(),
    ];
    // Clumps of leaves sit at the ends of the limbs and hardly touch, so that one sees the sky between them.
    const clumps = Array.from({ length: 8 }, (_, limb): Clump => {
      const [up, turn, sizeM] = [limb / 7, first + limb * goldenAngle, draw.between(0.3, 0.41)];
      const out = (radiusM - sizeM) * (1.05 - 0.8 * up ** 2);
      return {
        at: [lean + Math.cos(turn) * out, lerp(1.35, topM - 0.85 * sizeM, up), z + Math.sin(turn) * out],
        radius: [sizeM, 0.85 * sizeM, sizeM],
      };
    });
    const outline: Outline = { middle: [lean, 1.9, z], reach: [radiusM, 1.15, radiusM] };
    const wood: Mesh[] = [
      tube(
        [
          [0, 0, z],
          [0.04, 0.7, z + 0.03],
          [0.5 * lean, 1.5, z],
        ],
        [0.07, 0.055, 0.03],
        5,
      ),
      ...clumps.map(({ at }) => tube([[0.3 * lean, 0.75 + 0.2 * at[1], z], at], [0.032, 0.014], 3)),
    ];
    const fruits = fruit ? blossoms(draw, clumps, fruit, "full") : [];
    const triangles = 470 - triangleCount(...wood, ...fruits.map(({ mesh }) => mesh));
    return {
      wood,
      fruits,
      leaves: foliageOn(draw, clumps, outline, { triangles, body: 0.4, cover: 0.45 }),
      post: tube(
        [
          [0.22, 0, z],
          [0.22, 1.5, z],
        ],
        [0.04, 0.035],
        4,
      ),
    };
  });
  return [
    { material: "leaves", mesh: joined(...trees.map((tree) => tree.leaves)), paint: { ramp: leaves } },
    { material: "rinde", mesh: barked(...trees.flatMap(({ wood }) => wood)), paint: { ramp: bark } },
    { material: "pfahl", mesh: barked(...trees.map((tree) => tree.post)), paint: { ramp: post } },
    ...(fruit ? [{ ...trees[0].fruits[0], mesh: joined(...trees.map(({ fruits }) => fruits[0].mesh)) }] : []),
  ];
}
