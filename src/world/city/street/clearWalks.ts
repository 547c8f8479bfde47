import type { Steps } from "../../../core/steps";
import { besideRoute } from "../../routes/besideRoute";
import { onTramLine } from "../sites/tramLines";
import type { WalkerSpec } from "./cityDetailChunks";
import { floorAt } from "./floorAt";
import { tramPavementM } from "./sidewalk";
import { isInBlock, kerbM, type StreetLifeContext } from "./streetLifeContext";

const stepM = 0.5;
const shoulderM = 0.3;
const shortestM = 4;
const floorEveryM = 2;
/** Tallest step that walkers take at once, such as between a lawn and a pavement. */
const tallestStepM = 0.15;
const nearM = 5;
/** Longest distance from one corner of a piece of paving to its other end. */
const pavingM = 70;
/** How far somebody steps aside for a way that is free for longer. */
const asideM = [0, 0.4, -0.4, 0.8, -0.8, 1.2, -1.2];

interface Walk {
  d: number;
  range: number;
  aside: number;
}

/**
 * Keeps walkers from passing through things, people or another road: they step aside, turn round before it, or stay at
 * home.
 */
export function* clearWalks(ctx: StreetLifeContext): Steps {
  for (const { walkers } of ctx.out.chunks.list) {
    const all = walkers.splice(0);
    while (all.length > 0) {
      // People who walk together have the same phase.
      const next = all.findIndex(({ phase }) => phase !== all[0].phase);
      const group = all.splice(0, next < 0 ? all.length : next);
      const walk = longestWalk(ctx, group);
      for (const walker of walk ? group : []) {
        const moved = {
          ...walker,
          d: walker.d - group[0].d + walk!.d,
          lat: walker.lat + walk!.aside,
          range: walk!.range,
        };
        walkers.push({ ...moved, floors: floorsOf(ctx, moved) });
      }
      if (ctx.late()) yield;
    }
  }
}

function floorsOf(ctx: StreetLifeContext, { d, lat, range }: WalkerSpec): number[] {
  const pieces = Math.ceil(range / floorEveryM);
  return Array.from({ length: pieces + 1 }, (_, i) => floorBeside(ctx, d + range * (i / pieces - 0.5), lat));
}

/** How high the ground beside the road lies above the road. */
function floorBeside(ctx: StreetLifeContext, d: number, lat: number): number {
  const { route } = ctx.w;
  const spot = besideRoute(route, route.wrap(d), lat);
  return floorAt(ctx, d, lat < 0 ? -1 : 1, spot) - spot.alt;
}

function longestWalk(ctx: StreetLifeContext, group: readonly WalkerSpec[]): Walk | undefined {
  const [{ d, range }] = group;
  const { x, z } = besideRoute(ctx.w.route, ctx.w.route.wrap(d), group[0].lat);
  const isNear = (other: { x: number; z: number }, sizeM: number) =>
    Math.hypot(other.x - x, other.z - z) < range / 2 + sizeM + nearM;
  // Keeps only what is near: hundreds of places are tried below, and most houses are far from all of them.
  const around = {
    ...ctx,
    taken: ctx.taken.within({ x, z }, range + nearM),
    blocks: ctx.blocks.filter((block) => isNear(block, block.w + block.d)),
    reserve: ctx.reserve.filter((circle) => isNear(circle, circle.r)),
    paved: ctx.paved.filter(({ corners }) => corners.some((corner) => isNear(corner, pavingM))),
  };
  let best: Walk | undefined;
  const isBetter = (freeM: number) => freeM >= shortestM && freeM > (best?.range ?? 0) + 1;
  for (const aside of asideM) {
    const isOpen = (at: number) => group.every(({ lat }) => isWalkable(around, at, lat + aside));
    const floorsAt = (at: number) => group.map(({ lat }) => floorBeside(around, at, lat + aside));
    let free: number[] = [];
    for (let at = d - range / 2; at <= d + range / 2 + stepM; at += stepM) {
      if (at <= d + range / 2 && isOpen(at)) {
        free.push(at);
        continue;
      }
      // The floor's height takes longest to find, so it is only looked up where the way is long enough.
      if (free.length > 0 && isBetter(at - stepM - free[0])) {
        for (const [from, freeM] of levelParts(free, at, floorsAt))
          if (isBetter(freeM)) best = { d: from + freeM / 2, range: freeM, aside };
      }
      free = [];
    }
    if (best && best.range > range - 1) return best;
  }
  return best;
}

/**
 * Splits a free way at each step that is too tall. Returns where the parts begin and how long they are; the last one
 * ends before `end`.
 */
function levelParts(
  free: readonly number[],
  end: number,
  floorsAt: (at: number) => number[],
): [from: number, freeM: number][] {
  const parts: [number, number][] = [];
  let from = free[0];
  let last = floorsAt(from);
  for (const at of free.slice(1)) {
    const floors = floorsAt(at);
    if (!floors.every((floor, i) => Math.abs(floor - last[i]) <= tallestStepM)) {
      parts.push([from, at - stepM - from]);
      from = at;
    }
    last = floors;
  }
  return [...parts, [from, end - stepM - from]];
}

function isWalkable({ w, blocks, reserve, taken, trams }: StreetLifeContext, d: number, lat: number): boolean {
  const out = Math.abs(lat);
  const spot = besideRoute(w.route, w.route.wrap(d), lat);
  const { x, z } = spot;
  return (
    out > (onTramLine(trams, d, lat < 0 ? -1 : 1) ? tramPavementM : kerbM) + shoulderM &&
    taken.hasRoom(spot, shoulderM) &&
    w.grid.dRoadAt(x, z) > kerbM + shoulderM &&
    w.field.riverClear(x, z) > shoulderM &&
    reserve.every((circle) => Math.hypot(circle.x - x, circle.z - z) > circle.r) &&
    !blocks.some((block) => isInBlock(block, x, z, shoulderM, 2 * shoulderM))
  );
}
