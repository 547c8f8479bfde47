import { stake } from "../kit/building/bars";
import { timber } from "../kit/building/colours";
import { Structure } from "../kit/building/structure";
import { chance } from "../kit/chance";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";

interface LathForm {
  length: number;
  height: number;
  count: number;
  /** Metres by which the laths lean from foot to head, for each layer of laths. */
  leans: readonly number[];
  /** Heights of the two rails behind the laths. */
  rails: readonly [number, number];
  /** Most metres by which a lath may end below the fence's height. */
  uneven: number;
  wood: Ramp;
}

export const lathForms: Record<string, LathForm> = {
  fence_b: {
    length: 2.4,
    height: 1.1,
    count: 8,
    leans: [0.72, -0.72],
    rails: [0.3, 0.78],
    uneven: 0,
    wood: timber.brown,
  },
  nb_zaun_latten: {
    length: 2.4,
    height: 1.17,
    count: 15,
    leans: [0.52],
    rails: [0.3, 0.74],
    uneven: 0.16,
    wood: timber.silver,
  },
};

/**
 * Builds a fence of laths that lean or cross. What reaches beyond one end of the piece goes on at the other, so that
 * pieces join without a seam.
 */
export function leaningLaths(name: string, { length, height, count, leans, rails, uneven, wood }: LathForm): Part[] {
  const structure = new Structure({ holz_riegel: wood, zaun: wood }, chance(name));
  const { chance: draw } = structure;
  const half = length / 2;
  stake(structure, "zaun", [-half + 0.08, 0, -0.07], height, { radius: 0.07, sides: 4, lean: 0.02 });
  for (const y of rails)
    structure.box("holz_riegel", [length, 0.07, 0.045], [0, y, -0.01], { shade: 0.36, without: "+x-x-y" });
  leans.forEach((lean, layer) => {
    const out = 0.02 + 0.035 * layer;
    for (let i = 0; i < count; i++) {
      const foot = -half + ((i + 0.5) * length) / count;
      const top = height - (i % 5 === 2 ? 0 : draw.between(0, uneven));
      const [wide, shade] = [uneven ? draw.between(0.034, 0.05) : 0.034, draw.between(0.42, 0.74)];
      const end = foot + (lean * top) / height;
      const edge = Math.sign(lean) * half;
      const share = Math.abs(end) > half ? (edge - foot) / (end - foot) : 1;
      const at = (part: number, shift = 0): readonly [number, number] => [
        foot + shift + (end - foot) * part,
        0.04 + (top - 0.04) * part,
      ];
      lath(at(0), at(share), half, wide, out, shade);
      if (share < 1) lath(at(share, -2 * edge), at(1, -2 * edge), half, wide, out, shade);
    }
  });
  return structure.parts();

  function lath(
    [fromX, fromY]: readonly [number, number],
    [toX, toY]: readonly [number, number],
    limit: number,
    wide: number,
    out: number,
    shade: number,
  ): void {
    const ring = (x: number, y: number): Point[] =>
      [
        [-wide, out],
        [0, out + 0.04],
        [wide, out],
      ].map(([across, z]): Point => [Math.max(-limit, Math.min(limit, x + across)), y, z]);
    const [foot, head] = [ring(fromX, fromY), ring(toX, toY)];
    for (const [from, to, light] of [
      [0, 1, -0.07],
      [1, 2, 0.05],
      [2, 0, -0.05],
    ] as const)
      structure.face("zaun", [foot[from], foot[to], head[to], head[from]], shade + light);
  }
}

interface BoardForm {
  length: number;
  height: number;
  count: number;
  wood: Ramp;
}

export const boardForms: Record<string, BoardForm> = {
  nb_zaun_kurz: { length: 1.8, height: 1, count: 9, wood: timber.grey },
};

/** Boards left over from a barn, no two as wide or as tall; one has lost its upper nail. */
export function oddBoards(name: string, { length, height, count, wood }: BoardForm): Part[] {
  const structure = new Structure({ holz_riegel: wood, zaun: wood }, chance(name));
  const { chance: draw } = structure;
  stake(structure, "zaun", [-length / 2 + 0.09, 0, -0.07], height - 0.03, { radius: 0.075, sides: 5, lean: 0.03 });
  for (const y of [0.24, 0.7])
    structure.box("holz_riegel", [length, 0.09, 0.05], [0, y, 0], { shade: 0.36, without: "+x-x-y" });
  for (let i = 0; i < count; i++) {
    const x = -length / 2 + ((i + 0.5) * length) / count;
    const half = (length / count) * draw.between(0.34, 0.43);
    const top = height - (i === 3 ? 0 : draw.between(0.01, 0.12));
    const lean = i === 6 ? 0.07 : draw.between(-0.015, 0.015);
    const cut = draw.between(-0.03, 0.03);
    const outline: Point[] = [
      [x - half, draw.between(0.02, 0.07), 0.03],
      [x + half, draw.between(0.02, 0.07), 0.03],
      [x + half + lean, top - Math.max(0, cut), 0.045],
      [x - half + lean, top + Math.min(0, cut), 0.045],
    ];
    const shade = draw.between(0.36, 0.76);
    structure.face("zaun", outline, shade);
    structure.face("zaun", outline.map(([at, y, z]): Point => [at, y, z - 0.022]).reverse(), shade - 0.1);
    structure.face(
      "zaun",
      [outline[3], outline[2], [outline[2][0], outline[2][1], 0.023], [outline[3][0], outline[3][1], 0.023]],
      0.8,
    );
  }
  return structure.parts();
}
