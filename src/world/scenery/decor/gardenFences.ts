import type { Steps } from "../../../core/steps";
import { isDryAndLevel } from "../../landscape/groundUse";
import type { Place, Span } from "../../records";
import { routePlace } from "../../routes/routePlace";
import { subtractSpans } from "../../routes/spans";
import { fencePieceM, putFence } from "../placement/fence";
import { isInRoadside, overlapM } from "../placement/footprint";
import { type HousePlot, isOnPlot, placeBeside } from "../placement/housePlot";
import type { SectionPlacer } from "../placement/sectionPlacer";
import { alongPath } from "../villages/lanes";
import type { StreetYard } from "../villages/streetYards";
import type { EggSink } from "./eggSink";
import { endFence } from "./fenceEnd";

const beforeFrontM = 2.5;
/** Distance from the road's middle to a fence that begins behind a village's walls. */
const behindWallsM = 7.8;
const fromRoadM = 7.1;
/** Distance between a fence and the middle of a way that runs along it. */
const besideWayM = 0.4;
/**
 * Length above which a fence is built: where a yard ends at its house, a piece that turns towards it would be a stub.
 */
const shortestM = 0.5;
/** Length of the steps in which gardens' lines are checked, so that fences end right beside what is in their way. */
const exactM = 0.25;
/**
 * Distance between the corner of a house and the end of its fence, and how far a fence may reach into a house's plot.
 */
const [cornerM, touchM] = [0.12, 0.12];

export interface GardenFences {
  placer: SectionPlacer;
  sink: Pick<EggSink, "still" | "group">;
  /** The model of all fences of a village. */
  name: string;
  /** Places on the ways of those who live there, half a metre apart. */
  ways: readonly Place[];
  /** Distance between a fence and the middle of a way that leads through. */
  gateHalfM: number;
  plots: readonly HousePlot[];
}

/**
 * Fences the garden before a house that stands far from the road: three pieces, more before a wider house, and a side
 * from each of their ends back to the house.
 */
export function* fenceGarden(fences: GardenFences, plot: HousePlot): Steps {
  const wallM = plot.w / 2;
  const frontM = Math.max(wallM, 1.5 * fences.placer.shelf.span(fences.name)!.len);
  const [leftWall, left, right, rightWall] = [
    [-wallM, 0],
    [-frontM, beforeFrontM],
    [frontM, beforeFrontM],
    [wallM, 0],
  ].map(([alongM, aheadM]) => placeBeside(plot, alongM, plot.d / 2 + aheadM));
  const front = freeLines(fences, left, right);
  yield;
  // Without the front, a side would be a stub.
  const leftSide = freeLines(fences, leftWall, left).filter((line) => meet(line, front.at(0)));
  const rightSide = freeLines(fences, right, rightWall).filter((line) => meet(front.at(-1), line));
  putLines(fences, [...leftSide, ...front, ...rightSide], true);
}

/**
 * Fences a yard at the street: from the street to the first and the last house of a row, and from each house to the
 * next one. `plots` are those of the yard's houses.
 */
export function fenceYard(fences: GardenFences, { a, b, side }: StreetYard, plots: readonly HousePlot[]): void {
  const { ground } = fences.placer;
  for (const [atM, way, plot] of [
    [a, -1, plots[0]],
    [b, 1, plots.at(-1)!],
  ] as const) {
    const corner = yardCorner(fences.placer, plot, way);
    const turn = ground.side(atM, side * Math.abs(routePlace(fences.placer.world, ...corner)?.lat ?? 0));
    enclose(fences, [
      ground.side(atM, side * behindWallsM),
      ...(Math.hypot(turn[0] - corner[0], turn[1] - corner[1]) > shortestM ? [turn] : []),
      corner,
    ]);
  }
  for (const [i, plot] of plots.slice(1).entries())
    enclose(fences, [yardCorner(fences.placer, plots[i], 1), yardCorner(fences.placer, plot, -1)]);
}

/**
 * The corner at which a house's yard ends, on the side of the next house: that is further along the road for a `way` of
 * 1. It is the one at the road, or behind a door that looks to that side.
 */
function yardCorner({ world }: SectionPlacer, plot: HousePlot, way: number): Place {
  const { dirX, dirZ } = world.route.pointAt(routePlace(world, plot.x, plot.z)?.d ?? 0);
  const hasDoor = way * (Math.sin(plot.yaw) * dirX + Math.cos(plot.yaw) * dirZ) > 0.7;
  const score = ([x, z]: Place) =>
    way * ((x - plot.x) * dirX + (z - plot.z) * dirZ) +
    (hasDoor ? 1 : -1) * Math.abs(routePlace(world, x, z)?.lat ?? 0);
  const corners = [
    [-1, -1],
    [-1, 1],
    [1, -1],
    [1, 1],
  ].map(([u, v]) => placeBeside(plot, u * (plot.w / 2 + cornerM), v * (plot.d / 2 + cornerM)));
  return corners.reduce((best, corner) => (score(corner) > score(best) ? corner : best));
}

/**
 * Puts a fence along a path, but none where half of the path or one of its ends isn't free: the rest would enclose
 * nothing.
 */
function enclose(fences: GardenFences, path: readonly Place[]): void {
  const all = path.slice(1).map((to, i) => ({ from: path[i], to }));
  const free = all.flatMap(({ from, to }) => freeLines(fences, from, to, fencePieceM(fences.placer, fences.name)));
  if (lengthM(free) > lengthM(all) / 2 && isSame(free[0].from, path[0]) && isSame(free.at(-1)!.to, path.at(-1)!))
    putLines(fences, free);
}

/** A straight part of a fence. */
interface Line {
  from: Place;
  to: Place;
}

const apartM = ([x, z]: Place, [toX, toZ]: Place) => Math.hypot(toX - x, toZ - z);
const isSame = (place: Place, other: Place) => apartM(place, other) < 0.01;
const meet = (line: Line | undefined, next: Line | undefined) =>
  line !== undefined && next !== undefined && isSame(line.to, next.from);
const lengthM = (lines: readonly Line[]) => lines.reduce((sum, { from, to }) => sum + apartM(from, to), 0);

/**
 * Returns what is left of a line without the parts where ways lead through, and where it would stand in a house, on a
 * road or in water. It is looked at every `stepM`.
 */
function freeLines(fences: GardenFences, from: Place, to: Place, stepM = exactM): Line[] {
  const { x: alongX, z: alongZ } = fences.placer.shelf.size(fences.name)!;
  const places = alongPath([from, to], stepM);
  const closed = places
    .slice(1)
    .flatMap((next, i): Span[] =>
      isOpen(fences, { ...between(places[i], next), d: Math.min(alongX, alongZ) }) ? [] : [[i, i + 1]],
    );
  return subtractSpans(0, places.length - 1, closed, 0)
    .map(([a, b]) => ({ from: places[a], to: places[b] }))
    .filter((line) => apartM(line.from, line.to) > shortestM);
}

function between([x, z]: Place, [toX, toZ]: Place): Omit<HousePlot, "d"> {
  return { x: (x + toX) / 2, z: (z + toZ) / 2, yaw: Math.atan2(z - toZ, toX - x), w: Math.hypot(toX - x, toZ - z) };
}

function putLines({ placer, sink, name }: GardenFences, lines: readonly Line[], isFar = false): void {
  const pieces = lines
    .flatMap(({ from, to }) => {
      const posts = alongPath([from, to], fencePieceM(placer, name)!);
      return posts.slice(1).map((next, i) => ({ from: posts[i], to: next, ...between(posts[i], next) }));
    })
    .filter(({ x, z, yaw, w }) => putFence(placer, name, x, z, yaw, w, 0, isFar));
  for (const [i, piece] of pieces.entries())
    if (!meet(piece, pieces.at(i + 1))) endFence(placer, sink, name, piece.x, piece.z, piece.yaw, piece.w);
}

function isOpen({ placer, ways, plots, gateHalfM }: GardenFences, piece: HousePlot): boolean {
  const { world, groundAt, ground } = placer;
  const { x, z } = piece;
  const gate = { ...piece, w: piece.w + 2 * (gateHalfM - besideWayM) };
  return (
    world.grid.dRoadAt(x, z) >= fromRoadM &&
    !ground.road.has(x, z, 0.3, 0.3) &&
    isDryAndLevel(world, x, z, { aboveWaterM: 0 }, groundAt) &&
    !ground.isInEvent(x, z) &&
    !isInRoadside(placer, piece) &&
    plots.every((plot) => overlapM(plot, piece) < touchM) &&
    !ways.some((place) => isOnPlot(gate, place, besideWayM)) &&
    !ground.isAmongPlants(x, z, piece.d)
  );
}
