import { beam, gableFrame, timberFrame } from "../kit/building/timber";
import { doorIn, windowIn } from "../kit/building/openings";
import { chimney, gableRoof, type RoofForm, roofSurface } from "../kit/building/roofs";
import { Structure } from "../kit/building/structure";
import { type Opening, wall, wallFrames } from "../kit/building/walls";
import { chance } from "../kit/chance";
import { placed } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import { flatWindow, flowerBox } from "./facade";
import { common } from "../kit/building/colours";

/** A house with a timber frame; its ridge runs along its length. */
export interface HomeForm {
  width: number;
  length: number;
  /** Which side looks to the road. */
  front: "gable" | "eaves";
  /** From the ground to the chimney's top. */
  height: number;
  plinth: number;
  storeyM: number;
  storeys: number;
  rise: number;
  eaves: number;
  verge: number;
  /** Number of bays between posts, on a gable wall and on one below the eaves. */
  bays: readonly [gable: number, eaves: number];
  colours: { walls: Ramp; timber: Ramp; tiles: Ramp; stone: Ramp; shutters: Ramp };
}

type Material = "putz_wand" | "fachwerk" | "dach_ziegel" | "stein_sockel" | "laden_holz" | keyof typeof common;

const [sill, head] = [0.95, 2.2];

export function home(name: string, form: HomeForm, isLow: boolean): Part[] {
  const {
    colours: { walls, timber, tiles, stone, shutters },
  } = form;
  const structure = new Structure<Material>(
    { putz_wand: walls, fachwerk: timber, dach_ziegel: tiles, stein_sockel: stone, laden_holz: shutters, ...common },
    chance(name),
  );
  structure.within(placed({ turned: [0, form.front === "eaves" ? -Math.PI / 2 : 0, 0] }), () =>
    build(structure, form, isLow),
  );
  return structure.parts();
}

function build(structure: Structure<Material>, form: HomeForm, isLow: boolean): void {
  const { width, length, plinth, storeys, storeyM, rise, bays, height } = form;
  const wallTop = plinth + storeys * storeyM;
  structure.box("stein_sockel", [width - 0.1, plinth, length - 0.1], [0, 0, 0], { shade: 0.5, without: "-y" });
  const door = form.front === "gable" ? "front" : "right";
  for (let storey = 0; storey < storeys; storey++) {
    // Each storey stands out a little over the one below.
    const out = 0.1 * (storeys - 1 - storey);
    const [wide, long] = [width - 2 * out, length - 2 * out];
    for (const [side, frame] of Object.entries(wallFrames(wide, long, plinth + storey * storeyM))) {
      const isGable = side === "front" || side === "back";
      structure.within(frame, () => {
        storeyWall(structure, {
          width: isGable ? wide : long,
          height: storeyM,
          bays: bays[isGable ? 0 : 1],
          plinth,
          hasDoor: side === door && storey === 0,
          isTop: storey === storeys - 1,
          isGable,
          isFront: side === door,
          isLow,
        });
      });
    }
    if (storey > 0)
      structure.box("fachwerk", [wide + 0.04, 0.02, long + 0.04], [0, plinth + storey * storeyM - 0.02, 0], {
        shade: 0.3,
        without: "+y",
      });
  }
  for (const side of ["front", "back"] as const)
    structure.within(wallFrames(width, length, wallTop)[side], () => gable(structure, width, rise, isLow));

  const roof: RoofForm<Material> = {
    tiles: "dach_ziegel",
    wood: "fachwerk",
    ...form,
    wallTop,
    sag: 0.1,
    ...(isLow ? { rows: 2, columns: 2 } : { rows: 16, columns: 5 }),
  };
  gableRoof(structure, roof);
  const [x, y, z] = roofSurface(roof)(1, 0.22, -length * 0.18);
  chimney(structure, { stone: "stein_sockel", at: [x, y - 0.3, z], top: height });
}

interface StoreyWall {
  width: number;
  height: number;
  bays: number;
  hasDoor: boolean;
  plinth: number;
  isTop: boolean;
  isGable: boolean;
  isFront: boolean;
  isLow: boolean;
}

function storeyWall(
  structure: Structure<Material>,
  { width, height, bays, hasDoor, plinth, isTop, isGable, isFront, isLow }: StoreyWall,
): void {
  const bay = width / bays;
  const doorBay = hasDoor ? Math.floor(bays / 2) : undefined;
  // Every other bay has a window, the outer ones never. Where the number of bays is odd, the front's upper storeys have
  // one in every inner bay.
  const open = Array.from({ length: bays }, (_, i) => i).filter(
    (i) => i > 0 && i < bays - 1 && (i === doorBay || i % 2 === 1 || (isFront && !hasDoor && bays % 2 === 1)),
  );
  const openings = open.map((i): Opening => {
    const x = -width / 2 + (i + 0.5) * bay;
    return i === doorBay
      ? { x, y: 0.05, width: 1.05, height: 2.1 }
      : { x, y: sill, width: Math.min(0.95, bay - (isFront ? 0.62 : 0.3)), height: head - sill };
  });
  const isDoor = (opening: Opening) => opening.y < 0.5;
  wall(structure, "putz_wand", {
    width,
    height,
    openings: isLow ? [] : openings,
    isBelowEaves: isTop && !isGable,
    isOnGround: plinth < 0.3,
  });
  if (isLow) {
    const window = {
      pane: "fenster_glas",
      frame: "fenster_rahmen",
      shutters: isFront ? "laden_holz" : undefined,
    } as const;
    for (const opening of openings)
      flatWindow(structure, opening, isDoor(opening) ? { pane: "laden_holz", frame: "fachwerk" } : window);
    beam(structure, "fachwerk", [-width / 2, height - 0.08], [width / 2, height - 0.08], 0.26);
    for (let post = 0; post <= bays; post += post === 0 || post === bays - 1 ? 1 : 2) {
      const x = -width / 2 + post * bay;
      beam(structure, "fachwerk", [x, 0], [x, height], 0.18);
    }
    return;
  }
  timberFrame(structure, "fachwerk", {
    width,
    height,
    bays,
    windows: open.filter((i) => i !== doorBay),
    door: doorBay,
    sill,
    head,
  });
  for (const opening of openings) {
    if (isDoor(opening)) {
      doorIn(structure, opening, {
        wall: "putz_wand",
        leaf: "laden_holz",
        frame: "fachwerk",
        glass: "fenster_glas",
        steps: { material: "stein_sockel", height: plinth + 0.05 },
      });
      continue;
    }
    const shutters = isFront
      ? ({ material: "laden_holz", width: (bay - opening.width) / 2 - 0.03 } as const)
      : undefined;
    windowIn(structure, opening, { wall: "putz_wand", frame: "fenster_rahmen", glass: "fenster_glas", shutters });
    if (isFront && isTop) flowerBox(structure, opening, { box: "fachwerk" });
  }
}

function gable(structure: Structure<Material>, width: number, rise: number, isLow: boolean): void {
  const openings: Opening[] = [
    { x: 0, y: 0.55, width: 0.95, height: 1.1 },
    { x: 0, y: 0.48 * rise, width: 0.6, height: 0.75 },
  ];
  wall(structure, "putz_wand", { width, height: 0, rise, openings: isLow ? [] : openings, shade: 0.47 });
  if (isLow) {
    for (const opening of openings) flatWindow(structure, opening, { pane: "fenster_glas", frame: "fenster_rahmen" });
    beam(structure, "fachwerk", [-0.29 * width, 0.42 * rise], [0.29 * width, 0.42 * rise], 0.2);
    return;
  }
  gableFrame(structure, "fachwerk", width, rise);
  for (const opening of openings)
    windowIn(structure, opening, { wall: "putz_wand", frame: "fenster_rahmen", glass: "fenster_glas", bars: [1, 0] });
}
