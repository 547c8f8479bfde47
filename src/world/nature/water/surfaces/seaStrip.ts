import { BufferAttribute, BufferGeometry } from "three";
import { lerp, smoothStep } from "../../../../core/easing";
import type { CoastProfile, RoutePath, WorldLayout } from "../../../records";
import { coastLineOffset, waterBeginsM } from "../../../terrain/coastLine";
import { Waterline } from "./waterline";

const sampleM = 20;
const bendM = 500;
/** Where more metres of land than this lie between road and sea, there is no coast. */
const widestM = 1080;
/** Rows of vertices: metres beyond the coast line, and how much haze lies there. The last row is the horizon. */
const rows = [
  [-12, 0],
  [6, 0],
  [24, 0],
  [60, 0.05],
  [130, 0.12],
  [300, 0.3],
  [Infinity, 1],
] as const;
/**
 * Number of rows, from the land outwards, whose distance from the shore is measured to the waterline: their waves and
 * colours depend on it.
 */
const wavyRows = 5;

/** Samples of the route along each piece of coast. On a loop, a piece may run over the start. */
export function coastRuns(
  { count, ds, loop }: Pick<RoutePath, "count" | "ds" | "loop">,
  extra: ArrayLike<number>,
): number[][] {
  const step = Math.max(1, Math.round(sampleM / ds));
  const runs: number[][] = [];
  let run: number[] | undefined;
  for (let i = 0; i < count; i += step) {
    if (extra[i] >= widestM) run = undefined;
    else if (run) run.push(i);
    else runs.push((run = [i]));
  }
  const [first, last] = [runs[0], runs.at(-1)];
  if (!loop || runs.length < 2 || first[0] !== 0 || last!.at(-1)! < count - step) return runs;
  return [[...last!, ...first], ...runs.slice(1, -1)];
}

/**
 * Builds the sea, from under the land out to the horizon. Its far rows follow the coast's wide bends only, or they
 * would fold over each other. Positions are relative to (x0, z0).
 */
export function seaStrip(
  { route, field: { flatR }, def: { seed } }: Pick<WorldLayout, "route" | "field" | "def">,
  { side, level, extra }: CoastProfile,
  [x0, z0]: readonly [x: number, z: number],
): BufferGeometry {
  const { xs, zs, count, loop, ds } = route;
  const at = (i: number) => (loop ? (i + count) % count : Math.min(count - 1, Math.max(0, i)));
  const tangent = (i: number, reach: number) => {
    const [a, b] = [at(i - reach), at(i + reach)];
    const length = Math.hypot(xs[b] - xs[a], zs[b] - zs[a]) || 1;
    return [(xs[b] - xs[a]) / length, (zs[b] - zs[a]) / length];
  };
  const wide = Math.max(1, Math.round(bendM / ds));
  const [position, aCliff, aEdge, aShore, index]: number[][] = [[], [], [], [], []];
  for (const run of coastRuns(route, extra)) {
    const waterline = new Waterline();
    const first = aShore.length;
    for (const [n, i] of run.entries()) {
      const [near, far] = [tangent(i, 1), tangent(i, wide)];
      const outM = (flatR + 8 + extra[i]) * side;
      const lineM = coastLineOffset(flatR, extra[i], xs[i] - near[1] * outM, zs[i] + near[0] * outM, seed);
      const shoreM = lineM + waterBeginsM(route.alts[i] - level);
      const ending = smoothStep(600, 1020, extra[i]);
      const cliff = smoothStep(10, 26, route.alts[i] - level);
      waterline.add(xs[i] - near[1] * side * shoreM - x0, zs[i] + near[0] * side * shoreM - z0);
      for (const [beyondM, haze] of rows) {
        const awayM = beyondM === Infinity ? Math.max(lineM + 400, 3000) : lineM + beyondM;
        const bend = smoothStep(60, 300, beyondM);
        const [dx, dz] = [lerp(near[0], far[0], bend), lerp(near[1], far[1], bend)];
        const reachM = (side * awayM) / (Math.hypot(dx, dz) || 1);
        const [x, z] = [xs[i] - dz * reachM, zs[i] + dx * reachM];
        position.push(x - x0, level, z - z0);
        aCliff.push(cliff);
        aEdge.push(Math.max(haze, ending));
        aShore.push(awayM - shoreM);
      }
      if (n === 0) continue;
      const to = aEdge.length - rows.length;
      for (let row = 0; row < rows.length - 1; row++) {
        const a = to - rows.length + row;
        index.push(a, to + row, a + 1, a + 1, to + row, to + row + 1);
      }
    }
    // Near the shore, the distance to the waterline counts. The distance from the road would make a shore that runs
    // away from the road seem too far, and let waves turn wherever the road does.
    for (let n = 0, vertex = first; vertex < aShore.length; n++, vertex += rows.length) {
      for (let row = vertex; row < vertex + wavyRows; row++) {
        aShore[row] = Math.sign(aShore[row]) * waterline.distance(position[3 * row], position[3 * row + 2], n);
      }
    }
  }
  const strip = new BufferGeometry()
    .setAttribute("position", new BufferAttribute(new Float32Array(position), 3))
    .setAttribute("normal", new BufferAttribute(new Float32Array(position.map((_, i) => (i % 3 === 1 ? 1 : 0))), 3))
    .setAttribute("aCliff", new BufferAttribute(new Float32Array(aCliff), 1))
    .setAttribute("aEdge", new BufferAttribute(new Float32Array(aEdge), 1))
    .setAttribute("aShore", new BufferAttribute(new Float32Array(aShore), 1))
    .setIndex(index);
  strip.computeBoundingSphere();
  return strip;
}
