import { modelBox } from "../../../src/world/scenery/catalog/modelBoxes";
import { modelSpec } from "../../../src/world/scenery/catalog/modelSpec";
import { boarding } from "../kit/building/boards";
import { common, snow } from "../kit/building/colours";
import { cornerPosts, logWall } from "../kit/building/logs";
import { doorIn, windowIn } from "../kit/building/openings";
import { chimney, gableRoof, type RoofForm, roofStones, roofSurface } from "../kit/building/roofs";
import { Structure } from "../kit/building/structure";
import { type Opening, wall, wallFrames, type WallForm } from "../kit/building/walls";
import { chance } from "../kit/chance";
import { placed } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import { balcony, flatWindow, flowerBox } from "./facade";
import type { HouseMaterial } from "./houseMaterial";
import { awning, cellarAndVine, fishingGear, innSign, porch, turret } from "./porches";

type Cover = "plaster" | "boards" | "logs";

/** A house of plaster, boards or logs. How wide, deep and tall it is stands in the program's catalog. */
export interface VillageHouseForm {
  /** Which side looks to the road. */
  front: "gable" | "eaves";
  plinth: number;
  storeyM: number;
  rise: number;
  eaves: number;
  verge: number;
  /** What the walls of each storey are made of, from the ground up; the last one is for the gables. */
  covers: readonly Cover[];
  /**
   * Number of windows in each storey, on the front and on each other wall. On the ground floor, the door takes the
   * place of the front's window number `door`, counted from 0.
   */
  windows: readonly [front: number, side: number];
  door: number;
  /** Size of a window, where it isn't the usual one. */
  pane?: readonly [width: number, height: number];
  hasShutters?: boolean;
  hasFlowers?: boolean;
  hasBalcony?: boolean;
  /** Depth of a roof on posts before the door. */
  porchM?: number;
  /** Whether it is a shop, with panes down to the knee below an awning. */
  isShop?: boolean;
  isInn?: boolean;
  /** Stones lie on its shingles. */
  hasRoofStones?: boolean;
  /** Oars and floats lean and hang beside its door. */
  isFishers?: boolean;
  isSnowy?: boolean;
  /** Its porch has no railing, and bears a board. */
  isStation?: boolean;
  /** Boards in two colours, as on beaches. */
  isStriped?: boolean;
  /** Stones around its windows and a band between its storeys. */
  hasStonework?: boolean;
  /** An arched gate to the barrels, and a vine along the wall. */
  isVintners?: boolean;
  /** What stands on the ridge; if not given, a chimney. */
  crown?: "turret" | "none";
  colours: { walls: Ramp; wood: Ramp; tiles: Ramp; stone: Ramp; shutters: Ramp };
}

export function villageHouse(name: string, form: VillageHouseForm, isLow: boolean): Part[] {
  const {
    front,
    isShop = false,
    porchM = isShop ? 0.87 : 0,
    eaves,
    verge,
    colours: { walls, wood, tiles, stone, shutters },
  } = form;
  const structure = new Structure<HouseMaterial>(
    {
      putz_wand: walls,
      bretter: wood,
      balken: wood,
      dach_ziegel: tiles,
      schnee: snow,
      stein_sockel: stone,
      laden_holz: shutters,
      ...common,
    },
    chance(name),
  );
  const [wide, deep] = modelBox(name) ?? [9, 8];
  const [overFront, overSide] = front === "gable" ? [verge + 0.02, eaves] : [eaves, verge + 0.02];
  const before = Math.max(0, porchM - overFront);
  const [frontM, sideM] = [wide - 2 * overSide, deep - 2 * overFront - before];
  const isTurned = front === "eaves";
  structure.within(placed({ at: [0, 0, -before / 2], turned: [0, isTurned ? -Math.PI / 2 : 0, 0] }), () => {
    const [width, length] = isTurned ? [sideM, frontM] : [frontM, sideM];
    new House(structure, form, { width, length, height: modelSpec(name)?.h ?? 8, isLow }).build();
  });
  return structure.parts();
}

/** Where an opening is; `free` is the room for a shutter on either side of it. */
interface OpeningPlace {
  cover: Cover;
  isDoor?: boolean;
  isFront?: boolean;
  hasFlowers?: boolean;
  free?: number;
}

interface Size {
  width: number;
  length: number;
  height: number;
  isLow: boolean;
}

class House {
  readonly #wood: "bretter" | "balken";
  readonly #storeys: number;

  constructor(
    readonly structure: Structure<HouseMaterial>,
    readonly form: VillageHouseForm,
    readonly size: Size,
  ) {
    this.#wood = form.covers.includes("logs") ? "balken" : "bretter";
    this.#storeys = form.covers.length - 1;
  }

  build(): void {
    const {
      structure,
      form,
      form: { plinth, storeyM, front, hasStonework = false },
      size: { width, length, isLow },
    } = this;
    structure.box("stein_sockel", [width + 0.08, plinth, length + 0.08], [0, 0, 0], { shade: 0.46, without: "-y" });
    for (let storey = 0; storey < this.#storeys; storey++) {
      if (storey > 0 && hasStonework && !isLow) {
        structure.box("stein_sockel", [width + 0.1, 0.15, length + 0.1], [0, plinth + storey * storeyM - 0.1, 0], {
          shade: 0.68,
          without: "-y",
        });
      }
      for (const [side, frame] of Object.entries(wallFrames(width, length, plinth + storey * storeyM))) {
        const isGable = side === "front" || side === "back";
        structure.within(frame, () =>
          this.#storey(storey, isGable ? width : length, isGable, side === (front === "gable" ? "front" : "right")),
        );
      }
    }
    form.covers.slice(0, -1).forEach((cover, storey) => {
      if (cover === "logs" && !isLow)
        cornerPosts(structure, "balken", { width, length, height: storeyM, from: plinth + storey * storeyM });
    });
    for (const side of ["front", "back"] as const) {
      structure.within(wallFrames(width, length, plinth + this.#storeys * storeyM)[side], () =>
        this.#gable(side === "front" && front === "gable"),
      );
    }
    this.#roof();
  }

  #storey(storey: number, width: number, isGable: boolean, isFront: boolean): void {
    const {
      structure,
      form,
      size: { isLow },
    } = this;
    const {
      storeyM,
      plinth,
      windows,
      door,
      pane: [paneM, paneHigh] = [0.95, 1.25],
      isShop = false,
      isSnowy = false,
      isStation = false,
    } = form;
    const cover = form.covers[storey];
    const isTop = storey === this.#storeys - 1;
    const hasDoor = isFront && storey === 0;
    const count = windows[isFront ? 0 : 1];
    const openings = Array.from({ length: count }, (_, i): Opening => {
      const x = ((i + 0.5) / count - 0.5) * width * 0.94;
      if (hasDoor && i === door) return { x, y: 0, width: 1.08, height: 2.12 };
      if (hasDoor && isShop)
        return { x, y: 0.55, width: Math.min(2.1, width / count - 0.5), height: Math.min(1.65, storeyM - 1) };
      return { x, y: 0.88, width: paneM, height: paneHigh };
    })
      .filter((_, i) => !(hasDoor && form.isVintners && i === 0))
      .map((opening) => this.#between(opening, cover, width, storeyM));
    this.#cover(
      cover,
      {
        width,
        height: storeyM,
        openings: isLow ? [] : openings,
        isBelowEaves: isTop && !isGable,
        isOnGround: storey === 0 && plinth < 0.4,
      },
      isGable ? "even" : "odd",
    );
    // Whether these windows have no flower boxes: a balcony has flowers of its own, and below a porch or an awning they
    // would get no rain.
    const isCovered = storey === 0 ? isShop || form.porchM !== undefined : storey === 1 && form.hasBalcony;
    const free = ((width * 0.94) / count - paneM) / 2 - 0.13;
    for (const opening of openings)
      this.#opening(opening, {
        cover,
        isDoor: hasDoor && opening.y === 0,
        isFront,
        free,
        hasFlowers: isFront && !isCovered,
      });
    if (!isFront) return;
    if (storey === 1 && form.hasBalcony) {
      const depth = Math.min(1, form.front === "gable" ? form.verge - 0.15 : form.eaves - 0.1);
      balcony(structure, { wood: this.#wood, width: width * 0.96, depth, y: 0, isBare: isSnowy, isLow });
    }
    if (storey > 0) return;
    if (form.porchM)
      porch(structure, {
        wood: this.#wood,
        tiles: isSnowy ? "schnee" : "dach_ziegel",
        width,
        depth: form.porchM,
        plinth,
        top: storeyM - 0.12,
        door: openings.find(({ y }) => y === 0)!,
        isStation,
        isLow,
      });
    if (isShop) awning(structure, { width: width * 0.94, y: Math.min(2.42, storeyM - 0.2) });
    if (form.isVintners && !isLow)
      cellarAndVine(structure, {
        gateX: -0.36 * width,
        doorX: openings.find(({ y }) => y === 0)!.x,
        width,
        y: storeyM - 0.12,
        foot: -plinth,
      });
    if (form.isInn && !isLow) innSign(structure, { x: width / 2 - 0.3, y: storeyM - 0.25 });
    if (form.isFishers && !isLow) fishingGear(structure, { x: width / 2 - 0.35, foot: -plinth });
  }

  /** Moves the edges of an opening to where two boards or logs meet: they aren't cut lengthwise for a window. */
  #between(opening: Opening, cover: Cover, width: number, height: number): Opening {
    const snapped = (from: number, to: number, step: number) =>
      [from, to].map((edge) => Math.round(edge / step) * step);
    if (cover === "boards") {
      const [from, to] = snapped(opening.x - opening.width / 2, opening.x + opening.width / 2, boardOf(width));
      return { ...opening, x: (from + to) / 2, width: to - from };
    }
    if (cover === "logs") {
      const [from, to] = snapped(opening.y, opening.y + opening.height, logOf(height));
      return { ...opening, y: from, height: to - from };
    }
    return opening;
  }

  #cover(cover: Cover, form: WallForm, ends?: "even" | "odd"): void {
    const {
      structure,
      form: { isStriped = false },
      size: { isLow },
    } = this;
    if (cover === "plaster") wall(structure, "putz_wand", form);
    else if (isLow) wall(structure, this.#wood, { ...form, shade: 0.46 });
    else if (cover === "boards")
      boarding(structure, this.#wood, form, boardOf(form.width), 0, isStriped ? "fenster_rahmen" : undefined);
    else logWall(structure, this.#wood, { ...form, logM: logOf(form.rise ?? form.height), ends });
  }

  #opening(
    opening: Opening,
    { cover, isDoor = false, isFront = false, hasFlowers = false, free = 0 }: OpeningPlace,
  ): void {
    const {
      structure,
      form: { plinth, hasShutters = false, isSnowy = false, isShop = false, porchM, ...form },
      size: { isLow },
    } = this;
    const doorFrame = cover === "plaster" ? "stein_sockel" : this.#wood;
    const isWide = isShop && opening.width > 1.5;
    if (isLow) {
      const shutters = hasShutters && isFront && !isWide ? "laden_holz" : undefined;
      flatWindow(
        structure,
        opening,
        isDoor ? { pane: "laden_holz", frame: doorFrame } : { pane: "fenster_glas", frame: "fenster_rahmen", shutters },
      );
      return;
    }
    const behind = cover === "plaster" ? "putz_wand" : this.#wood;
    if (isDoor) {
      const steps = porchM ? undefined : ({ material: "stein_sockel", height: plinth } as const);
      doorIn(structure, opening, { wall: behind, leaf: "laden_holz", frame: doorFrame, glass: "fenster_glas", steps });
      return;
    }
    const isShuttered = hasShutters && isFront;
    windowIn(structure, opening, {
      wall: behind,
      frame: "fenster_rahmen",
      glass: "fenster_glas",
      bars: isWide ? [2, 0] : [1, 1],
      shutters:
        isShuttered && !isWide ? { material: "laden_holz", width: Math.min(opening.width / 2, free) } : undefined,
      surround: form.hasStonework && cover === "plaster" && !isShuttered ? "stein_sockel" : undefined,
    });
    if (cover !== "plaster" && !isShuttered) casing(structure, opening);
    if (form.hasFlowers && hasFlowers && !isSnowy) flowerBox(structure, opening, { box: "laden_holz" });
  }

  #gable(isFront: boolean): void {
    const {
      form: { covers, rise },
      size: { width, isLow },
    } = this;
    const cover = covers[this.#storeys];
    const high = Math.min(1.15, rise * 0.36);
    const places = rise < 1.2 ? [] : isFront && rise > 2.9 && width > 6.6 ? [-0.85, 0.85] : [0];
    const openings = places.map((x) =>
      this.#between({ x, y: Math.min(0.55, rise * 0.16), width: 0.85, height: high }, cover, width, rise),
    );
    this.#cover(cover, { width, height: 0, rise, openings: isLow ? [] : openings, shade: 0.47 });
    for (const opening of openings) this.#opening(opening, { cover });
  }

  #roof(): void {
    const {
      structure,
      form,
      size: { width, length, height, isLow },
    } = this;
    const wallTop = form.plinth + this.#storeys * form.storeyM;
    const detail = isLow
      ? { rows: form.isSnowy ? 1 : 2, columns: 2 }
      : { rows: form.isSnowy ? 1 : width < 6 ? 10 : 16, columns: 5 };
    const roof: RoofForm<HouseMaterial> = {
      ...form,
      tiles: form.isSnowy ? "schnee" : "dach_ziegel",
      wood: this.#wood,
      width,
      length,
      wallTop,
      sag: Math.min(0.08, length * 0.01),
      snowM: form.isSnowy ? 0.2 : 0,
      ...detail,
    };
    gableRoof(structure, roof);
    if (form.hasRoofStones && !isLow) roofStones(structure, "stein_sockel", roof);
    if (form.crown === "none") return;
    if (form.crown === "turret") {
      turret(structure, { from: wallTop + form.rise - 1, top: height, isTurned: form.front === "eaves", isLow });
      return;
    }
    const [x, y, z] = roofSurface(roof)(1, 0.2, -length * 0.2);
    chimney(structure, { stone: "stein_sockel", at: [x, y - 0.3, z], top: height });
  }
}

const boardOf = (width: number) => width / (2 * Math.round(width / 0.26 / 2));
const logOf = (height: number) => height / Math.round(height / 0.27);

/** Boards around a window, painted like its frame. */
function casing(structure: Structure<HouseMaterial>, { x, y, width, height }: Opening): void {
  const strip = (fromX: number, fromY: number, toX: number, toY: number) =>
    structure.face(
      "fenster_rahmen",
      [
        [fromX, fromY, 0.075],
        [toX, fromY, 0.075],
        [toX, toY, 0.075],
        [fromX, toY, 0.075],
      ],
      0.52,
    );
  const [left, right, top, wide] = [x - width / 2, x + width / 2, y + height, 0.12];
  strip(left - wide, y - wide, left, top + wide);
  strip(right, y - wide, right + wide, top + wide);
  strip(left, top, right, top + wide);
  strip(left, y - wide, right, y);
  // Outer and inner sides of these boards. Logs are round: without the sides, one would look past them behind the
  // boards and into the wall.
  const edge = (from: readonly [number, number], to: readonly [number, number]) =>
    structure.face(
      "fenster_rahmen",
      [
        [...from, 0],
        [...to, 0],
        [...to, 0.075],
        [...from, 0.075],
      ],
      0.36,
    );
  edge([left - wide, top + wide], [left - wide, y - wide]);
  edge([right + wide, y - wide], [right + wide, top + wide]);
  edge([left, y], [left, top]);
  edge([right, top], [right, y]);
  edge([left, top], [right, top]);
}
