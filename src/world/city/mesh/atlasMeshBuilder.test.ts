import { type BufferGeometry, Vector3 } from "three";
import { expect, it } from "vitest";
import { ModernCell } from "../atlas/modernCells";
import { AtlasMeshBuilder, modernCellSpec } from "./atlasMeshBuilder";

const cell = modernCellSpec(ModernCell.BETON, 2, 3);
const square = [
  [0, 0, 0],
  [1, 0, 0],
  [1, 1, 0],
  [0, 1, 0],
] as const;

/** Where each triangle looks by the order of its corners, which decides whether it is drawn. */
function looks(geometry: BufferGeometry): Vector3[] {
  const { position } = geometry.toNonIndexed().attributes;
  return Array.from({ length: position.count / 3 }, (_, i) => {
    const [a, b, c] = [0, 1, 2].map((corner) => new Vector3().fromBufferAttribute(position, 3 * i + corner));
    return b.sub(a).cross(c.sub(a)).normalize();
  });
}

const lightOf = (geometry: BufferGeometry, triangle: number) =>
  geometry.toNonIndexed().attributes.color.getX(3 * triangle);

it.each<{ shape: string; build: (to: AtlasMeshBuilder) => void; triangles: number }>([
  {
    shape: "box, by itself without an underside",
    build: (to) => to.box(0, 0, 0, 1, 1, 1, 0xffffff, cell),
    triangles: 10,
  },
  { shape: "whole box", build: (to) => to.box(0, 0, 0, 1, 1, 1, 0xffffff, cell, { skip: [] }), triangles: 12 },
  {
    shape: "closed cone",
    build: (to) => to.prism(0, 0, 0, 2, 1, 0, 6, 0xffffff, cell, { bottom: true }),
    triangles: 10,
  },
  { shape: "open column", build: (to) => to.prism(0, 0, 0, 2, 1, 1, 6, 0xffffff, cell, { top: null }), triangles: 12 },
  {
    shape: "fence along four points",
    build: (to) =>
      to.ringWalls(
        [
          [0, 0],
          [4, 0],
          [4, 4],
          [0, 4],
        ],
        0,
        1,
        0xffffff,
        cell,
        { open: true },
      ),
    triangles: 6,
  },
  { shape: "upright tube", build: (to) => to.tube([0, 0, 0], [0, 5, 0], 0.2, 8, 0xffffff, cell), triangles: 16 },
  { shape: "tube without length", build: (to) => to.tube([0, 5, 0], [0, 5, 0], 0.2, 8, 0xffffff, cell), triangles: 0 },
])("a $shape has $triangles triangles", ({ build, triangles }) => {
  const builder = new AtlasMeshBuilder();
  build(builder);
  expect(builder.triangles).toBe(triangles);
});

it("ledges of a turned shape look up, and what hangs over looks down", () => {
  const turned = (...profile: [number, number][]) => {
    const builder = new AtlasMeshBuilder();
    builder.lathe(3, -2, profile, 8, () => ({ color: 0xffffff, t: cell }));
    return looks(builder.toGeometry()).map(({ y }) => Math.round(y));
  };
  expect(new Set(turned([2, 5], [4, 5]))).toEqual(new Set([-1]));
  expect(new Set(turned([4, 5], [2, 5]))).toEqual(new Set([1]));
  expect(turned([4, 5], [0, 5])).toEqual(Array.from({ length: 8 }, () => 1));
});

it("both sides of a panel differ a little, and a face without area takes no chance from the next one", () => {
  const builder = new AtlasMeshBuilder(5);
  builder.poly(
    [
      [0, 0, 0],
      [1, 0, 0],
      [2, 0, 0],
    ],
    0xffffff,
    cell,
  );
  builder.poly(square, 0xffffff, cell, { both: true });
  const panel = builder.toGeometry();
  const other = new AtlasMeshBuilder(5);
  other.poly(square, 0xffffff, cell);
  expect(looks(panel).map(({ z }) => z)).toEqual([1, 1, -1, -1]);
  expect(lightOf(panel, 0)).toBe(lightOf(other.toGeometry(), 0));
  expect(lightOf(panel, 2)).not.toBe(lightOf(panel, 0));
  expect(Math.abs(lightOf(panel, 2) - 1)).toBeLessThanOrEqual(0.03);
});

it("tiles count from their anchor, also in a turned frame", () => {
  const builder = new AtlasMeshBuilder().frame(20, 4, -7, 0.8);
  builder.poly(
    [
      [1, 0, 0],
      [5, 0, 0],
      [5, 6, 0],
      [1, 6, 0],
    ],
    0xffffff,
    { ...cell, anchor: [1, 0, 0] },
  );
  const { uv } = builder.toGeometry().attributes;
  expect([0, 1, 2].map((i) => [uv.getX(i), uv.getY(i)])).toEqual(
    [
      [0, 0],
      [2, 0],
      [2, 2],
    ].map((tile) => tile.map((at) => expect.closeTo(at, 4))),
  );
});
