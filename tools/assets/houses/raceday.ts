import { lerp } from "../../../src/core/easing";
import { grandstand as layout } from "../../../src/world/scenery/catalog/grandstand";
import { metal, timber, walls } from "../kit/building/colours";
import { Structure } from "../kit/building/structure";
import { pole } from "../kit/building/turned";
import { chance } from "../kit/chance";
import type { Part } from "../kit/model";
import type { Point } from "../kit/vectors";
import { roomOf } from "./barns";

const blue = [0x12294a, 0x2359a0, 0x4f86cc] as const;

/** Five rows of seats below a roof. */
export function grandstand(name: string): Part[] {
  const structure = new Structure<"metall_gestell" | "bretter" | "sitz_blau" | "sitz_hell" | "plane">(
    { metall_gestell: metal.zinc, bretter: timber.grey, sitz_blau: blue, sitz_hell: walls.chalk, plane: walls.chalk },
    chance(name),
  );
  const [wide, deep, high] = roomOf(name);
  const { rows, seats, rowM, edgeM, floorOf, seatAt } = layout;
  const half = wide / 2 - 0.3;
  const front = deep / 2 - edgeM;
  for (let row = 0; row < rows; row++) {
    const [floor, z] = [floorOf(row), front - rowM * row];
    structure.face(
      "bretter",
      [
        [-half, floor, z],
        [half, floor, z],
        [half, floor, z - rowM],
        [-half, floor, z - rowM],
      ],
      0.6,
    );
    structure.face(
      "bretter",
      [
        [-half, floor - 0.36, z],
        [half, floor - 0.36, z],
        [half, floor, z],
        [-half, floor, z],
      ],
      0.3,
    );
    for (let i = 0; i < seats; i++) {
      seat(structure, (i + row) % 6 < 4 ? "sitz_blau" : "sitz_hell", [seatAt(i), floor + 0.4, z - 0.46]);
    }
  }
  const [back, top] = [front - rowM * rows, floorOf(rows - 1)];
  structure.face(
    "bretter",
    [
      [half, 0, back],
      [-half, 0, back],
      [-half, top + 0.9, back],
      [half, top + 0.9, back],
    ],
    0.4,
  );
  structure.face(
    "bretter",
    [
      [-half, top, back + 0.02],
      [half, top, back + 0.02],
      [half, top + 0.9, back + 0.02],
      [-half, top + 0.9, back + 0.02],
    ],
    0.46,
  );
  const roofAt = (share: number): Point => [
    0,
    lerp(high - 0.55, high - 0.1, share),
    lerp(back - 0.2, deep / 2 - 0.05, share),
  ];
  for (let i = 0; i <= 4; i++) {
    const x = lerp(-half, half, i / 4);
    const [, roofY] = roofAt(0.06);
    pole(structure, "metall_gestell", [x, 0, back], [x, roofY, back], 0.06, 0.06, 4);
    const beam = [roofAt(0), roofAt(1)].map(([, y, z]): Point => [x, y - 0.05, z]);
    pole(structure, "metall_gestell", beam[0], beam[1], 0.05, 0.04, 4);
    const [, strutY, strutZ] = roofAt(0.45);
    pole(structure, "metall_gestell", [x, top + 1, back], [x, strutY - 0.06, strutZ], 0.035, 0.035, 3);
    if (i === 4) break;
    const next = lerp(-half, half, (i + 1) / 4);
    // Cloth between two beams hangs a little.
    const strips = 4;
    for (let strip = 0; strip < strips; strip++) {
      const [[, lowY, lowZ], [, highY, highZ]] = [roofAt(strip / strips), roofAt((strip + 1) / strips)];
      const middle = (x + next) / 2;
      for (const [a, b, sagA, sagB] of [
        [x, middle, 0, 0.09],
        [middle, next, 0.09, 0],
      ]) {
        const cloth: Point[] = [
          [a, highY - sagA, highZ],
          [b, highY - sagB, highZ],
          [b, lowY - sagB, lowZ],
          [a, lowY - sagA, lowZ],
        ];
        structure.face("plane", cloth, 0.56 + (sagA ? 0.05 : -0.03));
        structure.face("plane", cloth.map(([px, y, z]): Point => [px, y - 0.01, z]).reverse(), 0.3);
      }
    }
  }
  const [, edgeY, edgeZ] = roofAt(1);
  // A strip along the front and both sides hides the edge of the roof's cloth. Its upper half leans back far enough for
  // snow to lie there, where people below see it.
  const [, backY, backZ] = roofAt(0);
  const [end, rim, lean] = [half + 0.2, edgeZ + 0.02, 0.2];
  const [foot, brim, ridge] = [-0.22, -0.06, 0.1];
  structure.face(
    "sitz_blau",
    [
      [-end, edgeY + foot, rim],
      [end, edgeY + foot, rim],
      [end, edgeY + brim, rim],
      [-end, edgeY + brim, rim],
    ],
    0.55,
  );
  structure.face(
    "sitz_blau",
    [
      [-end, edgeY + brim, rim],
      [end, edgeY + brim, rim],
      [end - lean, edgeY + ridge, rim - lean],
      [lean - end, edgeY + ridge, rim - lean],
    ],
    0.63,
  );
  structure.face(
    "sitz_blau",
    [
      [end, edgeY + foot, rim - 0.01],
      [-end, edgeY + foot, rim - 0.01],
      [-end, edgeY + brim, rim - 0.01],
      [end, edgeY + brim, rim - 0.01],
    ],
    0.45,
  );
  for (const side of [-1, 1]) {
    const strip = (low: number, high: number, inM: number): Point[] => {
      const corners: Point[] = [
        [side * end, edgeY + low, rim],
        [side * end, backY + low, backZ],
        [side * (end - inM), backY + high, backZ],
        [side * (end - inM), edgeY + high, rim - inM],
      ];
      return side > 0 ? corners : corners.toReversed();
    };
    structure.face("sitz_blau", strip(foot, brim, 0), 0.5);
    structure.face("sitz_blau", strip(foot, brim, 0).toReversed(), 0.4);
    structure.face("sitz_blau", strip(brim, ridge, lean), 0.6);
  }
  sides(structure, { half, front, rowM, rows, floorOf });
  return structure.parts();
}

type Stand = Structure<"metall_gestell" | "bretter" | "sitz_blau" | "sitz_hell" | "plane">;

/** Builds a seat: a shell with a low back. */
function seat(structure: Stand, material: "sitz_blau" | "sitz_hell", [x, y, z]: Point): void {
  const [half, deep, rest] = [0.21, 0.2, 0.3];
  structure.face(
    material,
    [
      [x - half, y, z + deep],
      [x + half, y, z + deep],
      [x + half, y, z - deep],
      [x - half, y, z - deep],
    ],
    0.66,
  );
  structure.face(
    material,
    [
      [x - half, y - 0.12, z + deep],
      [x + half, y - 0.12, z + deep],
      [x + half, y, z + deep],
      [x - half, y, z + deep],
    ],
    0.42,
  );
  structure.face(
    material,
    [
      [x - half, y, z - deep],
      [x + half, y, z - deep],
      [x + half, y + rest, z - deep - 0.05],
      [x - half, y + rest, z - deep - 0.05],
    ],
    0.5,
  );
}

/** Builds the scaffolding that shows from the side, with a railing along the steps. */
function sides(
  structure: Stand,
  {
    half,
    front,
    rowM,
    rows,
    floorOf,
  }: { half: number; front: number; rowM: number; rows: number; floorOf: (row: number) => number },
): void {
  for (const x of [-half - 0.04, half + 0.04]) {
    for (let row = 0; row < rows; row++) {
      const z = front - rowM * row - 0.05;
      pole(structure, "metall_gestell", [x, 0, z], [x, floorOf(row) + 0.95, z], 0.03, 0.03, 3);
      structure.box("metall_gestell", [0.05, 0.07, rowM], [x, floorOf(row) - 0.07, z - rowM / 2], {
        shade: 0.4,
        without: "-z+z",
      });
      if (row > 0) pole(structure, "metall_gestell", [x, 0.05, z + rowM], [x, floorOf(row) - 0.1, z], 0.022, 0.022, 3);
    }
    const last = rows - 1;
    for (const up of [0.5, 0.95]) {
      pole(
        structure,
        "metall_gestell",
        [x, floorOf(0) + up, front - 0.05],
        [x, floorOf(last) + up, front - 0.05 - rowM * last],
        0.026,
        0.026,
        3,
      );
    }
  }
}

/** The finish: trusses over the road, with a chequered band on the front and on the back. */
export function finishArch(name: string): Part[] {
  const structure = new Structure<"metall_traverse" | "band_blau" | "band_hell" | "beton_fuss">(
    {
      metall_traverse: metal.zinc,
      band_blau: blue,
      band_hell: [0x9c9c98, 0xe6e6e0, 0xfafaf6],
      beton_fuss: [0x45423c, 0x7d786e, 0xa39d92],
    },
    chance(name),
  );
  const [wide, deep, high] = roomOf(name);
  const clear = 4.5;
  const [inner, outer, half] = [clear + 0.06, wide / 2 - 0.12, 0.24];
  const corners = (at: (across: number, z: number, share: number) => Point, bays: number) => {
    const square = [
      [0, -half],
      [1, -half],
      [1, half],
      [0, half],
    ] as const;
    square.forEach(([across, z], i) => {
      pole(structure, "metall_traverse", at(across, z, 0), at(across, z, 1), 0.032, 0.032, 4, 0.55);
      const [nextAcross, nextZ] = square[(i + 1) % 4];
      for (let bay = 0; bay < bays; bay++) {
        const [from, to] = [bay / bays, (bay + 1) / bays];
        // Braces lean one way and the other in turn.
        const here = (share: number) => at(across, z, share);
        const next = (share: number) => at(nextAcross, nextZ, share);
        const [low, top] = bay % 2 ? [next(from), here(to)] : [here(from), next(to)];
        pole(structure, "metall_traverse", low, top, 0.015, 0.015, 3, 0.5);
      }
    });
  };
  const beam = high - 0.62;
  for (const side of [-1, 1]) {
    corners((across, z, share) => [side * lerp(inner, outer, across), lerp(0.06, high - 0.04, share), z], 9);
    structure.box("metall_traverse", [0.86, 0.06, deep], [side * (wide / 2 - 0.43), 0, 0], {
      shade: 0.36,
      without: "-y",
    });
    for (const z of [-0.44, 0.44])
      structure.box("beton_fuss", [0.6, 0.3, 0.26], [side * (wide / 2 - 0.43), 0.06, z], { shade: 0.5, without: "-y" });
  }
  corners((across, z, share) => [lerp(-inner, inner, share), lerp(beam, high - 0.04, across), z], 16);
  const [columns, rows, from] = [30, 3, high - 0.98];
  const cell = (2 * clear) / columns;
  for (const z of [1, -1]) {
    for (let column = 0; column < columns; column++) {
      for (let row = 0; row < rows; row++) {
        const [x, y] = [-clear + column * cell, from + row * cell];
        const check: Point[] = [
          [x, y, z * (half + 0.05)],
          [x + cell, y, z * (half + 0.05)],
          [x + cell, y + cell, z * (half + 0.05)],
          [x, y + cell, z * (half + 0.05)],
        ];
        structure.face(
          (column + row) % 2 ? "band_blau" : "band_hell",
          z > 0 ? check : check.reverse(),
          0.52 + 0.05 * Math.sin(column),
        );
      }
    }
  }
  return structure.parts();
}
