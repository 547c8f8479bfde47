import { metal } from "../kit/building/colours";
import { Structure } from "../kit/building/structure";
import { pole, turned } from "../kit/building/turned";
import { chance } from "../kit/chance";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";

/** A cloth between two edges, seen from both sides; folds are lighter and darker. */
function cloth<Material extends string>(structure: Structure<Material>, material: Material, at: (along: number, up: number) => Point, [columns, rows]: readonly [number, number], shadeAt: (along: number, up: number) => number): void {
  for (let column = 0; column < columns; column++) {
    for (let row = 0; row < rows; row++) {
      const [left, right, low, high] = [column / columns, (column + 1) / columns, row / rows, (row + 1) / rows];
      const corners = [at(left, low), at(right, low), at(right, high), at(left, high)];
      const shade = shadeAt((left + right) / 2, (low + high) / 2);
      structure.face(material, corners, shade);
      // A little behind it: in one plane both sides would throw shadows on each other.
      structure.face(material, corners.map(([x, y, z]): Point => [x, y, z - 0.02]).reverse(), shade - 0.08);
    }
  }
}

/** In front of the town hall: a flag in light wind, towards +x. */
export function flagPole(name: string): Part[] {
  const structure = new Structure({ lack_mast: [0x85888a, 0xd5d7d6, 0xf4f5f4] as Ramp, gold_kugel: [0x6a4b14, 0xc79a3a, 0xf2d486] as Ramp, fahne: [0x5e1712, 0xb4372b, 0xd9675a] as Ramp, fundament: [0x4a463f, 0x8f8a80, 0xb4afa4] as Ramp }, chance(name));
  const height = 7.13;
  pole(structure, "lack_mast", [0, 0.1, 0], [0, height - 0.14, 0], 0.06, 0.032, 8, 0.5);
  turned(structure, "gold_kugel", [[0.001, 0], [0.05, 0.025], [0.07, 0.07], [0.05, 0.115], [0.001, 0.14]], [0, height - 0.14, 0], 8, 0.5);
  turned(structure, "fundament", [[0.17, 0], [0.17, 0.1], [0.09, 0.13], [0.001, 0.13]], [0, 0, 0], 8, 0.42);
  pole(structure, "lack_mast", [0.075, 1.15, 0], [0.05, height - 0.2, 0], 0.006, 0.006, 3, 0.2);
  structure.box("lack_mast", [0.05, 0.12, 0.03], [0.065, 1.1, 0], { shade: 0.2 });
  const wave = (along: number, up: number) => Math.sin(7.5 * along + 1.4 * up) * 0.13 * along ** 0.6;
  cloth(structure, "fahne", (along, up) => [0.05 + 1.5 * along - 0.05 * along * (1 - up), height - 1.32 + 1.08 * up - 0.17 * along ** 1.6, wave(along, up)], [14, 2],
    (along) => 0.5 - 0.26 * Math.cos(7.5 * along + 0.7) * along ** 0.3);
  return structure.parts();
}

/** A sail on a bent rod that marks start and finish. */
export function featherFlag(name: string): Part[] {
  const structure = new Structure({ stoff_fahne: [0x8a3608, 0xf0701a, 0xffa35c] as Ramp, stoff_weiss: [0xa5a29a, 0xf0eee8, 0xffffff] as Ramp, metall_rute: metal.iron, metall_fuss: metal.zinc }, chance(name));
  const height = 3.62;
  // Straight up, then over in an arc.
  const rod = (up: number): Point => {
    const bend = Math.max(0, (up - 0.62) / 0.38);
    return [-0.31 + 0.05 * up + 0.72 * bend ** 2.2, 0.08 + (height - 0.1) * (up - 0.09 * bend ** 3) / 0.91, 0];
  };
  const places = [0, 0.3, 0.62, 0.74, 0.84, 0.93, 1].map(rod);
  for (let i = 1; i < places.length; i++) pole(structure, "metall_rute", places[i - 1], places[i], 0.018 - 0.002 * i, 0.016 - 0.002 * i, 5, 0.5);
  const from = 0.17;
  const edge = (up: number): Point => {
    const [x, y] = rod(from + (1 - from) * up);
    const wide = 0.74 * (0.72 + 0.28 * Math.min(1, up * 3)) * Math.min(1, (1 - up) * 2.9) ** 0.7;
    return [Math.max(x, Math.min(x + wide, 0.47)), y - 0.12 * (1 - up) - 0.2 * Math.min(1, (1 - up) * 4) * up, 0];
  };
  const at = (along: number, up: number): Point => {
    const [[x, y], [outX, outY]] = [rod(from + (1 - from) * up), edge(up)];
    return [x + (outX - x) * along, y + (outY - y) * along, 0.07 * Math.sin(5 * up + 2.5 * along) * along];
  };
  const fold = (along: number, up: number) => 0.52 + 0.2 * Math.cos(5 * up + 3.5 * along);
  cloth(structure, "stoff_fahne", (along, up) => at(along, up * 0.28), [2, 3], (along, up) => fold(along, up * 0.28));
  cloth(structure, "stoff_weiss", (along, up) => at(along, 0.28 + up * 0.07), [2, 1], (along) => fold(along, 0.3));
  cloth(structure, "stoff_fahne", (along, up) => at(along, 0.35 + up * 0.65), [2, 9], (along, up) => fold(along, 0.35 + up * 0.65));
  for (const turn of [0.8, -0.75]) structure.box("metall_fuss", [0.6, 0.025, 0.05], [-0.31, 0, 0], { turned: [0, turn, 0], shade: 0.5, without: "-y" });
  structure.box("metall_fuss", [0.05, 0.14, 0.05], [-0.31, 0, 0], { shade: 0.45, without: "-y" });
  return structure.parts();
}
