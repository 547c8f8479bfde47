import type { RouteFork, RoutePath } from "../../records";
import type { RoadStyle, StyleLine } from "../roadStyles";

/** A stretch of painted line, from `a` to `b` along the route. */
export interface MarkingRun {
  a: number;
  b: number;
  lat: number;
  width: number;
  color: number;
  /**
   * Metres from the start of one dash to that of the next; none for a solid line. Dashes are counted from the route's
   * start.
   */
  period?: number;
}

export interface MarkingStretch {
  route: Pick<RoutePath, "loop" | "length" | "wrap">;
  a: number;
  b: number;
  style: Pick<RoadStyle, "lines">;
  /** Curvature of the road, in radians per metre. */
  curv: (distanceM: number) => number;
  forks: readonly Pick<RouteFork, "a" | "b" | "side">[];
}

/** Curvature from which the middle line is solid, so that it invites nobody to overtake in a bend. */
const tightBend = 1 / 90;
const forkPeriodM = 4.5;
const shortestM = 0.001;

/**
 * Which lines are painted where. Along the mouths of forks, edge lines are wide and broken. Dashed lines are solid in
 * tight bends, if their style says so.
 */
export function markingRuns({ route, a, b, style, curv, forks }: MarkingStretch): MarkingRun[] {
  const from = route.loop ? a : Math.max(0, a);
  const to = route.loop ? b : Math.min(route.length, b);
  if (from >= to) return [];
  return style.lines
    .flatMap((line) =>
      line.edge !== undefined
        ? edgeRuns(line, from, to, forks)
        : line.dash > 0
          ? dashedRuns(line, from, to, (d) => Math.abs(curv(route.wrap(d))) > tightBend)
          : [runOf(line, from, to)],
    )
    .filter((run) => run.b - run.a >= shortestM);
}

function runOf({ lat, width, color, dash, gap }: StyleLine, a: number, b: number, isSolid = dash <= 0): MarkingRun {
  return { a, b, lat, width, color, ...(!isSolid && { period: dash + gap }) };
}

function edgeRuns(line: StyleLine, from: number, to: number, forks: MarkingStretch["forks"]): MarkingRun[] {
  const mouths = forks
    .filter((fork) => fork.side === line.edge && fork.a < to && fork.b > from)
    .sort((one, other) => one.a - other.a);
  const runs: MarkingRun[] = [];
  let at = from;
  for (const mouth of mouths) {
    const [start, end] = [Math.max(at, mouth.a), Math.min(to, mouth.b)];
    runs.push(runOf(line, at, start), { ...runOf(line, start, end), width: 1.6 * line.width, period: forkPeriodM });
    at = Math.max(at, end);
  }
  return [...runs, runOf(line, at, to)];
}

function dashedRuns(line: StyleLine, from: number, to: number, isTight: (d: number) => boolean): MarkingRun[] {
  const period = line.dash + line.gap;
  const runs: MarkingRun[] = [];
  for (let k = Math.floor(from / period); k * period < to; k++) {
    const [a, b] = [Math.max(from, k * period), Math.min(to, (k + 1) * period)];
    const isSolid = line.solidInCurves === true && [a, (a + b) / 2, b].some(isTight);
    const before = runs.at(-1);
    if (before && (before.period === undefined) === isSolid) before.b = b;
    else runs.push(runOf(line, a, b, isSolid));
  }
  return runs;
}
