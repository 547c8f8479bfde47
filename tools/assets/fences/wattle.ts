import { Structure } from "../kit/building/structure";
import { pole } from "../kit/building/turned";
import { chance } from "../kit/chance";
import type { Part } from "../kit/model";
import type { Point } from "../kit/vectors";

/** Willow rods woven around stakes, as around old vegetable gardens. */
export function wattle(name: string): Part[] {
  const structure = new Structure({ weide: [0x2b221b, 0x77644f, 0xb3a188], zaun: [0x2e2820, 0x6a5c4b, 0x97886f] }, chance(name));
  const { chance: draw } = structure;
  const [length, height, stakes, rows, top] = [2.4, 1.05, 4, 10, 0.94];
  const at = (i: number) => -length / 2 + i * length / stakes;
  for (let i = 0; i < stakes; i++) pole(structure, "zaun", [at(i) + 0.03, 0, 0], [at(i) + draw.between(0.03, 0.06), height - (i === 1 ? 0 : draw.between(0.01, 0.06)), 0], 0.034, 0.026, 3, 0.5);
  // In front of one stake, behind the next. An even number of them, so that the next piece carries on.
  const out = (row: number, i: number) => (i + row) % 2 ? 0.06 : -0.06;
  const edges = Array.from({ length: rows + 1 }, (_, row) => Array.from({ length: stakes }, () => 0.03 + (top - 0.03) * row / rows + draw.between(-0.018, 0.018)));
  for (let row = 0; row < rows; row++) {
    const tone = draw.between(-0.14, 0.14);
    for (let i = 0; i < stakes; i++) {
      const [low, high] = [edges[row], edges[row + 1]];
      const [left, right, next] = [out(row, i), out(row, i + 1), (i + 1) % stakes];
      // Its upper edge lies further in and catches the light.
      const corners: Point[] = [[at(i), low[i], left + 0.015], [at(i + 1), low[next], right + 0.015], [at(i + 1), high[next], right - 0.015], [at(i), high[i], left - 0.015]];
      const shade = 0.5 + tone + draw.between(-0.1, 0.1);
      structure.face("weide", corners, shade);
      structure.face("weide", corners.map(([x, y, z]): Point => [x, y, z - 0.02]).reverse(), shade - 0.06);
    }
  }
  return structure.parts();
}
