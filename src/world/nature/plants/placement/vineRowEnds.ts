import { whole } from "../../../../core/steps";
import { type RowPlace, rowPlaces, vineRows } from "../../../landscape/cropRows";
import type { Box, CropPlot, WorldLayout } from "../../../records";
import { hash3 } from "../../../space/random";
import { cropPlotAt } from "../../../terrain/cropLattice";
import { itemSize } from "../layer/vegetationLayer";

/** Metres from a field's border and from a road's middle to the last leaves: a tractor turns there. */
const [headlandM, roadsideM] = [2.8, 10];
const stepM = 0.5;
/** Shortest gap in a row that gets another vine. */
const leastGapM = 0.8;
const leastRowM = 2.2;
/** Metres within which another vine must stand for one to be added: without any, something else has taken the place. */
const besideM = 9;
/** Distance from the road up to which rows are finished: further away, nobody sees how they end. */
const seenM = 70;

/**
 * Fills rows of vines up to a field's edge and into its corners. Rows are planted in pieces of equal length, which
 * don't end where the field does, and would leave striped soil bare there.
 */
export function finishVineRows(
  items: Float32Array,
  { theme: { fields }, def: { seed }, grid }: WorldLayout,
  box: Box,
): Float32Array {
  const rows = fields && vineRows(fields);
  if (!rows || items.length === 0) return items;
  const { along, fromM } = rows;
  const half = along / 2;
  const added: number[] = [];

  const isOfRow = ({ crop, alongV }: CropPlot, place: RowPlace) =>
    alongV === place.alongV && fields.crops[crop].kind === "vines";
  const fill = (place: RowPlace) => {
    const { x, z, q, p, yaw } = place;
    const roadM = grid.dRoadAt(x, z);
    if (roadM > seenM || roadM < roadsideM - half) return;
    const plot = cropPlotAt(fields, seed, x, z);
    const isPlanted = roadM > fromM && plot.edge > fields.margin + 0.6;
    if (isPlanted || plot.edge < headlandM - half || !isOfRow(plot, place)) return;
    const [dx, dz] = [Math.sin(yaw), Math.cos(yaw)];
    const isFree = (m: number) => {
      const [atX, atZ] = [x + m * dx, z + m * dz];
      const here = cropPlotAt(fields, seed, atX, atZ);
      return here.edge > headlandM && isOfRow(here, place) && grid.dRoadAt(atX, atZ) > roadsideM;
    };
    const inside = [0, -half, half].find(isFree);
    // A row that goes on to both sides has no end here: it only runs along the field's edge.
    if (inside === undefined || (isFree(-half - stepM) && isFree(half + stepM))) return;
    let [from, to] = [inside, inside];
    while (from > -half - along && isFree(from - stepM)) from -= stepM;
    while (to < half + along && isFree(to + stepM)) to += stepM;
    const isShort = to - from < along;
    // A short remainder is filled only from the planting place nearest to its middle, which may be another one.
    if (isShort && (to - from < leastRowM || Math.abs(from + to) > along)) return;
    const at = isShort ? (from + to) / 2 : -from > to ? to - half : from + half;
    if (!isShort && Math.abs(at) > along - leastGapM) return;
    const [ownX, ownZ] = [x + at * dx, z + at * dz];
    if (grid.dRoadAt(ownX, ownZ) < fromM || !hasNeighbour(items, ownX, ownZ)) return;
    added.push(
      ownX,
      grid.heightAt(ownX, ownZ) - 0.05,
      ownZ,
      yaw,
      0.9 + 0.15 * hash3(q, p, seed + 46),
      hash3(q, p, seed + 47),
    );
  };
  whole(rowPlaces(fields, box, rows, seed, fill));
  if (added.length === 0) return items;
  const all = new Float32Array(items.length + added.length);
  all.set(items);
  all.set(added, items.length);
  return all;
}

/** Fewest vines that may stand together: fewer would be a lone block of leaves. */
const leastVines = 5;
/** Greatest distance between neighbours, in one row or from one row to the next. */
const nextM = 4.6;

/**
 * Takes away the few vines that are left where woods, houses or the road have the rest of a field. Those that may go on
 * in the next tile stay.
 */
export function dropLoneVines(items: Float32Array, { minX, maxX, minZ, maxZ }: Box): Float32Array {
  const isKnown = new Uint8Array(items.length / itemSize);
  const isKept = (at: number) => {
    if (isKnown[at / itemSize]) return true;
    const group = [at];
    for (const own of group) {
      const [x, z] = [items[own], items[own + 2]];
      if (Math.min(x - minX, maxX - x, z - minZ, maxZ - z) < nextM) return true;
      // Searches the list from the vine outwards, as its neighbours mostly stand near it there, too.
      for (let away = itemSize; away < items.length; away += itemSize) {
        for (let other = own - away; other <= own + away; other += 2 * away) {
          if (
            other < 0 ||
            other >= items.length ||
            (items[other] - x) ** 2 + (items[other + 2] - z) ** 2 > nextM ** 2 ||
            group.includes(other)
          )
            continue;
          if (group.push(other) < leastVines) continue;
          for (const one of group) isKnown[one / itemSize] = 1;
          return true;
        }
      }
    }
    return false;
  };
  const kept: number[] = [];
  for (let at = 0; at < items.length; at += itemSize) if (isKept(at)) kept.push(at);
  if (kept.length * itemSize === items.length) return items;
  return Float32Array.from(kept.flatMap((at) => [...items.subarray(at, at + itemSize)]));
}

function hasNeighbour(items: Float32Array, x: number, z: number): boolean {
  for (let at = 0; at < items.length; at += itemSize)
    if ((items[at] - x) ** 2 + (items[at + 2] - z) ** 2 < besideM ** 2) return true;
  return false;
}
