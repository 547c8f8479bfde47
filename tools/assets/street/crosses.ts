import { metal, roofs, snow, stone, timber, walls } from "../kit/building/colours";
import { roundWall } from "../kit/building/round";
import { Structure } from "../kit/building/structure";
import { pole, turned } from "../kit/building/turned";
import { chance } from "../kit/chance";
import { placed } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";
import { flowers, geraniums } from "./flowers";

/** A cross of beams on a summit, held by iron and stones, with a box for the book in which one signs. */
export function summitCross(name: string): Part[] {
  const structure = new Structure(
    { holz_balken: timber.silver, metall_band: metal.rust, steinhaufen: stone.grey, blech_buch: metal.zinc },
    chance(name),
  );
  const { chance: draw } = structure;
  const [height, arm] = [3.5, 2.5];
  structure.box("holz_balken", [0.2, height - 0.05, 0.17], [0, 0, 0], { shade: 0.48, without: "-y+y" });
  structure.box("holz_balken", [0.2, 0.05, 0.17], [0, height - 0.05, 0], { shade: 0.7, without: "-y" });
  for (const side of [-1, 1]) {
    structure.box("holz_balken", [0.84, 0.19, 0.17], [side * 0.53, arm, 0], {
      shade: 0.52,
      without: side > 0 ? "-x" : "+x",
    });
    structure.box("metall_band", [0.035, 0.2, 0.18], [side * 0.8, arm - 0.005, 0], { shade: 0.4 });
    // Struts hold it in storms.
    structure.within(placed({ at: [side * 0.1, arm - 0.42, 0], turned: [0, 0, side * -0.78] }), () => {
      structure.box("holz_balken", [0.1, 0.56, 0.1], [0, 0, 0], { shade: 0.4, without: "-y+y" });
    });
  }
  structure.box("metall_band", [0.25, 0.25, 0.012], [0, arm - 0.03, 0.092], { shade: 0.35, without: "-z" });
  for (const x of [-0.08, 0.08])
    for (const y of [0.02, 0.17])
      structure.box("blech_buch", [0.025, 0.025, 0.012], [x, arm - 0.02 + y, 0.102], { shade: 0.6, without: "-z" });
  structure.box("blech_buch", [0.17, 0.24, 0.1], [0, 1.12, 0.135], { shade: 0.5, without: "-z" });
  structure.box("blech_buch", [0.2, 0.025, 0.13], [0, 1.36, 0.14], { shade: 0.66 });
  for (const y of [0.5, 0.75]) structure.box("metall_band", [0.215, 0.04, 0.185], [0, y, 0], { shade: 0.35 });
  /** Where each stone lies, its radius and its height. */
  const stones = [
    [-0.34, 0.07, 0.17, 0.26],
    [0.33, 0.06, 0.18, 0.24],
    [-0.16, 0.13, 0.13, 0.42],
    [0.14, 0.13, 0.13, 0.36],
    [0.15, -0.12, 0.13, 0.44],
    [-0.16, -0.12, 0.13, 0.34],
    [0.02, 0.16, 0.11, 0.2],
    [-0.5, -0.03, 0.12, 0.13],
    [0.52, -0.04, 0.11, 0.15],
  ];
  for (const [x, z, size, high] of stones) {
    const rings = [
      [size * 0.92, 0],
      [size, high * 0.55],
      [size * 0.6, high * 0.95],
      [0.001, high],
    ] as const;
    structure.within(placed({ at: [x, 0, z], turned: [0, draw.between(0, 1), 0], scaled: [1.1, 1, 0.8] }), () =>
      roundWall(structure, "steinhaufen", {
        rings,
        sides: 5,
        shade: (row) => draw.between(0.38, 0.5) + 0.09 * row,
        spread: 0.09,
      }),
    );
  }
  return structure.parts();
}

/** A carved figure below a small roof of boards, as farmers put up where two paths meet. */
export function waysideCross(name: string, isLow: boolean): Part[] {
  const structure = new Structure(
    {
      holz_balken: timber.brown,
      dach_schindel: timber.grey,
      holz_figur: [0x6e4a2e, 0xc29a72, 0xe8cba6] as Ramp,
      tuch: [0x8f8774, 0xe0d8c4, 0xf8f2e4] as Ramp,
      blumen: geraniums,
      steinsockel: stone.grey,
    },
    chance(name),
  );
  const { chance: draw } = structure;
  const [height, arm] = [3.19, 2.3];
  structure.box("steinsockel", [0.46, 0.34, 0.42], [0, 0, -0.03], { shade: 0.42, without: "-y" });
  if (!isLow) structure.box("steinsockel", [0.52, 0.07, 0.48], [0, 0.34, -0.03], { shade: 0.55 });
  structure.box("holz_balken", [0.14, height - 0.36, 0.11], [0, 0.3, -0.06], { shade: 0.45, without: "-y+y" });
  structure.box("holz_balken", [1.06, 0.13, 0.1], [0, arm, -0.055], { shade: 0.5 });
  // The roof: two boards that meet above the cross.
  for (const side of [1, -1]) {
    const rows = isLow ? 1 : 3;
    const at = (share: number, z: number, lift: number): Point => [
      side * 0.64 * share,
      height - 0.56 * share + lift,
      z,
    ];
    for (let row = 0; row < rows; row++) {
      const [inner, outer] = [row / rows, (row + 1) / rows];
      const corners = [
        at(outer, 0.26, 0),
        at(outer, -0.2, 0),
        at(inner, -0.2, row ? -0.018 : 0),
        at(inner, 0.26, row ? -0.018 : 0),
      ];
      structure.face("dach_schindel", side > 0 ? corners : corners.reverse(), draw.between(0.45, 0.7));
      if (row === rows - 1) continue;
      const step = [at(outer, 0.26, -0.02), at(outer, -0.2, -0.02), at(outer, -0.2, 0), at(outer, 0.26, 0)];
      structure.face("dach_schindel", side > 0 ? step : step.reverse(), 0.12);
    }
    const under = [at(0, 0.26, -0.04), at(1, 0.26, -0.04), at(1, -0.2, -0.04), at(0, -0.2, -0.04)];
    structure.face("holz_balken", side > 0 ? under.reverse() : under, 0.2);
    for (const z of [0.262, -0.202]) {
      const edge = [at(0, z, -0.075), at(1, z, -0.065), at(1, z, 0.005), at(0, z, 0.005)];
      structure.face("holz_balken", side * z > 0 ? edge : edge.reverse(), 0.58);
    }
    const end = [at(1, 0.26, -0.065), at(1, -0.2, -0.065), at(1, -0.2, 0), at(1, 0.26, 0)];
    structure.face("holz_balken", side > 0 ? end : end.reverse(), 0.5);
  }
  if (!isLow) structure.box("holz_balken", [0.9, 1.25, 0.02], [0, 1.34, -0.115], { shade: 0.25, without: "-y+y" });
  figure(structure, "holz_figur", "tuch", arm, isLow);
  flowers(structure, "blumen", [0, isLow ? 0.33 : 0.4, 0.09], 0.36, isLow ? 1 : 4);
  return structure.parts();
}

function figure<Material extends string>(
  structure: Structure<Material>,
  wood: Material,
  linen: Material,
  arm: number,
  isLow: boolean,
): void {
  const z = 0.05;
  const sides = isLow ? 3 : 4;
  const limb = (from: Point, to: Point, radius: number, end: number, shade = 0.5) =>
    pole(structure, wood, from, to, radius, end, sides, shade);
  for (const side of [-1, 1]) {
    limb([side * 0.075, arm - 0.08, z], [side * 0.27, arm + 0.01, z - 0.01], 0.03, 0.022);
    limb([side * 0.27, arm + 0.01, z - 0.01], [side * 0.43, arm + 0.075, z - 0.035], 0.022, 0.018);
    limb([side * 0.045, arm - 0.44, z], [side * 0.035 + 0.04, arm - 0.66, z + 0.07], 0.045, 0.033);
    limb([side * 0.035 + 0.04, arm - 0.66, z + 0.07], [side * 0.012, arm - 0.92, z], 0.033, 0.022);
  }
  structure.within(placed({ scaled: [1, 1, 0.62], at: [0, 0, z * 0.4] }), () => {
    turned(
      structure,
      wood,
      [
        [0.001, -0.42],
        [0.075, -0.4],
        [0.062, -0.28],
        [0.09, -0.12],
        [0.08, -0.05],
        [0.001, -0.035],
      ],
      [0, arm, z],
      isLow ? 5 : 8,
      0.45,
    );
    turned(
      structure,
      linen,
      [
        [0.075, -0.52],
        [0.09, -0.46],
        [0.08, -0.36],
        [0.06, -0.35],
      ],
      [0, arm, z],
      isLow ? 4 : 7,
      0.5,
      [0, 0, 0.12],
    );
  });
  // The figure's head, sunk to one side.
  turned(
    structure,
    wood,
    [
      [0.001, -0.02],
      [0.045, 0.02],
      [0.055, 0.07],
      [0.04, 0.115],
      [0.001, 0.13],
    ],
    [-0.025, arm - 0.03, z + 0.035],
    isLow ? 4 : 7,
    0.45,
    [0.3, 0, 0.3],
  );
}

/** A whitewashed pillar with a picture in its niche, a roof of tiles and an iron cross. */
export function shrine(name: string, isLow: boolean): Part[] {
  const structure = new Structure(
    {
      putz: walls.chalk,
      ziegel: roofs.red,
      steinsockel: stone.sand,
      bild: [0x1c2540, 0x3c568c, 0xb8862c, 0xe8c878] as Ramp,
      metall_kreuz: metal.iron,
      gold: [0x6a4b14, 0xc79a3a, 0xf2d486] as Ramp,
    },
    chance(name),
  );
  const { chance: draw } = structure;
  const height = 2.55;
  structure.box("steinsockel", [0.84, 0.16, 0.74], [0, 0, 0], { shade: 0.4, without: "-y" });
  structure.box("steinsockel", [0.7, 0.14, 0.6], [0, 0.16, 0], { shade: 0.52, without: "-y" });
  structure.box("putz", [0.52, 0.14, 0.44], [0, 0.3, 0], { shade: 0.3, without: "-y+y" });
  structure.box("putz", [0.52, 0.56, 0.44], [0, 0.44, 0], { shade: 0.5, without: "-y+y" });
  structure.box("steinsockel", [0.64, 0.08, 0.56], [0, 1, 0], { shade: 0.58 });
  // The head of the pillar, open in front.
  const [half, deep, foot, eaves] = [0.3, 0.26, 1.08, 1.86];
  structure.box("putz", [2 * half, eaves - foot, 2 * deep], [0, foot, 0], { shade: 0.52, without: "-y+y+z" });
  const steps = isLow ? 3 : 6;
  const [inner, spring] = [0.19, eaves - 0.3];
  const arch = Array.from({ length: steps + 1 }, (_, i): readonly [number, number] => [
    Math.cos((Math.PI * i) / steps) * inner,
    spring + Math.sin((Math.PI * i) / steps) * inner,
  ]);
  for (const [left, right] of [
    [inner, half],
    [-half, -inner],
  ]) {
    structure.face(
      "putz",
      [
        [left, foot, deep],
        [right, foot, deep],
        [right, spring, deep],
        [left, spring, deep],
      ],
      0.52,
    );
  }
  const back = deep - 0.16;
  const opening = [[inner, foot], ...arch, [-inner, foot]] as const;
  for (let i = 1; i < opening.length; i++) {
    const [[fromX, fromY], [toX, toY]] = [opening[i - 1], opening[i]];
    structure.face(
      "putz",
      [
        [fromX, fromY, deep],
        [toX, toY, deep],
        [toX, toY, back],
        [fromX, fromY, back],
      ],
      0.28,
    );
    if (i === 1 || i === opening.length - 1) continue;
    const up = (x: number): Point => [(x * half) / inner, eaves, deep];
    structure.face("putz", [[toX, toY, deep], [fromX, fromY, deep], up(fromX), up(toX)], 0.5);
  }
  for (const side of [1, -1]) {
    const corner: Point[] = [
      [side * inner, spring, deep],
      [side * half, spring, deep],
      [side * half, eaves, deep],
    ];
    structure.face("putz", side > 0 ? corner : corner.reverse(), 0.5);
  }
  structure.face(
    "putz",
    [
      [-inner, foot, deep],
      [inner, foot, deep],
      [inner, foot, back],
      [-inner, foot, back],
    ],
    0.7,
  );
  structure.face(
    "bild",
    opening.map(([x, y]): Point => [x, y, back]),
    0.18,
  );
  // A figure in a blue coat, with a halo.
  const corners = isLow ? 5 : 8;
  const disc = (x: number, y: number, radius: number, out: number, material: "bild" | "gold", shade: number) => {
    structure.face(
      material,
      Array.from({ length: corners }, (_, i): Point => {
        const turn = (i / corners) * 2 * Math.PI;
        return [x + Math.cos(turn) * radius, y + Math.sin(turn) * radius, back + out];
      }),
      shade,
    );
  };
  disc(0, foot + 0.45, 0.1, 0.004, "gold", 0.6);
  structure.face(
    "bild",
    [
      [-0.13, foot + 0.03, back + 0.008],
      [0.13, foot + 0.03, back + 0.008],
      [0.07, foot + 0.38, back + 0.008],
      [-0.07, foot + 0.38, back + 0.008],
    ],
    0.42,
  );
  structure.face(
    "gold",
    [
      [-0.035, foot + 0.05, back + 0.012],
      [0.045, foot + 0.05, back + 0.012],
      [0.02, foot + 0.34, back + 0.012],
      [-0.02, foot + 0.34, back + 0.012],
    ],
    0.3,
  );
  disc(0, foot + 0.44, 0.05, 0.012, "gold", 0.95);
  if (!isLow)
    for (const x of [-0.12, 0.11])
      turned(
        structure,
        "gold",
        [
          [0.025, 0],
          [0.028, 0.07],
          [0.001, 0.075],
        ],
        [x, foot, deep - 0.07],
        5,
        0.3,
      );
  // The roof: four sides of tiles.
  const [out, top] = [[0.44, 0.39], 2.24];
  const rows = isLow ? 1 : 3;
  for (let side = 0; side < 4; side++) {
    const [along, across] = side % 2 ? [out[1], out[0]] : out;
    structure.within(placed({ turned: [0, (side * Math.PI) / 2, 0] }), () => {
      const at = (share: number, way: number, lift: number): Point => [
        way * along * share,
        top - (top - eaves + 0.03) * share + lift,
        across * share,
      ];
      for (let row = 0; row < rows; row++) {
        const [high, low] = [row / rows, (row + 1) / rows];
        if (row < rows - 1)
          structure.face(
            "ziegel",
            [at(low, -1, -0.01), at(low, 1, -0.01), at(low, 1, 0.016), at(low, -1, 0.016)],
            0.12,
          );
        const parts = isLow || row === 0 ? 1 : 2 * row;
        for (let i = 0; i < parts; i++) {
          const [from, to] = [i, i + 1].map((edge) => (2 * edge) / parts - 1);
          const upper = row === 0 ? [at(0, 0, 0)] : [at(high, to, 0), at(high, from, 0)];
          structure.face("ziegel", [at(low, from, 0.016), at(low, to, 0.016), ...upper], draw.between(0.36, 0.66));
        }
      }
      structure.face("steinsockel", [at(1, -1, -0.03), at(1, 1, -0.03), at(1, 1, 0.016), at(1, -1, 0.016)], 0.35);
    });
  }
  structure.face(
    "putz",
    [
      [-out[0], eaves - 0.04, out[1]],
      [-out[0], eaves - 0.04, -out[1]],
      [out[0], eaves - 0.04, -out[1]],
      [out[0], eaves - 0.04, out[1]],
    ],
    0.2,
  );
  structure.box("metall_kreuz", [0.025, height - top + 0.04, 0.025], [0, top - 0.04, 0], { shade: 0.5, without: "-y" });
  structure.box("metall_kreuz", [0.16, 0.025, 0.024], [0, height - 0.12, 0], { shade: 0.5 });
  return structure.parts();
}

/** A pole that shows snow ploughs where the road lies. */
export function snowPole(name: string, isLow: boolean): Part[] {
  const structure = new Structure(
    {
      holz_stange: timber.brown,
      lack_rot: [0x7a2010, 0xd84a20, 0xf28a5c] as Ramp,
      lack_reflektor: [0x9a9a94, 0xe8e8e2, 0xffffff] as Ramp,
      schnee: snow,
    },
    chance(name),
  );
  const [height, sides] = [2.2, isLow ? 4 : 7];
  const lean = (y: number): Point => [(0.03 * y) / height - 0.015, y, (0.01 * y) / height];
  const bands = [
    [0, 0.95, "holz_stange"],
    [0.95, 1.25, "lack_rot"],
    [1.25, 1.45, "holz_stange"],
    [1.45, 1.75, "lack_rot"],
    [1.75, 1.87, "lack_reflektor"],
    [1.87, height - 0.03, "lack_rot"],
  ] as const;
  for (const [from, to, material] of bands)
    pole(structure, material, lean(from), lean(to), 0.031 - 0.004 * from, 0.031 - 0.004 * to, sides, 0.5);
  turned(
    structure,
    "schnee",
    [
      [0.032, 0],
      [0.034, 0.018],
      [0.001, 0.045],
    ],
    [lean(height)[0], height - 0.045, lean(height)[2]],
    isLow ? 4 : 6,
    0.7,
  );
  turned(
    structure,
    "schnee",
    [
      [0.062, 0],
      [0.048, 0.05],
      [0.03, 0.07],
    ],
    [-0.01, 0, 0],
    isLow ? 4 : 8,
    0.6,
  );
  return structure.parts();
}
