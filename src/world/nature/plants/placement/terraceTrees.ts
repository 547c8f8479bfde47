import type { Box, WorldLayout } from "../../../records";
import { OccupancyCells } from "../../../landscape/occupancy";
import { hash3 } from "../../../space/random";
import { terraceCorners } from "../../../terrain/cropLattice";
import type { AtPlace } from "./groves";

/** Least distance from the road: nearer to it, hedges have trees. */
const fromM = 95;
/** Slopes between which vines grow on terraces, in metres of rise per metre. */
const [levelTo, steepTo] = [0.17, 0.9];
const treeShare = 0.34;
const bushShare = 0.45;

interface Grown {
  broadleaf: Float32Array;
  bush: Float32Array;
}

/** Where the plots of a steep vineyard meet, there is room for a tree that gives shade at noon, or for a bush. */
export function plantTerraceCorners(
  grown: Grown,
  { theme: { fields }, def: { seed }, grid, field, scenery }: WorldLayout,
  box: Box,
  isWood: AtPlace,
): Grown {
  if (!fields) return grown;
  const taken = new OccupancyCells(scenery.takenIn(box));
  const broadleaf: number[] = [];
  const bush: number[] = [];
  for (const { x, z, i, j } of terraceCorners(fields, seed, box)) {
    const draw = (n: number) => hash3(i, j, seed + 660 + n);
    const slope = grid.slopeAt(x, z);
    if (
      draw(0) > treeShare + bushShare ||
      grid.dRoadAt(x, z) < fromM ||
      slope < levelTo ||
      slope > steepTo ||
      isWood(x, z) ||
      taken.has(x, z, 4)
    )
      continue;
    const y = grid.heightAt(x, z);
    const water = field.waterAt(x, z);
    if (water !== undefined && y < water + 2) continue;
    if (draw(0) < treeShare) broadleaf.push(x, y - 0.2, z, 2 * Math.PI * draw(1), 1 + 0.6 * draw(2), draw(3));
    else bush.push(x, y - 0.1, z, 2 * Math.PI * draw(1), 1.1 + 0.9 * draw(2), draw(3));
  }
  return { broadleaf: joined(grown.broadleaf, broadleaf), bush: joined(grown.bush, bush) };
}

function joined(items: Float32Array, added: readonly number[]): Float32Array {
  const all = new Float32Array(items.length + added.length);
  all.set(items);
  all.set(added, items.length);
  return all;
}
