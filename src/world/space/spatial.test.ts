import { expect, it } from "vitest";
import { BoundedMap } from "./boundedMap";
import { boxDistance, cellKey, plotHash, pointInPolygon } from "./cells";
import { keyRuns } from "../routes/keyRuns";
import { roadProfileHeight } from "../routes/roadProfile";
import { RouteIndex } from "../routes/routeIndex";
import { RoutePath } from "../routes/routePath";
import { SpatialHash } from "./spatialHash";

/** A square route with sides of 100 m and a sample every 50 m, also at each corner. */
function square(loop: boolean): RouteIndex {
  const places = [
    [0, 0],
    [1, 0],
    [2, 0],
    [2, 1],
    [2, 2],
    [1, 2],
    [0, 2],
    [0, 1],
  ].map(([x, z]) => [50 * x, 50 * z]);
  return new RouteIndex(
    new RoutePath({
      id: "square",
      loop,
      ds: 50,
      xs: Float64Array.from(places, ([x]) => x),
      zs: Float64Array.from(places, ([, z]) => z),
      alts: new Float64Array(8),
    }),
  );
}

it("finds the nearest segment, and joins only the ends of a loop", () => {
  expect([square(true).segCount, square(false).segCount]).toEqual([8, 7]);
  expect(square(true).nearest(-3, 20, 10)).toEqual({ d: 3, i: 7, t: 0.6 });
  expect(square(false).nearest(-3, 20, 10)).toBeUndefined();
  // A segment exactly at the radius still counts. Of two that are equally near, the one in the later cell wins.
  expect(square(true).nearest(30, -10, 10)).toMatchObject({ d: 10, i: 0 });
  expect(square(true).nearest(50, 50, 20)).toBeUndefined();
});

it("lists a long segment in each cell that it crosses", () => {
  const seen: number[] = [];
  square(true).forSegments({ minX: 0, maxX: 49, minZ: -5, maxZ: -1 }, (segment) => seen.push(segment));
  expect(seen).toEqual([]);
  square(true).forSegments({ minX: 0, maxX: 49, minZ: 1, maxZ: 2 }, (segment) => seen.push(segment));
  expect(seen.filter((segment) => segment === 0)).toHaveLength(2);
});

it("finds the lowest road above a place", () => {
  // The last piece is a bridge over the middle of the first.
  const corners = [
    [0, 0, 10],
    [100, 0, 10],
    [100, 50, 20],
    [50, 50, 20],
    [50, -50, 20],
  ];
  const [xs, zs, alts] = [0, 1, 2].map((axis) => Float64Array.from(corners, (corner) => corner[axis]));
  const index = new RouteIndex(new RoutePath({ id: "bridge", loop: false, ds: 50, xs, zs, alts }));
  expect([5, 10, 20].map((y) => index.lowestAbove(50, 0, 6, y))).toEqual([10, 20, Infinity]);
  expect([5, 7].map((awayM) => index.lowestAbove(20, awayM, 6, 0))).toEqual([10, Infinity]);
});

it("names a thing once, however many cells it touches", () => {
  const hash = new SpatialHash(10);
  hash.insert(7, 0, 0, 25);
  hash.insert(3, -12, 4, 0);
  expect(hash.query({ minX: -30, maxX: 30, minZ: -30, maxZ: 30 })).toEqual([7, 3]);
  expect([hash.at(-12, 4), hash.at(99, 0)]).toEqual([[7, 3], undefined]);
});

it("forgets what was put in first, though it was just read", () => {
  const map = new BoundedMap<number, string>(1500);
  for (let key = 0; key < 1500; key++) map.set(key, "old");
  map.set(0, "new");
  expect(map.get(0)).toBe("new");
  map.set(1500, "last");
  expect([map.size, map.get(0), map.get(1)]).toEqual([1500, undefined, "old"]);
});

it.each([
  { what: "no key at all", from: 0, to: 100, keys: "...........", runs: [] },
  { what: "a change at a sample", from: 0, to: 100, keys: "aaab...b...", runs: ["a0-30", "b30-40", "b70-80"] },
  { what: "a run that began before", from: 35, to: 50, keys: "baaaaaabbbb", runs: ["a10-70"] },
  { what: "only the first run looks back", from: 40, to: 60, keys: "ccccc.ccc..", runs: ["c0-50", "c60-90"] },
])("cuts a range into runs: $what", ({ from, to, keys, runs }) => {
  const keyAt = (at: number) => (keys[at / 10] === "." ? undefined : keys[at / 10]);
  expect(keyRuns(from, to, 10, 0, 100, keyAt).map(({ a, b, key }) => `${key}${a}-${b}`)).toEqual(runs);
});

it("lets a run reach only so far", () => {
  expect(keyRuns(1000, 1000, 10, 0, 9000, () => 1, 45)).toEqual([{ a: 950, b: 1060, key: 1 }]);
});

it.each([
  { lateralM: 0, height: 0.04 },
  { lateralM: -4.6, height: 0 },
  { lateralM: 4.600001, height: -0.02 },
  { lateralM: -5.7, height: -0.1 },
  { lateralM: 9, height: -0.1 },
])("the road lies $height m high $lateralM m beside its middle", ({ lateralM, height }) => {
  expect(roadProfileHeight(lateralM)).toBeCloseTo(height, 6);
});

it("gives places, plots and boxes their numbers", () => {
  expect(plotHash(3, 5)).toBe(178 / 289);
  expect(plotHash(-286, 5)).toBe(178 / 289);
  expect(
    new Set(
      [
        [0, 0],
        [0, 1],
        [1, 0],
        [-1, 0],
        [0, -1],
      ].map(([ix, iz]) => cellKey(ix, iz)),
    ).size,
  ).toBe(5);
  const box = { minX: 0, maxX: 10, minZ: 0, maxZ: 10 };
  expect([boxDistance(box, 5, 5), boxDistance(box, 13, -4)]).toEqual([0, 5]);
  const bowl = { xs: [0, 10, 10, 5, 0], zs: [0, 0, 10, 5, 10] };
  expect(
    [
      [5, 3],
      [5, 7],
      [2, 7],
    ].map(([x, z]) => pointInPolygon(x, z, bowl.xs, bowl.zs)),
  ).toEqual([true, false, true]);
});
