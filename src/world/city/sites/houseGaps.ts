import { oncePer } from "../../../core/oncePer";
import type { CityBlock, Side, Span, WorldLayout, WorldSection } from "../../records";
import { besideRoute } from "../../routes/besideRoute";
import { walkEndM } from "../../routes/roadProfile";
import { subtractSpans } from "../../routes/spans";
import { isPaveable, isSquare } from "./cityPaving";
import { cityRowAt } from "./cityRowAt";
import { triangleSite } from "./fairTower";
import { streetBlocks } from "./streetBlocks";
import { onTramLine, tramStretchOf } from "./tramLines";

/**
 * Gap between two houses of one style on the same side. `from` and `to` are route distances, `inner` and `outer` how
 * far out the fronts and backs are.
 */
export interface Gap {
  side: Side;
  from: number;
  to: number;
  inner: number;
  outer: number;
}

/** Distance from the road's middle at which the paving of a gap begins. */
export const gapFromM = 6;
const fromCornerM = 60;
const aroundM = 120;

export const isNearBridge = (spans: readonly Span[], d: number, marginM: number): boolean =>
  spans.some(([from, to]) => from - marginM < d && d < to + marginM);

/** Finds the route distances at which the road turns sharply. */
export function findCorners({ route }: WorldLayout, a: number, b: number): number[] {
  const corners: number[] = [];
  let since: number | undefined;
  for (let d = a; d <= b; d += 5) {
    const before = route.pointAt(route.wrap(d - 25));
    const after = route.pointAt(route.wrap(d + 25));
    if (before.dirX * after.dirX + before.dirZ * after.dirZ < 0.8) {
      since ??= d;
    } else if (since !== undefined) {
      corners.push((since + d) / 2);
      since = undefined;
    }
  }
  return corners;
}

export function gapsBetween(blocks: readonly CityBlock[], side: Side): Gap[] {
  const row = blocks.filter((block) => block.side === side).toSorted((p, q) => p.at - q.at);
  return row.slice(1).flatMap((next, i) => {
    const last = row[i];
    const [from, to] = [last.at + last.w / 2, next.at - next.w / 2];
    if (to - from < 6 || to - from > 70 || last.style !== next.style) return [];
    return [
      {
        side,
        from,
        to,
        inner: Math.min(last.off - last.d / 2, next.off - next.d / 2),
        outer: Math.max(last.off + last.d / 2, next.off + next.d / 2),
      },
    ];
  });
}

/** Whether neither another road nor the river comes too near to a gap's paving, which begins `nearM` out. */
export function isGapFree(world: WorldLayout, { side, from, to, outer }: Gap, nearM: number): boolean {
  const { route } = world;
  return [from + 0.3, to - 0.3].every((d) =>
    [nearM, outer + 1].every((outM) => isPaveable(world, besideRoute(route, route.wrap(d), side * outM))),
  );
}

/** Whether a side street leaves the road through a gap. Beside tram lines and corners none does. */
export const isSideStreet = ({ from, to }: Gap, isTram: boolean, corners: readonly number[]): boolean =>
  !isTram && corners.every((corner) => Math.abs(corner - (from + to) / 2) >= fromCornerM);

/**
 * Widths of a side street's roadway and of the pavement on each side of it. Undefined for gaps without a street: wide
 * ones are squares.
 */
export function sideStreet(
  gap: Gap,
  isTram: boolean,
  corners: readonly number[],
): { roadM: number; walkM: number } | undefined {
  const wide = gap.to - gap.from;
  const walkM = Math.min(2.2, 0.2 * wide);
  return isSideStreet(gap, isTram, corners) && wide >= 7 && wide < 16 ? { roadM: wide - 2 * walkM, walkM } : undefined;
}

/** Height of the kerb where cars cross it: level with the asphalt, a little above the gutter. */
export const loweredKerbM = -0.02;

/** Stretch along one side of the road, between two route distances. */
interface Stretch {
  side: Side;
  from: number;
  to: number;
}
/** Where the roadway of a side street meets the road. */
export type StreetMouth = Stretch;

const perSection = <Found>(
  find: (world: WorldLayout, section: number) => Found,
): ((world: WorldLayout, section: number) => Found) => {
  const inWorld = oncePer((world: WorldLayout) => oncePer((section: WorldSection) => find(world, section.i)));
  return (world, section) => inWorld(world)(world.sections[section]);
};

/** Finds the mouths of side streets that begin in a section. Its tram line has to be known. */
export const streetMouths = perSection(findMouths);

/**
 * Finds where houses have pavements of their own beside a section's road. There the road's own pavement slopes down
 * below them; elsewhere it ends in an edge. The section's tram line has to be known.
 */
export const housePavements = perSection(findHousePavements);

function findMouths(world: WorldLayout, section: number): readonly StreetMouth[] {
  const { a, b } = world.sections[section];
  const blocks = streetBlocks(world, a - aroundM, b + aroundM);
  const corners = findCorners(world, a, b);
  const spans = world.bridges.spansIn(a - 40, b + 40);
  const line = tramStretchOf(world, section);
  return ([1, -1] as const)
    .flatMap((side) => gapsBetween(blocks, side))
    .flatMap((gap) => {
      const { side, from, to } = gap;
      const middle = (from + to) / 2;
      if (from < a || from >= b || isNearBridge(spans, middle, 10)) return [];
      const street = sideStreet(gap, line !== null && onTramLine([line], middle, side, 2), corners);
      return street && isGapFree(world, gap, gapFromM)
        ? [{ side, from: from + street.walkM, to: to - street.walkM }]
        : [];
    });
}

function findHousePavements(world: WorldLayout, section: number): readonly Stretch[] {
  const {
    def,
    route: { length },
  } = world;
  const open = findOpenStretches(world, section);
  return (def.city?.rows ?? []).flatMap(({ side, from: first, to: last }) => {
    const own = open.filter((stretch) => stretch.side === side).map(({ from, to }): Span => [from, to]);
    return subtractSpans(first * length, last * length, own, 1e-6).map(([from, to]): Stretch => ({ side, from, to }));
  });
}

const openStepM = 2;
const besideSightM = 40;

/** Finds where a row leaves out its houses for a sight, so that land comes up to the road's own pavement. */
function findOpenStretches(world: WorldLayout, section: number): readonly Stretch[] {
  const { def, route, bridges, scenery } = world;
  const { a, b } = world.sections[section];
  const sights = scenery.citySites().filter(({ r }) => r > 0);
  const blocks = streetBlocks(world, a - aroundM, b + aroundM);
  const spans = bridges.spansIn(a - 40, b + 40);
  const tram = tramStretchOf(world, section);
  const park = triangleSite(world);
  return ([1, -1] as const).flatMap((side) => {
    const built = [
      ...blocks.filter((block) => block.side === side).map(({ at, w }): Span => [at - w / 2, at + w / 2]),
      ...gapsBetween(blocks, side)
        .filter((gap) => !isNearBridge(spans, (gap.from + gap.to) / 2, 10) && isGapFree(world, gap, gapFromM))
        .map(({ from, to }): Span => [from, to]),
      ...(park?.side === side ? [[park.a, park.b] as const] : []),
    ];
    const isOpen = (d: number) => {
      if (
        !sights.some(({ at, lat, r }) => Math.sign(lat) === side && Math.abs(at - d) < r + besideSightM) ||
        !cityRowAt(def.city?.rows ?? [], d / route.length, side) ||
        built.some(([from, to]) => d >= from - openStepM && d <= to + openStepM)
      )
        return false;
      const { x, z } = besideRoute(route, d, side * (walkEndM + 1));
      return (
        !(tram && onTramLine([tram], d, side, openStepM)) &&
        !isSquare(world, x, z) &&
        isPaveable(world, { x, z }, walkEndM)
      );
    };
    const open: Stretch[] = [];
    for (let d = a; d < b; d += openStepM) {
      if (!isOpen(d)) continue;
      // The stretch begins and ends below the pavements of the houses beside it, so that no notch is left.
      const last = open.at(-1);
      if (last && last.to >= d) last.to = d + 2 * openStepM;
      else open.push({ side, from: Math.max(a, d - 2 * openStepM), to: d + 2 * openStepM });
    }
    return open.map((stretch) => ({ ...stretch, to: Math.min(b, stretch.to) }));
  });
}
