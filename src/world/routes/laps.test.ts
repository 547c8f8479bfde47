import { expect, it } from "vitest";
import { forkedWorld } from "../../../tests/tools/forkedWorld";
import { hillyLoop } from "../../../tests/tools/hillyWorld";
import { junctionMarks } from "./junctionMarks";
import { lapCode, lapFromCode } from "./lapCode";
import { composeLap, exitMain, lapOfRoute, lapPieces, mainEq } from "./laps";

const world = forkedWorld([
  { exit: 1000, join: 2000 },
  { exit: 1500, join: 4000 },
  { exit: 6000, join: 8000 },
]);
const [shortcut, , late] = world.junctions;

it.each([
  { code: -1, ids: [] },
  { code: -5, ids: [] },
  { code: 32, ids: [] },
  { code: 1, ids: [1] },
  { code: 33, ids: [0] },
  { code: 37, ids: [0, 2] },
  { code: 38, ids: [1, 2] },
  { code: 37 + 64, ids: [0, 2] },
  { code: 3, ids: undefined },
  { code: 35, ids: undefined },
  { code: 40, ids: undefined },
  { code: 0.5, ids: undefined },
])("the lap code $code names the junctions $ids", ({ code, ids }) => {
  const lap = lapFromCode(world, code);
  expect(lap?.ids).toEqual(ids);
  if (lap && [-1, 1, 37, 38].includes(code)) expect(lapCode(lap)).toBe(code);
});

it("a code for many junctions only has room for the first five", () => {
  expect([[31], [32], [0, 4], [0, 5]].map((ids) => lapCode({ ids }))).toEqual([31, -1, 49, -1]);
});

it("junctions that don't follow one another give no lap", () => {
  expect(() => composeLap(world, [2, 0])).toThrow("Abzweige 2,0 passen nicht in eine Runde");
  expect(() => composeLap(world, [0, 0])).toThrow("Abzweige 0,0 passen nicht in eine Runde");
  expect(() => composeLap(world, [0, 1])).toThrow("Abzweige 0,1 passen nicht in eine Runde");
});

it("a lap over two junctions is one unbroken road", () => {
  const { route, pieces } = composeLap(world, [0, 2]);
  expect(route).toMatchObject({
    id: "hills-k1-3",
    loop: true,
    length: 10_000 - 1000 - 2000 + shortcut.linkM + late.linkM,
  });
  for (let k = 0; k < route.count; k++) {
    const next = (k + 1) % route.count;
    expect(Math.abs(Math.hypot(route.xs[next] - route.xs[k], route.zs[next] - route.zs[k]) - 2)).toBeLessThan(0.02);
  }
  expect(pieces.map(({ link, a, b, at }) => [link, a, b, at])).toEqual([
    [-1, 0, 1000, 0],
    [0, 0, shortcut.linkM, 1000],
    [-1, 2000, 6000, 1000 + shortcut.linkM],
    [2, 0, late.linkM, 5000 + shortcut.linkM],
    [-1, 8000, 10_000, 5000 + shortcut.linkM + late.linkM],
  ]);
  expect(composeLap({ ...world }, [0, 2]).route).toBe(route);
});

it("tunnels move with their stretch of road, and vanish with it", () => {
  const steps = [900, 1100, 1000, 2000, 3000, 1500, 500].map((len, k) => ({
    len,
    turn: len * 0.036,
    tunnel: k % 2 === 1,
  }));
  const route = hillyLoop({ path: { type: "turtle", start: [1592, 0], heading: 90, steps } });
  // Tunnels from 900 to 2000, 3000 to 5000 and 8000 to 9500.
  const [{ linkM, route: lap }] = forkedWorld([{ exit: 2500, join: 5500 }], route).junctions;
  const movedM = 2500 + linkM - 5500;
  expect(lap.tunnels.map(([from, to]) => [Math.round(from), Math.round(to)])).toEqual([
    [900, 2000],
    [8000 + movedM, 9500 + movedM],
  ]);
});

it("a distance of a lap is known on the main road, but not on a link", () => {
  const lap = composeLap(world, [0]);
  const back = 1000 + shortcut.linkM;
  expect([999, 1001, back + 1, back + 8000].map((d) => mainEq(lap, d))).toEqual([999, null, 2001, 10_000]);
  expect([999, 1001, back + 1].map((d) => exitMain(world, lap, d))).toEqual([null, 1000, null]);
});

it("the roads under a ride go on from lap to lap", () => {
  const { length } = shortcut.route;
  expect(lapPieces(world, shortcut.route, length - 100, length + 1050)).toEqual([
    { link: -1, a: 9900, b: 10_000, at: length - 100 },
    { link: -1, a: 0, b: 1000, at: length },
    { link: 0, a: 0, b: 50, at: length + 1000 },
  ]);
  expect(lapPieces(world, undefined, -50, 20)).toEqual([
    { link: -1, a: 9950, b: 10_000, at: -50 },
    { link: -1, a: 0, b: 20, at: 0 },
  ]);
  expect(lapPieces(world, undefined, 20, 20)).toEqual([]);
  const open = { route: hillyLoop({ loop: false }), junctions: [], links: [] };
  expect(lapPieces(open, open.route, -80, 20_000)).toEqual([{ link: -1, a: 0, b: open.route.length, at: 0 }]);
  expect(lapPieces(open, open.route, 20_000, 20_100)).toEqual([]);
});

it("a lap is known by its road, even before anybody rode it", () => {
  const fresh = forkedWorld([{ exit: 1000, join: 2000 }]);
  expect(lapOfRoute(fresh, fresh.junctions[0].route)?.ids).toEqual([0]);
  expect([lapOfRoute(fresh, fresh.route), lapOfRoute(fresh, shortcut.route)]).toEqual([undefined, undefined]);
});

it("exits close together share one crossing sign", () => {
  const marks = junctionMarks(
    forkedWorld([
      { exit: 1300, join: 5000, side: -1 },
      { exit: 1000, join: 5000, side: -1 },
      { exit: 1120, join: 5000, side: 1 },
    ]),
  );
  expect(marks).toEqual([
    { atM: 1000, left: true, right: true },
    { atM: 1300, left: true, right: false },
  ]);
});
