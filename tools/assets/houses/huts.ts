import { boarding } from "../kit/building/boards";
import { roofs, snow, stone, timber } from "../kit/building/colours";
import { cornerPosts, logWall } from "../kit/building/logs";
import { gableRoof, type RoofForm, roofStones } from "../kit/building/roofs";
import { Structure } from "../kit/building/structure";
import { type Opening, wallFrames } from "../kit/building/walls";
import { chance } from "../kit/chance";
import { placed } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Point } from "../kit/vectors";
import { roomOf } from "./barns";
import { flatWindow } from "./facade";

/**
 * One room of logs or boards: full of hay behind a hatch, or open to the road. The program's tables say how large it
 * is.
 */
export interface HutForm {
  walls: "logs" | "boards";
  /** Which side looks to the road. */
  front: "gable" | "eaves";
  /** What one sees inside: hay through a hatch in the front wall; a bench or bales where the front is open. */
  inside: "hay" | "bench" | "bales";
  wallTop: number;
  eaves: number;
  verge: number;
  isSnowy?: boolean;
  /** Whether it stands beside another hut, and has fewer logs, shingles and stones. */
  isOneOfTwo?: boolean;
  tiles: "grey" | "red";
}

type Material = "balken" | "bretter" | "dach_schindel" | "dach_ziegel" | "schnee" | "stein_sockel" | "heu";

interface HutWall {
  width: number;
  height: number;
  rise: number;
  isLow: boolean;
}

export function hut(name: string, form: HutForm, isLow: boolean, room = roomOf(name)): Part[] {
  const { walls, front, inside, wallTop, eaves, verge, isSnowy = false, isOneOfTwo = false, tiles } = form;
  const wood = walls === "logs" ? timber.brown : timber.grey;
  const structure = new Structure<Material>(
    {
      balken: wood,
      bretter: wood,
      dach_schindel: timber.grey,
      dach_ziegel: roofs.darkRed,
      schnee: snow,
      stein_sockel: stone.grey,
      heu: [0x5c4a22, 0xa88d4a, 0xd9c382],
    },
    chance(name),
  );
  const [wide, deep, high] = room;
  const isTurned = front === "eaves";
  const [width, length] = [(isTurned ? deep : wide) - 2 * eaves, (isTurned ? wide : deep) - 2 * verge - 0.04];
  const snowM = isSnowy ? 0.16 : 0;
  const rise = high - wallTop - 0.22 - snowM;
  structure.within(placed({ turned: [0, isTurned ? -Math.PI / 2 : 0, 0] }), () => {
    for (const [side, frame] of Object.entries(wallFrames(width, length))) {
      const isGable = side === "front" || side === "back";
      const size: HutWall = { width: isGable ? width : length, height: wallTop, rise: isGable ? rise : 0, isLow };
      const isFront = side === (isTurned ? "right" : "front");
      structure.within(frame, () => {
        if (isFront && inside !== "hay") openFront(structure, size);
        else closedWall(structure, form, size, isFront);
        if (!isFront && inside !== "hay") innerWall(structure, size);
      });
    }
    if (walls === "logs") cornerPosts(structure, "balken", { width, length, height: wallTop });
    const roof: RoofForm<Material> = {
      tiles: isSnowy ? "schnee" : tiles === "grey" ? "dach_schindel" : "dach_ziegel",
      wood: "bretter",
      width,
      length,
      wallTop,
      rise,
      eaves,
      verge,
      sag: 0.05,
      snowM,
      ...(isLow
        ? { rows: 1, columns: isOneOfTwo ? 1 : 2 }
        : isOneOfTwo
          ? { rows: 7, columns: 4 }
          : { rows: isSnowy ? 1 : 9, columns: 5 }),
    };
    gableRoof(structure, roof);
    if (!isLow && inside === "hay") roofStones(structure, "stein_sockel", roof, isOneOfTwo ? [0.8] : undefined);
  });
  furnish(structure, form, isTurned ? [length, width] : [width, length], isLow);
  return structure.parts();
}

function closedWall(
  structure: Structure<Material>,
  { walls, inside, isOneOfTwo = false }: HutForm,
  { width, height, rise, isLow }: HutWall,
  isFront: boolean,
): void {
  const hatch: Opening = { x: 0, y: 0.72, width: 1.15, height: 1 };
  const openings = isFront && inside === "hay" && !isLow ? [hatch] : [];
  const isBelowEaves = rise === 0 && !isLow;
  if (walls === "boards") {
    boarding(structure, "bretter", { width, height, rise, isBelowEaves }, isLow ? 1.5 : 0.26);
    return;
  }
  logWall(structure, "balken", {
    width,
    height,
    openings,
    isBelowEaves,
    logM: isLow ? 0.6 : isOneOfTwo ? 0.3 : 0.24,
    ends: isLow ? undefined : rise > 0 ? "even" : "odd",
  });
  if (rise > 0)
    structure.within(placed({ at: [0, height, 0] }), () => {
      boarding(
        structure,
        "bretter",
        { width, height: 0, rise, shade: 0.42 },
        isLow ? width / 2 : isOneOfTwo ? 0.32 : 0.26,
      );
    });
  if (isLow && isFront && inside === "hay") flatWindow(structure, hatch, { pane: "heu", frame: "bretter" });
  if (openings.length === 0) return;
  for (const side of [-1, 1])
    structure.box(
      "bretter",
      [0.12, hatch.height + 0.1, 0.12],
      [side * (hatch.width / 2 + 0.04), hatch.y - 0.05, 0.05],
      { shade: 0.56, without: "-z" },
    );
  for (const y of [hatch.y - 0.1, hatch.y + hatch.height])
    structure.box("bretter", [hatch.width + 0.34, 0.12, 0.13], [0, y, 0.05], { shade: 0.6, without: "-z" });
}

/** Posts, and a beam that carries the roof. */
function openFront(structure: Structure<Material>, { width, height, rise, isLow }: HutWall): void {
  const bays = Math.max(1, Math.round(width / 3.4));
  for (let i = 0; i <= bays; i++) {
    const x = (i / bays - 0.5) * (width - 0.2);
    structure.box("balken", [0.2, height, 0.2], [x, 0, -0.1], { shade: 0.5, without: "-y+y" });
    for (const side of isLow ? [] : [-1, 1]) {
      if (Math.abs(x + side * 0.3) >= width / 2) continue;
      structure.box("balken", [0.11, 0.85, 0.11], [x + side * 0.06, height - 0.78, -0.1], {
        turned: [0, 0, (-side * Math.PI) / 4],
        shade: 0.44,
        without: "-y+y",
      });
    }
  }
  structure.box("balken", [width, 0.2, 0.22], [0, height - 0.2, -0.1], { shade: 0.46 });
  structure.within(placed({ at: [0, height, 0] }), () => {
    if (rise > 0) boarding(structure, "bretter", { width, height: 0, rise }, isLow ? width / 2 : 0.26);
  });
}

/** An open hut shows its walls from inside, in the shade. */
function innerWall(structure: Structure<Material>, { width, height, rise, isLow }: HutWall): void {
  structure.within(placed({ at: [0, 0, -0.1], turned: [0, Math.PI, 0] }), () =>
    boarding(structure, "bretter", { width, height, rise, shade: 0.26 }, isLow ? width / 2 : 0.45, 0),
  );
}

function furnish(
  structure: Structure<Material>,
  { inside, isOneOfTwo = false }: HutForm,
  [width, depth]: readonly [number, number],
  isLow: boolean,
): void {
  const draw = structure.chance;
  if (inside === "hay") {
    if (isLow) return;
    // Hay fills the hut up to the hatch, and some hangs out.
    structure.box("heu", [1.5, 1.2, 0.3], [0, 0.6, depth / 2 - 0.28], { shade: 0.4 });
    for (let i = 0; i < (isOneOfTwo ? 20 : 30); i++) {
      const y = 0.68 + 0.62 * draw() ** 1.6;
      const size: Point = [draw.between(0.25, 0.5), draw.between(0.03, 0.07), 0.2];
      structure.box("heu", size, [draw.between(-0.36, 0.36), y, depth / 2 + 0.02 - 0.14 * (y - 0.68)], {
        turned: [draw.between(0, 0.5), 0, draw.between(-0.6, 0.6)],
        shade: draw.between(0.32, 0.62),
        without: "-z-x+x-y",
      });
    }
    return;
  }
  structure.face(
    "stein_sockel",
    [
      [-width / 2, 0.04, depth / 2],
      [width / 2, 0.04, depth / 2],
      [width / 2, 0.04, -depth / 2],
      [-width / 2, 0.04, -depth / 2],
    ],
    0.3,
  );
  if (inside === "bench") {
    structure.box("balken", [width - 0.5, 0.07, 0.42], [0, 0.43, 0.42 - depth / 2], { shade: 0.6 });
    for (const side of [-1, 1])
      structure.box("balken", [0.12, 0.43, 0.36], [side * (width / 2 - 0.6), 0, 0.42 - depth / 2], {
        shade: 0.4,
        without: "-y+y",
      });
    return;
  }
  const [baleM, bales] = [1.25, Math.floor((width - 0.8) / 1.3)];
  for (let i = 0; i < bales; i++) {
    const stack = isLow ? 1 : [3, 2, 3, 1, 2, 0][i % 6];
    for (let row = 0; row < stack; row++) {
      const at: Point = [
        -width / 2 + 0.9 + 1.3 * i + draw.between(-0.04, 0.04),
        0.04 + 0.63 * row,
        0.75 - depth / 2 + draw.between(0, 0.1),
      ];
      structure.box("heu", [baleM, 0.62, 0.9], at, {
        turned: [0, draw.between(-0.05, 0.05), 0],
        shade: draw.between(0.4, 0.62),
        without: "-z-y",
      });
    }
  }
}
