import { metal, timber } from "../kit/building/colours";
import { roundWall } from "../kit/building/round";
import { Structure } from "../kit/building/structure";
import { chance } from "../kit/chance";
import { placed } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Point } from "../kit/vectors";

/**
 * An electric fence: two wires and a white band that cattle see, on a peeled post. Far away a wire is thinner than a
 * pixel and breaks into dashes: in the colour of dry grass nobody sees them there.
 */
export function wireFence(name: string): Part[] {
  const structure = new Structure(
    {
      pfosten: timber.silver,
      metall_draht: [0x4f5638, 0x7c8458, 0xa2a97e],
      stoff_band: [0x9a9a94, 0xdedfda, 0xffffff],
      isolator: metal.iron,
    },
    chance(name),
  );
  const [length, height] = [3.5, 1.17];
  const post = -length / 2 + 0.08;
  structure.within(placed({ at: [post, 0, -0.03], turned: [0.03, 0, 0.035] }), () =>
    roundWall(structure, "pfosten", {
      rings: [
        [0.066, 0],
        [0.06, height - 0.05],
        [0.045, height - 0.01],
        [0.001, height],
      ],
      sides: 7,
      shade: (row) => 0.45 + 0.15 * row,
      spread: 0.08,
    }),
  );
  const line = (y: number, sag: number): Point[] => [
    [-length / 2, y, 0.055],
    [-length / 6, y - sag, 0.055],
    [length / 6, y - sag, 0.055],
    [length / 2, y, 0.055],
  ];
  const strip = (material: "metall_draht" | "stoff_band", points: readonly Point[], half: number) => {
    for (let i = 1; i < points.length; i++) {
      const [[fromX, fromY, z], [toX, toY]] = [points[i - 1], points[i]];
      const corners: Point[] = [
        [fromX, fromY - half, z],
        [toX, toY - half, z],
        [toX, toY + half, z],
        [fromX, fromY + half, z],
      ];
      structure.face(material, corners, 0.7);
      structure.face(material, corners.toReversed(), 0.5);
    }
  };
  for (const y of [0.42, 0.72]) strip("metall_draht", line(y, 0.02), 0.008);
  strip("stoff_band", line(1, 0.035), 0.02);
  for (const y of [0.42, 0.72, 1])
    structure.box("isolator", [0.045, 0.06, 0.035], [post - 0.035 * y, y - 0.03, 0.045], { shade: 0.3, without: "-z" });
  return structure.parts();
}
