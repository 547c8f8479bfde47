import { timber } from "../kit/building/colours";
import { Structure } from "../kit/building/structure";
import { pole, ring } from "../kit/building/turned";
import { chance } from "../kit/chance";
import { placed } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";
import { CanoeHull } from "./canoeHull";
import { oar, thwart } from "./fittings";
import { type HullForm, planked } from "./hull";

interface Canoe {
  hull: HullForm;
  /** Height of the keel in metres, for a canoe that lies upside down on trestles. */
  overturnedM?: number;
  /** Height of the floor inside. The surface of a lake must lie below it, since it is drawn inside boats, too. */
  floorM?: number;
  colours: { outside: Ramp; inside: Ramp };
}

const shape: HullForm = {
  length: 4.8,
  beam: 0.86,
  sheer: [0.55, 0.32, 0.55],
  rake: 0.42,
  paintTo: 0.08,
  fullness: 2.6,
};
const ash: Ramp = [0x5f4426, 0xad8452, 0xd8b583];

export const canoes: Record<string, Canoe> = {
  nb_kanu: {
    hull: { ...shape, sheer: [0.58, 0.33, 0.58] },
    colours: { outside: [0x5a1a14, 0xa8392b, 0xcf6b58], inside: ash },
  },
  na_kanu: { hull: shape, floorM: 0.15, colours: { outside: [0x1c3a2c, 0x37684f, 0x6a9779], inside: ash } },
  na_kanu_ufer: { hull: shape, overturnedM: 0.88, colours: { outside: [0x5a1a14, 0xa8392b, 0xcf6b58], inside: ash } },
};

/** An open canoe with its paddle inside, or stored on the shore. */
export function canoe(name: string, { hull: form, overturnedM, floorM = 0.1, colours }: Canoe, isLow: boolean): Part[] {
  const structure = new Structure(
    { bootshaut: colours.outside, innen: colours.inside, holz_leiste: ash, holz_bock: timber.grey as Ramp },
    chance(name),
  );
  const hull = new CanoeHull(form);
  const build = () => {
    planked(structure, hull, {
      outside: ["bootshaut", "bootshaut", "bootshaut"],
      inside: "innen",
      rail: "holz_leiste",
      floor: () => floorM,
      thicknessM: 0.025,
      ...(isLow ? { stations: 7, planks: 1 } : { stations: 14, planks: 3 }),
    });
    for (const [along, deep] of [
      [0.24, 0.24],
      [0.5, 0.08],
      [0.76, 0.22],
    ])
      thwart(structure, "holz_leiste", hull, along, hull.edge(along) - 0.07, deep);
  };
  if (overturnedM === undefined) {
    build();
    if (!isLow) oar(structure, "holz_leiste", [0.2, 0.4, 0.75], [-0.1, 0.32, -0.6], { length: 0.5, width: 0.19 });
    return structure.parts();
  }
  structure.within(placed({ at: [0, overturnedM, 0], turned: [0, 0, Math.PI] }), build);
  for (const z of [-1.25, 1.2]) {
    const top = overturnedM - hull.edge(0.5 + z / form.length) - 0.01;
    pole(structure, "holz_bock", [-0.8, top - 0.04, z], [0.8, top - 0.05, z + 0.04], 0.045, 0.04, isLow ? 3 : 5);
    for (const side of [1, -1]) {
      if (isLow) pole(structure, "holz_bock", [side * 0.62, 0, z], [side * 0.62, top, z], 0.05, 0.05, 3);
      else
        for (const way of [1, -1])
          pole(
            structure,
            "holz_bock",
            [side * 0.66, 0, z + way * 0.2],
            [side * 0.6, top, z - way * 0.05],
            0.035,
            0.03,
            4,
          );
    }
  }
  if (!isLow) {
    oar(structure, "holz_leiste", [0.74, 0.44, -1.2], [0.7, 0.5, 0.6], { length: 0.52, width: 0.19 });
    oar(structure, "holz_leiste", [0.62, 0.5, 1.35], [0.66, 0.5, -0.5], { length: 0.52, width: 0.19 });
  }
  return structure.parts();
}

/** Builds a kayak: narrow and closed, with a hole to sit in. */
export function kayak(name: string): Part[] {
  const structure = new Structure<"bootshaut" | "bootshaut_unten" | "innen" | "holz_paddel">(
    {
      bootshaut: [0x8a5a12, 0xe0a32e, 0xf6cf74],
      bootshaut_unten: [0x8b8b86, 0xdcdbd4, 0xf6f5ef],
      innen: [0x101214, 0x24292d, 0x464e54],
      holz_paddel: [0x22262a, 0x3d444a, 0xb84a30],
    },
    chance(name),
  );
  const hull = new CanoeHull({
    length: 4.2,
    beam: 0.66,
    sheer: [0.42, 0.27, 0.46],
    rake: 0.5,
    paintTo: 0.12,
    fullness: 2.3,
  });
  planked(structure, hull, {
    outside: ["bootshaut_unten", "bootshaut_unten", "bootshaut"],
    inside: "bootshaut",
    rail: "bootshaut",
    floor: (along) => hull.edge(along) - 0.005,
    crown: (along) => 0.09 * Math.sin(Math.PI * along),
    thicknessM: 0.02,
    stations: 14,
    planks: 3,
  });
  const [z, y] = [-0.12, 0.375];
  structure.within(placed({ at: [0, y, z], scaled: [0.62, 1, 1.25] }), () => {
    const hole = Array.from({ length: 12 }, (_, i): Point => [
      Math.sin((i / 6) * Math.PI) * 0.33,
      0,
      Math.cos((i / 6) * Math.PI) * 0.33,
    ]);
    structure.face("innen", hole, 0.1);
    ring(structure, "innen", [0, 0, 0], 0.34, 0.025, { round: 12, shade: 0.5 });
  });
  structure.box("innen", [0.26, 0.1, 0.03], [0, y, z - 0.3], { turned: [-0.25, 0, 0], shade: 0.6, without: "-y" });
  // A paddle has a blade at each end.
  oar(structure, "holz_paddel", [0, y + 0.04, 0.42], [0.17, 0.36, 1.1], { length: 0.42, width: 0.16 });
  oar(structure, "holz_paddel", [0, y + 0.04, 0.42], [-0.17, 0.42, -0.42], { length: 0.42, width: 0.16 });
  return structure.parts();
}
