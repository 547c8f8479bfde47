import type { VillageHouse } from "../../records";
import { adobeRoofM, adobeUpperZ } from "./houseAdobe";
import { besidePlaster, houseColours as colours, oldTiles } from "./houseColours";
import type { HouseDress } from "./houseDress";
import { columnsOf, floorsOf, frontOpenings, type Opening, sideOpenings, type Wing } from "./houseOpenings";
import type { Cover, RoofShape } from "./houseRoof";
import type { Coat, Wall } from "./houseWalls";
import type { WindowLook } from "./houseWindows";

/** All that is decided about a house before it is built. */
export interface HousePlan {
  house: VillageHouse;
  dress: HouseDress;
  isAdobe: boolean;
  coat: Coat;
  /** Colour of the boards or stones at its corners. */
  corners?: number;
  /**
   * Colour of the ledge between the floors of a large plastered house, and of the stones at its corners if `corners` is
   * missing.
   */
  stone?: number;
  /** The colour that its neighbours had better not wear as well. */
  colour: number;
  shape: RoofShape;
  /** Height from the eaves up to the ridge; negative for a flat roof, which lies lower. */
  roofM: number;
  roof: Cover;
  wing?: Wing;
  openings: readonly Opening[];
  look: WindowLook;
  door: number;
  hasChimney: boolean;
  hasPorch: boolean;
  /** Whether it has a balcony, which is the roof above the door, too. */
  hasBalcony: boolean;
  hasDormers: boolean;
  /** Whether it has tall windows, a clock and a bell, in place of what makes a home. */
  isSchool: boolean;
  chance: (salt: number) => number;
}

const firstFloorM = 2.85;
/** Height of a roof, divided by half the house's width. */
const pitches = { home: 0.9, barn: 0.75 };
/** Brightness of tiles in the sun. The colours of a street's tiles are much lighter than they should look. */
const bleached = { street: 0.42, usual: 0.85 };
const plainDress: HouseDress = { shutters: [colours.shutter], doors: [colours.door], surround: colours.frame };
const windowFrames = [colours.frame, colours.frame, 0x5b4030, 0x4a5357];
const curtains = [colours.curtain, colours.curtain, 0xd9b98a, 0xb9c7cf, 0xc98f7c] as const;
const flowers = [0xc8322c, 0xc8322c, 0xd9607e, 0xe8e0d0, 0xd98a2b] as const;

/** School windows are wider and taller than those of homes. */
const tall = (opening: Opening): Opening => (opening.isDoor ? opening : { ...opening, width: 1.05, height: 1.6 });

/**
 * `chance` gives a house the same answers whenever it is built, `random` goes on from one house to the next. `worn`:
 * colours of the houses around it.
 */
export function planHouse(
  house: VillageHouse,
  dress = plainDress,
  chance: (salt: number) => number,
  random: () => number,
  worn: readonly number[] = [],
  isSchool = false,
): HousePlan {
  const { x, z, w, d, h, kind, origin } = house;
  const { cladding } = dress;
  const [isHome, isBarn] = [kind === "house", kind === "barn"];
  const has = (salt: number, share = 0) => isHome && chance(salt) < share;
  const atHome = (salt: number, share = 0) => !isSchool && has(salt, share);
  const oneOf = (list: readonly number[], salt: number) => list[Math.floor(chance(salt) * list.length)];

  const isAdobe = atHome(422, dress.adobe);
  const wall = isBarn && (Math.floor(0.37 * x + 0.53 * z) & 1) === 1 ? colours.barnRed : house.wall;
  const plain: Wall = { colour: wall, surface: isBarn ? "boards" : undefined };
  const isClad = cladding !== undefined && !isAdobe && has(401, cladding.share);
  // Two red houses beside each other would look like one and its copy.
  const fresh = isClad ? cladding.colours.filter((colour) => !worn.includes(colour)) : [];
  const isBelow = isClad && cladding.to === "floor";
  // Cladding that covers the ground floor only is of stone or bricks, any other of boards.
  const cover: Wall = isClad
    ? {
        colour: oneOf(fresh.length > 0 ? fresh : cladding.colours, 402),
        surface: isBelow ? (cladding.isBrick ? "bricks" : "stones") : cladding.isLevel ? "weatherboards" : "boards",
      }
    : plain;
  // On a low house, boards above the ground floor cover the gables only.
  const splitM =
    isClad && cladding.from === "ground" && cladding.to === "ridge" ? 0.2 : h > 4.9 ? firstFloorM : h + 0.2;

  const street = dress.iron ?? (origin === "street" ? dress.street : undefined);
  const board = dress.corners ?? dress.beams ?? dress.balcony ?? colours.door;
  const shape: RoofShape = {
    highM: (w / 2) * (isBarn ? pitches.barn : (street?.pitch ?? pitches.home)),
    gable: has(415, dress.hips) ? 0.62 : 1,
  };
  const accent = dress.accents && oneOf(dress.accents, 424);
  const columns = columnsOf(d);
  const wing: Wing | undefined =
    !dress.snow && atHome(417, dress.wings)
      ? {
          side: chance(418) < 0.5 ? 1 : -1,
          z: -d / 2 + (d / columns) * (columns > 2 ? 1.5 : 0.5),
          halfM: Math.min(1.6, d / columns / 2 - 0.05),
          outM: 1.1,
        }
      : undefined;
  const hasShutters = isHome && !isSchool && (house.wall & 1) === 1;
  const hasBalcony = isHome && !isSchool && dress.balcony !== undefined && floorsOf(h) > 1;
  // Colour of the ledge, the corner stones and the edges of windows on large plastered walls, on which plain windows
  // would hardly show. It is mostly that of the stone or boards on neighbouring houses.
  const stone =
    isHome && !isClad && !isAdobe && !dress.beams && !dress.balcony && floorsOf(h) > 1
      ? (accent ?? dress.corners ?? (cladding ? besidePlaster(oneOf(cladding.colours, 402)) : dress.surround))
      : undefined;
  const upperZ = isAdobe ? adobeUpperZ(house) : d / 2;
  const openings = isBarn
    ? []
    : [
        ...sideOpenings(house, wing, upperZ, hasShutters, isHome && !isSchool && !isAdobe && !dress.beams, chance),
        ...frontOpenings(house, upperZ, hasBalcony),
      ];
  return {
    house,
    dress,
    corners: dress.corners && (accent ?? dress.corners),
    stone,
    isAdobe,
    isSchool,
    shape,
    wing,
    chance,
    coat: { below: isBelow ? cover : plain, above: isBelow ? plain : cover, splitM, tone: 0.9 + 0.14 * chance(407) },
    colour: cover.colour,
    roofM: isAdobe ? adobeRoofM(house) : shape.highM,
    roof: {
      colour: street ? oneOf(street.tiles, 414) : origin === "street" ? oldTiles(house.roof) : house.roof,
      brightness: (street ? bleached.street : bleached.usual) * (0.82 + 0.3 * chance(408)),
      board,
      snow: dress.snow,
      surface: dress.iron && "iron",
    },
    openings: isSchool ? openings.map(tall) : openings,
    look: {
      surround: isClad && dress.iron ? board : (stone ?? accent ?? dress.surround),
      frame: oneOf(windowFrames, 409),
      hasTransom: chance(410) < 0.5,
      curtain: isSchool ? colours.curtain : oneOf(curtains, 419),
      flowers: !dress.snow && atHome(420, 0.5) ? oneOf(flowers, 421) : undefined,
      shutter: hasShutters ? oneOf(dress.shutters, 403) : undefined,
    },
    door: oneOf(dress.doors, 404),
    hasChimney: isHome && random() < 0.85,
    hasBalcony,
    hasPorch: !hasBalcony && atHome(416, dress.porches),
    // From the front, dormers would stick out above a gable that leans back, as if they were another house's roof.
    hasDormers: !wing && !street && shape.gable === 1 && w > 7 && atHome(411, dress.dormers),
  };
}
