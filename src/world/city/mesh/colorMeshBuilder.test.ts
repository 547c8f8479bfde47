import type { BufferGeometry } from "three";
import { expect, it } from "vitest";
import { FacadeCell, facadeCellOrigin } from "../atlas/facadeCells";
import { ColorMeshBuilder, type FaceOptions, type RingOptions } from "./colorMeshBuilder";

/** Lowest and highest value of an attribute along one axis. */
function rangeOf(geometry: BufferGeometry, attribute: string, axis: 0 | 1 | 2): [from: number, to: number] {
  const { count } = geometry.attributes[attribute];
  const values = Array.from({ length: count }, (_, i) => geometry.attributes[attribute].getComponent(i, axis));
  return [Math.min(...values), Math.max(...values)];
}

function wall(widthM: number, normal: readonly [number, number, number], options: FaceOptions): BufferGeometry {
  const builder = new ColorMeshBuilder().frame(40, 10, -7, 0.6);
  builder.panel(
    [
      [0, 0, 0],
      [widthM, 0, 0],
      [widthM, 3, 0],
      [0, 3, 0],
    ],
    0xffffff,
    normal,
    options,
  );
  return builder.toGeometry(true);
}

it.each([
  { widthM: 5, tiles: [0, 2] },
  { widthM: 1, tiles: [0, 1] },
  { widthM: 0.18, tiles: [0, 0.075] },
  { widthM: 5, fit: false, tiles: [0, 2.083] },
  { widthM: 5, seed: 7, tiles: [7, 9] },
])("a wall of $widthM m shows tiles $tiles of 2.4 m", ({ tiles, widthM, ...more }) => {
  const built = wall(widthM, [0, 0, 1], { uv: { cell: FacadeCell.SHOP, su: 2.4, sv: 3, y0: 10, ...more } });
  expect(rangeOf(built, "uv", 0)).toEqual(tiles.map((tile) => expect.closeTo(tile, 3)));
  expect(rangeOf(built, "uv", 1)).toEqual([0, 1]);
});

it.each([
  { fromUprightDeg: 70, cell: FacadeCell.NK_WIN },
  { fromUprightDeg: 69, cell: FacadeCell.SLATE },
])("what looks $fromUprightDeg degrees away from the sky wears surface $cell", ({ fromUprightDeg, cell }) => {
  const turn = (fromUprightDeg * Math.PI) / 180;
  const built = wall(5, [0, Math.cos(turn), Math.sin(turn)], { uv: { su: 2, sv: 3, y0: 0 }, roof: FacadeCell.SLATE });
  expect([0, 1].map((axis) => rangeOf(built, "aCell", axis as 0 | 1)[0])).toEqual(
    facadeCellOrigin(cell).map((at) => expect.closeTo(at, 4)),
  );
});

it.each<{ shape: string; r1: number; options?: RingOptions; triangles: number }>([
  { shape: "cone", r1: 0, triangles: 6 },
  { shape: "column", r1: 1, triangles: 16 },
  { shape: "column with its underside", r1: 1, options: { keepDown: true }, triangles: 20 },
  { shape: "bowl so flat that nobody sees its sides", r1: 9, triangles: 4 },
])("a $shape has $triangles triangles", ({ r1, options, triangles }) => {
  const builder = new ColorMeshBuilder();
  builder.ring(0, 0, 0, 2, 1, r1, 6, 0xffffff, options);
  expect(builder.triangles).toBe(triangles);
});

it("turns x towards z", () => {
  const builder = new ColorMeshBuilder().frame(0, 0, 0, Math.PI / 2);
  builder.box(0, 0, 0, 1, 2, 0.5, 0xffffff);
  expect(rangeOf(builder.toGeometry(false), "position", 2)).toEqual([expect.closeTo(0), expect.closeTo(1)]);
});
