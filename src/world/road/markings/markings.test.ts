import type { BufferGeometry } from "three";
import { expect, it } from "vitest";
import { RoutePath } from "../../routes/routePath";
import { roadStyle, type RoadStyleId } from "../roadStyles";
import { buildMarkings } from "./buildMarkings";
import { markingRuns, type MarkingStretch } from "./markingRuns";

const route = new RoutePath({
  id: "circle",
  loop: true,
  path: { type: "turtle", start: [30_000, 0], heading: 0, steps: [{ len: 4000, turn: 360 }] },
  elevation: [[0, 100]],
});
const start = { x: 30_000, z: 0, uvM: 0 };

const runsOf = (style: RoadStyleId, changes: Partial<MarkingStretch>) =>
  markingRuns({ route, a: 100, b: 200, style: roadStyle(style), curv: () => 0, forks: [], ...changes }).map(
    ({ a, b, lat, width, period }) => [Math.sign(lat), a, b, Number(width.toFixed(3)), period ?? "solid"],
  );

it.each([
  {
    name: "a bend seen from the middle of a period makes that period solid",
    style: "berg",
    changes: { a: 96, b: 144, curv: (d: number) => (d === 114 ? -1 / 80 : 0) },
    runs: [
      [0, 96, 108, 0.12, 12],
      [0, 108, 120, 0.12, "solid"],
      [0, 120, 144, 0.12, 12],
      [-1, 96, 144, 0.12, "solid"],
      [1, 96, 144, 0.12, "solid"],
    ],
  },
  {
    name: "cycle paths stay dashed in bends",
    style: "radweg",
    changes: { curv: () => 1 },
    runs: [[0, 100, 200, 0.1, 3]],
  },
  {
    name: "two overlapping forks make one mouth on their side",
    style: "wein",
    changes: {
      forks: [
        { a: 150, b: 170, side: 1 },
        { a: 120, b: 155, side: 1 },
        { a: 300, b: 320, side: 1 },
      ],
    },
    runs: [
      [-1, 100, 200, 0.1, "solid"],
      [1, 100, 120, 0.1, "solid"],
      [1, 120, 155, 0.16, 4.5],
      [1, 155, 170, 0.16, 4.5],
      [1, 170, 200, 0.1, "solid"],
    ],
  },
  { name: "links have no lines", style: "verbinder", changes: {}, runs: [] },
] satisfies { name: string; style: RoadStyleId; changes: Partial<MarkingStretch>; runs: unknown[] }[])(
  "$name",
  ({ style, changes, runs }) => {
    expect(runsOf(style, changes)).toEqual(runs);
  },
);

const triangles = (geometry: BufferGeometry | undefined) => (geometry?.index?.count ?? 0) / 3;

it("paints lines that follow the crown, and nothing where nothing is", () => {
  const line = { a: 10, b: 11, width: 0.12, color: 0xffffff };
  const paint = (lat: number) => buildMarkings(route, [{ a0: 0, b0: 100, runs: [{ ...line, lat }] }], [], start);
  expect([triangles(paint(0)), triangles(paint(4.225))]).toEqual([4, 2]);
  expect(buildMarkings(route, [{ a0: 0, b0: 100, runs: [] }], [], start)).toBeUndefined();
});

it("lays the chequered finish face up on the road, near the section's own origin", () => {
  const finish = buildMarkings(route, [], [{ d: 20 }], start)!;
  const { position, color } = finish.attributes;
  // Two triangles for the bar and for each of the 60 squares, and two more as the bar alone crosses the road's middle
  // and bends there.
  expect(triangles(finish)).toBe(2 * (1 + 60) + 2);
  expect([color.getX(6) > 0.8, color.getX(10) < 0.1]).toEqual([true, true]);
  const [a, b, c] = [0, 1, 2].map((i) => finish.index!.getX(i));
  const cross =
    (position.getZ(b) - position.getZ(a)) * (position.getX(c) - position.getX(a)) -
    (position.getX(b) - position.getX(a)) * (position.getZ(c) - position.getZ(a));
  expect(cross).toBeGreaterThan(0);
  expect(finish.boundingSphere!.center.x).toBeLessThan(30);
});
