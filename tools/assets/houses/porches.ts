import { archedDoor } from "../kit/building/arches";
import type { Structure } from "../kit/building/structure";
import { pole } from "../kit/building/turned";
import { type Opening, wallFrames } from "../kit/building/walls";
import { placed } from "../kit/mesh";
import type { Point } from "../kit/vectors";
import type { HouseMaterial } from "./houseMaterial";

interface PorchForm {
  wood: HouseMaterial;
  tiles: HouseMaterial;
  width: number;
  depth: number;
  plinth: number;
  top: number;
  door: Opening;
  isStation: boolean;
  isLow: boolean;
}

/** Builds a deck with a railing, and a roof on posts above it, in the frame of the wall behind. */
export function porch(
  structure: Structure<HouseMaterial>,
  { wood, tiles, width, depth, plinth, top, door, isStation, isLow }: PorchForm,
): void {
  const [half, low, front] = [width / 2, top - 0.36, depth - 0.12];
  structure.box(wood, [width, plinth, front], [0, -plinth, front / 2], { shade: 0.46, without: "-z-y" });
  const slope = (z: number, up: number): readonly [Point, Point] => {
    const y = top + ((low - top) * z) / depth + up;
    return [
      [-half - 0.12, y, z],
      [half + 0.12, y, z],
    ];
  };
  const strips = isLow ? 1 : 4;
  for (let i = 0; i < strips; i++) {
    const [[a, b], [c, d]] = [slope((depth * (i + 1)) / strips, 0.1), slope((depth * i) / strips, 0.08)];
    structure.face(tiles, [a, b, d, c], structure.chance.between(0.44, 0.58));
  }
  const [[a, b], [c, d]] = [slope(0, 0), slope(depth, 0)];
  structure.face(wood, [a, b, d, c], 0.22);
  structure.box(wood, [width + 0.24, 0.17, 0.08], [0, low - 0.06, depth - 0.04], { shade: 0.52 });
  const posts = Math.max(3, Math.round(width / 2.2));
  const places = Array.from({ length: posts + 1 }, (_, i) => -half + 0.08 + ((width - 0.16) * i) / posts);
  for (const x of places)
    structure.box(wood, [0.13, low - 0.04, 0.13], [x, 0, front - 0.08], { shade: 0.5, without: "+y-y" });
  if (isStation) {
    structure.box("laden_holz", [2.9, 0.56, 0.08], [0, low + 0.08, depth - 0.02], { shade: 0.4 });
    structure.box("fenster_rahmen", [2.74, 0.4, 0.1], [0, low + 0.16, depth - 0.01], { shade: 0.64, without: "-z" });
  }
  if (isLow || isStation) return;
  for (let i = 0; i < posts; i++) {
    const [from, to] = [places[i], places[i + 1]];
    // No railing here, but a step: the way to the door stays free.
    if (door.x > from && door.x < to) {
      structure.box("stein_sockel", [to - from - 0.2, plinth / 2, 0.4], [(from + to) / 2, -plinth, front + 0.08], {
        shade: 0.5,
        without: "-z-y",
      });
      continue;
    }
    for (const y of [0.42, 0.86])
      structure.box(wood, [to - from - 0.1, 0.07, 0.06], [(from + to) / 2, y, front - 0.08], {
        shade: 0.56,
        without: "-x+x",
      });
  }
}

/** Striped cloth above the panes of a shop. */
export function awning(structure: Structure<HouseMaterial>, { width, y }: { width: number; y: number }): void {
  const stripes = 10;
  structure.face(
    "laden_holz",
    [
      [-width / 2, y + 0.19, 0.02],
      [width / 2, y + 0.19, 0.02],
      [width / 2, y - 0.31, 0.84],
      [-width / 2, y - 0.31, 0.84],
    ],
    0.2,
  );
  for (let i = 0; i < stripes; i++) {
    const [from, to] = [i, i + 1].map((edge) => (edge / stripes - 0.5) * width);
    const material = i % 2 ? "fenster_rahmen" : "laden_holz";
    structure.face(
      material,
      [
        [from, y - 0.3, 0.85],
        [to, y - 0.3, 0.85],
        [to, y + 0.2, 0.02],
        [from, y + 0.2, 0.02],
      ],
      0.62,
    );
    structure.face(
      material,
      [
        [from, y - 0.46, 0.85],
        [to, y - 0.46, 0.85],
        [to, y - 0.3, 0.85],
        [from, y - 0.3, 0.85],
      ],
      0.5,
    );
  }
}

/** Builds an arm out of the wall, and a board that hangs from it and faces those who come along the road. */
export function innSign(structure: Structure<HouseMaterial>, { x, y }: { x: number; y: number }): void {
  structure.box("laden_holz", [0.06, 0.06, 0.72], [x, y, 0.36], { shade: 0.2 });
  structure.box("laden_holz", [0.06, 0.52, 0.5], [x, y - 0.6, 0.42], { shade: 0.5 });
  structure.box("fenster_rahmen", [0.08, 0.3, 0.3], [x, y - 0.49, 0.42], { shade: 0.7, without: "-y" });
}

interface CellarWall {
  gateX: number;
  doorX: number;
  width: number;
  y: number;
  foot: number;
}

/** A gate to the barrels, and a vine that has been led along the wall for fifty years. */
export function cellarAndVine(structure: Structure<HouseMaterial>, { gateX, doorX, width, y, foot }: CellarWall): void {
  const { chance: draw } = structure;
  structure.within(placed({ at: [gateX, foot, 0.03] }), () =>
    archedDoor(structure, { stone: "stein_sockel", leaf: "bretter", width: 1.5, height: 2.35, stoneM: 0.24 }),
  );
  const trunk = [
    [doorX + 0.85, foot],
    [doorX + 0.78, 1],
    [doorX + 0.9, y],
  ] as const;
  for (let i = 1; i < trunk.length; i++)
    pole(
      structure,
      "bretter",
      [...trunk[i - 1], 0.08],
      [...trunk[i], 0.08],
      0.06 - 0.012 * i,
      0.05 - 0.012 * i,
      4,
      0.3,
    );
  pole(structure, "bretter", [-0.46 * width, y, 0.07], [0.46 * width, y + 0.04, 0.07], 0.025, 0.025, 3, 0.3);
  // Most leaves hang from the wire, a few along the trunk.
  for (let i = 0; i < 90; i++) {
    const isAbove = i < 76;
    const size = draw.between(0.13, 0.24);
    const x = isAbove ? draw.between(-0.47, 0.47) * width : doorX + 0.85 + draw.between(-0.16, 0.2);
    const drop = isAbove ? draw() ** 1.7 * (0.34 + 0.2 * Math.sin(2.3 * x)) - 0.14 : draw() * (y - 1.3);
    structure.within(
      placed({
        at: [x, y - drop, draw.between(0.07, 0.2)],
        turned: [-0.35, draw.between(-0.5, 0.5), draw.between(-0.5, 0.5)],
      }),
      () => {
        structure.face(
          "blumen",
          [
            [0, -size, 0],
            [0.8 * size, 0.1 * size, 0.02],
            [0, 0.65 * size, -0.02],
            [-0.8 * size, 0.1 * size, 0.02],
          ],
          draw.between(0, 0.25),
        );
      },
    );
  }
}

/** Oars against the wall, and floats on a line at its other end. */
export function fishingGear(structure: Structure<HouseMaterial>, { x, foot }: { x: number; foot: number }): void {
  for (const [at, lean] of [
    [0, 0.05],
    [-0.22, -0.04],
  ]) {
    structure.within(placed({ at: [x + 0.2 + at, foot, 0.5], turned: [-0.17, 0, lean] }), () => {
      structure.box("balken", [0.05, 2.3, 0.05], [0, 0, 0], { shade: 0.75, without: "-y" });
      structure.box("balken", [0.15, 0.62, 0.035], [0, 1.95, 0], { shade: 0.8 });
    });
  }
  for (let i = 0; i < 5; i++)
    structure.box(i % 2 ? "laden_holz" : "fenster_rahmen", [0.15, 0.17, 0.15], [-0.14 - x, 1.85 - 0.2 * i, 0.1], {
      turned: [0, 0.4 * i, 0],
      shade: 0.6,
    });
}

/** A bell turret with a clock on the ridge, below a steep little roof. */
export function turret(
  structure: Structure<HouseMaterial>,
  { from, top, isTurned, isLow }: { from: number; top: number; isTurned: boolean; isLow: boolean },
): void {
  const [half, eaves] = [0.85, from + (top - from) * 0.48];
  structure.within(placed({ turned: [0, isTurned ? Math.PI / 2 : 0, 0] }), () => {
    structure.box("putz_wand", [2 * half, eaves - from, 2 * half], [0, from, 0], { shade: 0.5, without: "-y+y" });
    structure.box("stein_sockel", [2 * half + 0.16, 0.12, 2 * half + 0.16], [0, eaves - 0.12, 0], { shade: 0.44 });
    // Stones at the corners: from the street one sees only the turret's foot, which would look like a bare slab.
    for (const [x, z] of isLow
      ? []
      : [
          [-1, -1],
          [-1, 1],
          [1, 1],
          [1, -1],
        ])
      structure.box("stein_sockel", [0.26, eaves - from, 0.26], [x * (half - 0.1), from, z * (half - 0.1)], {
        shade: 0.7,
        without: "-y+y",
      });
    for (const side of Object.values(wallFrames(2 * half, 2 * half, eaves))) {
      structure.within(side, () => {
        const wide = half + 0.28;
        // The roof bends outwards above its eaves.
        structure.face(
          "dach_ziegel",
          [
            [-wide, 0, 0.28],
            [wide, 0, 0.28],
            [0.62 * half, 0.9, -0.38 * half],
            [-0.62 * half, 0.9, -0.38 * half],
          ],
          0.5,
        );
        structure.face(
          "dach_ziegel",
          [
            [-0.62 * half, 0.9, -0.38 * half],
            [0.62 * half, 0.9, -0.38 * half],
            [0, top - eaves - 0.5, -half],
          ],
          0.56,
        );
        const clock = (radius: number, out: number) =>
          Array.from({ length: 10 }, (_, i): Point => [
            radius * Math.cos((i * Math.PI) / 5),
            -0.95 + radius * Math.sin((i * Math.PI) / 5),
            out,
          ]);
        structure.face("laden_holz", clock(0.58, 0.02), 0.3);
        structure.face("fenster_rahmen", clock(0.49, 0.04), 0.66);
        structure.face(
          "fenster_glas",
          [
            [-0.03, -0.98, 0.06],
            [0.03, -0.98, 0.06],
            [0.03, -0.55, 0.06],
            [-0.03, -0.55, 0.06],
          ],
          0.1,
        );
        structure.face(
          "fenster_glas",
          [
            [0, -0.98, 0.06],
            [0.3, -0.98, 0.06],
            [0.3, -0.92, 0.06],
            [0, -0.92, 0.06],
          ],
          0.1,
        );
      });
    }
    structure.box("laden_holz", [0.07, 0.7, 0.07], [0, top - 0.7, 0], { shade: 0.2, without: "-y" });
  });
}
