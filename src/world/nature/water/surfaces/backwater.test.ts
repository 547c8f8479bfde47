import { expect, it } from "vitest";
import { heldByWeir } from "./backwater";

const xs = [0, 40, 80, 120, 160, 200];
const falling = [10, 10, 10, 10, 10, 9.9];

/** Altitude of the surface at a place on a river along x. */
function levelAt({ xs, alts }: ReturnType<typeof heldByWeir>, x: number): number {
  const k = Array.from(xs).findIndex((from, i) => (x - from) * (x - xs[i + 1]) <= 0);
  return alts[k] + ((alts[k + 1] - alts[k]) * (x - xs[k])) / (xs[k + 1] - xs[k]);
}

it.each([
  { name: "from its first node to its last", alts: falling, upstream: -1 },
  { name: "from its last node to its first", alts: falling.toReversed(), upstream: 1 },
])("holds back a river that flows $name", ({ alts, upstream }) => {
  const path = { xs, zs: xs.map(() => 0), alts };
  const held = heldByWeir(path, { x: 110, z: 0 });
  const raised = (awayM: number) => levelAt(held, 110 + upstream * awayM) - levelAt(path, 110 + upstream * awayM);
  expect(raised(-5)).toBeCloseTo(0, 6);
  expect(raised(2)).toBeGreaterThan(0.75);
  expect(raised(50)).toBeGreaterThan(0.3);
  expect(raised(50)).toBeLessThan(0.5);
  expect(heldByWeir(path, { x: 110, z: 30 })).toBe(path);
});
