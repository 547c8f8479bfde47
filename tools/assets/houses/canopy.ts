import { metal, walls } from "../kit/building/colours";
import { Structure } from "../kit/building/structure";
import { chance } from "../kit/chance";
import { placed } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Point } from "../kit/vectors";
import { roomOf } from "./barns";

/** A folding tent: cloth over four legs, with a valance in two colours. */
export function canopy(name: string): Part[] {
  const structure = new Structure<"stoff" | "stoff_rot" | "metall_beine">(
    {
      stoff: walls.chalk,
      stoff_rot: [0x5a1712, 0xb13a2c, 0xd8705f],
      metall_beine: metal.zinc,
    },
    chance(name),
  );
  const [wide, , high] = roomOf(name);
  const [half, eaves] = [wide / 2, 2.1];
  for (let side = 0; side < 4; side++) {
    structure.within(placed({ turned: [0, (side * Math.PI) / 2, 0] }), () => {
      structure.box("metall_beine", [0.05, eaves, 0.05], [half - 0.06, 0, half - 0.06], {
        shade: 0.5,
        without: "-y+y",
      });
      structure.box("metall_beine", [0.16, 0.02, 0.16], [half - 0.08, 0, half - 0.08], { shade: 0.3, without: "-y" });
      // A point on the cloth, `share` of the way up from the eaves to the top. Cloth sags between its seams.
      const ring = (share: number, across: number): Point => [
        across * half * (1 - share),
        eaves + (high - eaves) * share ** 1.25,
        half * (1 - share),
      ];
      const rows = 4;
      for (let row = 0; row < rows; row++) {
        const [low, top] = [row / rows, (row + 1) / rows];
        for (const [from, to] of [
          [-1, 0],
          [0, 1],
        ]) {
          const corners = [
            ring(low, from),
            ring(low, to),
            ...(row < rows - 1 ? [ring(top, to), ring(top, from)] : [ring(1, 0)]),
          ];
          structure.face("stoff_rot", corners, 0.5 + 0.06 * row + 0.05 * from);
          structure.face("stoff_rot", [...corners].reverse(), 0.2);
        }
      }
      const flaps = 8;
      for (let i = 0; i < flaps; i++) {
        const [from, to] = [i, i + 1].map((edge) => ((2 * edge) / flaps - 1) * half);
        const flap: Point[] = [
          [from, eaves - 0.2, half],
          [(from + to) / 2, eaves - 0.27, half],
          [to, eaves - 0.2, half],
          [to, eaves, half],
          [from, eaves, half],
        ];
        const cloth = i % 2 ? "stoff" : "stoff_rot";
        structure.face(cloth, flap, 0.55);
        structure.face(cloth, flap.reverse(), 0.3);
      }
    });
  }
  return structure.parts();
}
