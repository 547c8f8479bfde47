import type { HeightAt } from "../../../landscape/buildSite";
import type { Point } from "../../../mesh/polygons";
import type { CityBlock, Side } from "../../../records";
import { FacadeCell } from "../../atlas/facadeCells";
import type { ColorMeshBuilder } from "../../mesh/colorMeshBuilder";
import { sideFrame, spotAt, type StreetLifeContext } from "../streetLifeContext";

/** A surface that lies on the ground: its colour, and the metres of one tile. */
export interface Paving {
  color: number;
  cell: FacadeCell;
  scale: number;
}

/** Slabs, as they lie before houses. */
export const slabPaving: Paving = { color: 0xb4afa6, cell: FacadeCell.SLABS, scale: 2.4 };
/** Cobbles of small squares and side streets. */
export const cobblePaving: Paving = { color: 0xb8b0a2, cell: FacadeCell.COBBLE, scale: 1.6 };
/** Gravel of paths through lawns and gardens. */
export const gravelPaving: Paving = { color: 0xcdbb98, cell: FacadeCell.PUTZ, scale: 2.4 };

export const pave = (to: ColorMeshBuilder, points: readonly Point[], { color, cell, scale }: Paving): void => {
  to.frame().panel(points, color, [0, 1, 0], { roof: cell, roofScale: scale });
};

/**
 * Height of the kerb around a house. Behind the streets it stands out of the grass, as riders see it from afar, at a
 * flat angle. Beside them, paths through the park lead onto it.
 */
const kerbHighM = { behind: 0.3, beside: 0.14 };
const besideHouseM = 5;
const kerbStone = 0xc8c5be;

/**
 * Paves the ground around a house that stands in the grass. With `side`, the house's front is at the street on that
 * side of the route, where there is a pavement already.
 */
export function paveAround(
  to: ColorMeshBuilder,
  { x, z, ax, az, w, d }: Pick<CityBlock, "x" | "z" | "ax" | "az" | "w" | "d">,
  heightAt: HeightAt,
  side?: Side,
): void {
  if (to.isPlain) return;
  const rim = (rimM: number, aboveM: number) =>
    [
      [-1, -1],
      [1, -1],
      [1, 1],
      [-1, 1],
    ].map(([u, v]): Point => {
      const [along, across] = [u * (w / 2 + rimM), v * (d / 2 + (side === -v ? 0 : rimM))];
      const [atX, atZ] = [x + ax * along - az * across, z + az * along + ax * across];
      return [atX, heightAt(atX, atZ) + aboveM, atZ];
    });
  const highM = kerbHighM[side ? "beside" : "behind"];
  const [inner, outer, foot] = [rim(-0.3, highM), rim(besideHouseM, highM), rim(besideHouseM, -highM)];
  for (const [i, next] of [1, 2, 3, 0].entries()) {
    pave(to, [inner[i], inner[next], outer[next], outer[i]], slabPaving);
    to.panel([outer[i], outer[next], foot[next], foot[i]], kerbStone, [
      outer[i][0] + outer[next][0] - 2 * x,
      0,
      outer[i][2] + outer[next][2] - 2 * z,
    ]);
  }
}

/** Paves a piece of the path along the river. */
export function paveRiversidePath({ w, heightAt, out }: StreetLifeContext, d: number, side: Side): void {
  const [near, far] = [sideFrame(w, d, side), sideFrame(w, d + 14.2, side)];
  const corners = [spotAt(near, 19), spotAt(near, 23.5), spotAt(far, 23.5), spotAt(far, 19)];
  if ([corners[1], corners[2]].some(({ x, z }) => w.field.riverClear(x, z) < 8)) return;
  pave(
    out.walk,
    corners.map(({ x, z }): Point => [x, heightAt(x, z) + 0.06, z]),
    { color: 0xcfc4ad, cell: FacadeCell.SLABS, scale: 2.4 },
  );
}
