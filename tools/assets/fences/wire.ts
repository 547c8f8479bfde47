import { metal, timber } from "../kit/building/colours";
import { roundWall } from "../kit/building/round";
import { Structure } from "../kit/building/structure";
import { chance } from "../kit/chance";
import { placed, shaded, tube } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Point } from "../kit/vectors";

/** An electric fence: two wires and a white band that cattle see, on a peeled post. */
export function wireFence(name: string): Part[] {
  const structure = new Structure({ pfosten: timber.silver, metall_draht: metal.zinc, stoff_band: [0x9a9a94, 0xdedfda, 0xffffff], isolator: metal.iron }, chance(name));
  const [length, height] = [3.5, 1.17];
  const post = -length / 2 + 0.08;
  structure.within(placed({ at: [post, 0, -0.03], turned: [0.03, 0, 0.035] }), () =>
    roundWall(structure, "pfosten", { rings: [[0.066, 0], [0.06, height - 0.05], [0.045, height - 0.01], [0.001, height]], sides: 7, shade: (row) => 0.45 + 0.15 * row, spread: 0.08 }));
  const line = (y: number, sag: number): Point[] => [[-length / 2, y, 0.055], [-length / 6, y - sag, 0.055], [length / 6, y - sag, 0.055], [length / 2, y, 0.055]];
  for (const y of [0.42, 0.72]) structure.add("metall_draht", shaded(tube(line(y, 0.02), [0.007, 0.007, 0.007, 0.007], 3), () => 0.6));
  const band = line(1, 0.035);
  for (let i = 1; i < band.length; i++) {
    const [[fromX, fromY, z], [toX, toY]] = [band[i - 1], band[i]];
    const corners: Point[] = [[fromX, fromY - 0.02, z], [toX, toY - 0.02, z], [toX, toY + 0.02, z], [fromX, fromY + 0.02, z]];
    structure.face("stoff_band", corners, 0.7);
    structure.face("stoff_band", corners.toReversed(), 0.5);
  }
  for (const y of [0.42, 0.72, 1]) structure.box("isolator", [0.045, 0.06, 0.035], [post - 0.035 * y, y - 0.03, 0.045], { shade: 0.3, without: "-z" });
  return structure.parts();
}
