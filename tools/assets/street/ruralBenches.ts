import { bar, type Cut } from "../kit/building/bars";
import { paint, timber } from "../kit/building/colours";
import { Structure } from "../kit/building/structure";
import { pole } from "../kit/building/turned";
import { chance } from "../kit/chance";
import type { Part } from "../kit/model";
import type { Point } from "../kit/vectors";

const flat = (deep: number, thick: number): Cut => [
  [-thick / 2, deep / 2],
  [thick / 2, deep / 2],
  [thick / 2, -deep / 2],
  [-thick / 2, -deep / 2],
];

/** A bench of planks sawn from one tree, with the bark's wavy edge. */
export function farmBench(name: string): Part[] {
  const structure = new Structure({ holz_bohle: timber.silver, holz_wange: timber.grey }, chance(name));
  const { chance: draw } = structure;
  const [half, seat, height] = [0.9, 0.45, 0.86];
  const along = [-1, -0.55, -0.1, 0.35, 0.75, 1];
  const wavy = () => along.map(() => draw.between(0.9, 1.08));
  const [front, back] = [0.16, -0.08];
  for (const z of [front, back])
    bar(
      structure,
      "holz_bohle",
      flat(0.22, 0.05),
      along.map((share): Point => [share * half, seat - 0.025, z]),
      draw.between(0.5, 0.62),
      wavy(),
    );
  // One wide board to lean on.
  const board: Cut = [
    [-0.15, 0.022],
    [0.14, -0.022],
    [0.14, -0.062],
    [-0.15, -0.018],
  ];
  const sagM = (share: number) => (Math.abs(share) === 1 ? 0.02 : Math.abs(share) === 0.1 ? 0 : 0.006);
  bar(
    structure,
    "holz_bohle",
    board,
    along.map((share): Point => [share * (half - 0.03), height - 0.14 - sagM(share), -0.235]),
    0.5,
  );
  for (const x of [-0.64, 0.62]) {
    structure.box("holz_wange", [0.09, seat - 0.05, 0.38], [x, 0, 0.03], {
      turned: [0, draw.between(-0.04, 0.04), 0],
      shade: 0.42,
      without: "-y+y",
    });
    structure.box("holz_wange", [0.08, height - 0.08, 0.07], [x, 0, -0.2], {
      turned: [-0.1, 0, 0],
      shade: 0.45,
      without: "-y",
    });
    structure.box("holz_wange", [0.11, 0.05, 0.62], [x, 0, 0], { shade: 0.36, without: "-y" });
    for (const z of [front + 0.04, back - 0.04])
      structure.box("holz_wange", [0.022, 0.006, 0.022], [x, seat, z], { shade: 0, without: "-y" });
  }
  structure.box("holz_wange", [1.26, 0.08, 0.05], [0, 0.18, 0.03], { shade: 0.35 });
  return structure.parts();
}

/** Two planks on legs that spread, wedged from above like those of a milking stool. */
export function plankBench(name: string): Part[] {
  const structure = new Structure({ holz_bohle: timber.silver, holz_beine: timber.grey }, chance(name));
  const { chance: draw } = structure;
  const [half, seat] = [0.85, 0.5];
  for (const [z, deep] of [
    [0.095, 0.185],
    [-0.1, 0.175],
  ]) {
    const along = [-1, -0.4, 0.3, 1];
    const places = along.map((share): Point => [
      share * half - (z > 0 ? 0 : 0.02 * share),
      seat - 0.03 - (Math.abs(share) < 1 ? 0.006 : 0),
      z,
    ]);
    bar(
      structure,
      "holz_bohle",
      flat(deep, 0.06),
      places,
      draw.between(0.48, 0.66),
      along.map(() => draw.between(0.95, 1.04)),
    );
  }
  for (const side of [-1, 1]) {
    structure.box("holz_beine", [0.12, 0.05, 0.34], [side * 0.6, seat - 0.11, 0], { shade: 0.36, without: "+y" });
    for (const z of [-1, 1]) {
      pole(
        structure,
        "holz_beine",
        [side * 0.7, 0, z * 0.2],
        [side * 0.6, seat - 0.06, z * 0.11],
        0.032,
        0.038,
        6,
        0.42,
      );
      structure.box("holz_beine", [0.05, 0.004, 0.05], [side * 0.59, seat, z * 0.1], {
        turned: [0, 0.5, 0],
        shade: 0.15,
        without: "-y",
      });
    }
  }
  return structure.parts();
}

/**
 * A house bench from a farm: boards between two cheeks, painted blue years ago; where people sit the wood shows again.
 */
export function paintedBench(name: string, isLow: boolean): Part[] {
  const structure = new Structure({ holz_lack: paint.blue, holz_blank: timber.grey }, chance(name));
  const { chance: draw } = structure;
  const [half, seat, height] = [0.85, 0.45, 0.9];
  const slats = isLow ? 5 : 9;
  for (const [i, z] of (isLow ? [0.12] : [0.25, 0.12, -0.01, -0.14]).entries()) {
    const isWorn = isLow || i === 1 || i === 2;
    const [deep, at] = isLow ? [0.48, 0.05] : [0.12, z];
    structure.box(isWorn ? "holz_blank" : "holz_lack", [2 * half - 0.12, 0.035, deep], [0, seat - 0.035, at], {
      shade: 0.6 + draw.between(-0.08, 0.08),
    });
  }
  for (let i = 0; i < slats; i++) {
    const x = ((i - (slats - 1) / 2) * (2 * half - 0.2)) / slats;
    // The back rises in the middle.
    const high = height - 0.09 - seat - 0.05 * Math.abs(x / half) ** 2;
    const wide = (2 * half - 0.2) / slats - (isLow ? 0.06 : 0.045);
    structure.box("holz_lack", [wide, high, 0.022], [x, seat, -0.19], {
      turned: [-0.16, 0, 0],
      shade: draw.between(0.4, 0.66),
      without: "-y+y",
    });
  }
  const rail: Cut = [
    [-0.045, 0.025],
    [0.045, 0.025],
    [0.045, -0.025],
    [-0.045, -0.025],
  ];
  bar(
    structure,
    "holz_lack",
    rail,
    (isLow ? [-1, 0, 1] : [-1, -0.5, 0, 0.5, 1]).map((share): Point => [
      share * (half - 0.03),
      height - 0.045 - 0.055 * share ** 2,
      -0.258,
    ]),
    0.52,
  );
  for (const side of [-1, 1]) {
    const x = side * (half - 0.03);
    structure.box("holz_lack", [0.05, seat + 0.2, 0.07], [x, 0, 0.27], { shade: 0.45, without: "-y+y" });
    structure.box("holz_lack", [0.05, height - 0.07, 0.07], [x, 0, -0.17], {
      turned: [-0.1, 0, 0],
      shade: 0.42,
      without: "-y",
    });
    structure.box("holz_blank", [0.075, 0.035, 0.56], [x, seat + 0.2, 0.06], {
      shade: 0.62,
      without: isLow ? "-y" : "",
    });
    if (!isLow)
      structure.box("holz_lack", [0.04, 0.09, 0.42], [x, seat - 0.125, 0.05], { shade: 0.36, without: "-z+z" });
  }
  if (!isLow)
    structure.box("holz_lack", [2 * half - 0.1, 0.09, 0.03], [0, seat - 0.125, 0.27], { shade: 0.42, without: "-x+x" });
  return structure.parts();
}
