import type { RouteEntry, RouteSpec } from "../records";
import { buchenhoehen } from "./recipes/buchenhoehen";
import { domrunde } from "./recipes/domrunde";
import { falkenjoch } from "./recipes/falkenjoch";
import { klippenkueste } from "./recipes/klippenkueste";
import { raureif } from "./recipes/raureif";
import { rebenhang } from "./recipes/rebenhang";
import { rotfels } from "./recipes/rotfels";
import { spiegelsee } from "./recipes/spiegelsee";
import { weitblick } from "./recipes/weitblick";
import { RouteBuilder } from "./routeBuilder";
import { routeList, type RouteId, type RouteRow } from "./routeList";
import { RoutePath } from "./routePath";

/** The road of each route, and what lies beside it. */
const recipes: Readonly<Record<RouteId, (route: RouteBuilder) => RouteSpec>> = {
  spiegelsee,
  raureif,
  rebenhang,
  buchenhoehen,
  "falkenjoch-runde": falkenjoch,
  klippenkueste,
  rotfels,
  weitblick,
  domrunde,
};

/**
 * Makes a route's entry. Its recipe is followed only when somebody wants to know more than the name: all nine recipes
 * in one go would hold up the page.
 */
function routeEntry(row: RouteRow & { id: RouteId }): RouteEntry {
  let known: RouteSpec | undefined;
  const spec = () => (known ??= recipes[row.id](new RouteBuilder(row.seed)));
  return {
    ...row,
    loop: true,
    boats: 0,
    get look() {
      return spec().look;
    },
    get path() {
      return spec().path;
    },
    get elevation() {
      return spec().elevation;
    },
    get zones() {
      return spec().zones;
    },
    get villages() {
      return spec().villages;
    },
    get lakes() {
      return spec().lakes;
    },
    get rivers() {
      return spec().rivers;
    },
    get ponds() {
      return spec().ponds;
    },
    get windparks() {
      return spec().windparks;
    },
    get landmarks() {
      return spec().landmarks;
    },
    get city() {
      return spec().city;
    },
    get coast() {
      return spec().coast;
    },
    get lake() {
      return spec().lake;
    },
    get islands() {
      return spec().islands;
    },
    get river() {
      return spec().river;
    },
  } satisfies RouteEntry & Record<keyof RouteSpec, unknown>;
}

export const routeCatalog: readonly RouteEntry[] = routeList.map(routeEntry);

export function routeEntryById(id: string): RouteEntry | undefined {
  return routeCatalog.find((entry) => entry.id === id);
}

const paths = new Map<string, RoutePath>();

/** Returns the path of a route. It is built once, and everybody gets the same. */
export function routePathFor(entry: RouteEntry): RoutePath {
  const path = paths.get(entry.id) ?? new RoutePath(entry);
  paths.set(entry.id, path);
  return path;
}

/** Key under which bests and rides of a route are stored. */
export function courseKey({ id, course = 1 }: Pick<RouteEntry, "id" | "course">): string {
  return course > 1 ? `${id}-s${course}` : id;
}

export function lapCourseKey(entry: Pick<RouteEntry, "id" | "course" | "loop">, laps: number): string {
  return entry.loop && laps > 1 ? `${courseKey(entry)}-x${laps}` : courseKey(entry);
}
