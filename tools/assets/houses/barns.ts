import { modelBox } from "../../../src/world/scenery/catalog/modelBoxes";
import { modelSpec } from "../../../src/world/scenery/catalog/modelSpec";
import { boarding, gateIn } from "../kit/building/boards";
import { common } from "../kit/building/colours";
import { windowIn } from "../kit/building/openings";
import { gableRoof, type RoofForm } from "../kit/building/roofs";
import { Structure } from "../kit/building/structure";
import { type Opening, wall, wallFrames } from "../kit/building/walls";
import { chance } from "../kit/chance";
import { placed } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import { flatWindow } from "./facade";

/** A barn: boards on a foot of stone or plaster, with a gate to the road. The program's tables say how large it is. */
export interface BarnForm {
  wallTop: number;
  eaves: number;
  verge: number;
  /** How high stone or plaster reaches. */
  foot: number;
  footOf: "stein_sockel" | "putz_wand";
  roof: "dach_ziegel" | "dach_schiefer";
  gate: readonly [width: number, height: number];
  /** Windows along each side: in the foot, as cowsheds have them, or in the boards. */
  windows: { count: number; y: number; width: number; height: number };
  /** Height of the little house on the ridge through which hay dries. */
  vent?: number;
  colours: { boards: Ramp; trim: Ramp; tiles: Ramp; foot: Ramp };
}

type Material = "bretter" | "leisten" | BarnForm["footOf"] | BarnForm["roof"] | keyof typeof common;

interface Hole extends Opening {
  isGate?: boolean;
}

const boardM = 0.36;
/** How far the boards stand out from the foot, so that rain drips off. */
const boardsOut = 0.07;

/** Returns the width, depth and height that the program's tables give a building. */
export function roomOf(name: string): readonly [number, number, number] {
  const [width, depth] = modelBox(name)!;
  return [width, depth, modelSpec(name)!.h!];
}

export function barn(name: string, form: BarnForm, isLow: boolean, room = roomOf(name)): Part[] {
  const { wallTop, eaves, verge, gate, windows, vent = 0, roof: tiles, colours } = form;
  const structure = new Structure<Material>(
    {
      bretter: colours.boards,
      leisten: colours.trim,
      stein_sockel: colours.foot,
      putz_wand: colours.foot,
      dach_ziegel: colours.tiles,
      dach_schiefer: colours.tiles,
      ...common,
    },
    chance(name),
  );
  const [wide, deep, high] = room;
  const [width, length, rise] = [wide - 2 * eaves, deep - 2 * verge - 0.04, high - vent - wallTop - 0.22];
  const gateHole: Hole = { x: 0, y: 0, width: gate[0], height: gate[1], isGate: true };
  // Doors to the hayloft, which small barns don't have.
  const hatches: Hole[] =
    rise > 2.4
      ? [{ x: 0, y: wallTop + 0.16 * rise, width: 1.3, height: Math.min(1.5, 0.36 * rise), isGate: true }]
      : [];
  const along = Array.from({ length: windows.count }, (_, i): Hole => ({
    ...windows,
    x: ((i + 0.5) / windows.count - 0.5) * length,
  }));
  const { front, back, left, right } = wallFrames(width, length);
  structure.within(front, () => barnWall(structure, form, { width, rise, holes: [gateHole, ...hatches], isLow }));
  structure.within(back, () => barnWall(structure, form, { width, rise, holes: hatches, isLow }));
  for (const side of [left, right])
    structure.within(side, () => barnWall(structure, form, { width: length, rise: 0, holes: along, isLow }));
  const detail = isLow ? { rows: 2, columns: 2 } : { rows: width < 5 ? 8 : width < 6 ? 10 : 15, columns: 5 };
  gableRoof<Material>(structure, {
    tiles,
    wood: "leisten",
    width,
    length,
    wallTop,
    rise,
    eaves,
    verge,
    sag: 0.011 * length,
    ...detail,
  });
  // Hay is pulled up at a beam below the ridge.
  if (!isLow && hatches.length > 0)
    structure.box("leisten", [0.16, 0.2, verge], [0, wallTop + rise - 0.55, length / 2 + verge / 2], {
      shade: 0.3,
      without: "-z",
    });
  if (vent > 0)
    structure.within(placed({ at: [0, high - vent - 0.5, 0] }), () => ventOnRidge(structure, tiles, vent + 0.5, isLow));
  return structure.parts();
}

interface BarnWall {
  width: number;
  rise: number;
  holes: readonly Hole[];
  isLow: boolean;
}

function barnWall(
  structure: Structure<Material>,
  { wallTop, foot, footOf }: BarnForm,
  { width, rise, holes, isLow }: BarnWall,
): void {
  const fitting = holes.map((hole) => (hole.y + hole.height > foot ? betweenBoards(hole, width) : hole));
  const openings = isLow ? [] : fitting;
  const isBelowEaves = rise === 0;
  wall(structure, footOf, { width, height: foot, openings, isOnGround: foot > 0.6 });
  structure.within(placed({ at: [0, foot, 0] }), () => {
    boarding(
      structure,
      "bretter",
      {
        width: width + 2 * boardsOut,
        height: wallTop - foot,
        rise,
        isBelowEaves: isBelowEaves && !isLow,
        openings: openings.filter(({ y, height }) => y + height > foot).map((hole) => ({ ...hole, y: hole.y - foot })),
      },
      isLow ? 1.8 : boardM,
      boardsOut,
    );
  });
  for (const hole of fitting) {
    if (isLow) {
      const look = hole.isGate
        ? ({ pane: "bretter", frame: "leisten" } as const)
        : ({ pane: "fenster_glas", frame: "fenster_rahmen" } as const);
      structure.within(placed({ at: [0, 0, boardsOut] }), () => flatWindow(structure, hole, look));
      continue;
    }
    const isInBoards = hole.y + hole.height > foot;
    structure.within(placed({ at: [0, 0, isInBoards ? boardsOut : 0] }), () => {
      if (hole.isGate) gateWithFrame(structure, hole);
      else
        windowIn(structure, hole, {
          wall: isInBoards ? "bretter" : footOf,
          frame: "fenster_rahmen",
          glass: "fenster_glas",
        });
    });
  }
  if (isLow) return;
  for (const side of [-1, 1])
    structure.box("leisten", [0.22, wallTop - foot - 0.1, 0.05], [side * (width / 2 - 0.03), foot, boardsOut + 0.025], {
      shade: 0.5,
      without: "-z-y+y",
    });
}

function gateWithFrame(structure: Structure<Material>, hole: Hole): void {
  gateIn(structure, hole, { wall: "bretter", leaf: "bretter", frame: "leisten" });
  for (const side of [-1, 1])
    structure.box("leisten", [0.2, hole.height, 0.14], [hole.x + side * (hole.width / 2 + 0.08), hole.y, 0.01], {
      shade: 0.52,
      without: "-z",
    });
}

/** Moves the edges of a hole to where two boards meet: otherwise one looks past them into the wall. */
function betweenBoards(hole: Hole, wallM: number): Hole {
  const full = wallM + 2 * boardsOut;
  const board = full / Math.max(2, 2 * Math.round(full / boardM / 2));
  const [from, to] = [-1, 1].map((side) => Math.round((hole.x + (side * hole.width) / 2) / board) * board);
  return { ...hole, x: (from + to) / 2, width: to - from };
}

function ventOnRidge(structure: Structure<Material>, tiles: BarnForm["roof"], height: number, isLow: boolean): void {
  const [half, wallTop] = [0.62, height - 0.75];
  structure.box("leisten", [2 * half, wallTop, 2 * half], [0, 0, 0], { shade: 0.5, without: "-y+y" });
  if (!isLow) {
    for (const frame of Object.values(wallFrames(2 * half, 2 * half, wallTop - 0.72))) {
      structure.within(frame, () => {
        for (let i = 0; i < 4; i++)
          structure.box("bretter", [0.9, 0.09, 0.04], [0, 0.15 * i, 0.02], { shade: 0.2, without: "-z-x+x-y" });
      });
    }
  }
  const roof: RoofForm<Material> = {
    tiles,
    wood: "leisten",
    width: 2 * half,
    length: 2 * half,
    wallTop,
    rise: 0.53,
    eaves: 0.18,
    verge: 0.16,
    sag: 0,
    rows: 1,
    columns: 1,
  };
  gableRoof(structure, roof);
}
