import { boarding } from "../kit/building/boards";
import { common, paint, roofs, timber, walls } from "../kit/building/colours";
import { Structure } from "../kit/building/structure";
import { wallFrames } from "../kit/building/walls";
import { chance } from "../kit/chance";
import { placed } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";
import { spokedWheel } from "../vehicles/wheels";
import { roomOf } from "./barns";

/** A hen house with nests in a box at its side, and a ladder to its hatch. */
export interface CoopForm {
  /** How high its floor lies, on legs or on wheels. */
  floor: number;
  hasWheels?: boolean;
  colours: { boards: Ramp; trim: Ramp; roof: Ramp };
}

export const coopForms: Record<string, CoopForm> = {
  chicken_coop: { floor: 0.42, colours: { boards: paint.red, trim: walls.chalk, roof: roofs.slate } },
  nb_huehnerstall: {
    floor: 0.5,
    hasWheels: true,
    colours: { boards: timber.grey, trim: paint.green, roof: roofs.darkRed },
  },
};

type Material = "bretter" | "leisten" | "dach_schiefer" | "schatten";

export function coop(name: string, { floor, hasWheels = false, colours }: CoopForm, isLow: boolean): Part[] {
  const structure = new Structure<Material>(
    { bretter: colours.boards, leisten: colours.trim, dach_schiefer: colours.roof, schatten: common.fenster_glas },
    chance(name),
  );
  const [wide, deep, high] = roomOf(name);
  const [eaves, verge, nestM, ladderM] = [0.16, 0.14, 0.42, 0.5];
  const [width, length] = [wide - nestM - eaves, deep - ladderM - verge];
  const [wallTop, rise] = [high - 0.075 - 0.3 * width, 0.3 * width];
  structure.within(placed({ at: [-nestM / 2 + eaves / 2, 0, (verge - ladderM) / 2] }), () => {
    structure.box("bretter", [width, 0.06, length], [0, floor - 0.06, 0], { shade: 0.3 });
    for (const [side, frame] of Object.entries(wallFrames(width, length, floor))) {
      const isGable = side === "front" || side === "back";
      structure.within(frame, () => {
        const size = { width: isGable ? width : length, height: wallTop - floor, rise: isGable ? rise : 0 };
        boarding(structure, "bretter", { ...size, isBelowEaves: !isGable && !isLow }, isLow ? 1 : 0.19, 0);
        if (side === "front") hatch(structure, { width, floor, ladderM }, isLow);
        if (!isGable && !isLow) pane(structure, 0, 0.34, 0.5, 0.3);
      });
    }
    for (const x of [-1, 1]) {
      for (const z of [-1, 1]) {
        const at: Point = [x * (width / 2 - 0.02), 0, z * (length / 2 - 0.02)];
        structure.box("leisten", [0.08, wallTop - (hasWheels ? 0.3 : 0), 0.08], [at[0], hasWheels ? 0.3 : 0, at[2]], {
          shade: 0.5,
          without: "-y+y",
        });
        if (hasWheels)
          spokedWheel(structure, [x * (width / 2 - 0.02), 0.27, z * (length / 2 - 0.3)], {
            wood: "leisten",
            iron: "schatten",
            radius: 0.27,
            width: 0.06,
            side: x,
            isLow,
            sides: 10,
            spokes: 6,
          });
      }
    }
    // Nests in a box at the side, below a lid through which eggs are taken out.
    structure.box("bretter", [nestM, 0.34, length * 0.72], [width / 2 + nestM / 2, floor + 0.08, 0], {
      shade: 0.46,
      without: "-x+y",
    });
    const [top, low, half] = [floor + 0.56, floor + 0.4, length * 0.4];
    const lid: Point[] = [
      [width / 2, top, half],
      [width / 2 + nestM, low, half],
      [width / 2 + nestM, low, -half],
      [width / 2, top, -half],
    ];
    structure.face("dach_schiefer", lid, 0.58);
    structure.face("leisten", lid.map(([x, y, z]): Point => [x, y - 0.04, z]).reverse(), 0.3);
    coopRoof(structure, {
      half: width / 2 + eaves,
      halfLength: length / 2 + verge,
      top: wallTop + rise + 0.06,
      slope: (2 * rise) / width,
      isLow,
    });
  });
  return structure.parts();
}

/** Boards under felt: a roof of tiles would weigh it down. */
function coopRoof(
  structure: Structure<Material>,
  {
    half,
    halfLength,
    top,
    slope,
    isLow,
  }: { half: number; halfLength: number; top: number; slope: number; isLow: boolean },
): void {
  const rows = isLow ? 1 : 4;
  const thick = 0.05;
  for (const side of [1, -1]) {
    const at = (share: number, end: number, up = 0): Point => [
      side * half * share,
      top - slope * half * share + up,
      end * halfLength,
    ];
    const quad = (material: Material, corners: Point[], shade: number) =>
      structure.face(material, side > 0 ? corners : corners.reverse(), shade);
    for (let row = 0; row < rows; row++) {
      const [from, to] = [row / rows, (row + 1) / rows];
      const lap = isLow ? 0 : 0.012;
      quad(
        "dach_schiefer",
        [at(to, 1, lap), at(to, -1, lap), at(from, -1), at(from, 1)],
        0.5 + structure.chance.between(-0.08, 0.08),
      );
      if (!isLow) quad("dach_schiefer", [at(to, 1, -0.01), at(to, -1, -0.01), at(to, -1, lap), at(to, 1, lap)], 0.15);
    }
    quad("leisten", [at(0, 1, -thick), at(0, -1, -thick), at(1, -1, -thick), at(1, 1, -thick)], 0.25);
    quad("leisten", [at(1, 1, -thick), at(1, -1, -thick), at(1, -1), at(1, 1)], 0.46);
    for (const end of [1, -1]) {
      const board = [at(0, end, -thick - 0.03), at(1, end, -thick - 0.03), at(1, end, 0.015), at(0, end, 0.015)];
      structure.face("leisten", side * end > 0 ? board : board.reverse(), 0.55);
    }
  }
}

function pane(structure: Structure<Material>, x: number, y: number, width: number, height: number): void {
  const rectangle = (more: number, z: number): Point[] => {
    const [left, right, low, high] = [x - width / 2 - more, x + width / 2 + more, y - more, y + height + more];
    return [
      [left, low, z],
      [right, low, z],
      [right, high, z],
      [left, high, z],
    ];
  };
  structure.face("leisten", rectangle(0.045, 0.015), 0.6);
  structure.face("schatten", rectangle(0, 0.025), 0.16);
}

function hatch(
  structure: Structure<Material>,
  { width, floor, ladderM }: { width: number; floor: number; ladderM: number },
  isLow: boolean,
): void {
  const x = -0.22 * width;
  pane(structure, x, 0.03, 0.32, 0.42);
  const slope = Math.atan2(ladderM - 0.03, floor);
  structure.within(placed({ at: [x, -floor, ladderM - 0.03], turned: [-slope, 0, 0] }), () => {
    const length = Math.hypot(floor, ladderM - 0.03);
    structure.box("bretter", [0.28, length, 0.03], [0, 0, 0], { shade: 0.62 });
    if (!isLow)
      for (let i = 1; i < 6; i++)
        structure.box("leisten", [0.28, 0.03, 0.03], [0, (length * i) / 6, 0.03], { shade: 0.5, without: "-z" });
  });
  // A door for whoever cleans it.
  const door = 0.2 * width;
  structure.box("leisten", [0.6, 0.78, 0.03], [door, 0.03, 0.015], { shade: 0.44, without: "-z" });
  structure.box("bretter", [0.5, 0.68, 0.03], [door, 0.08, 0.03], { shade: 0.56, without: "-z" });
}
