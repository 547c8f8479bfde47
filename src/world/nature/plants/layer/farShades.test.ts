import { Color } from "three";
import { expect, it } from "vitest";
import type { HeightAt } from "../../../landscape/buildSite";
import { qualityPreset } from "../../../quality/preset";
import { addFarShades, farShadesLayer, type TileShades } from "./farShades";

const sunDir = { x: -Math.SQRT1_2, y: Math.SQRT1_2, z: 0 };
/** A cypress by itself, and one in a wood. */
const trees = new Float32Array([20, 7, 30, 1, 1.2, 0.4, 60, 7, 30, 2, 1, 0.8]);

function shadesOn(groundAt: HeightAt) {
  const shades: TileShades = { items: [], slopes: [] };
  addFarShades(shades, trees, { heightM: 10, girth: 0.1 }, { groundAt, heightAt: groundAt, isWood: (x) => x > 50, sunDir });
  return shades;
}

it("lays the shadow of a tree that stands by itself where it stands, as long and slim as the tree is", () => {
  const { items, slopes } = shadesOn((x) => 5 + 0.2 * (x - 20));
  expect(items).toHaveLength(6);
  const layer = farShadesLayer(new Color(), false);
  [layer.nearR, layer.farR] = layer.radii!(qualityPreset("high", false).veg);
  layer.setTile(32_768 * 65_537, Float32Array.from(items), Float32Array.from(slopes));
  layer.refresh(0, 0, 0, 1);
  const { count, instanceMatrix: { array }, instanceColor } = layer.near;
  expect([count, array[5], array[12], array[14]]).toEqual([1, expect.closeTo(12, 5), 20, 30]);
  expect(array[1] / array[5]).toBeGreaterThan(0.19);
  expect(array[1] / array[5]).toBeLessThan(0.3);
  expect(instanceColor!.array[0]).toBeGreaterThan(0.08);
  expect(instanceColor!.array[0]).toBeLessThan(0.12);
  layer.dispose();
});

it.each<{ ground: string; groundAt: HeightAt }>([
  { ground: "a crest", groundAt: (x) => Math.min(0, 22 - x) * 0.7 },
  { ground: "a hollow", groundAt: (x) => -2 * Math.exp(-((x - 26) ** 2) / 8) },
  { ground: "a slope that turns from the light", groundAt: (x) => -1.1 * x },
])("lets no shadow hang in the air over $ground", ({ groundAt }) => {
  const { items, slopes: [, slope] } = shadesOn(groundAt);
  for (let m = 0; items.length > 0 && m <= 12 / (1 + slope); m++) expect(slope * m - groundAt(20 + m, 30) + groundAt(20, 30)).toBeLessThan(0.9);
});

it("costs the plainest machines nothing", () => {
  const layer = farShadesLayer(new Color(), false);
  expect(layer.radii!(qualityPreset("low", false).veg)).toEqual([0, 0]);
  layer.dispose();
});
