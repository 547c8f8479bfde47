import { ModernCell } from "../atlas/modernCells";
import type { Slab } from "../sites/sightPaving";
import { type AtlasMeshBuilder, type GroundPoint, modernCellSpec } from "../mesh/atlasMeshBuilder";

const paving = modernCellSpec(ModernCell.PFLASTER, 2);
const wall = modernCellSpec(ModernCell.BETON, 3);
const stone = 0xc7c1b6;

/**
 * Height of the paving above a building's foot, in metres. The foot is sunk a little, as the land around it isn't quite
 * level.
 */
export const apronM = 0.45;

/** Paving on which a building stands. Where the land falls away, as towards a river, its sides go down to `footM`. */
export function apron(builder: AtlasMeshBuilder, [x0, z0, x1, z1]: Slab, footM = -0.8): void {
  builder.box(x0, footM, z0, x1, apronM, z1, stone, wall, { top: paving });
}

/** Paving like that of `apron`, but in any shape. */
export function roundApron(builder: AtlasMeshBuilder, outline: readonly GroundPoint[]): void {
  builder.ringWalls(outline, -0.8, apronM, stone, wall);
  builder.cap(outline, apronM, stone, paving);
}
