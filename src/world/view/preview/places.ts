import type { RoutePath, WorldLayout } from "../../records";

/** Something on the way that one wants to look at. */
export interface Place {
  kind: "start" | "climb" | "village" | "fork" | "bridge" | "tunnel" | "coast" | "lake" | "landmark";
  name: string;
  /** Route distance of the thing itself. */
  atM: number;
}

/** Places of a route in their order from the start, with the steepest climb and the place nearest to the sea. */
export function placesOf({ def, route, forks, bridges, coast, scenery }: WorldLayout): Place[] {
  const shares = (kind: Place["kind"], specs: readonly { at: number }[]) =>
    specs.map(({ at }): Place => ({ kind, name: kind, atM: at * route.length }));
  const places: Place[] = [
    { kind: "start", name: "start", atM: 0 },
    {
      kind: "climb",
      name: `${route.maxGrade.toFixed(1)} % uphill`,
      atM: route.grades.indexOf(route.maxGrade) * route.ds,
    },
    ...shares("village", def.villages),
    ...shares("lake", def.lakes),
    ...forks.filter(({ kind }) => kind === "exit").map(({ a }): Place => ({ kind: "fork", name: "fork", atM: a })),
    ...bridges
      .spansIn(0, route.length)
      .map(([from, to]): Place => ({ kind: "bridge", name: `bridge of ${Math.round(to - from)} m`, atM: from })),
    ...route.tunnels.map(([from, to]): Place => ({
      kind: "tunnel",
      name: `tunnel of ${Math.round(to - from)} m`,
      atM: from,
    })),
    ...(coast ? [{ kind: "coast", name: "coast", atM: nearestShore(route, coast.extra) } satisfies Place] : []),
    ...scenery.landmarks().map(({ kind, at }): Place => ({ kind: "landmark", name: kind, atM: at })),
    ...scenery.citySites().map(({ kind, at }): Place => ({ kind: "landmark", name: kind, atM: at })),
  ];
  return places.sort((a, b) => a.atM - b.atM);
}

function nearestShore({ ds }: RoutePath, extra: Float32Array): number {
  return extra.indexOf(extra.reduce((least, width) => Math.min(least, width))) * ds;
}
