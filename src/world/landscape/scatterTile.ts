import { smoothStep } from "../../core/easing";
import type { Steps } from "../../core/steps";
import type { ScatterTile } from "../records";
import { expandBox, tileBox } from "../space/cells";
import { hash3 } from "../space/random";
import { roadHalfWidthM } from "../routes/roadProfile";
import { cropPlotAt } from "../terrain/cropLattice";
import { copseAt, copseKind } from "./copses";
import { plantCropRows } from "./cropRows";
import { hedgeField, plantHedge } from "./hedges";
import { plantRoadRows } from "./roadRows";
import { type Draw, ScatterLand, type ScatterSource, type Spot } from "./scatterLand";

/** Width of a cell. It carries at most one plant or rock; only hedges, thickets and dunes have more. */
const cellM = 7;
const clearM = roadHalfWidthM + 4;
/** Distance that rocks and hedges keep from the road, more than trees do. */
const wideClearM = clearM + 2;
/** Share of the trees in open land that stand alone. */
const alone = 0.22;
const copseDensity = 0.66;
/**
 * Rise of the woods' noise over which their density becomes full: small, so that they are thick from their outermost
 * trees on.
 */
const edgeOfWoods = 0.04;
/** Factor on how many groups of trees stand between fields, where hedges have most of the trees. */
const farmed = 0.35;

/** Plants one tile. Pauses often: where nobody has been yet, the ground itself takes its time. */
export function* plantTile(source: ScatterSource, ix: number, iz: number): Steps<ScatterTile> {
  const box = tileBox(ix, iz);
  const land = new ScatterLand(source, expandBox(box, 20));
  for (let cz = Math.ceil(box.minZ / cellM); cz * cellM < box.maxZ; cz++) {
    for (let cx = Math.ceil(box.minX / cellM); cx * cellM < box.maxX; cx++) {
      plantCell(land, cx, cz);
      yield;
    }
  }
  yield* plantRoadRows(land, box);
  land.plantGardens(box);
  const { theme } = source.inp;
  if (theme.fields && theme.scatter.crops > 0) yield* plantCropRows(land, theme.fields, box);
  return { ix, iz, layers: land.layers() };
}

function plantCell(land: ScatterLand, cx: number, cz: number): void {
  const { field, grid, route, theme, def } = land.inp;
  const draw: Draw = (n) => hash3(cx, cz, land.seed + n);
  const a = draw(0);
  const b = draw(1);
  const x = (cx + 0.5) * cellM + 6.3 * (a - 0.5);
  const z = (cz + 0.5) * cellM + 6.3 * (b - 0.5);
  const roadM = grid.dRoadAt(x, z);
  if (roadM < clearM) return;
  const y = grid.heightAt(x, z);
  if ((def.city && field.riverClear(x, z) < 4) || land.isInRiver(x, y, z)) return;

  const c = draw(2);
  const water = field.waterAt(x, z);
  if (water !== undefined && y < water + 0.9) {
    if (theme.ground.beach <= 3 && y > water - 0.6 && c < 0.35 && !land.isKeptOut(x, z)) {
      land.put("reed", x, water - 0.2, z, 6.28 * a, 0.8 + 0.6 * b, c);
    }
    return;
  }
  if (land.isTaken(x, z)) return;
  if (route.tunnels.length > 0 && roadM < 57) {
    const road = field.index.nearest(x, z, 57);
    if (road && route.inTunnel((road.i + road.t) * route.ds)) return;
  }

  const spot = { x, y, z, water, roadM, rules: land.rulesAt(x, z, cx, cz), draw, a, b, c };
  const { beach } = theme.ground;
  if (beach > 3 && water !== undefined && (y < water + beach || water === field.opt.coast?.level))
    plantBeach(land, spot);
  else plantLand(land, spot);
}

function plantBeach(land: ScatterLand, { x, y, z, roadM, rules, draw, a, b, c }: Spot): void {
  const { grid } = land.inp;
  if (c < rules.dunes) {
    for (let i = 0; i < 3; i++) {
      if (i > 0 && draw(26 + i) > 0.6) continue;
      const duneX = i > 0 ? x + 4 * (draw(20 + i) - 0.5) : x;
      const duneZ = i > 0 ? z + 4 * (draw(23 + i) - 0.5) : z;
      if (grid.dRoadAt(duneX, duneZ) < clearM - 1) continue;
      land.put("dune", duneX, grid.heightAt(duneX, duneZ) - 0.05, duneZ, 6.28 * draw(29 + i), 0.7 + 0.6 * b, a);
    }
  } else if (c < rules.dunes + 4 * rules.rocks && roadM > wideClearM) {
    land.put("rock", x, y - 0.3, z, 6.28 * a, 0.5 + 1.4 * draw(7), draw(8));
  }
}

function plantLand(land: ScatterLand, spot: Spot): void {
  const { x, y, z, roadM, rules, draw, c } = spot;
  const { grid, route, theme, def } = land.inp;
  const slope = grid.slopeAt(x, z);
  const above = y - route.minAlt;
  const forest = land.forestAt(rules, x, z);
  const woodsFrom = 1 - rules.forestCover;
  const isForest = forest > woodsFrom;
  const open = smoothStep(clearM, clearM + 18, roadM);
  if (!isForest && plantField(land, spot)) return;

  const treesBeside = theme.fields ? farmed * rules.openDensity : rules.openDensity;
  const copse =
    isForest || def.city
      ? 0
      : smoothStep(clearM, clearM + 6, roadM) * Math.max(copseAt(treesBeside, x, z, land.seed), land.bankAt(spot));
  let density = isForest
    ? rules.forestDensity * smoothStep(woodsFrom, woodsFrom + edgeOfWoods, forest) * open
    : (def.city ? 1 : alone) * rules.openDensity * open + copseDensity * copse;
  if (above > rules.treeLine) density *= Math.max(0, 1 - (above - rules.treeLine) / 60);
  if (slope > 0.9) density *= 0.2;
  const kindDraw = isForest ? draw(3) : copseKind(draw(3), x, z, land.seed);
  if (c < density) {
    const isPine = above > rules.pineAbove || kindDraw < rules.pine;
    const kind = isPine ? "pine" : kindDraw < rules.pine + rules.poplar ? "poplar" : "broadleaf";
    // The oldest trees of a group stand in its middle.
    const age = copse > 0 ? 0.5 + 0.55 * copse : 1;
    const scale = (0.75 + 0.6 * draw(4)) * age * (isPine && above > rules.treeLine - 40 ? 0.75 : 1);
    land.put(kind, x, y - 0.2, z, 2 * Math.PI * draw(6), scale, draw(5));
    return;
  }

  if (!def.city && above < rules.treeLine + 40 && draw(30) < land.rimAt(spot)) {
    plantThicket(land, spot);
    return;
  }

  // Above the trees, boulders lie where others came down before them.
  const fallen = above > rules.treeLine ? 0.45 * copse : 0;
  const rocks =
    Math.min(0.3, rules.rocks * (1 + 4 * smoothStep(0.5, 1.1, slope)) * (above > rules.treeLine ? 2 : 1)) + fallen;
  if (c < density + rocks && roadM > wideClearM && !land.isStreet(x, z, roadM)) {
    land.put("rock", x, y - 0.3, z, 6.28 * kindDraw, 0.6 + 1.8 * draw(7), draw(8));
  } else if (c < density + rocks + rules.bushes * (isForest ? 1.6 : 1) + 0.5 * copse && above < rules.treeLine + 40) {
    land.put("bush", x, y - 0.1, z, 6.28 * kindDraw, 0.7 + 0.7 * draw(9), draw(10));
  }
}

function plantThicket(land: ScatterLand, { x, z, draw }: Spot): void {
  const { grid } = land.inp;
  for (let i = 0; i < 3; i++) {
    const [bushX, bushZ] = [x + 5 * (draw(31 + i) - 0.5), z + 5 * (draw(34 + i) - 0.5)];
    if (grid.dRoadAt(bushX, bushZ) < wideClearM || land.isTaken(bushX, bushZ)) continue;
    land.put(
      "bush",
      bushX,
      grid.heightAt(bushX, bushZ) - 0.15,
      bushZ,
      6.28 * draw(37 + i),
      1.2 + 1.1 * draw(40 + i),
      draw(43 + i),
    );
  }
}

/** Plants hedges along the edges of plots. Returns whether nothing else may grow at the place. */
function plantField(land: ScatterLand, spot: Spot): boolean {
  const { theme } = land.inp;
  const hedges = hedgeField(theme, land.seed);
  if (!hedges) return false;
  const { fields, seed } = hedges;
  const plot = cropPlotAt(fields, seed, spot.x, spot.z);
  if (plot.edge < fields.margin + 3 && plantHedge(land, spot, plot)) return true;
  return theme.fields !== undefined && theme.fields.crops[plot.crop].kind !== "pasture" && plot.edge > fields.margin;
}
