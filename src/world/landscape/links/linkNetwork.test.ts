import { expect, it } from "vitest";
import { whole } from "../../../core/steps";
import { hillyLand, hillyLoop } from "../../../../tests/tools/hillyWorld";
import type { LandmarkSpec, RouteEntry, RouteNetwork } from "../../records";
import { besideRoute } from "../../routes/besideRoute";
import { routeCatalog } from "../../routes/catalog";
import { loopDistance } from "../../routes/loopDistance";
import { RouteIndex } from "../../routes/routeIndex";
import { buildWorldLayout } from "../worldLayout";
import { linkLand } from "./linkLand";
import { buildLinkNetwork } from "./linkNetwork";

it.each(routeCatalog)("on $id riders can shorten and lengthen their lap on good roads", (entry) => {
  const { route, field, lakes, junctions, links, forks } = buildWorldLayout(entry);
  expect(junctions.length).toBeGreaterThanOrEqual(3);
  expect(junctions.map(({ id }) => id)).toEqual(junctions.map((_, id) => id));
  expect(junctions[0].kind).toBe("short");
  expect(junctions[0].route.length / route.length).toBeGreaterThan(0.4);
  expect(junctions[0].route.length / route.length).toBeLessThan(0.7);
  expect(forks).toHaveLength(links.length + junctions.length);

  for (const { junction, route: road, exitM, joinFromM } of links) {
    const { xs, zs, alts, ds, count, length } = road;
    let steepest = 0;
    let farthest = 0;
    for (let k = 0; k < count; k++) {
      farthest = Math.max(farthest, k > 0 ? Math.hypot(xs[k] - xs[k - 1], zs[k] - zs[k - 1]) : 0);
      steepest = Math.max(steepest, k >= 5 ? Math.abs(alts[k] - alts[k - 5]) / 5 / ds : 0);
      if (junction < 0) continue;
      expect(lakes.every((lake) => Math.hypot(lake.x - xs[k], lake.z - zs[k]) >= lake.r * 1.3 + 79)).toBe(true);
      expect(field.riverClear(xs[k], zs[k])).toBeGreaterThan(39);
      const isApart = k * ds > exitM && k * ds < joinFromM;
      if (isApart && field.index.nearest(xs[k], zs[k], 15))
        throw new Error(`comes back to the main road after ${k * ds} m`);
    }
    expect(farthest).toBeLessThan(1.2 * ds);
    if (junction < 0) continue;
    const { kind, atM, joinM, climbM } = junctions[junction];
    expect(steepest).toBeLessThan(kind === "climb" ? 0.079 : 0.059);
    if (kind === "climb") expect(climbM).toBeGreaterThanOrEqual(50);
    const [first, last] = [Math.round(atM / route.ds), Math.round(joinM / route.ds)];
    expect([xs[0], zs[0], alts[0], xs[count - 1], zs[count - 1], alts[count - 1]]).toEqual([
      route.xs[first],
      route.zs[first],
      route.alts[first],
      route.xs[last],
      route.zs[last],
      route.alts[last],
    ]);
    expect([exitM > 10, exitM < 400, joinFromM > length - 400, joinFromM < length - 10]).toEqual([
      true,
      true,
      true,
      true,
    ]);
  }
  for (const a of junctions) {
    for (const b of junctions.slice(a.id + 1)) {
      const exitsApart = loopDistance(a.atM, b.atM, route.length);
      expect(exitsApart >= 398 || (a.side !== b.side && exitsApart >= 98 && exitsApart <= 152)).toBe(true);
    }
  }
});

/** Finds the roads beside a round course of 10 km. */
function networkOf(features: Partial<RouteEntry>, loop = true): RouteNetwork {
  const { def, route, field } = hillyLand(
    "hills",
    features,
    {},
    hillyLoop({
      loop,
      elevation: [
        [0, 100],
        [0.5, 120],
      ],
    }),
  );
  return whole(buildLinkNetwork(def, route, new RouteIndex(route), field, [], []));
}

it("spurs lead to landmarks that stand back, but not in a city; a lake around the world leaves no room for links", () => {
  const tower: LandmarkSpec = { kind: "tower", at: 0.3, side: -1, offset: 95 };
  const landmarks: LandmarkSpec[] = [
    tower,
    { ...tower, at: 0.5, offset: 69 },
    { ...tower, at: 0.7, kind: "fountain" },
    { ...tower, at: 0.31 },
  ];
  const open = networkOf({ landmarks });
  const spurs = open.links.filter(({ junction }) => junction < 0);
  expect(spurs).toHaveLength(1);
  const [
    {
      route: { id, length, xs, zs },
      joinFromM,
      exitM,
    },
  ] = spurs;
  expect([id, joinFromM]).toEqual(["hills-n1", length + 1]);
  const { x, z } = besideRoute(hillyLoop(), 3000, -95);
  expect(Math.hypot(xs.at(-1)! - x, zs.at(-1)! - z)).toBeCloseTo(9 + 14.6, 6);
  expect([exitM > 13, exitM < 20]).toEqual([true, true]);
  const mouth = open.forks.at(-1)!;
  expect(mouth).toMatchObject({ junction: -1, side: -1, kind: "side" });
  expect(mouth.b - mouth.a).toBeCloseTo(27.2, 9);

  const inCity = networkOf({ landmarks, city: { sites: [], rows: [] } });
  expect([inCity.junctions.length > 0, inCity.links.length]).toEqual([true, inCity.junctions.length]);
  const atLake = networkOf({ landmarks, lake: { depth: 8, shore: 40 } });
  expect([atLake.junctions, atLake.links.length]).toEqual([[], 1]);
  expect(networkOf({ landmarks }, false)).toEqual({ junctions: [], links: [], forks: [] });
});

it("no link begins close to the start, to a tunnel or on a steep road", () => {
  const steps = [4000, 500, 5500].map((len, k) => ({ len, turn: len * 0.036, tunnel: k === 1 }));
  const route = hillyLoop({
    path: { type: "turtle", start: [1592, 0], heading: 90, steps },
    elevation: [
      [0, 100],
      [0.6, 100],
      [0.7, 170],
      [0.8, 100],
    ],
  });
  const { def, field } = hillyLand("hills", {}, {}, route);
  const { points, spacingM } = linkLand(def, route, new RouteIndex(route), field, [], []);
  const usable = points.filter(({ isUsable }) => isUsable).map(({ at }) => at);
  expect([spacingM, usable[0], usable.at(-1)]).toEqual([40, 400, 9600]);
  expect(usable.filter((at) => at >= 3850 && at <= 4650)).toEqual([]);
  expect(usable.filter((at) => at > 6300 && at < 6700)).toEqual([]);
});
