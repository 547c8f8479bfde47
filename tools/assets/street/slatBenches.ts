import { metal, timber } from "../kit/building/colours";
import { Structure } from "../kit/building/structure";
import { chance } from "../kit/chance";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";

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
  const { chance: draw } = structure;
  const [seat, front, back] = [0.44, depth / 2, -depth / 2];
  const lean = Math.atan2(0.17, height - seat);
  for (let i = 0; i < 4; i++) {
    const z = front - 0.1 - i * 0.115;
    structure.box("holz_latten", [length, 0.035, 0.095], [draw.between(-0.004, 0.004), seat - 0.035 - 0.012 * i, z], { turned: [-0.04, 0, 0], shade: (i === 1 || i === 2 ? 0.66 : 0.5) + draw.between(-0.07, 0.07) });
  }
  for (let i = 0; i < 3; i++) {
    const up = 0.1 + i * (height - seat - 0.1) / 3;
    structure.box("holz_latten", [length, 0.11, 0.03], [0, seat + up, back + 0.2 - Math.tan(lean) * up], { turned: [-lean, 0, 0], shade: draw.between(0.42, 0.62) });
  }
  for (const side of [-1, 1]) {
    const x = side * (length / 2 - 0.2);
    structure.box("metall_gestell", [0.05, seat - 0.04, 0.06], [x, 0, front - 0.07], { shade: 0.4, without: "-y+y" });
    structure.box("metall_gestell", [0.05, seat, 0.06], [x, 0, back + 0.05], { turned: [0.22, 0, 0], shade: 0.36, without: "-y+y" });
    structure.box("metall_gestell", [0.05, height - seat, 0.045], [x, seat - 0.03, back + 0.17], { turned: [-lean, 0, 0], shade: 0.42, without: "-y" });
    structure.box("metall_gestell", [0.05, 0.045, depth - 0.16], [x, seat - 0.085, 0.02], { shade: 0.34 });
    structure.box("metall_gestell", [0.06, 0.03, depth - 0.22], [x, seat + 0.2, 0.05], { shade: 0.55 });
    structure.box("metall_gestell", [0.04, 0.2, 0.04], [x, seat, front - 0.1], { shade: 0.4, without: "+y-y" });
  }
  return structure.parts();
}
