import { cottages } from "../../city/sites/cottages";
import type { Side, Span } from "../../records";
import { besideRoute } from "../../routes/besideRoute";
import { eventSpans } from "../../routes/eventSpots";
import { apartAlong, countedOn } from "../../routes/loopDistance";
import { structureSpans } from "../../scenery/landmarks/siting/roadStructures";
import { villageHomes } from "../../scenery/villages/homes";
import { walledSpans } from "../../scenery/villages/streetYards";
import { seededRandom } from "../../space/random";
import { cropPlotAt } from "../../terrain/cropLattice";
import { intersectSpans, subtractSpans } from "../../routes/spans";
import { fieldWallLat } from "./profiles";
import { forkSpans, isInSection, type RoadSection } from "./roadSection";

/** A wall or fence along the road. */
export interface Border {
  a: number;
  b: number;
  side: Side;
  /**
   * Metres from the road's middle, without a sign: `side` has it. Village walls leave it at 0, as their profile has its
   * own.
   */
  lat: number;
}

/** Length of the shortest wall or fence along a field: a shorter piece would look like a stub. */
const shortestWallM = 20;
/** Length of the shortest wall before a yard, and between two of its drives. */
const [shortestYardM, shortestPierM] = [8, 3];
const driveHalfM = 1.9;

/** Walls in front of a village's yards, with gaps for drives and for races. They may reach into other sections. */
export function villageWalls(section: RoadSection, village: number): Border[] {
  const {
    world,
    world: { def, bridges },
    route,
  } = section;
  const random = seededRandom(def.seed + 5 + 7919 * village);
  const centre = def.villages[village].at * route.length;
  const homes = villageHomes(world, village);
  const lanes = [
    ...homes.lanes,
    ...cottages(world)
      .filter((cottage) => cottage.village === village)
      .map(({ d, side }) => ({ atM: d, side })),
  ];
  return ([-1, 1] as const).flatMap((side) => {
    const from = Math.max(2, centre - 70 - 30 * random());
    const to = Math.min(route.loop ? route.length : route.length - 2, centre + 70 + 30 * random());
    const walls: Border[] = [];
    const yards = homes.yards.filter((yard) => yard.side === side).flatMap(({ fronts }) => walledSpans(fronts));
    const drives = lanes
      .filter((lane) => lane.side === side)
      .map(({ atM }): Span => {
        const nearM = countedOn(route, atM, centre);
        return [nearM - driveHalfM, nearM + driveHalfM];
      });
    for (const [start, end] of subtractSpans(from, to, [
      ...bridges.spansIn(from, to),
      ...route.tunnels,
      ...forkSpans(section),
      ...structureSpans(world),
      ...eventSpans(world),
    ])) {
      for (let a = start; a < end;) {
        const b = Math.min(end, a + 18 + 26 * random());
        for (const [first, last] of intersectSpans(a, b, yards)) {
          if (last - first >= shortestYardM)
            walls.push(
              ...subtractSpans(first, last, drives, shortestPierM).map(([from, to]) => ({
                a: from,
                b: to,
                side,
                lat: 0,
              })),
            );
        }
        a = b + 5 + 6 * random();
      }
    }
    return walls;
  });
}

const blockM = 700;
/**
 * Metres below the road down to which fences stand: at a cliff's edge, they would otherwise climb down to the sea and
 * up again.
 */
const deepestM = 2;

/** Random numbers for the one fence in each 700 m, and where it begins. */
function pastureDraw({ world: { def } }: RoadSection, block: number): { random: () => number; start: number } {
  const random = seededRandom(def.seed + 5 + 131 * block + 77777);
  return { random, start: 200 + blockM * block + 250 * random() };
}

/** Where the section's pasture fences may begin. */
export function pastureBlocks(section: RoadSection): { block: number; start: number }[] {
  const { from, to } = section;
  const first = Math.max(0, Math.floor((from - 450) / blockM));
  return Array.from({ length: Math.floor(to / blockM) - first + 1 }, (_, k) => ({
    block: first + k,
    start: pastureDraw(section, first + k).start,
  })).filter(({ start }) => isInSection(section, start));
}

export function pastureFence(section: RoadSection, block: number): Border | undefined {
  const {
    world,
    world: { def, theme, bridges, grid },
    route,
  } = section;
  const { random, start: a } = pastureDraw(section, block);
  const b = a + 90 + 120 * random();
  if (b > route.length - 20 || theme.fields || def.city) return undefined;
  const taken = [...bridges.spansIn(a - 10, b + 10), ...route.tunnels, ...forkSpans(section), ...structureSpans(world)];
  if (taken.some(([from, to]) => to >= a - 10 && from <= b + 10)) return undefined;
  if (def.villages.some(({ at }) => Math.abs(at * route.length - (a + b) / 2) < 220)) return undefined;
  const side = random() < 0.5 ? -1 : 1;
  const lat = 9.6 + 3 * random();
  for (let d = a; d <= b; d += 3) {
    const { x, z, alt } = besideRoute(route, d, side * lat);
    if (grid.heightAt(x, z) < alt - deepestM) return undefined;
  }
  return { a, b, side, lat };
}

/** What borders the fields along the road: walls below vines, else fences around pastures. */
export function fieldBorders(section: RoadSection, side: Side): Border[] {
  const {
    world,
    world: { def, theme, field, bridges },
    route,
    from,
    to,
  } = section;
  const { fields } = theme;
  if (!fields) return [];
  const kind = fieldBorderKind(section);
  const isNearVillage = (d: number) => def.villages.some(({ at }) => apartAlong(route, d, at * route.length) < 160);
  const isField = (d: number) => {
    const { x, z } = besideRoute(route, d, side * 12.2);
    const plot = cropPlotAt(fields, def.seed, x, z);
    return (
      fields.crops[plot.crop].kind === kind && plot.edge > 2 && !isNearVillage(d) && field.waterAt(x, z) === undefined
    );
  };
  const runs: Span[] = [];
  let start: number | undefined;
  let last = from;
  for (let d = from; d <= to; d += 4) {
    if (isField(d)) {
      start ??= d;
    } else if (start !== undefined) {
      runs.push([start, last]);
      start = undefined;
    }
    last = d;
  }
  if (start !== undefined) runs.push([start, to]);
  const taken = [
    ...bridges.spansIn(from - 10, to + 10),
    ...route.tunnels,
    ...forkSpans(section),
    ...structureSpans(world),
  ].map(([a, b]): Span => [a - 8, b + 8]);
  return runs
    .filter(([a, b]) => b - a >= 24)
    .flatMap(([a, b]) => subtractSpans(a, b, taken, shortestWallM))
    .map(([a, b]) => ({ a, b, side, lat: fieldWallLat }));
}

export function fieldBorderKind({ world: { theme } }: Pick<RoadSection, "world">): "vines" | "pasture" {
  return theme.fields?.crops.some(({ kind }) => kind === "vines") ? "vines" : "pasture";
}
