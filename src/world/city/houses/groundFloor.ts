import type { Point } from "../../mesh/polygons";
import { FacadeCell } from "../atlas/facadeCells";
import type { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import { type HousePlot, plotChance, wallTiles } from "./houseParts";
import { shopRow } from "./shopSign";

const { SHOP2, GASTRO, DOOR } = FacadeCell;

/** One tile of a front. */
export interface Bay {
  x0: number;
  x1: number;
  cell: FacadeCell;
}

/** What a house has at street level, bay by bay. */
export interface GroundFloor {
  bays: readonly Bay[];
  wall: number;
  highM: number;
}

interface GroundFloorPlan {
  /** Tile that the house is known by: a shop, an arch, or its door. */
  cell: FacadeCell;
  /** Tile with the windows of whoever lives down there. */
  window: FacadeCell;
  wall: number;
  highM: number;
  /** Width of a bay, or nearly: bays fill the front. */
  wideM: number;
  seed: number;
}

/**
 * Builds the ground floor of a house. It has one door at most, as a row of them would look like a warehouse: beside the
 * only door of a plain front there is a small shop, or somebody's windows.
 */
export function buildGroundFloor(
  to: ColorMeshBuilder,
  plot: HousePlot,
  { cell, window, wall, highM, wideM, seed }: GroundFloorPlan,
): GroundFloor {
  const { x0, x1, half, y0, base } = plot;
  const top = base + highM;
  const count = Math.max(1, Math.round((x1 - x0) / wideM));
  const bayM = (x1 - x0) / count;
  const door = count === 1 ? (cell === DOOR ? 0 : -1) : plotChance(plot, 21) < 0.5 ? 0 : count - 1;
  const others =
    cell !== DOOR ? cell : plotChance(plot, 22) < 0.65 ? (plotChance(plot, 23) < 0.5 ? SHOP2 : GASTRO) : window;

  to.box(x0, y0, -half, x1, top, half, wall, {
    uv: wallTiles(others, wideM, highM, base - highM * shopRow(plot, others), seed),
    skip: ["-y", "+y", "-z"],
  });
  const bays = Array.from({ length: count }, (_, i): Bay => ({
    x0: x0 + bayM * i,
    x1: x0 + bayM * (i + 1),
    cell: i === door ? DOOR : others,
  }));
  for (const [i, bay] of bays.entries()) {
    const corners: Point[] = [
      [bay.x0, y0, -half],
      [bay.x1, y0, -half],
      [bay.x1, top, -half],
      [bay.x0, top, -half],
    ];
    to.panel(corners, wall, [0, 0, -1], {
      uv: wallTiles(bay.cell, bayM, highM, base - highM * shopRow(plot, bay.cell), seed + i),
    });
  }
  return { bays, wall, highM };
}
