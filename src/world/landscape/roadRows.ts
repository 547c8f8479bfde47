import { clamp } from "../../core/numbers";
import type { Steps } from "../../core/steps";
import type { Box, LayoutInput, ThemeId } from "../records";
import { loopDistance } from "../routes/loopDistance";
import { villageReachOf } from "../routes/villageReach";
import { expandBox } from "../space/cells";
import { hash3 } from "../space/random";
import type { ScatterLand } from "./scatterLand";

const gapM = 13;
/** From the middle of the road: crowns of this age stay beside it. */
export const rowBesideM = 11.4;
/** Trees of a row stand in grass that is so much wider than the verge elsewhere, where it ends at the second distance from the road. */
const [grassM, vergeM] = [6.25, 8.2];
/** Between these, what lies behind a row comes to be as far from the road as without one. */
const [behindM, outerM] = [34, 50];
const endM = 5;
/** Where rows begin and end. */
const stretchM = 420;
const share = 0.3;
const steepest = 0.5;
const outlookM = 40;

/** Undefined where nobody plants trees along roads. */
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

/** Metres to the nearest road as farmers count them: where trees stand in a row beside it, all up to behind them is verge. */
export function sownFromRoadM(inp: LayoutInput, x: number, z: number, roadM: number): number {
  const { theme, route, field, def } = inp;
  // Poplars are slim, and vines stand right up to them.
  if (!theme.fields || rowKinds[theme.id] !== "broadleaf" || def.city || roadM <= vergeM || roadM >= outerM)
    return roadM;
  const road = field.index.nearest(x, z, outerM);
  if (!road) return roadM;
  const [dx, dz] = route.dirAt(road.i);
  const side = (z - route.zs[road.i]) * dx > (x - route.xs[road.i]) * dz ? 1 : -1;
  // The first and the last tree have some around them as well.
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
