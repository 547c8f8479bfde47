import { hedgeField } from "../../../landscape/hedges";
import { rowBesideM, rowKinds } from "../../../landscape/roadRows";
import type { ThemeId, WorldLayout } from "../../../records";
import { hash3 } from "../../../space/random";
import { cropPlotAt } from "../../../terrain/cropLattice";

/** Whether a theme has poplars. Elsewhere, what is scattered as one is a cactus or a dead tree. */
export const hasPoplars: Readonly<Record<ThemeId, boolean>> = {
  lake: true,
  hills: true,
  alpine: true,
  coast: true,
  vineyard: true,
  farmland: true,
  canyon: false,
  winter: false,
};

const onLineM = 0.4;
const besideRiverM = 12;
const aboveWaterM = 2.2;
const besideWater = 0.4;

/**
 * Whether a poplar may stand at a place: in rows along roads and vineyards, and here and there by water, but nowhere in
 * high mountains.
 */
export function isPoplarPlace({ def: { seed }, theme, grid, field }: WorldLayout, x: number, z: number): boolean {
  if (theme.id === "alpine") return false;
  if (rowKinds[theme.id] === "poplar" && Math.abs(grid.dRoadAt(x, z) - rowBesideM) < onLineM) return true;
  const plots = theme.id === "vineyard" && hedgeField(theme, seed);
  if (plots && cropPlotAt(plots.fields, plots.seed, x, z).edge < onLineM) return true;
  if (hash3(Math.floor(x), Math.floor(z), seed + 641) > besideWater) return false;
  const water = field.waterAt(x, z);
  return (
    field.riverClear(x, z) < besideRiverM ||
    (water !== undefined && water !== field.opt.coast?.level && grid.heightAt(x, z) < water + aboveWaterM)
  );
}
