import { lerp } from "../../../../core/easing";
import { roadHalfWidthM } from "../../../routes/roadProfile";
import { OccupancyCells } from "../../../landscape/occupancy";
import type { Box, ScatterRules, WorldLayout } from "../../../records";
import { expandBox } from "../../../space/cells";
import { hash3 } from "../../../space/random";
import { woodsAt } from "../../../terrain/woods";
import { itemSize } from "../layer/vegetationLayer";
import type { AtPlace, TreeLists } from "./groves";

/** How far the edge of a wood reaches into it, in units of what `woodsAt` returns. */
const edge = 0.075;
const clearM = roadHalfWidthM + 6;
/** Distance from a road up to which trees in a wood count as its edge: a road through a wood has edges of its own. */
const besideRoadM = 26;
const reachM = 4.5;
/**
 * How far bushes and young trees reach from a tree beside a road: they cover the floor between a wood's first trunks
 * and the grass of the verge.
 */
const toRoadM = 8;
/**
 * Thickets at the feet of a tree at the edge of a wood, and the bushes in each: a high one, and low ones that lean
 * against it.
 */
const thickets = 2;
const inThicket = 3;
const besideM = 0.9;
/** Greatest number of bushes at the feet of a tree outside of woods, and the chance that each of them is there. */
const mostInOpen = 2;
const openShare = 0.4;
/**
 * Share of trees at a wood's edge along a road that have a young tree beside them, and the young tree's least and
 * greatest size as a share of theirs.
 */
const youngShare = 0.55;
const youngSize = [0.2, 0.42] as const;

type Land = Pick<WorldLayout, "def" | "grid" | "field" | "scenery">;

/**
 * Adds uneven bushes and young trees at the feet of a wood's outermost trees, so that it ends in a closed edge and not
 * in bare trunks on a lawn, and some bushes below trees in the open. Nothing is added where `isView`: riders look out
 * between the trunks there.
 */
export function closeWoodEdges(
  trees: TreeLists,
  bushes: Float32Array,
  rules: ScatterRules,
  { def: { seed }, grid, field, scenery }: Land,
  box: Box,
  isView: AtPlace = () => false,
): TreeLists & { bush: Float32Array } {
  const added: number[] = [];
  // Keeps bushes out of houses: trees also stand in gardens, close to them.
  const taken = new OccupancyCells(scenery.takenIn(expandBox(box, toRoadM)));
  const from = 1 - rules.forestCover;
  const put = (to: number[], x: number, z: number, yaw: number, scale: number, pick: number): boolean => {
    if (taken.has(x, z) || isView(x, z)) return false;
    const roadM = grid.dRoadAt(x, z);
    if (roadM < clearM || (roadM > besideRoadM && woodsAt(rules, x, z, seed) - from > 0.6 * edge)) return false;
    const y = grid.heightAt(x, z);
    const water = field.waterAt(x, z);
    if ((water !== undefined && y < water + 0.5) || field.riverClear(x, z) < 4) return false;
    to.push(x, y - 0.15, z, 2 * Math.PI * yaw, scale, pick);
    return true;
  };
  const closed = (items: Float32Array): Float32Array => {
    const young: number[] = [];
    for (let at = 0; at < items.length; at += itemSize) {
      const [x, z] = [items[at], items[at + 2]];
      const inside = woodsAt(rules, x, z, seed) - from;
      const isBesideRoad = grid.dRoadAt(x, z) < besideRoadM;
      if (inside > edge && !isBesideRoad) continue;
      const isOpen = inside < 0;
      const wideM = !isOpen && isBesideRoad ? 2 * toRoadM : 2 * reachM;
      for (let k = 0; k < (isOpen ? mostInOpen : thickets); k++) {
        const draw = (n: number) => hash3(Math.floor(5 * x) + 17 * k, Math.floor(5 * z), seed + 620 + n);
        if (isOpen && draw(5) > openShare) continue;
        const [px, pz] = [x + wideM * (draw(0) - 0.5), z + wideM * (draw(1) - 0.5)];
        // In a wood's edge, hazel and thorn grow higher than a rider.
        const scale = isOpen ? 0.9 + 0.9 * draw(3) : 1.2 + 1.6 * draw(3) ** 2;
        if (!put(added, px, pz, draw(2), scale, draw(4))) continue;
        for (let low = 1; !isOpen && low < inThicket; low++) {
          const turn = 2 * Math.PI * (draw(6) + low / inThicket);
          const outM = besideM * scale * (0.7 + 0.6 * draw(6 + low));
          put(
            added,
            px + Math.cos(turn) * outM,
            pz + Math.sin(turn) * outM,
            draw(8 + low),
            scale * (0.35 + 0.45 * draw(10 + low)),
            draw(12 + low),
          );
        }
      }
      const draw = (n: number) => hash3(Math.floor(5 * x), Math.floor(5 * z), seed + 640 + n);
      if (isOpen || !isBesideRoad || draw(0) > youngShare) continue;
      put(
        young,
        x + wideM * (draw(1) - 0.5),
        z + wideM * (draw(2) - 0.5),
        draw(3),
        items[at + 4] * lerp(...youngSize, draw(4)),
        items[at + 5],
      );
    }
    return joined(items, young);
  };
  const grown = { pine: closed(trees.pine), broadleaf: closed(trees.broadleaf), poplar: closed(trees.poplar) };
  return { ...grown, bush: joined(bushes, added) };
}

/** Joins two lists. Tiles are planted in mid-ride, and spreading both into a new one takes several times as long. */
function joined(items: Float32Array, added: readonly number[]): Float32Array {
  if (added.length === 0) return items;
  const all = new Float32Array(items.length + added.length);
  all.set(items);
  all.set(added, items.length);
  return all;
}
