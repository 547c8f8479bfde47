import { lerp } from "../../../src/core/easing";
import { common, metal, paint } from "../kit/building/colours";
import { Structure } from "../kit/building/structure";
import { pole } from "../kit/building/turned";
import { chance } from "../kit/chance";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";
import { cabin } from "./cabin";
import { fender, rope, sail, thwart } from "./fittings";
import { Hull, type HullForm, planked } from "./hull";
import { hemp } from "./rowing";

interface SailingBoat {
  hull: HullForm;
  /** Height of the whole boat, up to the masthead. */
  height: number;
  /** Place of the mast along the hull: 0 at the stern, 1 at the bow. */
  mast: number;
  /** Height of the boom. */
  boom: number;
  /** Whether a spar lifts the upper corner of the sail, in the old manner. */
  gaff?: boolean;
  cabin?: { length: number; width: number; height: number; windows: number };
  colours: { bottom: Ramp; sides: Ramp; top: Ramp; deck: Ramp; cloth: Ramp; spars: Ramp };
}

const white: Ramp = [0x8f9294, 0xe2e2dd, 0xf8f7f2];
const varnish: Ramp = [0x4a2c17, 0x93602f, 0xc8925a];
const teak: Ramp = [0x6b563c, 0xb0946b, 0xd3bb94];
const cloth: Ramp = [0x8f9190, 0xdedcd3, 0xfbf9f2];

export const sailingBoats: Record<string, SailingBoat> = {
  sailboat: {
    hull: {
      length: 4.4,
      beam: 1.66,
      sheer: [0.66, 0.62, 0.84],
      transom: 0.74,
      rake: 0.35,
      paintTo: 0.32,
      fullness: 2.3,
    },
    height: 5,
    mast: 0.63,
    boom: 1.25,
    colours: { bottom: paint.red, sides: varnish, top: white, deck: teak, cloth, spars: varnish },
  },
  pr_sailboat: {
    hull: { length: 7.5, beam: 2.56, sheer: [1.06, 0.98, 1.3], transom: 0.66, rake: 0.9, paintTo: 0.46, fullness: 1.9 },
    height: 10.5,
    mast: 0.6,
    boom: 2.15,
    cabin: { length: 2.7, width: 1.5, height: 0.5, windows: 3 },
    colours: {
      bottom: [0x14202c, 0x24384c, 0x3b566e],
      sides: white,
      top: paint.blue,
      deck: teak,
      cloth,
      spars: metal.zinc,
    },
  },
  nb_segelboot: {
    hull: { length: 6.4, beam: 2.26, sheer: [1, 0.86, 1.3], transom: 0.6, rake: 0.5, paintTo: 0.45, fullness: 2 },
    height: 8,
    mast: 0.66,
    boom: 1.75,
    gaff: true,
    cabin: { length: 1.7, width: 1.25, height: 0.42, windows: 2 },
    colours: {
      bottom: paint.red,
      sides: [0x16242e, 0x2c4454, 0x56707f],
      top: white,
      deck: teak,
      cloth: [0x5c2a1c, 0xa85a3c, 0xcf8360],
      spars: varnish,
    },
  },
};

/** Builds a boat under sail, in a light wind from the side. */
export function sailingBoat(name: string, form: SailingBoat, isLow: boolean): Part[] {
  const { hull: shape, height, mast, boom, gaff = false, cabin: house, colours } = form;
  const structure = new Structure(
    {
      rumpf_unten: colours.bottom,
      rumpf: colours.sides,
      rumpf_oben: colours.top,
      deck: colours.deck,
      segel: colours.cloth,
      spiere: colours.spars,
      fenster_glas: common.fenster_glas as Ramp,
      tau: hemp,
    },
    chance(name),
  );
  const hull = new Hull(shape);
  const well = shape.paintTo + 0.06;
  // Place along the hull where the deck begins; behind it the boat is open, for those who sit there.
  const closedFrom = house ? 0.36 : 0.58;
  planked(structure, hull, {
    outside: ["rumpf_unten", "rumpf", "rumpf_oben"],
    inside: "deck",
    rail: "spiere",
    floor: (along) => (along < closedFrom ? well : hull.edge(along) - 0.03),
    ...(isLow ? { stations: 5, planks: 1 } : { planks: 4, stations: 12 }),
  });
  const foot: Point = [0, hull.edge(mast) - 0.05, hull.z(mast)];
  const deckAt = (along: number) => hull.edge(along) - 0.03;
  if (house) {
    const back = hull.z(closedFrom + 0.03);
    const middle = closedFrom + 0.03 + house.length / 2 / shape.length;
    cabin(
      structure,
      { wall: "rumpf_oben", roof: "deck", glass: "fenster_glas" },
      {
        at: [0, deckAt(middle) - 0.02, back + house.length / 2],
        ...house,
        lean: [0.1, 0.35],
        windows: [house.windows, 0, 0],
        panes: [0.35, 0.75],
        eaves: 0.02,
      },
      isLow,
    );
  }
  const [sides, round] = isLow ? [3, 3] : [6, 3];
  const top: Point = [0, height, foot[2] - 0.015 * height];
  pole(structure, "spiere", foot, top, 0.008 * height + 0.01, 0.004 * height + 0.006, sides);
  const masthead = (share: number): Point => [0, lerp(foot[1], top[1], share), lerp(foot[2], top[2], share)];
  const end = hull.z(0.03);
  const [tack, clew]: Point[] = [
    [0, boom, foot[2] - 0.09],
    [0.06 * shape.length, boom - 0.02, end],
  ];
  pole(
    structure,
    "spiere",
    [tack[0], tack[1] - 0.05, tack[2]],
    [clew[0], clew[1] - 0.05, clew[2] - 0.05],
    0.04,
    0.03,
    sides,
  );
  const size = isLow ? { rows: 3, columns: 1 } : { rows: 7, columns: 4 };
  const belly = 0.042 * shape.length;
  const throat = masthead(gaff ? 0.66 : 0.97);
  const peak: Point = gaff
    ? [0.24, height * 0.965, lerp(foot[2], end, 0.52)]
    : [throat[0] + 0.01, throat[1], throat[2] - 0.1];
  const behind = ([x, y, z]: Point): Point => [x, y, z - 0.07];
  sail(structure, "segel", { corners: [tack, clew, peak, behind(throat)], belly, ...size });
  if (gaff) pole(structure, "spiere", throat, [peak[0] + 0.03, peak[1] + 0.05, peak[2] - 0.07], 0.035, 0.025, sides);
  const bow: Point = [0, hull.edge(0.97) + 0.06, hull.z(0.965)];
  const stay = masthead(gaff ? 0.86 : 0.84);
  const along = (share: number): Point => [0, lerp(bow[1], stay[1], share), lerp(bow[2], stay[2], share)];
  const [, headY, headZ] = along(0.93);
  const jib: [Point, Point, Point, Point] = [
    along(0.03),
    [0.16 * shape.beam, boom - 0.12, foot[2] - 0.1],
    [0.02, headY, headZ - 0.04],
    along(0.93),
  ];
  sail(structure, "segel", { corners: jib, belly: belly * 0.9, ...size, columns: isLow ? 1 : 3 });
  if (isLow) return structure.parts();
  const wire = (from: Point, to: Point) => {
    pole(structure, "spiere", from, to, 0.009, 0.009, round, 0.3);
  };
  wire(bow, stay);
  for (const side of [1, -1]) wire(hull.at(mast - 0.05, hull.edge(mast - 0.05), side, 0.03), masthead(0.86));
  const helm = hull.z(0.1);
  pole(
    structure,
    "spiere",
    [0, hull.edge(0) + 0.08, hull.z(0.01)],
    [0.1, hull.edge(0.1) + 0.14, helm + 0.16 * shape.length],
    0.022,
    0.018,
    4,
  );
  structure.box("spiere", [0.04, hull.edge(0) - 0.1, 0.16], [0, 0.16, hull.z(0) - 0.01], { shade: 0.4, without: "-y" });
  for (const place of [0.14, 0.28]) thwart(structure, "deck", hull, place, lerp(well, hull.edge(place), 0.55), 0.3);
  rope(structure, "tau", [0.05, deckAt(0.8), hull.z(0.8)], 0.09);
  for (const place of [0.3, 0.55]) fender(structure, "rumpf_oben", hull, place, -1, 0.36);
  return structure.parts();
}
