import { expect, it } from "vitest";
import { bytesPerCall } from "../../../tests/tools/bytesPerCall";
import type { RouteGeometry } from "../records";
import { monotoneCurve, resampleSpline } from "./curves";
import { RoutePath, rideLength } from "./routePath";
import { arcLengths, turtlePoints } from "./turtle";

/** A circle over two hills, with a tunnel. */
function circle(length: number, loop = true): RoutePath {
  const quarter = { len: length / 4, turn: 90 };
  const geometry: RouteGeometry = {
    id: "circle",
    loop,
    path: {
      type: "turtle",
      start: [100, -50],
      heading: 0,
      steps: [quarter, { ...quarter, tunnel: true }, quarter, quarter],
    },
    elevation: [
      [0, 100],
      [0.25, 130],
      [0.5, 110],
      [0.75, 150],
    ],
  };
  return new RoutePath(geometry);
}

it("spaces samples evenly over the whole loop and closes it", () => {
  const path = circle(10_000.4);
  expect(path.count).toBe(5000);
  expect(path.ds).toBeCloseTo(2.00008, 8);
  expect([path.wrap(-1), path.wrap(path.length)]).toEqual([path.length - 1, 0]);
  expect(path.altAt(path.length)).toBe(path.altAt(0));
  const gap = Math.hypot(path.xs[0] - path.xs[4999], path.zs[0] - path.zs[4999]);
  expect(gap).toBeCloseTo(path.ds, 4);
  expect(path.grades[0]).toBeCloseTo(((path.alts[2] - path.alts[4998]) / (4 * path.ds)) * 100, 9);
  expect(path.ascentM).toBeCloseTo(30 + 40, 3);
  expect(path.descentM).toBeCloseTo(path.ascentM, 9);
  expect([path.minAlt, path.maxAlt]).toEqual([expect.closeTo(100, 3), expect.closeTo(150, 3)]);
});

it("knows the way to the right, also across the seam", () => {
  const path = circle(4000);
  const radius = 4000 / 2 / Math.PI;
  for (const distanceM of [-0.5, 0, 999, 3999.5, 9000]) {
    const { x, z, dirX, dirZ } = path.pointAt(distanceM);
    // The road turns right all the way, so the circle's middle lies one radius to its right.
    expect([x - dirZ * radius, z + dirX * radius]).toEqual([expect.closeTo(100, 0), expect.closeTo(-50 + radius, 0)]);
    expect(Math.hypot(dirX, dirZ)).toBeCloseTo(1, 9);
  }
});

it("ends an open path at its last point", () => {
  const path = circle(1000, false);
  const last = path.count - 1;
  expect(path.length).toBeCloseTo(last * path.ds, 9);
  expect(path.locate(path.length + 50)).toEqual({ i: last - 1, j: last, f: 1 });
  expect(path.pointAt(path.length + 50)).toMatchObject({ x: path.xs[last], z: path.zs[last] });
  expect(path.grades[0]).toBeCloseTo(((path.alts[2] - path.alts[0]) / (2 * path.ds)) * 100, 9);
  expect(path.grades[1]).toBeCloseTo(((path.alts[3] - path.alts[0]) / (3 * path.ds)) * 100, 9);
});

it("counts both ends of a tunnel and wraps into it", () => {
  const path = circle(4000);
  const [[from, to]] = path.tunnels;
  expect([from, to]).toEqual([expect.closeTo(1000, 6), expect.closeTo(2000, 6)]);
  expect([999, from, to, 2001, 5500, -2500].map((distanceM) => path.inTunnel(distanceM))).toEqual([
    false,
    true,
    true,
    false,
    true,
    true,
  ]);
});

it("measures a ride: laps of a loop, an open path once", () => {
  expect(
    [rideLength(circle(1000), 3), rideLength(circle(1000), 0), rideLength(circle(1000, false), 3)].map(Math.round),
  ).toEqual([3000, 1000, 1000]);
});

it("rebuilds a path from its samples", () => {
  const path = circle(3000);
  const { id, loop, ds, xs, zs, alts, tunnels, length, maxGrade } = path;
  expect(new RoutePath({ id, loop, ds, xs, zs, alts, tunnels })).toMatchObject({ length, maxGrade, tunnels });
});

it("answers a rider's position without making records", () => {
  const path = circle(4000);
  const point = path.pointAt(0.5);
  let distanceM = 0;
  // A record would take 160 bytes; numbers on their way between functions may take 16 each.
  expect(
    bytesPerCall(() => {
      distanceM += 7.3;
      path.pointAt(distanceM, point);
    }),
  ).toBeLessThan(160);
});

it("lays arcs whose length and turn are exact", () => {
  const { pts, stepStart } = turtlePoints([0, 0], 0, [{ len: 2.5 }, { len: 50 * Math.PI, turn: 90 }]);
  expect(stepStart).toEqual([0, 3, 161]);
  expect(arcLengths(pts).at(-1)).toBeCloseTo(2.5 + 50 * Math.PI, 9);
  expect(Array.from(pts.subarray(-2))).toEqual([expect.closeTo(102.5, 2), expect.closeTo(100, 2)]);
});

it("keeps a height profile between its marks", () => {
  const curve = monotoneCurve([0, 100, 200, 300], [0, 10, 10, 0]);
  const heights = Array.from({ length: 301 }, (_, place) => curve(place));
  expect(Math.min(...heights)).toBeCloseTo(0, 9);
  expect(Math.max(...heights)).toBeCloseTo(10, 9);
  expect([curve(150), curve(-10), curve(310)]).toEqual([10, -1, -1]);
});

it("bends a river through all its points", () => {
  const points = [
    [0, 0],
    [100, 0],
    [100, 300],
    [400, 300],
  ] as const;
  const line = resampleSpline(points, 12, 12);
  const places = Array.from({ length: line.length / 2 }, (_, i) => [line[2 * i], line[2 * i + 1]]);
  expect(places).toHaveLength(12 + 25 + 25 + 1);
  for (const [x, z] of points) expect(places).toContainEqual([expect.closeTo(x, 9), expect.closeTo(z, 9)]);
  const steps = places.slice(1).map(([x, z], i) => Math.hypot(x - places[i][0], z - places[i][1]));
  expect(Math.max(...steps)).toBeLessThan(18);
});
