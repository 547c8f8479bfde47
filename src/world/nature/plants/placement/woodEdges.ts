import { roadHalfWidthM } from "../../../routes/roadProfile";
import { ScatterOccupancy } from "../../../landscape/occupancy";
import type { Box, ScatterRules, WorldLayout } from "../../../records";
import { expandBox } from "../../../space/cells";
import { hash3 } from "../../../space/random";
import { woodsAt } from "../../../terrain/woods";
import { itemSize } from "../layer/vegetationLayer";

/** As far into a wood, in parts of what `woodsAt` gives. */
const edge = 0.075;
const clearM = roadHalfWidthM + 6;
/** A road through a wood has edges of its own. */
const besideRoadM = 26;
const reachM = 4.5;
/** Between a wood's first trunks and the grass of the verge, bushes and young growth cover the floor. */
const toRoadM = 8;
const most = 4;
/** At the feet of a tree outside of woods, and how often each of them is there. */
const mostInOpen = 2;
const openShare = 0.4;

/** Woods end in a closed edge of bushes, not in bare trunks on a lawn: more of them stand at the feet of the outermost trees, and some below those in the open. */
export function closeWoodEdges(
  trees: readonly Float32Array[], bushes: Float32Array, rules: ScatterRules, { def: { seed }, grid, field, scenery }: Pick<WorldLayout, "def" | "grid" | "field" | "scenery">, box: Box,
): Float32Array {
  const added: number[] = [];
  // Trees also stand in gardens, close to houses.
  const taken = new ScatterOccupancy(scenery.takenIn(expandBox(box, toRoadM)));
  const from = 1 - rules.forestCover;
  for (const items of trees) {
    for (let at = 0; at < items.length; at += itemSize) {
      const [x, z] = [items[at], items[at + 2]];
      const inside = woodsAt(rules, x, z, seed) - from;
      const isBesideRoad = grid.dRoadAt(x, z) < besideRoadM;
      if (inside > edge && !isBesideRoad) continue;
      for (let k = 0; k < (inside < 0 ? mostInOpen : most); k++) {
        const draw = (n: number) => hash3(Math.floor(5 * x) + 17 * k, Math.floor(5 * z), seed + 620 + n);
        if (inside < 0 && draw(5) > openShare) continue;
        const wideM = inside > 0 && isBesideRoad ? 2 * toRoadM : 2 * reachM;
        const [px, pz] = [x + wideM * (draw(0) - 0.5), z + wideM * (draw(1) - 0.5)];
        if (taken.has(px, pz)) continue;
        const roadM = grid.dRoadAt(px, pz);
        if (roadM < clearM || (roadM > besideRoadM - 6 && woodsAt(rules, px, pz, seed) - from > 0.6 * edge)) continue;
        const y = grid.heightAt(px, pz);
        const water = field.waterAt(px, pz);
        if ((water !== undefined && y < water + 0.5) || field.riverClear(px, pz) < 4) continue;
        added.push(px, y - 0.15, pz, 2 * Math.PI * draw(2), 0.9 + 0.9 * draw(3), draw(4));
      }
    }
  }
  return added.length === 0 ? bushes : Float32Array.from([...bushes, ...added]);
}
