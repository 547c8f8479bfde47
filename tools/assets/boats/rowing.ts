import { paint, timber } from "../kit/building/colours";
import { Structure } from "../kit/building/structure";
import { pole, turned } from "../kit/building/turned";
import { chance } from "../kit/chance";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import { fender, oar, rope, thwart } from "./fittings";
import { Hull, type HullForm, planked } from "./hull";

interface RowingBoat {
  hull: HullForm;
  floor: number;
  benches: readonly number[];
  colours: { bottom: Ramp; sides: Ramp; top: Ramp; inside: Ramp };
  /** Height of a stem that stands above the rail, as fishermen of the south like it. */
  stem?: number;
}

const whitewash: Ramp = [0x8b877b, 0xd9d5c8, 0xf3f0e6];
const weathered: Ramp = [0x4f4334, 0x94826a, 0xc2b08f];
export const hemp: Ramp = [0x6a5a40, 0xa8956f, 0xd4c39b];

export const rowingBoats: Record<string, RowingBoat> = {
  pr_rowboat: {
    hull: { length: 3.6, beam: 1.36, sheer: [0.52, 0.44, 0.67], transom: 0.62, paintTo: 0.2, fullness: 2.1 },
    floor: 0.2,
    benches: [0.13, 0.44, 0.72],
    colours: {
      bottom: [0x2a2018, 0x523d2a, 0x77583c],
      sides: [0x4b3320, 0x8d6440, 0xb98a5b],
      top: paint.green,
      inside: weathered,
    },
  },
  nb_ruderboot_a: {
    hull: { length: 3.6, beam: 1.36, sheer: [0.54, 0.46, 0.68], transom: 0.66, paintTo: 0.23, fullness: 2.3 },
    floor: 0.23,
    benches: [0.13, 0.45, 0.74],
    colours: { bottom: paint.red, sides: whitewash, top: paint.blue, inside: [0x4c6672, 0x86a3ad, 0xb4cad0] },
  },
  nb_ruderboot_b: {
    hull: { length: 3.9, beam: 1.46, sheer: [0.66, 0.5, 0.78], paintTo: 0.23, fullness: 2 },
    floor: 0.23,
    benches: [0.24, 0.47, 0.72],
    colours: {
      bottom: [0x35241b, 0x62402e, 0x885c42],
      sides: [0x274f63, 0x4584a0, 0x78adc2],
      top: [0x8f7a3a, 0xd8b75a, 0xf0d88a],
      inside: whitewash,
    },
  },
  nb_boot_holz: {
    hull: { length: 5, beam: 1.76, sheer: [0.98, 0.76, 1.12], paintTo: 0.36, fullness: 2.1 },
    floor: 0.36,
    benches: [0.2, 0.44, 0.68],
    stem: 1.4,
    colours: { bottom: paint.red, sides: timber.brown, top: whitewash, inside: weathered },
  },
};

/** An open boat as anglers and fishermen have it, with its oars inside. */
export function rowingBoat(name: string, { hull: form, floor, benches, colours, stem }: RowingBoat): Part[] {
  const structure = new Structure(
    {
      bootshaut_unten: colours.bottom,
      bootshaut: colours.sides,
      bootshaut_oben: colours.top,
      innen: colours.inside,
      holz_leiste: weathered,
      tau: hemp,
      metall_eimer: [0x4c5356, 0x8b9497, 0xc3cacc] as Ramp,
    },
    chance(name),
  );
  const hull = new Hull(form);
  planked(structure, hull, {
    outside: ["bootshaut_unten", "bootshaut", "bootshaut_oben"],
    inside: "innen",
    rail: "holz_leiste",
    floor: () => floor,
    floorBoards: "holz_leiste",
  });
  const seat = form.sheer[1] - 0.13;
  for (const [i, along] of benches.entries())
    thwart(structure, "holz_leiste", hull, along, seat, i === 0 ? 0.36 : 0.23);
  // Ribs hold the planks.
  for (const along of [0.3, 0.58, 0.82]) {
    for (const side of [1, -1]) {
      const [low, high] = [hull.at(along, floor, side, 0.06), hull.at(along, hull.edge(along), side, 0.06)];
      pole(structure, "holz_leiste", low, high, 0.02, 0.02, 3, 0.3);
    }
  }
  const reach = form.length / 2;
  oar(structure, "holz_leiste", [0.3, seat + 0.07, -reach * 0.55], [0.13, seat + 0.07, reach * 0.42]);
  oar(structure, "holz_leiste", [-0.34, seat + 0.07, -reach * 0.62], [-0.06, seat + 0.1, reach * 0.38]);
  const rowlock = 0.36;
  for (const side of [1, -1]) {
    const [x, y, z] = hull.at(rowlock, hull.edge(rowlock), side, 0.03);
    structure.box("metall_eimer", [0.03, 0.09, 0.025], [x, y + 0.02, z - 0.05], { shade: 0.4, without: "-y" });
    structure.box("metall_eimer", [0.03, 0.09, 0.025], [x, y + 0.02, z + 0.05], { shade: 0.4, without: "-y" });
  }
  rope(structure, "tau", [0, floor + 0.02, hull.z(0.84)], 0.1 * form.beam);
  turned(
    structure,
    "metall_eimer",
    [
      [0.07, 0],
      [0.1, 0.2],
      [0.085, 0.2],
      [0.06, 0.03],
      [0.001, 0.03],
    ],
    [0.24, floor, hull.z(0.3)],
    7,
    0.4,
  );
  fender(structure, "tau", hull, 0.5, 1, 0.26);
  const [, head, z] = hull.at(1, hull.edge(1), 1);
  const top = stem ?? head + 0.02;
  structure.box("holz_leiste", [0.07, top - head + 0.16, 0.09], [0, head - 0.16, z - 0.05], {
    shade: 0.5,
    without: "-y",
  });
  return structure.parts();
}
