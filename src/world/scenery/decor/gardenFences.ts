import { isDryAndLevel } from "../../landscape/groundUse";
import type { Place } from "../../records";
import { routePlace } from "../../routes/routePlace";
import { fencePieceM, putFence } from "../placement/fence";
import { isInRoadside, overlapM } from "../placement/footprint";
import { type HousePlot, isOnPlot, placeBeside } from "../placement/housePlot";
import type { SectionPlacer } from "../placement/sectionPlacer";
import { alongPath } from "../villages/lanes";
import type { StreetYard } from "../villages/streetYards";
import type { EggSink } from "./eggSink";
import { endFence } from "./fenceEnd";

const beforeFrontM = 2.5;
/** From the road's middle to a fence that begins behind a village's walls. */
const behindWallsM = 7.8;
const fromRoadM = 7.1;
/** Between a fence and the middle of a way that leads through, and of one that runs along it. */
const [gateHalfM, besideWayM] = [1, 0.4];
/** Where a yard ends at its house, a piece that turns towards it would be a stub. */
const shortestM = 0.5;
/** Fences end right beside the corners of houses. */
const [cornerM, touchM] = [0.12, 0.12];

export interface GardenFences {
  placer: SectionPlacer;
  sink: Pick<EggSink, "still" | "group">;
  /** The model of all fences of a village. */
  name: string;
  /** Places on the ways of those who live there, no further apart than a gate is wide. */
  ways: readonly Place[];
  plots: readonly HousePlot[];
}

/** Three pieces before a house that stands far from the road, and one from each of their ends back to it. */
export function fenceGarden(fences: GardenFences, plot: HousePlot): void {
  const frontM = 1.5 * fences.placer.shelf.span(fences.name)!.len;
  const wallM = Math.min(frontM, plot.w / 2);
  putAlong(fences, [[-wallM, 0], [-frontM, beforeFrontM], [frontM, beforeFrontM], [wallM, 0]].map(([alongM, aheadM]) => placeBeside(plot, alongM, plot.d / 2 + aheadM)));
}

/** From the street to the first and the last house of a row, and from each house to the next one. `plots`: of the yard's houses. */
export function fenceYard(fences: GardenFences, { a, b, side }: StreetYard, plots: readonly HousePlot[]): void {
  const { ground } = fences.placer;
  for (const [atM, way, plot] of [[a, -1, plots[0]], [b, 1, plots.at(-1)!]] as const) {
    const corner = yardCorner(fences.placer, plot, way);
    const turn = ground.side(atM, side * Math.abs(routePlace(fences.placer.world, ...corner)?.lat ?? 0));
    putAlong(fences, [ground.side(atM, side * behindWallsM), ...Math.hypot(turn[0] - corner[0], turn[1] - corner[1]) > shortestM ? [turn] : [], corner]);
  }
  for (const [i, plot] of plots.slice(1).entries()) putAlong(fences, [yardCorner(fences.placer, plots[i], 1), yardCorner(fences.placer, plot, -1)]);
}

/**
 * The corner at which a house's yard ends, on the side of the next house: that is further along the road for a `way` of 1. It is the one at the road, or behind
 * a door that looks to that side.
 */
function yardCorner({ world }: SectionPlacer, plot: HousePlot, way: number): Place {
  const { dirX, dirZ } = world.route.pointAt(routePlace(world, plot.x, plot.z)?.d ?? 0);
  const hasDoor = way * (Math.sin(plot.yaw) * dirX + Math.cos(plot.yaw) * dirZ) > 0.7;
  const score = ([x, z]: Place) => way * ((x - plot.x) * dirX + (z - plot.z) * dirZ) + (hasDoor ? 1 : -1) * Math.abs(routePlace(world, x, z)?.lat ?? 0);
  const corners = [[-1, -1], [-1, 1], [1, -1], [1, 1]].map(([u, v]) => placeBeside(plot, u * (plot.w / 2 + cornerM), v * (plot.d / 2 + cornerM)));
  return corners.reduce((best, corner) => score(corner) > score(best) ? corner : best);
}

/** Leaves open where somebody's way leads through, and what stands in another house, on a road or in water. Where that is half of it, or one of its ends, the rest would enclose nothing. */
function putAlong(fences: GardenFences, path: readonly Place[]): void {
  const { placer, sink, name } = fences;
  const { x: alongX, z: alongZ } = placer.shelf.size(name)!;
  const posts = alongPath(path, fencePieceM(placer, name)!);
  const pieces = posts.slice(1).map(([toX, toZ], i) => {
    const [fromX, fromZ] = posts[i];
    const piece = { x: (fromX + toX) / 2, z: (fromZ + toZ) / 2, yaw: Math.atan2(fromZ - toZ, toX - fromX), w: Math.hypot(toX - fromX, toZ - fromZ), d: Math.min(alongX, alongZ) };
    return { ...piece, isOpen: isOpen(fences, piece) };
  });
  if (!pieces[0].isOpen || !pieces.at(-1)!.isOpen || pieces.filter((piece) => piece.isOpen).length <= pieces.length / 2) return;
  let last: HousePlot | undefined;
  for (const piece of pieces) {
    const isPut = piece.isOpen && putFence(placer, name, piece.x, piece.z, piece.yaw, piece.w);
    if (last && !isPut) endFence(placer, sink, name, last.x, last.z, last.yaw, last.w);
    last = isPut ? piece : undefined;
  }
  if (last) endFence(placer, sink, name, last.x, last.z, last.yaw, last.w);
}

function isOpen({ placer, ways, plots }: GardenFences, piece: HousePlot): boolean {
  const { world, groundAt, ground } = placer;
  const { x, z } = piece;
  const gate = { ...piece, w: piece.w + 2 * (gateHalfM - besideWayM) };
  return world.grid.dRoadAt(x, z) >= fromRoadM && !ground.road.has(x, z, 0.3, 0.3) && isDryAndLevel(world, x, z, { aboveWaterM: 0 }, groundAt)
    && !ground.isInEvent(x, z) && !isInRoadside(placer, piece) && plots.every((plot) => overlapM(plot, piece) < touchM) && !ways.some((place) => isOnPlot(gate, place, besideWayM)) && !ground.isAmongPlants(x, z, piece.d);
}
