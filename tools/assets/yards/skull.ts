import { lofted, section } from "../kit/building/lofted";
import { Structure } from "../kit/building/structure";
import { chance } from "../kit/chance";
import { placed, shaded, tube } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";

/** The skull of a cow, bleached by the canyon's sun. Its nose points to the road. */
export function skull(name: string): Part[] {
  const structure = new Structure(
    {
      knochen: [0x8a7d66, 0xd6cab0, 0xf3ecdb] as Ramp,
      hoehle: [0x1c1610, 0x2e251b, 0x43372a] as Ramp,
      horn: [0x3a3026, 0x85745c, 0xbfae90] as Ramp,
    },
    chance(name),
  );
  structure.within(placed({ turned: [0.12, 0, 0] }), () => {
    lofted(
      structure,
      "knochen",
      [
        section(-0.24, 0.09, 0.07, 0.24, 0.04),
        section(-0.12, 0.125, 0.05, 0.28, 0.05),
        section(0, 0.105, 0.05, 0.25, 0.05),
        section(0.12, 0.065, 0.06, 0.18, 0.03),
        section(0.24, 0.055, 0.06, 0.13, 0.03),
      ],
      0.55,
      0.08,
    );
    for (const side of [-1, 1]) {
      structure.box("hoehle", [0.012, 0.07, 0.08], [side * 0.115, 0.14, -0.04], {
        turned: [0, -side * 0.18, 0],
        shade: 0.4,
      });
      structure.box("hoehle", [0.03, 0.012, 0.06], [side * 0.022, 0.13, 0.2], { shade: 0.5 });
      const line = [
        [side * 0.08, 0.23, -0.17],
        [side * 0.22, 0.23, -0.18],
        [side * 0.31, 0.28, -0.16],
        [side * 0.335, 0.38, -0.12],
      ] as const;
      structure.add(
        "horn",
        shaded(tube(line, [0.036, 0.032, 0.022, 0.004], 6), ([x]) => 0.75 - Math.abs(x)),
      );
    }
  });
  return structure.parts();
}
