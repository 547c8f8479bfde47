import type { Point } from "../../../mesh/polygons";
import type { Side } from "../../../records";
import { FacadeCell } from "../../atlas/facadeCells";
import type { ColorMeshBuilder } from "../../mesh/colorMeshBuilder";
import { sideFrame, type Spot, spotAt, type StreetLifeContext } from "../streetLifeContext";

export const cobbles = 0xB8B0A2;

/** A surface that lies on the ground: its colour, and the metres of one tile. */
export interface Paving { color: number; cell: FacadeCell; scale: number }

/** Before houses. */
export const slabPaving: Paving = { color: 0xB4AFA6, cell: FacadeCell.SLABS, scale: 2.4 };

export const pave = (to: ColorMeshBuilder, points: readonly Point[], { color, cell, scale }: Paving): void => {
  to.frame().panel(points, color, [0, 1, 0], { roof: cell, roofScale: scale });
};

/** So near to a road or a bank, nothing is paved. */
export const isPaveable = ({ w }: StreetLifeContext, { x, z }: Spot, fromRoadM = 5.7, fromBankM = 2): boolean =>
  w.grid.dRoadAt(x, z) >= fromRoadM && w.field.riverClear(x, z) >= fromBankM;

/** The path along the river. */
export function paveRiversidePath({ w, heightAt, out }: StreetLifeContext, d: number, side: Side): void {
  const [near, far] = [sideFrame(w, d, side), sideFrame(w, d + 14.2, side)];
  const corners = [spotAt(near, 19), spotAt(near, 23.5), spotAt(far, 23.5), spotAt(far, 19)];
  if ([corners[1], corners[2]].some(({ x, z }) => w.field.riverClear(x, z) < 8)) return;
  pave(out.walk, corners.map(({ x, z }): Point => [x, heightAt(x, z) + 0.06, z]), { color: 0xCFC4AD, cell: FacadeCell.SLABS, scale: 2.4 });
}
