import { expect, it } from "vitest";
import type { ScatterKind, ScatterTile } from "../records";
import { Canopy } from "./canopy";

const none = new Float32Array();
const kinds: readonly ScatterKind[] = ["broadleaf", "pine", "poplar", "bush", "rock", "reed", "vine", "crop", "dune"];

/** One tree stands 2 m beside the corner of four tiles, a bush far from it. */
const tileAt = (ix: number, iz: number): ScatterTile => {
  const layers = Object.fromEntries(kinds.map((kind) => [kind, none])) as Record<ScatterKind, Float32Array>;
  if (ix === 0 && iz === 0)
    Object.assign(layers, {
      broadleaf: new Float32Array([2, 10, 2, 0, 1, 0]),
      bush: new Float32Array([60, 10, 60, 0, 1, 0]),
    });
  return { ix, iz, layers };
};

it("shades the ground around a trunk, also in the tiles beside it", () => {
  const canopy = new Canopy(tileAt);
  expect(canopy.at(0, 0, 4)).toBeGreaterThan(0.6);
  expect(canopy.at(-4, 0, 4)).toBeGreaterThan(0.02);
  expect(canopy.at(-4, 0, 4)).toBeCloseTo(canopy.at(0, -4, 4), 6);
  expect(canopy.at(-0.001, 0, 4)).toBeCloseTo(canopy.at(0.001, 0, 4), 3);
  expect(canopy.at(60, 60, 4)).toBeCloseTo(0.6, 5);
  expect(canopy.at(30, 30, 4)).toBe(0);
  // A wide square has the mean of all its ground, most of which has less shade.
  expect(canopy.at(0, 0, 8)).toBeLessThan(canopy.at(0, 0, 4));
  expect(canopy.at(0, 0, 8)).toBeGreaterThan(0.1);
  // A bush that was felled because it hid a sight leaves no shade.
  expect(new Canopy(tileAt, (kind, plants) => (kind === "bush" ? none : plants)).at(60, 60, 4)).toBe(0);
});
