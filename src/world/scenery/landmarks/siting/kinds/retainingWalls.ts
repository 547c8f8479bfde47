import type { Steps } from "../../../../../core/steps";
import type { RoutePath } from "../../../../records";
import { roadHalfWidthM } from "../../../../routes/roadProfile";
import type { SitingContext } from "../sitingContext";

const everyM = 4;
const sharpest = 1 / 35;
const apartM = 60;
const wallLat = roadHalfWidthM + 3.2;
const reachM = 54;
const rowM = 3;
const roadM = 7.1;
const fewestRows = 6;

/** Curvature of the road in radians per metre, positive where it turns right. */
function curvatureAt(route: RoutePath, d: number): number {
  const before = route.pointAt(route.wrap(d - 10));
  const after = route.pointAt(route.wrap(d + 10));
  return (before.dirX * after.dirZ - before.dirZ * after.dirX) / 20;
}

/** Finds each tight bend once, at its tightest. */
export function tightBends(route: RoutePath): { at: number; curvature: number }[] {
  const count = Math.ceil(route.length / everyM);
  const curvatures = Array.from({ length: count + 2 }, (_, k) => curvatureAt(route, (k - 1) * everyM));
  const bends: { at: number; curvature: number }[] = [];
  for (let k = 0; k < count; k++) {
    const [before, here, after] = curvatures.slice(k, k + 3).map(Math.abs);
    const last = bends.at(-1);
    if (here <= sharpest || here < before || here < after || (last && k * everyM - last.at < apartM)) continue;
    bends.push({ at: k * everyM, curvature: curvatures[k + 1] });
  }
  return bends;
}

/** Walls hold up the road on the outside of tight bends, as far as no other road is in their way. */
export function* siteRetainingWalls(context: SitingContext): Steps {
  const {
    placed,
    world: { route },
  } = context;
  for (const { at, curvature } of tightBends(route)) {
    yield;
    const side = curvature > 0 ? -1 : 1;
    const { x, z, alt: y } = route.pointAt(at);
    const runs: { from: number; path: number[][] }[] = [{ from: -reachM, path: [] }];
    for (let beyond = -reachM; beyond <= reachM; beyond += rowM) {
      const wall = context.sitePoint(at + beyond, side * wallLat);
      if (context.roadDistanceAt(wall.x, wall.z) < roadM) {
        runs.push({ from: beyond + rowM, path: [] });
        continue;
      }
      const ground = context.coarseHeightAt(wall.x, wall.z);
      runs
        .at(-1)!
        .path.push([wall.x - x, wall.z - z, ground + 1 - y, ground - 1.5 - y, -wall.dirZ * side, wall.dirX * side]);
    }
    const { from, path } = runs.reduce((longest, run) => (run.path.length > longest.path.length ? run : longest));
    if (path.length < fewestRows) continue;
    placed.push({
      kind: "stuetzmauer",
      x,
      y,
      z,
      yaw: 0,
      at,
      lat: side * wallLat,
      r: 0,
      path,
      p: { from, to: from + (path.length - 1) * rowM, snowy: context.snowAt(y) },
    });
  }
}
