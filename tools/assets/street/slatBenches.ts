import { bar, type Cut } from "../kit/building/bars";
import { metal, snow, timber } from "../kit/building/colours";
import { Structure } from "../kit/building/structure";
import { chance } from "../kit/chance";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";

interface SlatBench {
  length: number;
  height: number;
  depth: number;
  wood: Ramp;
  iron: Ramp;
}

export const slatBenches: Record<string, SlatBench> = {
  bench: { length: 1.8, height: 0.95, depth: 0.7, wood: timber.brown, iron: metal.iron },
  pr_bench_park: { length: 1.8, height: 0.87, depth: 0.7, wood: [0x2f4034, 0x55705c, 0x84967f], iron: metal.zinc },
};

/** Slats on two iron frames; one sits with the back to −z. Sun and trousers have worn the seat. */
export function slatBench(name: string, { length, height, depth, wood, iron }: SlatBench): Part[] {
  const structure = new Structure({ holz_latten: wood, metall_gestell: iron }, chance(name));
  putSlats(structure, "holz_latten", "metall_gestell", { length, height, depth });
  return structure.parts();
}

type SlatsSize = Pick<SlatBench, "length" | "height" | "depth">;

function putSlats<Material extends string>(
  structure: Structure<Material>,
  wood: Material,
  iron: Material,
  { length, height, depth }: SlatsSize,
): void {
  const { chance: draw } = structure;
  const [seat, front, back] = [0.44, depth / 2, -depth / 2];
  const lean = Math.atan2(0.17, height - seat);
  for (let i = 0; i < 4; i++) {
    const z = front - 0.1 - i * 0.115;
    // The middle of the seat is worn bright.
    const light = i === 1 || i === 2 ? 0.66 : 0.5;
    structure.box(wood, [length, 0.035, 0.095], [draw.between(-0.004, 0.004), seat - 0.035 - 0.012 * i, z], {
      turned: [-0.04, 0, 0],
      shade: light + draw.between(-0.07, 0.07),
    });
  }
  for (let i = 0; i < 3; i++) {
    const up = 0.1 + (i * (height - seat - 0.1)) / 3;
    structure.box(wood, [length, 0.11, 0.03], [0, seat + up, back + 0.2 - Math.tan(lean) * up], {
      turned: [-lean, 0, 0],
      shade: draw.between(0.42, 0.62),
    });
  }
  for (const side of [-1, 1]) {
    const x = side * (length / 2 - 0.2);
    structure.box(iron, [0.05, seat - 0.04, 0.06], [x, 0, front - 0.07], { shade: 0.4, without: "-y+y" });
    structure.box(iron, [0.05, seat, 0.06], [x, 0, back + 0.05], {
      turned: [0.22, 0, 0],
      shade: 0.36,
      without: "-y+y",
    });
    structure.box(iron, [0.05, height - seat, 0.045], [x, seat - 0.03, back + 0.17], {
      turned: [-lean, 0, 0],
      shade: 0.42,
      without: "-y",
    });
    structure.box(iron, [0.05, 0.045, depth - 0.16], [x, seat - 0.085, 0.02], { shade: 0.34 });
    structure.box(iron, [0.06, 0.03, depth - 0.22], [x, seat + 0.2, 0.05], { shade: 0.55 });
    structure.box(iron, [0.04, 0.2, 0.04], [x, seat, front - 0.1], { shade: 0.4, without: "+y-y" });
  }
}

const cushion: Cut = [
  [0, 0.24],
  [0.06, 0.235],
  [0.105, 0.14],
  [0.12, -0.02],
  [0.1, -0.15],
  [0, -0.17],
];
const ridge: Cut = [
  [-0.02, 0.035],
  [0.03, 0.035],
  [0.055, 0],
  [0.03, -0.035],
  [-0.02, -0.035],
];

/** A slat bench under snow on which nobody has sat. */
export function snowyBench(name: string, isLow: boolean): Part[] {
  const structure = new Structure(
    { holz_latten: timber.brown, metall_gestell: metal.iron, schnee: snow },
    chance(name),
  );
  const [length, height, seat] = [1.7, 0.8, 0.44];
  if (isLow) {
    structure.box("holz_latten", [length, 0.05, 0.5], [0, seat - 0.05, 0.05], { shade: 0.45 });
    structure.box("holz_latten", [length, 0.26, 0.03], [0, 0.53, -0.2], { turned: [-0.4, 0, 0], shade: 0.5 });
    for (const x of [-0.65, 0.65])
      for (const z of [-0.28, 0.28])
        structure.box("metall_gestell", [0.05, seat, 0.06], [x, 0, z], { shade: 0.4, without: "-y+y" });
  } else {
    putSlats(structure, "holz_latten", "metall_gestell", { length, height, depth: 0.7 });
  }
  const along = isLow ? [-1, -0.8, 0.8, 1] : [-1, -0.93, -0.45, 0.1, 0.6, 0.94, 1];
  const thick = (share: number) => (Math.abs(share) === 1 ? 0.7 : 1);
  const sagM = (share: number) => (Math.abs(share) === 1 ? 0.05 : structure.chance.between(0, 0.02));
  bar(
    structure,
    "schnee",
    cushion,
    along.map((share): Point => [(share * length) / 2, seat - 0.012 - sagM(share), 0.05]),
    0.72,
    along.map(thick),
  );
  bar(
    structure,
    "schnee",
    ridge,
    along.map((share): Point => [(share * length) / 2, height - 0.005 - (Math.abs(share) === 1 ? 0.03 : 0), -0.335]),
    0.72,
    along.map(thick),
  );
  return structure.parts();
}
