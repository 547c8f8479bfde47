import { timber, walls } from "../kit/building/colours";
import { roundWall } from "../kit/building/round";
import { Structure } from "../kit/building/structure";
import { pole } from "../kit/building/turned";
import { chance } from "../kit/chance";
import { placed } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";

/** Whatever grows around the village, in crates that lean towards buyers, below a striped awning. */
export function marketStall(name: string): Part[] {
  const structure = new Structure(
    {
      holz_tisch: timber.brown,
      holz_kiste: [0x6a5436, 0xb39566, 0xdcc298] as Ramp,
      stoff_rot: [0x5a1712, 0xb13a2c, 0xd8705f] as Ramp,
      stoff_hell: walls.chalk,
      frucht_rot: [0x5e120e, 0xb82c1e, 0xe2664a, 0xf0b050] as Ramp,
      frucht_gruen: [0x23401a, 0x4f7f2e, 0x8cb44c, 0xd2d87c] as Ramp,
      frucht_gelb: [0x8a4a0c, 0xdb8a1c, 0xf4c044, 0xf8e08a] as Ramp,
    },
    chance(name),
  );
  const { chance: draw } = structure;
  const [half, height, front, back] = [1.42, 2.6, 0.72, -0.85];
  for (const x of [-half, half]) {
    structure.box("holz_tisch", [0.07, 2.12, 0.07], [x, 0, front], { shade: 0.45, without: "-y+y" });
    structure.box("holz_tisch", [0.07, height - 0.24, 0.07], [x, 0, back], { shade: 0.42, without: "-y+y" });
  }
  awning(structure, ["stoff_rot", "stoff_hell"], [1.5, height], [1.18, 2.02], -0.95);
  // The table: two steps of crates, and cloth down to the ground.
  const [table, deep] = [0.78, 0.62];
  structure.box("holz_tisch", [2 * half, 0.05, 1.25], [0, table - 0.05, -0.02], { shade: 0.5 });
  const folds = 12;
  for (let i = 0; i < folds; i++) {
    const [from, to] = [i, i + 1].map((edge) => -half + (2 * half * edge) / folds);
    const z = (edge: number) => deep + (edge % 2 ? 0.035 : 0);
    structure.face(
      "stoff_hell",
      [
        [from, 0.08, z(i) + 0.02],
        [to, 0.08, z(i + 1) + 0.02],
        [to, table, z(i + 1) - 0.02],
        [from, table, z(i) - 0.02],
      ],
      i % 2 ? 0.42 : 0.6,
    );
  }
  for (const side of [-1, 1]) {
    const x = side * (half + 0.005);
    const cloth: Point[] = [
      [x, 0.1, deep],
      [x, 0.1, -0.62],
      [x, table, -0.62],
      [x, table, deep],
    ];
    structure.face("stoff_hell", side > 0 ? cloth : cloth.reverse(), 0.45);
  }
  const goods = ["frucht_rot", "frucht_gruen", "frucht_gelb", "frucht_rot", "frucht_gruen"] as const;
  for (const [row, z] of [0.4, -0.08].entries()) {
    for (let i = 0; i < goods.length; i++) {
      const x = (i - 2) * 0.55 + draw.between(-0.01, 0.01);
      structure.within(
        placed({ at: [x, table + 0.06 + 0.17 * row, z], turned: [0.34, draw.between(-0.04, 0.04), 0] }),
        () => crate(goods[(i + 2 * row) % goods.length], row === 1),
      );
    }
  }
  // A bar below the awning, and sacks behind the table.
  pole(structure, "holz_tisch", [-half, 2.06, front], [half, 2.06, front], 0.025, 0.025, 4, 0.45);
  for (const [x, z, size] of [
    [-1.1, -0.95, 0.19],
    [1.05, -0.98, 0.21],
  ]) {
    const sack = [
      [size * 0.9, 0],
      [size, 0.25],
      [size * 0.85, 0.5],
      [size * 0.5, 0.56],
      [0.001, 0.5],
    ] as const;
    roundWall(structure, "holz_kiste", {
      rings: sack,
      sides: 6,
      shade: (row) => 0.35 + 0.09 * row,
      spread: 0.1,
      at: [x, 0, z],
    });
  }
  return structure.parts();

  function crate(fruit: (typeof goods)[number], isLarge: boolean): void {
    const [wide, high, long] = [0.5, 0.13, 0.42];
    for (const side of [-1, 1]) {
      structure.box("holz_kiste", [wide, high, 0.016], [0, 0, (side * long) / 2], {
        shade: draw.between(0.42, 0.66),
        without: "-y-x+x",
      });
      structure.box("holz_kiste", [0.016, high, long], [(side * wide) / 2, 0, 0], {
        shade: draw.between(0.4, 0.6),
        without: "-y-z+z",
      });
    }
    structure.face(
      fruit,
      [
        [-wide / 2, high * 0.5, long / 2],
        [wide / 2, high * 0.5, long / 2],
        [wide / 2, high * 0.5, -long / 2],
        [-wide / 2, high * 0.5, -long / 2],
      ],
      0.08,
    );
    const [columns, rows] = isLarge ? [2, 2] : [3, 2];
    const radius = isLarge ? 0.115 : 0.09;
    for (let column = 0; column < columns; column++) {
      for (let row = 0; row < rows; row++) {
        const at: Point = [
          ((column + 0.5 - columns / 2) * (wide - 0.02)) / columns,
          high * 0.5,
          ((row + 0.5 - rows / 2) * long) / rows,
        ];
        const tone = draw.between(0.35, 0.75);
        const rings = [
          [radius, 0],
          [radius * 0.75, radius * 0.85],
          [0.001, radius * 1.1],
        ] as const;
        roundWall(structure, fruit, {
          rings,
          sides: 4,
          shade: (level) => tone - 0.12 + 0.16 * level,
          spread: 0.06,
          at,
        });
      }
    }
  }
}

/** Stripes of cloth over a frame, with a scalloped edge in front. Places are metres out and up. */
function awning<Material extends string>(
  structure: Structure<Material>,
  cloths: readonly [Material, Material],
  [half, top]: readonly [number, number],
  [frontOut, frontUp]: readonly [number, number],
  backOut: number,
): void {
  const stripes = 9;
  for (let i = 0; i < stripes; i++) {
    const cloth = cloths[i % 2];
    const [from, to] = [i, i + 1].map((edge) => -half + (2 * half * edge) / stripes);
    const line = [
      [frontOut, frontUp],
      [0.35, frontUp + (top - frontUp) * 0.42],
      [-0.35, top],
      [backOut, top - 0.2],
    ] as const;
    for (let part = 1; part < line.length; part++) {
      const [[nearOut, nearUp], [farOut, farUp]] = [line[part - 1], line[part]];
      const corners: Point[] = [
        [from, nearUp, nearOut],
        [to, nearUp, nearOut],
        [to, farUp, farOut],
        [from, farUp, farOut],
      ];
      structure.face(cloth, corners, 0.5 + 0.07 * part);
      structure.face(cloth, corners.map(([x, y, z]): Point => [x, y - 0.02, z]).reverse(), 0.25);
    }
    const [edgeOut, tipUp] = [frontOut + 0.01, frontUp - 0.14];
    const flap: Point[] = [
      [from, tipUp, edgeOut],
      [(from + to) / 2, frontUp - 0.2, edgeOut],
      [to, tipUp, edgeOut],
      [to, frontUp, frontOut],
      [from, frontUp, frontOut],
    ];
    structure.face(cloth, flap, 0.55);
    structure.face(cloth, flap.map(([x, y, z]): Point => [x, y, z - 0.02]).reverse(), 0.3);
  }
}
