export type Direction = "up" | "down" | "left" | "right";

/** A place on the screen or in the document, in CSS pixels. */
export interface Box {
  left: number;
  top: number;
  width: number;
  height: number;
}

/** A box seen along the way of travel and across it. */
interface Span {
  start: number;
  end: number;
  centre: number;
  crossStart: number;
  crossEnd: number;
  crossCentre: number;
}

export const isVertical = (direction: Direction): boolean => direction === "up" || direction === "down";
export const signOf = (direction: Direction): 1 | -1 => (direction === "down" || direction === "right" ? 1 : -1);

function spanOf({ left, top, width, height }: Box, vertical: boolean): Span {
  const [start, length, crossStart, crossLength] = vertical ? [top, height, left, width] : [left, width, top, height];
  return {
    start,
    end: start + length,
    centre: start + length / 2,
    crossStart,
    crossEnd: crossStart + crossLength,
    crossCentre: crossStart + crossLength / 2,
  };
}

const crossGap = (a: Span, b: Span) => Math.max(0, b.crossStart - a.crossEnd, a.crossStart - b.crossEnd);

/**
 * Index of the best candidate in a direction, -1 without one. How far ahead it lies counts far more than how far to the
 * side.
 */
export function pickInDirection(origin: Box, candidates: readonly Box[], direction: Direction): number {
  const vertical = isVertical(direction);
  const sign = signOf(direction);
  const from = spanOf(origin, vertical);
  const spans = candidates.map((box) => spanOf(box, vertical));
  const pick = (strict: boolean) =>
    lowest(spans, (to) => {
      const ahead = sign * (to.centre - from.centre);
      if (ahead <= 1) return undefined;
      const lead = sign > 0 ? to.start - from.end : from.start - to.end;
      const offCentre = Math.abs(to.crossCentre - from.crossCentre);
      if (strict ? lead < -6 : offCentre > ahead) return undefined;
      const along = Math.max(0, lead);
      const across = crossGap(from, to);
      // Sideways stays within the row: a button above or below is no neighbour, however near.
      const taller = Math.max(from.crossEnd - from.crossStart, to.crossEnd - to.crossStart);
      if (!vertical && (2 * across > along || across > 2 * taller)) return undefined;
      return 13 * along ** 2 + (across + 0.3 * offCentre) ** 2;
    });
  const strict = pick(true);
  return strict >= 0 ? strict : pick(false);
}

/** Index of the candidate nearest to one page further down (1) or up (-1), -1 without one. */
export function pickOnPage(origin: Box, candidates: readonly Box[], sign: 1 | -1, pageLength: number): number {
  const from = spanOf(origin, true);
  return lowest(
    candidates.map((box) => spanOf(box, true)),
    (to) => {
      const ahead = sign * (to.centre - from.centre);
      if (ahead <= 4) return undefined;
      const miss = ahead > pageLength ? 1.5 * (ahead - pageLength) : pageLength - ahead;
      return miss + 1.5 * crossGap(from, to) + 0.1 * Math.abs(to.crossCentre - from.crossCentre);
    },
  );
}

/** Index of the box whose centre is closest to that of `target`, -1 without boxes. */
export function pickNearest(target: Box, candidates: readonly Box[]): number {
  const from = spanOf(target, true);
  return lowest(
    candidates.map((box) => spanOf(box, true)),
    (to) => Math.hypot(to.centre - from.centre, to.crossCentre - from.crossCentre),
  );
}

/** Index of the lowest score; `undefined` rules an item out, the earlier wins a tie. */
function lowest<T>(items: readonly T[], score: (item: T) => number | undefined): number {
  let best = -1;
  let bestScore = Infinity;
  items.forEach((item, i) => {
    const its = score(item);
    if (its !== undefined && its < bestScore) [best, bestScore] = [i, its];
  });
  return best;
}
