import { boarding, gateIn } from "../kit/building/boards";
import { common } from "../kit/building/colours";
import { doorIn, windowIn } from "../kit/building/openings";
import { chimney, gableRoof, hipCut, type RoofForm, roofSurface } from "../kit/building/roofs";
import { Structure } from "../kit/building/structure";
import { type Opening, wall, wallFrames } from "../kit/building/walls";
import { chance } from "../kit/chance";
import { placed } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import { balcony, flatWindow } from "./facade";

/** Home and barn below one roof; its ridge runs along the front, and the home is on the left. */
export interface FarmhouseForm {
  width: number;
  length: number;
  /** Share of the length that people live in. */
  home: number;
  height: number;
  plinth: number;
  storeyM: number;
  rise: number;
  eaves: number;
  verge: number;
  colours: { walls: Ramp; boards: Ramp; tiles: Ramp; stone: Ramp; shutters: Ramp };
}

type Material = "putz_wand" | "bretter" | "dach_ziegel" | "stein_sockel" | "laden_holz" | keyof typeof common;

const flat = { pane: "fenster_glas", frame: "fenster_rahmen" } as const;
const frames = { wall: "putz_wand", frame: "fenster_rahmen", glass: "fenster_glas" } as const;

export function farmhouse(name: string, form: FarmhouseForm, isLow: boolean): Part[] {
  const {
    width,
    length,
    plinth,
    storeyM,
    height,
    colours: { walls, boards, tiles, stone, shutters },
  } = form;
  const structure = new Structure<Material>(
    { putz_wand: walls, bretter: boards, dach_ziegel: tiles, stein_sockel: stone, laden_holz: shutters, ...common },
    chance(name),
  );
  const wallTop = plinth + 2 * storeyM;
  const roof: RoofForm<Material> = {
    tiles: "dach_ziegel",
    wood: "bretter",
    ...form,
    wallTop,
    sag: 0.13,
    hip: 0.38,
    ...(isLow ? { rows: 2, columns: 2 } : { rows: 16, columns: 6 }),
  };
  structure.within(placed({ turned: [0, -Math.PI / 2, 0] }), () => {
    structure.box("stein_sockel", [width + 0.1, plinth, length + 0.1], [0, 0, 0], { without: "-y" });
    const sides = wallFrames(width, length, plinth);
    structure.within(sides.right, () => eavesWall(structure, form, true, isLow));
    structure.within(sides.left, () => eavesWall(structure, form, false, isLow));
    structure.within(sides.front, () => gableWall(structure, form, { isBarn: false, cut: hipCut(roof), isLow }));
    structure.within(sides.back, () => gableWall(structure, form, { isBarn: true, cut: hipCut(roof), isLow }));
    gableRoof(structure, roof);
    const [x, y, z] = roofSurface(roof)(1, 0.16, length * 0.2);
    chimney(structure, { stone: "stein_sockel", at: [x, y - 0.3, z], top: height, width: 0.65 });
  });
  return structure.parts();
}

function eavesWall(structure: Structure<Material>, form: FarmhouseForm, isFront: boolean, isLow: boolean): void {
  const { length, home, storeyM, plinth } = form;
  const [homeM, barnM] = [length * home, length * (1 - home)];
  // Seen from behind, the home is on the right.
  const way = isFront ? 1 : -1;
  structure.within(placed({ at: [(-way * barnM) / 2, 0, 0] }), () => {
    for (const storey of [0, 1]) {
      const openings = [-0.36, -0.12, 0.12, 0.36]
        .map((share): Opening => ({ x: share * homeM, y: 0.85, width: 0.9, height: 1.25 }))
        .map((opening, i): Opening =>
          isFront && i === 2 ? { ...opening, y: 0.02, width: 1.05, height: 2.1 } : opening,
        )
        .filter((_, i) => isFront || i % 2 === 0);
      structure.within(placed({ at: [0, storey * storeyM, 0] }), () => {
        wall(structure, "putz_wand", {
          width: homeM,
          height: storeyM,
          openings: isLow ? [] : openings,
          isBelowEaves: storey === 1,
          isOnGround: storey === 0,
        });
        for (const opening of openings)
          homeOpening(structure, opening, { isDoor: storey === 0 && opening.y < 0.5, isFront, plinth, isLow });
      });
    }
    if (isFront)
      balcony(structure, { wood: "bretter", width: homeM * 0.94, depth: 0.62, y: storeyM, posts: true, isLow });
  });
  structure.within(placed({ at: [(way * homeM) / 2, 0, 0] }), () => {
    const gate: Opening = { x: 0.1, y: 0, width: 3, height: 2.45 };
    wall(structure, "putz_wand", {
      width: barnM,
      height: storeyM,
      openings: isFront && !isLow ? [gate] : [],
      isOnGround: true,
      shade: 0.44,
    });
    if (isFront && isLow) flatWindow(structure, gate, { pane: "bretter", frame: "bretter" });
    else if (isFront) gateIn(structure, gate, { wall: "putz_wand", leaf: "bretter", frame: "bretter" });
    structure.within(placed({ at: [0, storeyM, 0] }), () =>
      boarding(structure, "bretter", { width: barnM, height: storeyM, isBelowEaves: !isLow }, isLow ? 1.7 : 0.26),
    );
  });
}

interface HomeOpening {
  isDoor: boolean;
  isFront: boolean;
  plinth: number;
  isLow: boolean;
}

function homeOpening(
  structure: Structure<Material>,
  opening: Opening,
  { isDoor, isFront, plinth, isLow }: HomeOpening,
): void {
  if (isLow)
    flatWindow(
      structure,
      opening,
      isDoor
        ? { pane: "laden_holz", frame: "stein_sockel" }
        : { ...flat, shutters: isFront ? "laden_holz" : undefined },
    );
  else if (isDoor)
    doorIn(structure, opening, {
      wall: "putz_wand",
      leaf: "laden_holz",
      frame: "stein_sockel",
      glass: "fenster_glas",
      steps: { material: "stein_sockel", height: plinth + 0.02 },
    });
  else windowIn(structure, opening, { ...frames, shutters: isFront ? { material: "laden_holz" } : undefined });
}

function gableWall(
  structure: Structure<Material>,
  { width, storeyM, rise }: FarmhouseForm,
  { isBarn, cut, isLow }: { isBarn: boolean; cut?: number; isLow: boolean },
): void {
  const windows = isBarn
    ? []
    : [0, 1].flatMap((storey) =>
        [-0.26, 0.05, 0.33].map((share): Opening => ({
          x: share * width,
          y: storey * storeyM + 0.85,
          width: 0.9,
          height: 1.25,
        })),
      );
  wall(structure, "putz_wand", {
    width,
    height: isBarn ? storeyM : 2 * storeyM,
    openings: isLow ? [] : windows,
    isOnGround: true,
    shade: 0.47,
  });
  for (const opening of windows) {
    if (isLow) flatWindow(structure, opening, { ...flat, shutters: "laden_holz" });
    else windowIn(structure, opening, { ...frames, shutters: { material: "laden_holz" } });
  }
  const from = isBarn ? storeyM : 2 * storeyM;
  const hatch: Opening = { x: 0, y: (isBarn ? storeyM : 0) + 0.7, width: 1, height: 1.15 };
  structure.within(placed({ at: [0, from, 0] }), () => {
    boarding(
      structure,
      "bretter",
      { width, height: isBarn ? storeyM : 0, rise, cut, openings: isLow ? [] : [hatch] },
      isLow ? width / 2 : 0.28,
    );
    if (!isLow) windowIn(structure, hatch, { wall: "bretter", frame: "fenster_rahmen", glass: "fenster_glas" });
  });
}
