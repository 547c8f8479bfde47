import { clamp } from "../../core/numbers";
import type { Steps } from "../../core/steps";
import type { Box, LayoutInput, ThemeId } from "../records";
import { loopDistance } from "../routes/loopDistance";
import { villageReachOf } from "../routes/villageReach";
import { expandBox } from "../space/cells";
import { hash3 } from "../space/random";
import type { ScatterLand } from "./scatterLand";

const gapM = 13;
/** Distance of the rows from the middle of the road: the crowns of such young trees stay beside it. */
export const rowBesideM = 11.4;
/**
 * How much wider the grass beside a road is where trees stand in it, and the distance from the road at which it ends
 * elsewhere.
 */
const [grassM, vergeM] = [6.25, 8.2];
/**
 * Distances from the road between which the extra width beside a row of trees fades out: land further away counts as if
 * there were no trees.
 */
const [behindM, outerM] = [34, 50];
const endM = 5;
/** Length of the stretches of road that either have rows or none. */
const stretchM = 420;
const share = 0.3;
const steepest = 0.5;
const outlookM = 40;

/** Kind of tree that stands along roads; undefined where nobody plants any. */
export const rowKinds: Readonly<Record<ThemeId, "broadleaf" | "poplar" | undefined>> = {
  lake: "broadleaf",
  hills: "broadleaf",
  farmland: "broadleaf",
  vineyard: "poplar",
  coast: "poplar",
  alpine: undefined,
  canyon: undefined,
  winter: undefined,
};

/** On which sides of the road trees stand in a row there. Half of the rows stand on one side only. */
function rowSides({ route, def }: LayoutInput, distanceM: number): readonly number[] {
  const wanted = hash3(Math.floor(distanceM / stretchM), 0, def.seed + 521);
  if (
    wanted > share ||
    def.villages.some(
      (village) => loopDistance(village.at * route.length, distanceM, route.length) < villageReachOf(village),
    )
  )
    return noSides;
  return wanted < share / 4 ? rightSide : wanted < share / 2 ? leftSide : bothSides;
}
const [noSides, leftSide, rightSide, bothSides]: readonly (readonly number[])[] = [[], [-1], [1], [-1, 1]];

/**
 * Distance to the nearest road as farmers count it: where trees stand in a row, all ground up to behind them is verge.
 */
export function sownFromRoadM(inp: LayoutInput, x: number, z: number, roadM: number): number {
  const { theme, route, field, def } = inp;
  // The verge isn't wider for poplars: they are slim, and vines stand right up to them.
  if (!theme.fields || rowKinds[theme.id] !== "broadleaf" || def.city || roadM <= vergeM || roadM >= outerM)
    return roadM;
  const road = field.index.nearest(x, z, outerM);
  if (!road) return roadM;
  const [dx, dz] = route.dirAt(road.i);
  const side = (z - route.zs[road.i]) * dx > (x - route.xs[road.i]) * dz ? 1 : -1;
  // The wide verge goes on a little beyond the first and the last tree.
  const atM = (road.i + road.t) * route.ds;
  if (!rowSides(inp, route.wrap(atM - endM)).includes(side) && !rowSides(inp, route.wrap(atM + endM)).includes(side))
    return roadM;
  return Math.max(vergeM, roadM - grassM * clamp((outerM - roadM) / (outerM - behindM), 0, 1));
}

/** Rows of trees along open stretches of the main road, on one side or on both. */
export function* plantRoadRows(land: ScatterLand, box: Box): Steps {
  const { route, field, grid, theme, def } = land.inp;
  const kind = rowKinds[theme.id];
  if (!kind || def.city) return;
  const segments = new Set<number>();
  field.index.forSegments(expandBox(box, rowBesideM), (segment) => {
    segments.add(segment);
  });
  for (const i of segments) {
    const tree = Math.floor((i * route.ds) / gapM);
    if (tree === Math.floor(((i - 1) * route.ds) / gapM)) continue;
    const distanceM = i * route.ds;
    const sides = rowSides(land.inp, distanceM);
    const [dx, dz] = route.dirAt(i);
    for (const side of sides) {
      const draw = (n: number) => hash3(tree, side, land.seed + 522 + n);
      const x = route.xs[i] - side * rowBesideM * dz;
      const z = route.zs[i] + side * rowBesideM * dx;
      if (x < box.minX || x >= box.maxX || z < box.minZ || z >= box.maxZ || draw(0) < 0.08) continue;
      // Nobody plants trees between riders and the water.
      if (field.waterAt(x - side * outlookM * dz, z + side * outlookM * dx) !== undefined) continue;
      const y = grid.heightAt(x, z);
      const rules = land.rulesAt(x, z, tree, side);
      if (
        grid.dRoadAt(x, z) < rowBesideM - 1 ||
        grid.slopeAt(x, z) > steepest ||
        land.isTaken(x, z) ||
        land.isWet(x, y, z) ||
        route.inTunnel(distanceM)
      )
        continue;
      if (land.forestAt(rules, x, z) > 1 - rules.forestCover) continue;
      land.put(kind, x, y - 0.2, z, 2 * Math.PI * draw(1), 0.72 + 0.2 * draw(2), draw(3));
    }
    yield;
  }
}
