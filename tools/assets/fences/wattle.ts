import { Structure } from "../kit/building/structure";
import { pole } from "../kit/building/turned";
import { chance } from "../kit/chance";
import type { Part } from "../kit/model";
import type { Point } from "../kit/vectors";

/** Willow rods woven around stakes, as around old vegetable gardens. */
export function wattle(name: string): Part[] {
  const structure = new Structure(
    { weide: [0x2b221b, 0x77644f, 0xb3a188], zaun: [0x2e2820, 0x6a5c4b, 0x97886f] },
    chance(name),
  );
  const { chance: draw } = structure;
  const [length, height, stakes, rows, top] = [2.4, 1.05, 4, 20, 0.94];
  const at = (i: number) => -length / 2 + (i * length) / stakes;
  for (let i = 0; i < stakes; i++) {
    const tip: Point = [at(i) + draw.between(0.03, 0.06), height - (i === 1 ? 0 : draw.between(0.01, 0.06)), 0];
    pole(structure, "zaun", [at(i) + 0.03, 0, 0], tip, 0.034, 0.026, 3, 0.5);
  }
  // Heights of the edges between rods, at the first and at the third stake. Rods lie close: each ends where the next
  // one begins. They pass one of the two stakes in front and the other behind, and so on in the next piece.
  const edges = Array.from({ length: rows + 1 }, (_, row) =>
    [0, 1].map(() => 0.02 + ((top - 0.02) * row) / rows + (row % rows ? draw.between(-0.012, 0.012) : 0)),
  );
  for (let row = 0; row < rows; row++) {
    const tone = draw.between(-0.22, 0.2);
    for (const half of [0, 1]) {
      const [left, right] = [half, 1 - half];
      const out = (end: number) => ((end + row) % 2 ? 0.055 : -0.055);
      const [low, high] = [edges[row], edges[row + 1]];
      // A rod's upper edge lies further in and catches the light.
      const corners = (way: number): Point[] => [
        [at(2 * half), low[left], out(left) + way * 0.02],
        [at(2 * half + 2), low[right], out(right) + way * 0.02],
        [at(2 * half + 2), high[right], out(right) + way * 0.006],
        [at(2 * half), high[left], out(left) + way * 0.006],
      ];
      const shade = 0.5 + tone + draw.between(-0.06, 0.06);
      structure.face("weide", corners(1), shade);
      structure.face("weide", corners(-1).reverse(), shade - 0.06);
    }
  }
  return structure.parts();
}
