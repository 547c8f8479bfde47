import { ModernCell } from "../atlas/modernCells";
import { modernCellSpec } from "../mesh/atlasMeshBuilder";

/** Surfaces that many landmarks have. */
export const paint = modernCellSpec(ModernCell.WEISS, 2);
export const panels = modernCellSpec(ModernCell.METALL, 3, 1.5);
export const sheets = modernCellSpec(ModernCell.BLECH, 2);
export const bricks = modernCellSpec(ModernCell.BRICK, 2.2);
export const gravel = modernCellSpec(ModernCell.KIES, 6);
