import { archedDoor, archedWindow, roundPane } from "../kit/building/arches";
import { common, snow } from "../kit/building/colours";
import { gableRoof } from "../kit/building/roofs";
import { roundWall } from "../kit/building/round";
import { Structure } from "../kit/building/structure";
import { beam } from "../kit/building/timber";
import { wall, wallFrames } from "../kit/building/walls";
import { chance } from "../kit/chance";
import { placed } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";
import { roomOf } from "./barns";

/** A nave with its door to the road, a round choir or a tower behind it. The program's tables say how large it is. */
export interface ChurchForm {
  wallTop: number;
  rise: number;
  eaves: number;
  verge: number;
  /** The tower stands in front of the nave, behind it, or on its ridge. */
  tower: { stands: "front" | "back" | "ridge"; width: number; top: number; cap: "spire" | "onion" };
  /** How deep the round choir is; 0 where a tower stands in its place. */
  choirM: number;
  windows: number;
  isSnowy?: boolean;
  colours: { walls: Ramp; stone: Ramp; tiles: Ramp; cap: Ramp; wood: Ramp };
}

type Material =
  | "putz_wand"
  | "stein_sockel"
  | "dach_ziegel"
  | "schnee"
  | "dach_schiefer"
  | "kuppel"
  | "tuer_holz"
  | "fenster_glas"
  | "gold";

export function church(name: string, form: ChurchForm, isLow: boolean): Part[] {
  const { wallTop, rise, eaves, verge, tower, choirM, isSnowy = false, colours } = form;
  const tiles = isSnowy ? "schnee" : "dach_ziegel";
  const structure = new Structure<Material>(
    {
      putz_wand: colours.walls,
      stein_sockel: colours.stone,
      dach_ziegel: colours.tiles,
      schnee: snow,
      dach_schiefer: colours.cap,
      kuppel: colours.cap,
      tuer_holz: colours.wood,
      fenster_glas: common.fenster_glas,
      gold: [0x5a4315, 0xb8923a, 0xf0d38a],
    },
    chance(name),
  );
  const [wide, deep, high] = roomOf(name);
  const width = wide - 2 * eaves;
  // Where the nave begins and ends on z. A tower at one end stands partly inside of it.
  const from = tower.stands === "back" ? 0.72 * tower.width - deep / 2 : choirM - deep / 2;
  const to = tower.stands === "front" ? deep / 2 - 0.72 * tower.width : deep / 2 - verge - 0.02;
  const length = to - from;
  structure.within(placed({ at: [0, 0, (from + to) / 2] }), () => {
    structure.box("stein_sockel", [width + 0.16, 0.55, length + 0.16], [0, 0, 0], { without: "-y" });
    for (const [side, frame] of Object.entries(wallFrames(width, length))) {
      const isGable = side === "front" || side === "back";
      structure.within(frame, () => {
        wall(structure, "putz_wand", {
          width: isGable ? width : length,
          height: wallTop,
          rise: isGable ? rise : 0,
          isBelowEaves: !isGable && !isLow,
        });
        if (!isGable) naveSide(structure, form, length, isLow);
        else if (side === "front" && tower.stands !== "front") frontOf(structure, form, isLow);
      });
    }
    const detail = isLow ? { rows: 1, columns: 2 } : { rows: isSnowy ? 1 : 17, columns: 6 };
    gableRoof<Material>(structure, {
      tiles,
      wood: "tuer_holz",
      width,
      length,
      wallTop,
      rise,
      eaves,
      verge,
      sag: 0.07,
      snowM: isSnowy ? 0.16 : 0,
      ...detail,
    });
  });
  if (choirM > 0)
    choir(structure, {
      tiles,
      at: [0, 0, from],
      radius: Math.min(choirM - 0.35, 0.42 * width),
      wallTop: 0.86 * wallTop,
      rise: 0.7 * rise,
      isLow,
    });
  if (tower.stands === "ridge") {
    structure.within(placed({ at: [0, 0, to - 0.75 * tower.width] }), () =>
      steeple(structure, form, { from: wallTop + 0.7 * rise, high, windowM: 0.42, isLow }),
    );
    return structure.parts();
  }
  const side = tower.stands === "front" ? 1 : -1;
  // Size of door, clocks and windows in the tower: 1 where it is 5.2 m wide.
  const size = tower.width / 5.2;
  structure.within(placed({ at: [0, 0, (side * (deep - tower.width - 0.16)) / 2] }), () => {
    structure.box("stein_sockel", [tower.width + 0.16, 0.8, tower.width + 0.16], [0, 0, 0], { without: "-y" });
    steeple(structure, form, { from: 0, high, windowM: 0.95 * size, isLow });
    if (tower.stands === "front")
      structure.within(placed({ at: [0, 0, tower.width / 2] }), () => {
        portal(structure, isLow, Math.max(0.75, size));
        archedWindow(
          structure,
          { x: 0, y: 5.2 * size, width: 0.8 * size, height: 1.8 * size },
          { frame: "stein_sockel", glass: "fenster_glas", isLow },
        );
      });
  });
  return structure.parts();
}

function naveSide(
  structure: Structure<Material>,
  { wallTop, windows }: ChurchForm,
  length: number,
  isLow: boolean,
): void {
  const [width, height] = [0.26 * wallTop ** 0.9, 0.52 * wallTop];
  for (let i = 0; i < windows; i++) {
    const x = ((i + 0.5) / windows - 0.5) * length;
    archedWindow(
      structure,
      { x, y: 0.3 * wallTop, width, height },
      { frame: "stein_sockel", glass: "fenster_glas", isLow },
    );
  }
}

/** Adds the door to a gable wall, with a round window above it and an arched one on each side. */
function frontOf(structure: Structure<Material>, { wallTop, rise }: ChurchForm, isLow: boolean): void {
  portal(structure, isLow, wallTop < 5 ? 0.8 : 1);
  roundPane(structure, [0, wallTop + 0.12 * rise], 0.1 * wallTop + 0.1, {
    frame: "stein_sockel",
    glass: "fenster_glas",
    isLow,
  });
  for (const side of [-1, 1]) {
    const pane = { x: side * 0.46 * wallTop, y: 0.34 * wallTop, width: 0.13 * wallTop, height: 0.36 * wallTop };
    archedWindow(structure, pane, { frame: "stein_sockel", glass: "fenster_glas", isLow });
  }
}

function portal(structure: Structure<Material>, isLow: boolean, size = 1): void {
  const [width, height] = [1.7 * size, 3.1 * size];
  if (isLow) {
    archedWindow(structure, { x: 0, y: 0.3, width, height }, { frame: "stein_sockel", glass: "tuer_holz", isLow });
    return;
  }
  structure.within(placed({ at: [0, 0.32, 0.09] }), () =>
    archedDoor(structure, { stone: "stein_sockel", leaf: "tuer_holz", width, height, stoneM: 0.34 * size }),
  );
}

interface Choir {
  tiles: Material;
  at: Point;
  radius: number;
  wallTop: number;
  rise: number;
  isLow: boolean;
}

function choir(structure: Structure<Material>, { tiles, at, radius, wallTop, rise, isLow }: Choir): void {
  const sides = isLow ? 6 : 10;
  roundWall(structure, "stein_sockel", {
    rings: [
      [radius + 0.08, 0],
      [radius + 0.08, 0.55],
      [radius, 0.56],
    ],
    sides,
    at,
  });
  roundWall(structure, "putz_wand", {
    rings: [
      [radius, 0.5],
      [radius, wallTop - 0.4],
      [radius, wallTop],
    ],
    sides,
    shade: (row) => (row ? 0.34 : 0.5),
    spread: 0.02,
    at,
  });
  const rows = isLow ? 1 : 6;
  const slope = Array.from(
    { length: rows + 1 },
    (_, i) => [Math.max(0.001, (radius + 0.3) * (1 - i / rows)), wallTop - 0.1 + (rise * i) / rows] as const,
  );
  roundWall(structure, tiles, {
    rings: [[radius - 0.1, wallTop - 0.12], ...slope],
    sides,
    shade: (row) => (row ? 0.5 : 0),
    spread: 0.07,
    at,
  });
}

interface Steeple {
  from: number;
  high: number;
  windowM: number;
  isLow: boolean;
}

/**
 * Builds a tower from the height `from` up: its shaft with clocks and with bells behind louvres, and its cap up to the
 * cross.
 */
function steeple(structure: Structure<Material>, form: ChurchForm, { from, high, windowM, isLow }: Steeple): void {
  const {
    wallTop,
    rise,
    tower: { stands, width, top, cap },
    isSnowy,
  } = form;
  const size = windowM / 0.95;
  const bells = top - from - 2.75 * windowM;
  const middle = bells - 1.75 * size;
  for (const [side, frame] of Object.entries(wallFrames(width, width, from))) {
    structure.within(frame, () => {
      wall(structure, "putz_wand", { width, height: top - from, isBelowEaves: !isLow });
      const panes = stands === "ridge" || isLow ? [0] : [-0.2 * width, 0.2 * width];
      const louvres = { frame: "stein_sockel", glass: "tuer_holz", frameM: 0.14 * windowM + 0.03, isLow } as const;
      for (const x of panes) archedWindow(structure, { x, y: bells, width: windowM, height: 2.1 * windowM }, louvres);
      if (stands === "ridge" || (stands === "back" && side === "back")) return;
      // No clock on this side: the roof of the nave would cut through it.
      if (side === (stands === "front" ? "back" : "front") && middle - size < wallTop + rise + 0.2) return;
      roundPane(structure, [0, middle], 0.85 * size, { frame: "gold", glass: "putz_wand", frameM: 0.1, isLow });
      if (isLow) return;
      // The hands show ten past ten.
      beam(structure, "tuer_holz", [0, middle], [-0.4 * size, middle + 0.26 * size], 0.1, 0.05);
      beam(structure, "tuer_holz", [0, middle], [0.6 * size, middle + 0.36 * size], 0.07, 0.055);
    });
  }
  const bands = stands === "ridge" || isLow ? [] : [0.36 * top, middle - 1.02 * size - 0.24];
  for (const y of bands) structure.box("stein_sockel", [width + 0.2, 0.22, width + 0.2], [0, y, 0], { shade: 0.55 });
  if (bands.length > 0) cornerStones(structure, width, 0.8, top - 0.16);
  const out = 0.07 * width + 0.1;
  // A slab below the cap, and as wide: else one would see the sky between cap and shaft from below.
  structure.box("stein_sockel", [width + 2 * out, 0.16, width + 2 * out], [0, top - 0.16, 0], {
    shade: 0.5,
    without: "+y",
  });
  const crossM = 0.2 * width + 0.45;
  const capM = high - crossM - top;
  structure.within(placed({ at: [0, top, 0] }), () => {
    hip(
      structure,
      isSnowy ? "schnee" : cap === "onion" ? "kuppel" : "dach_schiefer",
      width / 2 + out,
      cap === "onion" ? 0.24 * capM : 0.3 * capM,
      isLow,
    );
    if (cap === "onion") onion(structure, width / 2, capM, isLow);
    else spire(structure, width / 2, capM, isLow);
  });
  cross(structure, high, crossM, isLow);
}

/** Large stones hold the corners of a tower, the long side of each above the short one of the last. */
function cornerStones(structure: Structure<Material>, width: number, from: number, to: number): void {
  const [longM, shortM, proudM] = [0.17 * width, 0.1 * width, 0.05];
  const stones = Math.round((to - from) / (0.11 * width));
  const high = (to - from) / stones;
  for (let corner = 0; corner < 4; corner++) {
    structure.within(placed({ turned: [0, (corner * Math.PI) / 2, 0] }), () => {
      for (let i = 0; i < stones; i++) {
        const [x, z] = (i + corner) % 2 ? [longM, shortM] : [shortM, longM];
        const edge = width / 2 + proudM;
        structure.box("stein_sockel", [x, high, z], [edge - x / 2, from + high * i, edge - z / 2], {
          shade: structure.chance.between(0.42, 0.66),
          without: "-x-z-y+y",
        });
      }
    });
  }
}

/** Four slopes from the eaves, out of which the cap grows. */
function hip(structure: Structure<Material>, material: Material, half: number, rise: number, isLow: boolean): void {
  const rows = isLow ? 1 : 5;
  // Flat at the eaves, steeper above.
  const ring = (i: number): readonly [number, number] => [half * (1 - i / rows), rise * (i / rows) ** 1.25];
  for (let side = 0; side < 4; side++) {
    structure.within(placed({ turned: [0, (side * Math.PI) / 2, 0] }), () => {
      for (let row = 0; row < rows; row++) {
        const [[low, y], [high, above]] = [ring(row), ring(row + 1)];
        const upper: Point[] =
          high > 0.001
            ? [
                [high, above, high],
                [-high, above, high],
              ]
            : [[0, above, 0]];
        structure.face(
          material,
          [[-low, y, low], [low, y, low], ...upper],
          0.5 + structure.chance.between(-0.06, 0.06),
        );
      }
    });
  }
}

function spire(structure: Structure<Material>, half: number, height: number, isLow: boolean): void {
  const rows = isLow ? 1 : 9;
  const rings = Array.from(
    { length: rows + 1 },
    (_, i) => [Math.max(0.001, 0.84 * half * (1 - i / rows)), 0.08 * height + (0.92 * height * i) / rows] as const,
  );
  structure.within(placed({ turned: [0, Math.PI / 8, 0] }), () =>
    roundWall(structure, "dach_schiefer", { rings, sides: 8, spread: 0.08 }),
  );
}

/**
 * Outline of an onion from the roof up: radius and height, as shares of the tower's half width and the cap's height.
 */
const bulb = [
  [0.64, 0.04],
  [0.62, 0.2],
  [0.86, 0.27],
  [1.03, 0.35],
  [1.08, 0.43],
  [1, 0.52],
  [0.78, 0.61],
  [0.5, 0.69],
  [0.3, 0.77],
  [0.2, 0.86],
  [0.12, 0.94],
  [0.0001, 1],
] as const;

function onion(structure: Structure<Material>, half: number, height: number, isLow: boolean): void {
  const rings = bulb
    .filter((_, i) => !isLow || [0, 1, 3, 4, 6, 8, 11].includes(i))
    .map(([radius, y]) => [radius * half, y * height] as const);
  roundWall(structure, "kuppel", {
    rings,
    sides: isLow ? 7 : 14,
    shade: (row) => 0.4 + (0.22 * row) / rings.length,
    spread: 0.05,
  });
}

function cross(structure: Structure<Material>, top: number, height: number, isLow: boolean): void {
  const thick = 0.05 + 0.04 * height;
  structure.box("gold", [thick, height + 0.3, thick], [0, top - height - 0.3, 0], { shade: 0.6, without: "-y" });
  structure.box("gold", [0.55 * height, thick, thick], [0, top - 0.38 * height, 0], { shade: 0.6 });
  if (isLow) return;
  const ball = [
    [0.001, 0],
    [0.15 * height, 0.12 * height],
    [0.15 * height, 0.2 * height],
    [0.001, 0.32 * height],
  ] as const;
  roundWall(structure, "gold", { rings: ball, sides: 8, at: [0, top - height - 0.1, 0] });
}
