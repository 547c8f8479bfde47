import type { Point } from "../../../mesh/polygons";
import type { Side } from "../../../records";
import { FacadeCell } from "../../atlas/facadeCells";
import type { ColorMeshBuilder } from "../../mesh/colorMeshBuilder";
import { sideFrame, spotAt, type StreetLifeContext } from "../streetLifeContext";

/** A surface that lies on the ground: its colour, and the metres of one tile. */
export interface Paving { color: number; cell: FacadeCell; scale: number }

/** Slabs, as they lie before houses. */
export const slabPaving: Paving = { color: 0xB4AFA6, cell: FacadeCell.SLABS, scale: 2.4 };
/** Of small squares and side streets. */
export const cobblePaving: Paving = { color: 0xB8B0A2, cell: FacadeCell.COBBLE, scale: 1.6 };
/** Of paths through lawns and gardens. */
export const gravelPaving: Paving = { color: 0xCDBB98, cell: FacadeCell.PUTZ, scale: 2.4 };

export const pave = (to: ColorMeshBuilder, points: readonly Point[], { color, cell, scale }: Paving): void => {
  to.frame().panel(points, color, [0, 1, 0], { roof: cell, roofScale: scale });
};

/** The path along the river. */
export function paveRiversidePath({ w, heightAt, out }: StreetLifeContext, d: number, side: Side): void {
  const [near, far] = [sideFrame(w, d, side), sideFrame(w, d + 14.2, side)];
  const corners = [spotAt(near, 19), spotAt(near, 23.5), spotAt(far, 23.5), spotAt(far, 19)];
  if ([corners[1], corners[2]].some(({ x, z }) => w.field.riverClear(x, z) < 8)) return;
  pave(out.walk, corners.map(({ x, z }): Point => [x, heightAt(x, z) + 0.06, z]), { color: 0xCFC4AD, cell: FacadeCell.SLABS, scale: 2.4 });
}
