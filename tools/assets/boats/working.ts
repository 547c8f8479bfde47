import { common, metal, paint } from "../kit/building/colours";
import { Structure } from "../kit/building/structure";
import { pole, ring, turned } from "../kit/building/turned";
import { chance } from "../kit/chance";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";
import { cabin } from "./cabin";
import { Hull, type HullForm, planked } from "./hull";

interface MotorBoat {
  hull: HullForm;
  deck: number;
  /** Place along the hull, 0 at the stern and 1 at the stem, from which on the deck lies nearly as high as the rail. */
  foredeck: number;
  /** The wheelhouse; `z` is the place of its middle. */
  house: {
    z: number;
    width: number;
    length: number;
    height: number;
    lean: readonly [sides: number, front: number];
    windows: readonly [sides: number, front: number, back: number];
  };
  /** The mast's place on z and the height of its top; `boom` is where a boom ends. */
  mast: { z: number; top: number; boom?: { z: number; y: number } };
  isFishing: boolean;
  colours: { bottom: Ramp; sides: Ramp; top: Ramp; house: Ramp; deck: Ramp; net: Ramp };
}

const white: Ramp = [0x8d8f8d, 0xe0ddd3, 0xf7f4ea];
const worn: Ramp = [0x554a3c, 0x8f8069, 0xb5a58a];

export const motorBoats: Record<string, MotorBoat> = {
  pr_fishing_boat: {
    hull: { length: 8, beam: 2.66, sheer: [1.28, 1.1, 2], transom: 0.7, rake: 0.9, paintTo: 0.54, fullness: 2.3 },
    deck: 0.74,
    foredeck: 0.74,
    house: { z: -0.9, width: 1.5, length: 1.9, height: 2.05, lean: [0.05, 0.18], windows: [2, 3, 1] },
    mast: { z: -2, top: 5.96, boom: { z: -3.7, y: 3.6 } },
    isFishing: true,
    colours: {
      bottom: paint.red,
      sides: [0x1f3f57, 0x3c6f92, 0x74a0ba],
      top: white,
      house: white,
      deck: worn,
      net: [0x1e3b38, 0x3f6f66, 0x6f9c8e],
    },
  },
  fishing_boat: {
    hull: { length: 5.2, beam: 1.8, sheer: [0.78, 0.68, 1.16], transom: 0.68, rake: 0.5, paintTo: 0.36, fullness: 2.2 },
    deck: 0.4,
    foredeck: 0.8,
    house: { z: 0.55, width: 1, length: 1.05, height: 1.35, lean: [0.05, 0.14], windows: [1, 2, 0] },
    mast: { z: -0.02, top: 2.5 },
    isFishing: true,
    colours: {
      bottom: [0x23323a, 0x3d5560, 0x64808b],
      sides: white,
      top: paint.green,
      house: [0x7c5a26, 0xc99a4e, 0xe6c283],
      deck: worn,
      net: [0x5a3320, 0x9a5f38, 0xc48c5e],
    },
  },
  nb_fischkutter: {
    hull: { length: 8.6, beam: 2.86, sheer: [1.7, 1.38, 2.5], rake: 0.7, transom: 0.5, paintTo: 0.7, fullness: 2.3 },
    deck: 0.95,
    foredeck: 0.78,
    house: { z: -2, width: 1.6, length: 1.8, height: 2.25, lean: [0.04, 0.1], windows: [2, 3, 1] },
    mast: { z: 1.1, top: 6, boom: { z: -1.9, y: 4.5 } },
    isFishing: true,
    colours: {
      bottom: [0x2a1712, 0x6b2f24, 0x935042],
      sides: [0x1c3a2c, 0x386552, 0x678f7b],
      top: white,
      house: white,
      deck: worn,
      net: [0x23405c, 0x44719a, 0x7da2c0],
    },
  },
  nb_motorboot: {
    hull: { length: 6.4, beam: 2.36, sheer: [1.34, 1.3, 1.66], transom: 0.82, rake: 1.1, paintTo: 0.64, fullness: 2 },
    deck: 0.78,
    foredeck: 0.5,
    house: { z: 0.25, width: 1.7, length: 2.1, height: 1.05, lean: [0.16, 0.7], windows: [2, 2, 0] },
    mast: { z: -0.55, top: 4 },
    isFishing: false,
    colours: {
      bottom: [0x14202c, 0x24384c, 0x3b566e],
      sides: white,
      top: paint.blue,
      house: white,
      deck: [0x7a6547, 0xb99d74, 0xd8c29c],
      net: paint.red,
    },
  },
};

/** A boat with a wheelhouse: fishermen's with nets and boxes on deck, or somebody's for Sundays. */
export function motorBoat(name: string, form: MotorBoat, isLow: boolean): Part[] {
  const { hull: shape, deck, foredeck, house, mast, isFishing, colours } = form;
  const structure = new Structure(
    {
      rumpf_unten: colours.bottom,
      rumpf: colours.sides,
      rumpf_oben: colours.top,
      aufbau: colours.house,
      deck: colours.deck,
      netz: colours.net,
      metall_mast: metal.zinc as Ramp,
      fenster_glas: common.fenster_glas as Ramp,
    },
    chance(name),
  );
  const hull = new Hull(shape);
  planked(structure, hull, {
    outside: ["rumpf_unten", "rumpf", "rumpf_oben"],
    inside: isFishing ? "deck" : "aufbau",
    rail: "aufbau",
    floorBoards: "deck",
    floor: (along) => (along < foredeck ? deck : hull.edge(along) - (isFishing ? 0.22 : 0.03)),
    thicknessM: 0.07,
    ...(isLow ? { stations: 5, planks: 2 } : { planks: 3, stations: 11 }),
  });
  const foot = isFishing ? deck : hull.edge(0.5) - 0.05;
  cabin(
    structure,
    { wall: "aufbau", roof: "rumpf_oben", glass: "fenster_glas" },
    { ...house, at: [0, foot, house.z], panes: isFishing ? [0.56, 0.86] : [0.3, 0.86] },
    isLow,
  );
  const [sides, wires] = isLow ? [3, 3] : [6, 3];
  const thick = mast.top > 4.5 ? 0.07 : 0.028;
  const onHouse = Math.abs(mast.z - house.z) < house.length / 2;
  const top: Point = [0, mast.top, mast.z];
  pole(structure, "metall_mast", [0, onHouse ? foot + house.height : deck, mast.z], top, thick, thick * 0.6, sides);
  if (mast.boom) {
    const tip: Point = [0, mast.boom.y, mast.boom.z];
    pole(
      structure,
      "metall_mast",
      [0, foot + house.height + 0.25, mast.z + (mast.boom.z > mast.z ? 0.08 : -0.08)],
      tip,
      0.045,
      0.035,
      sides,
    );
    pole(structure, "metall_mast", [0, mast.top - 0.25, mast.z], tip, 0.012, 0.012, wires);
    pole(
      structure,
      "metall_mast",
      [0, mast.top - 0.25, mast.z],
      [0, hull.edge(0.96), hull.z(0.95)],
      0.012,
      0.012,
      wires,
    );
  }
  if (isLow) return structure.parts();
  const shroudsAt = 0.5 + mast.z / shape.length - 0.06;
  for (const side of mast.boom ? [1, -1] : []) {
    const [x, , z] = hull.at(shroudsAt, 9, side, 0.04);
    pole(structure, "metall_mast", [0, mast.top - 0.3, mast.z], [x, hull.edge(shroudsAt), z], 0.01, 0.01, wires);
  }
  // A small worn pennant.
  const flag: Point[] = [
    [0, mast.top - 0.04, mast.z - 0.03],
    [0.04, mast.top - 0.1, mast.z - 0.42],
    [0, mast.top - 0.26, mast.z - 0.03],
  ];
  structure.face("netz", flag, 0.6);
  structure.face("netz", flag.reverse(), 0.5);
  ring(structure, "netz", [house.width / 2 - 0.01, foot + 0.35 * house.height, house.z - 0.1], 0.21, 0.045, {
    turned: [0, Math.PI / 2, 0],
    round: 9,
    shade: 0.6,
  });
  if (!isFishing) {
    rail(structure, hull);
    return structure.parts();
  }
  const { chance: draw } = structure;
  const free = mast.z > house.z ? [hull.z(0.64), hull.z(0.5)] : [hull.z(0.66), house.z - house.length / 2 - 0.75];
  const wide = hull.at(0.6, deck, 1, 0.1)[0];
  // A heap of net, and boxes for the catch.
  const heap = 0.62 * wide;
  turned(
    structure,
    "netz",
    [
      [heap, 0],
      [heap * 0.86, 0.16],
      [heap * 0.6, 0.27],
      [heap * 0.2, 0.36],
      [0.001, 0.33],
    ],
    [-0.25 * wide, deck, free[0]],
    9,
    0.4,
  );
  for (let i = 0; i < 5; i++) {
    const float: Point = [
      -0.25 * wide + draw.between(-0.6, 0.6) * heap,
      deck + 0.22,
      free[0] + draw.between(-0.6, 0.6) * heap,
    ];
    ring(structure, "rumpf_oben", float, 0.045, 0.03, { round: 5, sides: 3, shade: 0.7 });
  }
  for (const [x, y, turn] of [
    [0.3, 0, 0.1],
    [0.28, 0.22, -0.12],
    [-0.3, 0, 0.3],
  ]) {
    structure.box("aufbau", [0.62 * wide, 0.2, 0.42], [x * 1.4 * wide, deck + y, free[1]], {
      turned: [0, turn, 0],
      shade: draw.between(0.32, 0.5),
      without: "-y",
    });
  }
  for (const place of [0.28, 0.56]) {
    for (const side of [1, -1]) {
      const [x, y, z] = hull.at(place, hull.edge(place) - 0.3, side);
      ring(structure, "metall_mast", [x + side * 0.03, y, z], 0.17, 0.06, {
        turned: [0, Math.PI / 2, 0],
        round: 8,
        sides: 3,
        shade: 0,
      });
    }
  }
  return structure.parts();
}

/** A rail around the foredeck. */
function rail<Material extends string>(structure: Structure<Material | "metall_mast">, hull: Hull): void {
  const posts = [0.6, 0.74, 0.88, 0.985];
  for (const side of [1, -1]) {
    const heads = posts.map((along): Point => {
      const [x, , z] = hull.at(along, hull.edge(along), side, 0.06);
      return [x, hull.edge(along) + 0.42, z];
    });
    heads.forEach((head, i) => {
      pole(structure, "metall_mast", [head[0], head[1] - 0.42, head[2]], head, 0.014, 0.014, 3, 0.6);
      if (i > 0) pole(structure, "metall_mast", heads[i - 1], head, 0.016, 0.016, 3, 0.6);
    });
  }
}
