import { metal, stone, timber } from "../kit/building/colours";
import { masonry, onRound, roundWall } from "../kit/building/round";
import { Structure } from "../kit/building/structure";
import { turned } from "../kit/building/turned";
import { chance } from "../kit/chance";
import { placed, shaded, tube } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";
import { flowers, geraniums } from "./flowers";

export const water: Ramp = [0x1c3038, 0x47707c, 0x9cc0c8, 0xeaf5f6];

/**
 * Water that falls from a spout, `out` metres ahead in the direction `turn`: clear where it begins, white where it
 * breaks.
 */
export function jet<Material extends string>(
  structure: Structure<Material>,
  material: Material,
  [x, y, z]: Point,
  out: number,
  turn: number,
  fallM: number,
  radius = 0.016,
): void {
  const places = [0, 0.35, 0.7, 1].map((share): Point => [
    x + Math.sin(turn) * out * share,
    y - fallM * share ** 2,
    z + Math.cos(turn) * out * share,
  ]);
  structure.add(
    material,
    shaded(
      tube(places, [radius * 0.8, radius, radius * 1.2, radius * 1.7], 4),
      ([, up]) => 0.75 + (0.2 * (y - up)) / fallM,
    ),
  );
}

/** A surface of water with rings, where water falls in. */
export function surface<Material extends string>(
  structure: Structure<Material>,
  material: Material,
  radius: number,
  y: number,
  sides: number,
): void {
  const rings = [
    [radius, y],
    [radius * 0.62, y + 0.004],
    [radius * 0.45, y],
    [0.001, y + 0.003],
  ] as const;
  roundWall(structure, material, { rings, sides, shade: (row) => [0.3, 0.46, 0.36][row], spread: 0.07 });
}

/** An old village fountain: a basin with eight sides, a pillar with four spouts, and boxes of flowers. */
export function villageFountain(name: string): Part[] {
  const structure = new Structure(
    {
      steinbecken: stone.sand,
      steinstufe: stone.grey,
      wasser_glas: water,
      metall_rohr: metal.iron,
      blumen: geraniums,
      gold: [0x6a4b14, 0xc79a3a, 0xf2d486] as Ramp,
    },
    chance(name),
  );
  const [sides, radius, rim, height] = [8, 1.62, 0.78, 2];
  structure.within(placed({ turned: [0, Math.PI / 8, 0] }), () => {
    roundWall(structure, "steinstufe", {
      rings: [
        [1.94, 0],
        [1.94, 0.13],
        [radius, 0.13],
      ],
      sides,
      shade: (row) => 0.36 + 0.2 * row,
    });
    const out = (y: number) => (y < 0.24 ? radius : radius - 0.07);
    for (let side = 0; side < sides; side++) {
      // Each side has two courses of stones.
      const at = (share: number, y: number): Point => {
        const [from, to] = [side, side + 1].map((corner) => (corner / sides) * 2 * Math.PI);
        return [
          (Math.sin(from) * (1 - share) + Math.sin(to) * share) * out(y),
          y,
          (Math.cos(from) * (1 - share) + Math.cos(to) * share) * out(y),
        ];
      };
      masonry(structure, "steinbecken", {
        at: (share, y) => at(share, Math.max(0.25, y)),
        from: 0.25,
        to: rim - 0.1,
        rows: 2,
        blocks: 2,
        shadeAt: (y) => 0.4 + 0.15 * y,
      });
    }
    roundWall(structure, "steinbecken", {
      rings: [
        [radius, 0.13],
        [radius, 0.22],
        [radius - 0.07, 0.25],
      ],
      sides,
      shade: (row) => 0.4 + 0.2 * row,
    });
    // A rim that hands have polished.
    roundWall(structure, "steinbecken", {
      rings: [
        [radius - 0.07, rim - 0.1],
        [radius + 0.02, rim - 0.08],
        [radius + 0.02, rim],
        [radius - 0.24, rim],
        [radius - 0.24, rim - 0.3],
      ],
      sides,
      shade: (row) => [0.2, 0.55, 0.74, 0.3][row],
      spread: 0.06,
    });
    surface(structure, "wasser_glas", radius - 0.23, rim - 0.13, sides);
    roundWall(structure, "steinbecken", {
      rings: [
        [0.32, rim - 0.15],
        [0.32, rim + 0.06],
        [0.24, rim + 0.12],
        [0.19, rim + 0.16],
        [0.17, 1.42],
        [0.26, 1.48],
        [0.26, 1.56],
        [0.17, 1.61],
        [0.1, 1.66],
      ],
      sides,
      shade: (row) => [0.4, 0.6, 0.62, 0.5, 0.3, 0.6, 0.7, 0.6][row],
    });
    turned(
      structure,
      "gold",
      [
        [0.09, 0],
        [0.14, 0.08],
        [0.15, 0.17],
        [0.1, 0.27],
        [0.03, 0.31],
        [0.001, 0.35],
      ],
      [0, height - 0.35, 0],
      9,
      0.5,
    );
  });
  for (let i = 0; i < 4; i++) {
    const turn = (i * Math.PI) / 2;
    const at = (out: number, y: number): Point => [Math.sin(turn) * out, y, Math.cos(turn) * out];
    structure.add(
      "metall_rohr",
      shaded(
        tube([at(0.16, 1.24), at(0.36, 1.28), at(0.47, 1.23)], [0.024, 0.022, 0.022], 5),
        (_, [, up]) => 0.5 + 0.2 * up,
      ),
    );
    jet(structure, "wasser_glas", at(0.47, 1.21), 0.24, turn, 1.21 - rim + 0.13);
    structure.within(onRound(turn, 0.17, 1.18), () =>
      structure.box("metall_rohr", [0.13, 0.13, 0.012], [0, 0, 0], { shade: 0.4, without: "-z" }),
    );
  }
  // Boxes of geraniums on three sides of the rim.
  for (const turn of [Math.PI / 4, (-3 * Math.PI) / 4, (3 * Math.PI) / 4]) {
    structure.within(onRound(turn, radius - 0.2, rim), () => {
      structure.box("steinstufe", [0.7, 0.14, 0.17], [0, 0, 0], { shade: 0.4, without: "-y" });
      flowers(structure, "blumen", [0, 0.12, 0.01], 0.7, 7);
    });
  }
  return structure.parts();
}

/** Two bowls above a round pool, as towns by the water like them. */
export function bowlFountain(name: string): Part[] {
  const structure = new Structure(
    { steinbecken: [0x57564f, 0xa9a79c, 0xd6d4c9] as Ramp, wasser_glas: water, metall_duese: metal.green },
    chance(name),
  );
  const [sides, radius, rim, height] = [20, 1.9, 0.5, 2.2];
  roundWall(structure, "steinbecken", {
    rings: [
      [radius, 0],
      [radius, 0.09],
      [radius - 0.1, 0.13],
      [radius - 0.12, rim - 0.09],
    ],
    sides,
    shade: (row) => [0.34, 0.6, 0.46][row],
    spread: 0.07,
  });
  roundWall(structure, "steinbecken", {
    rings: [
      [radius - 0.12, rim - 0.09],
      [radius - 0.02, rim - 0.06],
      [radius - 0.02, rim],
      [radius - 0.3, rim],
      [radius - 0.3, rim - 0.2],
    ],
    sides,
    shade: (row) => [0.2, 0.56, 0.72, 0.32][row],
    spread: 0.06,
  });
  surface(structure, "wasser_glas", radius - 0.29, rim - 0.08, sides);
  const bowl = (out: number, foot: number, top: number, round: number) => {
    roundWall(structure, "steinbecken", {
      rings: [
        [0.14, foot],
        [out * 0.55, foot + (top - foot) * 0.35],
        [out * 0.95, top - 0.05],
        [out, top],
        [out - 0.06, top],
      ],
      sides: round,
      shade: (row) => [0.24, 0.38, 0.6, 0.75][row],
      spread: 0.04,
    });
    roundWall(structure, "wasser_glas", {
      rings: [
        [out - 0.06, top - 0.012],
        [0.001, top + 0.012],
      ],
      sides: round,
      shade: 0.5,
      spread: 0.1,
    });
  };
  turned(
    structure,
    "steinbecken",
    [
      [0.42, 0],
      [0.4, 0.1],
      [0.24, 0.16],
      [0.16, 0.32],
      [0.2, 0.5],
      [0.15, 0.72],
    ],
    [0, rim - 0.1, 0],
    10,
    0.42,
  );
  bowl(0.92, 1.06, 1.3, 16);
  turned(
    structure,
    "steinbecken",
    [
      [0.2, 0],
      [0.12, 0.08],
      [0.09, 0.25],
      [0.12, 0.4],
    ],
    [0, 1.3, 0],
    8,
    0.45,
  );
  bowl(0.46, 1.66, 1.8, 12);
  turned(
    structure,
    "metall_duese",
    [
      [0.05, 0],
      [0.03, 0.1],
      [0.001, 0.11],
    ],
    [0, 1.8, 0],
    6,
    0.5,
  );
  turned(
    structure,
    "wasser_glas",
    [
      [0.022, 0],
      [0.035, 0.2],
      [0.05, 0.27],
      [0.001, height - 1.88],
    ],
    [0, 1.88, 0],
    6,
    0.75,
  );
  // Curtains of drops, thicker where the rim lies a little lower.
  for (let i = 0; i < 10; i++) {
    const turn = ((i + structure.chance.between(-0.25, 0.25)) / 10) * 2 * Math.PI;
    jet(
      structure,
      "wasser_glas",
      [Math.sin(turn) * 0.91, 1.295, Math.cos(turn) * 0.91],
      0.16,
      turn,
      1.295 - rim + 0.08,
      structure.chance.between(0.008, 0.018),
    );
    if (i % 2)
      jet(structure, "wasser_glas", [Math.sin(turn) * 0.45, 1.795, Math.cos(turn) * 0.45], 0.12, turn, 0.49, 0.01);
  }
  return structure.parts();
}

/** A hollowed trunk, always full: cattle drink here, and riders fill their bottles. */
export function trunkTrough(name: string): Part[] {
  const structure = new Structure(
    {
      holz_trog: timber.grey,
      holz_stock: timber.silver,
      wasser_glas: water,
      metall_rohr: metal.iron,
      steinplatte: stone.grey,
    },
    chance(name),
  );
  const { chance: draw } = structure;
  const [half, height, foot, rim] = [1.36, 1.3, 0.12, 0.62];
  const ends = [-half, -0.9, -0.2, 0.5, 1.0, half];
  const wide = ends.map(() => draw.between(0.95, 1.04));
  // Cross-section from the edge of the water, over the rim and around the trunk's belly: heights, and distances from
  // the middle.
  const cut = [
    [rim - 0.14, 0.24],
    [rim, 0.25],
    [rim - 0.01, 0.35],
    [0.42, 0.41],
    [0.24, 0.36],
    [foot, 0.2],
  ] as const;
  for (const side of [1, -1]) {
    for (let part = 1; part < ends.length; part++) {
      const at = (end: number, i: number): Point => [ends[end], cut[i][0], side * cut[i][1] * wide[end]];
      for (let i = 1; i < cut.length; i++) {
        const corners = [at(part, i), at(part, i - 1), at(part - 1, i - 1), at(part - 1, i)];
        const shade = [0.18, 0.72, 0.52, 0.4, 0.26][i - 1] + draw.between(-0.07, 0.07);
        structure.face("holz_trog", side > 0 ? corners : corners.toReversed(), shade);
      }
    }
  }
  for (const side of [1, -1]) {
    const x = side * half;
    const outline = [
      ...cut.slice(2),
      ...cut
        .slice(2)
        .toReversed()
        .map(([y, z]) => [y, -z] as const),
    ].map(([y, z]): Point => [x, y, z * wide[side > 0 ? wide.length - 1 : 0]]);
    structure.face("holz_trog", side > 0 ? outline : outline.toReversed(), 0.6);
    // The trunk is closed at its ends.
    structure.box("holz_trog", [0.16, 0.2, 0.52], [x - side * 0.085, rim - 0.205, 0], { shade: 0.5 });
    for (const z of [-0.13, 0.12]) {
      structure.box("holz_trog", [0.006, 0.012, 0.2], [x + side * 0.003, 0.36 + z * 0.5, z], {
        turned: [0.7, 0, 0],
        shade: 0,
        without: side > 0 ? "-x" : "+x",
      });
    }
  }
  const strips = [-half + 0.15, -0.7, -0.05, 0.5, half - 0.15];
  for (let i = 1; i < strips.length; i++) {
    const [left, right, y] = [strips[i - 1], strips[i], rim - 0.07];
    for (const [near, far] of [
      [0.25, 0.02],
      [0.02, -0.25],
    ]) {
      structure.face(
        "wasser_glas",
        [
          [left, y, near],
          [right, y, near],
          [right, y, far],
          [left, y, far],
        ],
        draw.between(0.24, 0.46),
      );
    }
  }
  for (const x of [-0.85, 0.9])
    structure.box("steinplatte", [0.3, foot + 0.06, 0.66], [x, 0, 0], {
      turned: [0, draw.between(-0.08, 0.08), 0],
      shade: 0.42,
      without: "-y",
    });
  // The spout's post stands behind the trough.
  structure.within(placed({ at: [-0.35, 0, -0.48], turned: [0.03, 0, 0.02] }), () => {
    roundWall(structure, "holz_stock", {
      rings: [
        [0.12, 0],
        [0.105, 0.5],
        [0.1, height - 0.07],
        [0.05, height - 0.005],
        [0.001, height],
      ],
      sides: 8,
      shade: (row) => [0.3, 0.48, 0.6, 0.75][row],
      spread: 0.08,
    });
  });
  structure.add(
    "metall_rohr",
    shaded(
      tube(
        [
          [-0.35, 0.98, -0.38],
          [-0.35, 1, -0.12],
          [-0.35, 0.95, -0.04],
        ],
        [0.026, 0.024, 0.024],
        6,
      ),
      (_, [, up]) => 0.5 + 0.25 * up,
    ),
  );
  jet(structure, "wasser_glas", [-0.35, 0.93, -0.04], 0.1, 0, 0.93 - rim + 0.07, 0.018);
  roundWall(structure, "wasser_glas", {
    rings: [
      [0.13, rim - 0.068],
      [0.001, rim - 0.055],
    ],
    sides: 7,
    shade: 0.8,
    spread: 0.1,
    at: [-0.35, 0, 0.06],
  });
  // Wet stones lie below where it runs over.
  for (const [x, z, size] of [
    [1.2, 0.42, 0.13],
    [1.05, 0.5, 0.09],
    [-1.15, 0.45, 0.11],
    [-0.15, 0.5, 0.08],
    [-0.62, -0.48, 0.1],
  ]) {
    const rings = [
      [size, 0],
      [size * 0.8, size * 0.5],
      [0.001, size * 0.65],
    ] as const;
    roundWall(structure, "steinplatte", {
      rings,
      sides: 6,
      shade: (row) => 0.35 + 0.2 * row,
      spread: 0.1,
      at: [x, 0, z],
    });
  }
  return structure.parts();
}
