import type { Steps } from "../../core/steps";
import type { Box, ThemeId } from "../records";
import { loopDistance } from "../routes/loopDistance";
import { villageReachOf } from "../routes/villageReach";
import { expandBox } from "../space/cells";
import { hash3 } from "../space/random";
import type { ScatterLand } from "./scatterLand";

const gapM = 13;
/** From the middle of the road: crowns of this age stay beside it. */
export const rowBesideM = 11.4;
/** Where rows begin and end. */
const stretchM = 420;
const share = 0.3;
const steepest = 0.5;
const outlookM = 40;

/** Elsewhere nobody plants trees along roads. */
export const rowKinds: Partial<Record<ThemeId, "broadleaf" | "poplar">> = { lake: "broadleaf", hills: "broadleaf", farmland: "broadleaf", vineyard: "poplar", coast: "poplar" };

/** Rows of trees along open stretches of the main road, on one side or on both. */
export function* plantRoadRows(land: ScatterLand, box: Box): Steps {
  const { route, field, grid, theme, def } = land.inp;
  const kind = rowKinds[theme.id];
  if (!kind || def.city) return;
  const segments = new Set<number>();
  field.index.forSegments(expandBox(box, rowBesideM), (segment) => { segments.add(segment); });
  for (const i of segments) {
    const tree = Math.floor(i * route.ds / gapM);
    if (tree === Math.floor((i - 1) * route.ds / gapM)) continue;
    const distanceM = i * route.ds;
    const stretch = Math.floor(distanceM / stretchM);
    const wanted = hash3(stretch, 0, land.seed + 521);
    if (wanted > share || def.villages.some((village) => loopDistance(village.at * route.length, distanceM, route.length) < villageReachOf(village))) continue;
    const [dx, dz] = route.dirAt(i);
    for (const side of [-1, 1]) {
      // Half of the rows stand on one side only.
      if (wanted < share / 2 && side === (wanted < share / 4 ? -1 : 1)) continue;
      const draw = (n: number) => hash3(tree, side, land.seed + 522 + n);
      const x = route.xs[i] - side * rowBesideM * dz;
      const z = route.zs[i] + side * rowBesideM * dx;
      if (x < box.minX || x >= box.maxX || z < box.minZ || z >= box.maxZ || draw(0) < 0.08) continue;
      // Nobody plants trees between riders and the water.
      if (field.waterAt(x - side * outlookM * dz, z + side * outlookM * dx) !== undefined) continue;
      const y = grid.heightAt(x, z);
      const rules = land.rulesAt(x, z, tree, side);
      if (grid.dRoadAt(x, z) < rowBesideM - 1 || grid.slopeAt(x, z) > steepest || land.isTaken(x, z) || land.isWet(x, y, z) || route.inTunnel(distanceM)) continue;
      if (land.forestAt(rules, x, z) > 1 - rules.forestCover) continue;
      land.put(kind, x, y - 0.2, z, 2 * Math.PI * draw(1), 0.72 + 0.2 * draw(2), draw(3));
    }
    yield;
  }
}
