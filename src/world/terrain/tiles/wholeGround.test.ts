import { expect, it } from "vitest";
import { whole } from "../../../core/steps";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { routeEntryById } from "../../routes/catalog";
import { tileM } from "../../space/cells";
import { chunkM } from "./terrainChunk";
import { tileSteps } from "./tileGeometry";
import { type TerrainLevel, terrainLevelSteps } from "./tileLevel";

const levels = [0, 1, 2] as const;
const world = buildWorldLayout(routeEntryById("falkenjoch-runde")!);
const steepest = world.route.pointAt(world.route.grades.indexOf(Math.max(...world.route.grades)) * world.route.ds);
const corner = [steepest.x, steepest.z].map((value) => Math.floor(value / tileM) * tileM) as [number, number];

type Vertex = readonly [x: number, y: number, z: number];

function trianglesOf(level: TerrainLevel, [x0, z0]: readonly [number, number], on = world): [Vertex, Vertex, Vertex][] {
  const steps = tileSteps(on, [x0, z0], level, [x0, z0]);
  let step = steps.next();
  while (!step.done) step = steps.next();
  const {
    attributes: { position },
    index,
  } = step.value.geometry;
  const vertex = (k: number): Vertex => [
    position.getX(index!.getX(k)),
    position.getY(index!.getX(k)),
    position.getZ(index!.getX(k)),
  ];
  return Array.from({ length: index!.count / 3 }, (_, k) => [vertex(3 * k), vertex(3 * k + 1), vertex(3 * k + 2)]);
}

/** Twice the area on the map; positive when the triangle faces up. */
const areaFromAbove = ([a, b, c]: readonly Vertex[]) => (b[2] - a[2]) * (c[0] - a[0]) - (b[0] - a[0]) * (c[2] - a[2]);

it.each(levels)("level %i covers its tile exactly once, seen from above", (level) => {
  const triangles = trianglesOf(level, corner);
  const flat = triangles.map(areaFromAbove);
  expect(Math.min(...flat)).toBe(0);
  expect(flat.reduce((sum, area) => sum + area / 2, 0)).toBe(tileM * tileM);
  // None of these places lies on the border of two triangles.
  for (let x = 0.7137; x < tileM; x += 3.1271) {
    for (let z = 0.9311; z < tileM; z += 3.3719) {
      const around = triangles.filter(
        ([a, b, c], k) =>
          flat[k] > 0 &&
          [
            [a, b],
            [b, c],
            [c, a],
          ].every(([p, q]) => areaFromAbove([p, q, [x, 0, z]]) > 0),
      );
      expect(around, `${x}, ${z}`).toHaveLength(1);
    }
  }
});

/** Heights along the edge of a tile: `top` of its surface, `foot` of the skirt that hangs from it. */
function edgeOf(level: TerrainLevel, tile: readonly [number, number], axis: 0 | 2, at: 0 | typeof tileM) {
  const along = axis === 0 ? 2 : 0;
  const onEdge = trianglesOf(level, tile)
    .filter((triangle) => triangle.every((vertex) => vertex[axis] === at))
    .flat();
  const heights = new Map<number, number[]>();
  for (const vertex of onEdge) heights.set(vertex[along], [...(heights.get(vertex[along]) ?? []), vertex[1]]);
  const step = terrainLevelSteps[level];
  const between = (pick: (...values: number[]) => number) => (wayM: number) => {
    const before = Math.min(Math.floor(wayM / step) * step, tileM - step);
    const [a, b] = [before, before + step].map((way) => pick(...heights.get(way)!));
    return a + ((b - a) * (wayM - before)) / step;
  };
  return { top: between(Math.max), foot: between(Math.min) };
}

const neighbours = ([0, 2] as const).flatMap((axis) =>
  levels.flatMap((fine) =>
    levels
      .filter((coarse) => coarse > fine)
      .flatMap((coarse) =>
        [
          [fine, coarse],
          [coarse, fine],
        ].map(([first, second]) => ({ axis, first: first as TerrainLevel, second: second as TerrainLevel })),
      ),
  ),
);

it.each(neighbours)("no gap between level $first and level $second along axis $axis", ({ axis, first, second }) => {
  const next = [corner[0] + (axis === 0 ? tileM : 0), corner[1] + (axis === 2 ? tileM : 0)] as const;
  const a = edgeOf(first, corner, axis, tileM);
  const b = edgeOf(second, next, axis, 0);
  for (let wayM = 0; wayM <= tileM; wayM += 1) {
    expect(
      Math.max(a.foot(wayM) - b.top(wayM), b.foot(wayM) - a.top(wayM)),
      `${wayM} m along the edge`,
    ).toBeLessThanOrEqual(0);
  }
});

it.each(levels)("level %i has the edge of a sea cliff in one line, and still covers its tile", (level) => {
  const coast = buildWorldLayout(routeEntryById("klippenkueste")!);
  const { x, z, dirX, dirZ } = coast.route.pointAt(8330);
  const cliff = [x + 50 * dirZ, z - 50 * dirX].map((value) => Math.floor(value / tileM) * tileM) as [number, number];
  const triangles = trianglesOf(level, cliff, coast);
  expect(triangles.reduce((sum, triangle) => sum + areaFromAbove(triangle) / 2, 0)).toBeCloseTo(tileM * tileM, 0);
  const beside = triangles
    .flat()
    .map(([x, , z]) => Math.abs(coast.field.base(cliff[0] + x, cliff[1] + z).brinkS))
    .filter((way) => way < 0.4 * terrainLevelSteps[level]);
  // The mean counts, since the cliff's edge itself has small steps.
  expect(beside.reduce((sum, way) => sum + way, 0) / beside.length).toBeLessThan(0.6);
});

it.each(["falkenjoch-runde", "klippenkueste"])("%s: nobody sees 512 m of far land give way to their tiles", (id) => {
  const on = buildWorldLayout(routeEntryById(id)!);
  const { x, z } = on.route.pointAt(8330);
  const origin = [x, z].map((value) => Math.floor(value / chunkM) * chunkM) as [number, number];
  const far = whole(tileSteps(on, origin, 2, origin, chunkM)).geometry;
  const [farSide, side] = [chunkM, tileM].map((sizeM) => sizeM / terrainLevelSteps[2] + 1);
  for (let tile = 0; tile < 16; tile++) {
    const [i, j] = [tile % 4, Math.floor(tile / 4)];
    const near = whole(tileSteps(on, [origin[0] + i * tileM, origin[1] + j * tileM], 2, origin)).geometry;
    for (const [name, { array, itemSize }] of Object.entries(near.attributes)) {
      for (let row = 0; row < side; row++) {
        const first = (j * (side - 1) + row) * farSide + i * (side - 1);
        const ofFar = far.attributes[name].array.slice(first * itemSize, (first + side) * itemSize);
        expect(ofFar, `${name}, tile ${tile}, row ${row}`).toEqual(
          array.slice(row * side * itemSize, (row + 1) * side * itemSize),
        );
      }
    }
  }
});
