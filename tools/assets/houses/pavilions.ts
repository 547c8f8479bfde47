import { metal, paint, roofs, timber, walls } from "../kit/building/colours";
import { onRound, roundWall } from "../kit/building/round";
import { Structure } from "../kit/building/structure";
import { chance } from "../kit/chance";
import { placed } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import { roomOf } from "./barns";

/** Eight posts below a pointed roof; the side to the road is open. The program's tables say how large it is. */
export interface PavilionForm {
  floor: number;
  wallTop: number;
  colours: { wood: Ramp; deck: Ramp; roof: Ramp };
}

export const pavilionForms: Record<string, PavilionForm> = {
  pr_gazebo: { floor: 0.32, wallTop: 2.65, colours: { wood: walls.chalk, deck: timber.grey, roof: roofs.slate } },
  na_seepavillon: { floor: 0.6, wallTop: 3.6, colours: { wood: walls.cream, deck: timber.grey, roof: metal.green } },
  nb_strandpavillon: {
    floor: 0.25,
    wallTop: 2.3,
    colours: { wood: paint.blue, deck: timber.grey, roof: [0x5c4a2c, 0xa08a58, 0xcdb985] },
  },
};

export function pavilion(name: string, { floor, wallTop, colours }: PavilionForm, isLow: boolean): Part[] {
  const structure = new Structure<"leisten" | "bretter" | "dach_schindel">(
    { leisten: colours.wood, bretter: colours.deck, dach_schindel: colours.roof },
    chance(name),
  );
  const [wide, , high] = roomOf(name);
  const eighth = Math.PI / 8;
  const eaves = wide / 2 / Math.cos(eighth);
  const radius = 0.84 * eaves;
  // Turned so that flat sides of the octagon look to the road and to both ends.
  structure.within(placed({ turned: [0, eighth, 0] }), () => {
    roundWall(structure, "bretter", {
      rings: [
        [radius + 0.1, 0],
        [radius + 0.1, floor],
        [0.001, floor + 0.01],
      ],
      sides: 8,
      shade: (row) => (row ? 0.6 : 0.36),
    });
    const rise = high - wallTop - 0.35;
    const rows = isLow ? 1 : 8;
    const slope = Array.from(
      { length: rows + 1 },
      (_, i) => [Math.max(0.001, eaves * (1 - i / rows)), wallTop - 0.12 + (rise + 0.12) * (i / rows) ** 1.15] as const,
    );
    roundWall(structure, "dach_schindel", { rings: slope, sides: 8, spread: 0.07 });
    roundWall(structure, "leisten", {
      rings: [
        [0.001, wallTop + 0.1],
        [eaves - 0.01, wallTop - 0.13],
      ],
      sides: 8,
      shade: 0.25,
    });
    structure.box("leisten", [0.1, 0.6, 0.1], [0, high - 0.6, 0], { shade: 0.6, without: "-y" });
    for (let i = 0; i < 8; i++)
      structure.within(onRound(2 * i * eighth, radius - 0.08, floor), () => {
        structure.box("leisten", [0.15, wallTop - floor - 0.1, 0.15], [0, 0, 0], { shade: 0.52, without: "-y+y" });
      });
  });
  const side = 2 * (radius - 0.08) * Math.sin(eighth);
  for (let i = 0; i < 8; i++) {
    structure.within(onRound(2 * i * eighth, (radius - 0.08) * Math.cos(eighth), floor), () => {
      structure.box("leisten", [side, 0.24, 0.08], [0, wallTop - floor - 0.36, 0], { shade: 0.5 });
      if (i === 0) return;
      structure.box("leisten", [side, 0.08, 0.1], [0, 0.9, 0], { shade: 0.58 });
      if (isLow) return;
      structure.box("leisten", [side, 0.06, 0.06], [0, 0.14, 0], { shade: 0.5 });
      const bars = Math.round(side / 0.22);
      for (let bar = 1; bar < bars; bar++)
        structure.box("leisten", [0.045, 0.72, 0.04], [(bar / bars - 0.5) * side, 0.19, 0], {
          shade: 0.52,
          without: "-y+y-x+x",
        });
    });
  }
  const steps = Math.max(1, Math.round(floor / 0.2) - 1);
  const front = (radius + 0.1) * Math.cos(eighth);
  const tread = (wide / 2 - front) / steps;
  for (let i = 0; i < steps; i++) {
    structure.box(
      "bretter",
      [side * 0.8, (floor * (steps - i)) / (steps + 1), tread],
      [0, 0, front + tread * (i + 0.5)],
      { shade: 0.56, without: "-y-z" },
    );
  }
  return structure.parts();
}
