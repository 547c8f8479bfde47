import { describe, expect, it } from "vitest";
import { RouteBuilder } from "./routeBuilder";
import { turtlePoints } from "./turtle";
import { snowyValley } from "./recipes/presets";

/** Four corners; the last one turns by `last` degrees. */
function loop(last = 90): RouteBuilder {
  return new RouteBuilder(1)
    .alt(100)
    .fit(1000)
    .c(90, 100)
    .fit(800)
    .c(90, 100)
    .s(1000)
    .c(90, 100)
    .s(800)
    .c(last, 100)
    .s(50);
}

it("winds in the same way for the same seed", () => {
  const steps = new RouteBuilder(7707)
    .wander(1500, snowyValley)
    .steps.map(({ len, turn = 0 }) => `${len.toFixed(1)} ${turn.toFixed(2)}`);
  expect(steps.slice(0, 4)).toEqual(["179.5 0.00", "144.4 -29.31", "321.1 0.00", "234.5 48.53"]);
});

it("comes out of every stretch in the direction in which it went in", () => {
  const turns = (route: RouteBuilder) =>
    route.steps.map(({ turn = 0 }) => Math.round(turn)).filter((turn) => turn !== 0);
  const turned = (route: RouteBuilder) =>
    Math.abs(Math.round(route.steps.reduce((sum, { turn = 0 }) => sum + turn, 0)));
  expect(turns(new RouteBuilder(1).hairpins(5, 230, 8.5, 6, 1, 26))).toEqual([70, -140, 140, -140, 140, -70]);
  expect(turns(new RouteBuilder(1).hairpins(4, 230, 8.5, 6, 1, 26))).toEqual([70, -140, 140, -140, 70]);
  expect(turns(new RouteBuilder(1).bends(4, 75, 50, 250, -1))).toEqual([-75, 75, -75, 75]);
  expect(turned(new RouteBuilder(3).wander(9000).through(-1, 5, true, 40).hairpins(4, 200, 8, 6, -1))).toBe(0);
  expect(new RouteBuilder(1).wander(100).steps).toEqual([{ len: 100 }]);
});

describe("closing a loop", () => {
  it.each([
    { last: 90, len: 157.08 },
    { last: 70, len: 157.08 },
    { last: 65, len: 157.08 },
  ])("corrects a last corner of $last degrees", ({ last, len }) => {
    const { path } = loop(last).build([10, 20], 30);
    expect(path.steps[7]).toEqual({ len: expect.closeTo(len, 2), turn: 90 });
    const { pts } = turtlePoints(path.start, path.heading, path.steps);
    expect(Array.from(pts.subarray(-2))).toEqual([expect.closeTo(10, 6), expect.closeTo(20, 6)]);
  });

  it("leaves the closing straight alone when the bent loop misses a few degrees", () => {
    const { path } = loop(85).build([0, 0], 0, 14);
    expect(path.steps.at(-1)?.len).toBe(50);
    const { pts } = turtlePoints(path.start, path.heading, path.steps);
    expect(Array.from(pts.subarray(-2))).toEqual([expect.closeTo(0, 6), expect.closeTo(0, 6)]);
    expect(path.steps.reduce((sum, { turn = 0 }) => sum + turn, 0)).toBeCloseTo(360, 9);
    expect(path.steps.map(({ turn }) => turn)).toMatchObject({ 0: 0, 2: 0 });
  });

  it.each([
    { recipe: loop(64), message: "Runde 1 dreht 334.0 Grad statt 360" },
    { recipe: new RouteBuilder(2).alt(0).fit(100).c(360, 100), message: "Runde braucht genau zwei fit-Geraden" },
    {
      recipe: new RouteBuilder(2).alt(0).fit(100).c(180, 100).fit(100).c(180, 100),
      message: "fit-Geraden fast parallel",
    },
    {
      recipe: new RouteBuilder(3).alt(0).s(900).fit(100).c(90, 9).fit(50).c(90, 9).s(20).c(180, 9),
      message: "Runde 3: fit-Geraden zu kurz: -880, 0",
    },
    { recipe: loop().alt(100).s(20).s(20, 5), message: "Steigung ohne Ausgangshöhe bei Schritt 10" },
    {
      recipe: new RouteBuilder(1).fit(900).alt(5).c(90, 50).fit(900).c(90, 50).s(900).c(90, 50).s(900).c(90, 50),
      message: "Höhe am Start fehlt",
    },
  ])("says what is wrong: $message", ({ recipe, message }) => {
    expect(() => recipe.build([0, 0], 0)).toThrow(message);
  });
});

it("carries altitudes over graded steps until the next mark", () => {
  const { path, elevation } = loop().alt(100).s(200, 5).s(100, -10).alt(95).s(100).build([0, 0], 0);
  const total = path.steps.reduce((sum, { len }) => sum + len, 0);
  expect(elevation.map(([share, alt]) => [Math.round(total - share * total), alt])).toEqual([
    [Math.round(total), 100],
    [400, 100],
    [200, 110],
    [100, 95],
  ]);
});

it("rolls between the marks, but not beside water", () => {
  const roll = { roll: 10, rollLen: 400, rollGrade: 5 };
  const { path, elevation, lakes } = new RouteBuilder(4)
    .alt(50)
    .fit(1000)
    .c(90, 100)
    .fit(1000)
    .c(90, 100)
    .wander(5000, roll)
    .lake(1, 100)
    .wander(5000, { ...roll, rollUp: true })
    .c(90, 100)
    .s(900)
    .c(90, 100)
    .build([0, 0], 0);
  const total = path.steps.reduce((sum, { len }) => sum + len, 0);
  const hills = elevation
    .slice(1)
    .map(([share, alt]) => ({ fromLakeM: (share - lakes[0].at) * total, riseM: alt - 50 }));
  expect(hills.length).toBeGreaterThan(12);
  expect(
    hills.filter(({ fromLakeM, riseM }) => Math.abs(fromLakeM) < 450 || Math.abs(riseM) > 10 || riseM === 0),
  ).toEqual([]);
  expect(hills.some(({ riseM }) => riseM < 0)).toBe(true);
  expect(hills.filter(({ fromLakeM, riseM }) => fromLakeM > 0 && riseM < 0)).toEqual([]);
});

it("places features where the recipe stands, wrapped into the lap", () => {
  const spec = loop()
    .village(1, 5)
    .landmark("duck", 1, 30, 100)
    .site("dom", -1, 86, { ahead: 150, vor: 50 })
    .site("ship", 1, 250)
    .rows(-10, { side: 1, front: 14, depth: 16, style: "block" })
    .zone({ rocks: 1 })
    .s(90)
    .rows(0)
    .zone()
    .coast(-1, 2)
    .s(10)
    .build([0, 0], 0);
  const total = spec.path.steps.reduce((sum, { len }) => sum + len, 0);
  const fromEnd = (share: number) => Math.round((share - 1) * total);
  expect(fromEnd(spec.villages[0].at)).toBe(-100);
  expect(spec.landmarks[0].at * total).toBeCloseTo(0, 6);
  expect(spec.city?.sites.map(({ at, vor }) => [Math.round(at * total) % Math.round(total), vor])).toEqual([
    [0, 50],
    [Math.round(total) - 100, undefined],
  ]);
  expect(spec.city?.rows.map(({ from, to, style }) => [fromEnd(from), fromEnd(to), style])).toEqual([
    [-110, -10, "block"],
  ]);
  expect(spec.zones.map(({ from, to }) => [fromEnd(from), fromEnd(to)])).toEqual([[-100, -10]]);
  expect(fromEnd(spec.coast!.from)).toBe(-10);
  expect(spec.coast!.to).toBe(1);
});
