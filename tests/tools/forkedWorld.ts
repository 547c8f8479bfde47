import type { JunctionKind, RoutePath, Side, WorldLayout } from "../../src/world/records";
import { RoutePath as Path } from "../../src/world/routes/routePath";
import { makeJunction } from "../../src/world/landscape/links/junctions";
import { resampleLine } from "../../src/world/landscape/links/linkLine";
import { hillyLoop } from "./hillyWorld";

/** A branch that leaves the main road at `exit` and comes back at `join`, both in metres along that road. */
export interface Detour {
  exit: number;
  join: number;
  side?: Side;
  kind?: JunctionKind;
}

/**
 * A loop of 10 km with straight branches across it, enough to ride laps. Whether they fit the terrain isn't checked.
 */
export function forkedWorld(
  detours: readonly Detour[],
  loop: RoutePath = hillyLoop(),
): Pick<WorldLayout, "route" | "junctions" | "links" | "forks"> {
  const { id, xs, zs, alts, tunnels } = loop;
  // Samples exactly 2 m apart keep the distances in tests readable.
  const route = new Path({ id, loop: true, ds: 2, xs, zs, alts, tunnels });
  const made = detours.map(({ exit, join, side = 1, kind = "short" }, junction) => {
    const [k, j] = [exit, join].map((at) => Math.round(at / route.ds));
    const { xs, zs } = resampleLine(Float64Array.of(route.xs[k], route.zs[k], route.xs[j], route.zs[j]), route.ds);
    const alts = xs.map((_, i) => route.alts[k] + ((route.alts[j] - route.alts[k]) * i) / (xs.length - 1));
    return makeJunction(route, junction, {
      kind,
      k,
      j,
      side,
      sideB: side,
      xs,
      zs,
      alts,
      exitQ: 10,
      joinQ: xs.length - 11,
      exit: [exit, exit + 60],
      join: [join - 60, join],
    });
  });
  return {
    route,
    junctions: made.map(({ junction }) => junction),
    links: made.map(({ link }) => link),
    forks: made.flatMap(({ forks }) => forks),
  };
}
