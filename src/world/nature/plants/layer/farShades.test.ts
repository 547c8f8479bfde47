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
  addFarShades(
    shades,
    trees,
    { heightM: 10, girth: 0.1 },
    { groundAt, heightAt: groundAt, isWood: (x) => x > 50, sunDir },
  );
  return shades;
}

/** Draws the cypress's shadow: its matrix and girth, and the share of it that lies on the ground. */
function drawnOn(groundAt: HeightAt) {
  const { items, slopes } = shadesOn(groundAt);
  const layer = farShadesLayer(new Color(), false);
  [layer.nearR, layer.farR] = layer.radii!(qualityPreset("high", false).veg);
  layer.setTile(32_768 * 65_537, Float32Array.from(items), Float32Array.from(slopes));
  layer.refresh(0, 0, 0, 1);
  const {
    count,
    instanceMatrix: { array },
    instanceColor,
  } = layer.near;
  const [girth, shown] = instanceColor!.array;
  layer.dispose();
  return { count, array, girth, slope: array[1] / array[5], share: count > 0 ? shown / girth : 0 };
}

it("lays the shadow of a tree that stands by itself where it stands, as long and slim as the tree is", () => {
  const { count, array, girth, slope, share } = drawnOn((x) => 5 + 0.2 * (x - 20));
  expect([count, array[5], array[12], array[14], share]).toEqual([
    1,
    expect.closeTo(12, 5),
    20,
    30,
    expect.closeTo(1, 5),
  ]);
  expect(slope).toBeGreaterThan(0.19);
  expect(slope).toBeLessThan(0.3);
  expect(girth).toBeGreaterThan(0.08);
  expect(girth).toBeLessThan(0.12);
});

it.each<{ ground: string; share: number; groundAt: HeightAt }>([
  { ground: "a slope up", share: 1, groundAt: (x) => 0.7 * x },
  { ground: "a hollow", share: 0.5, groundAt: (x) => -2 * Math.exp(-((x - 26) ** 2) / 8) },
  { ground: "a round hilltop", share: 0.5, groundAt: (x) => -0.03 * (x - 20) ** 2 },
  { ground: "a crest", share: 0.25, groundAt: (x) => Math.min(0, 25 - x) * 1.5 },
  { ground: "a slope that turns from the light", share: 0, groundAt: (x) => -1.1 * x },
])("lets a shadow neither hang above $ground nor run below it", ({ groundAt, share }) => {
  const { slope, ...drawn } = drawnOn(groundAt);
  expect(drawn.share).toBeCloseTo(share);
  for (let m = 0; m <= (share * 12) / (1 + slope); m++) {
    const aboveM = slope * m - groundAt(20 + m, 30) + groundAt(20, 30);
    expect(aboveM).toBeLessThan(0.9);
    expect(aboveM).toBeGreaterThan(-1.8);
  }
});

it("costs the plainest machines nothing", () => {
  const layer = farShadesLayer(new Color(), false);
  expect(layer.radii!(qualityPreset("low", false).veg)).toEqual([0, 0]);
  layer.dispose();
});
