import { bar, type Cut } from "../kit/building/bars";
import { timber } from "../kit/building/colours";
import { roundWall } from "../kit/building/round";
import { Structure } from "../kit/building/structure";
import { chance } from "../kit/chance";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";

const plank: Cut = [
  [-0.022, 0.068],
  [0.022, 0.068],
  [0.022, -0.068],
  [-0.022, -0.068],
];

/** Planks side by side; each has turned grey in its own way. */
function planks<Material extends string>(
  structure: Structure<Material>,
  material: Material,
  length: number,
  y: number,
  rows: readonly number[],
  shade: number,
): void {
  for (const z of rows) {
    const shift = structure.chance.between(-0.008, 0.008);
    bar(
      structure,
      material,
      plank,
      [
        [shift - length / 2, y - 0.022, z],
        [shift + length / 2, y - 0.022, z],
      ],
      shade + structure.chance.between(-0.1, 0.1),
    );
  }
}

/** Table and benches in one, on crossed legs. */
export function crossedTable(name: string): Part[] {
  const structure = new Structure({ holz_tisch: timber.brown, holz_beine: timber.brown }, chance(name));
  const [length, height, seat] = [1.8, 0.8, 0.45];
  planks(structure, "holz_tisch", length, height, [-0.29, -0.145, 0, 0.145, 0.29], 0.6);
  for (const side of [-1, 1]) planks(structure, "holz_tisch", length, seat, [side * 0.585, side * 0.73], 0.56);
  for (const x of [-0.62, 0.62]) {
    structure.box("holz_beine", [0.05, 0.11, 1.5], [x, seat - 0.155, 0], { shade: 0.42 });
    structure.box("holz_beine", [0.05, 0.09, 0.7], [x, height - 0.135, 0], { shade: 0.36 });
    for (const side of [-1, 1]) leg(structure, x + 0.05 * Math.sign(x), side);
  }
  for (const side of [-1, 1])
    structure.box("holz_beine", [0.62, 0.07, 0.04], [side * 0.32, 0.5, 0], {
      turned: [0, 0, side * -0.62],
      shade: 0.4,
    });
  return structure.parts();

  function leg(target: typeof structure, x: number, side: number): void {
    const at = (y: number, out: number, deep: number): Point => [
      x + out,
      y,
      side * (0.62 - (0.44 * y) / height) + deep,
    ];
    const corners = [
      [-0.025, 0.05],
      [0.025, 0.05],
      [0.025, -0.05],
      [-0.025, -0.05],
    ] as const;
    corners.forEach(([out, deep], i) => {
      const [nextOut, nextDeep] = corners[(i + 1) % 4];
      const side = [
        at(0, out, deep),
        at(0, nextOut, nextDeep),
        at(height - 0.045, nextOut, nextDeep),
        at(height - 0.045, out, deep),
      ];
      target.face("holz_beine", side, target.chance.between(0.4, 0.6));
    });
  }
}

/** A table at a lay-by: planks bolted to feet of concrete that no storm moves. */
export function concreteTable(name: string): Part[] {
  const structure = new Structure(
    {
      holz_tisch: timber.grey,
      beton: [0x56544f, 0x98958d, 0xc4c1b8] as Ramp,
      metall_bolzen: [0x2c2a28, 0x5a5754, 0x8a8783] as Ramp,
    },
    chance(name),
  );
  const { chance: draw } = structure;
  const [length, height, seat] = [1.8, 0.76, 0.44];
  planks(structure, "holz_tisch", length, height, [-0.29, -0.145, 0, 0.145, 0.29], 0.62);
  for (const side of [-1, 1]) planks(structure, "holz_tisch", length, seat, [side * 0.585, side * 0.73], 0.58);
  for (const x of [-0.56, 0.56]) {
    for (const [z, high, wide] of [
      [0, height, 0.52],
      [0.655, seat, 0.24],
      [-0.655, seat, 0.24],
    ]) {
      const top = high - 0.045;
      structure.box("beton", [0.15, 0.12, wide], [x, 0, z], { shade: 0.32, without: "-y+y" });
      structure.box("beton", [0.15, top - 0.12, wide], [x, 0.12, z], {
        shade: 0.52 + draw.between(-0.05, 0.05),
        without: "-y+y",
      });
      for (const bolt of [-1, 1])
        structure.box("metall_bolzen", [0.03, 0.006, 0.03], [x, high, z + bolt * wide * 0.3], {
          shade: 0.3,
          without: "-y",
        });
    }
  }
  return structure.parts();
}

/** Table and benches of halved trunks on stumps. */
export function trunkTable(name: string, isLow: boolean): Part[] {
  const structure = new Structure(
    { holz_tisch: timber.silver, rinde: [0x332a22, 0x6b5a4a, 0x988774] as Ramp },
    chance(name),
  );
  const { chance: draw } = structure;
  const [length, height, seat] = [1.8, 0.75, 0.44];
  const halfTrunk = (radius: number): Cut =>
    isLow
      ? [
          [-radius * 0.6, radius * 0.5],
          [0, radius],
          [0, -radius],
          [-radius * 0.6, -radius * 0.5],
        ]
      : [
          [-radius * 0.66, radius * 0.35],
          [-radius * 0.4, radius * 0.85],
          [-0.002, radius],
          [-0.002, -radius],
          [-radius * 0.4, -radius * 0.85],
          [-radius * 0.66, -radius * 0.35],
        ];
  const along = isLow ? [-1, 1] : [-1, -0.3, 0.4, 1];
  const trunk = (radius: number, y: number, z: number) => {
    const widths = along.map(() => draw.between(0.94, 1.04));
    const places = along.map((share): Point => [(share * length) / 2, y, z]);
    bar(structure, "rinde", halfTrunk(radius), places, 0.42, widths);
    // The sawn face lies on top.
    for (let i = 1; i < places.length; i++) {
      const [left, right, from, to] = [places[i - 1][0], places[i][0], radius * widths[i - 1], radius * widths[i]];
      for (const [front, back] of isLow
        ? [[1, -1]]
        : [
            [1, 0.3],
            [0.3, -0.35],
            [-0.35, -1],
          ]) {
        structure.face(
          "holz_tisch",
          [
            [left, y, z + front * from],
            [right, y, z + front * to],
            [right, y, z + back * to],
            [left, y, z + back * from],
          ],
          draw.between(0.5, 0.76),
        );
      }
    }
  };
  for (const z of [-0.19, 0.19]) trunk(0.185, height, z);
  for (const z of [-0.65, 0.65]) trunk(0.15, seat, z);
  const stump = (x: number, z: number, radius: number, high: number) => {
    roundWall(structure, "rinde", {
      rings: [
        [radius * 1.1, 0],
        [radius, high],
      ],
      sides: isLow ? 4 : 7,
      shade: 0.38,
      spread: 0.1,
      at: [x, 0, z],
    });
  };
  for (const x of [-0.52, 0.55]) {
    stump(x, 0, 0.2, height - 0.1);
    for (const z of [-0.65, 0.65]) stump(x, z, 0.12, seat - 0.08);
  }
  return structure.parts();
}
