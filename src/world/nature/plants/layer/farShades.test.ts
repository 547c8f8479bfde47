import { Color } from "three";
import { expect, it } from "vitest";
import { qualityPreset } from "../../../quality/preset";
import { addFarShades, farShadesLayer } from "./farShades";

/** A cypress by itself, and one in a wood. */
const trees = new Float32Array([20, 7, 30, 1, 1.2, 0.4, 60, 7, 30, 2, 1, 0.8]);

it("lays the shadow of a tree that stands by itself where it stands, as long and slim as the tree is", () => {
  const shades: number[] = [];
  addFarShades(shades, trees, { heightM: 10, girth: 0.1 }, () => 5, (x) => x > 50);
  expect(shades).toHaveLength(6);
  const layer = farShadesLayer(() => 5, new Color(), false);
  [layer.nearR, layer.farR] = layer.radii!(qualityPreset("high", false).veg);
  layer.setTile(32_768 * 65_537, Float32Array.from(shades));
  layer.refresh(0, 0, 0, 1);
  const { count, instanceMatrix: { array }, instanceColor } = layer.near;
  expect([count, array[5], array[12], array[14]]).toEqual([1, expect.closeTo(12, 5), 20, 30]);
  expect(instanceColor!.array[0]).toBeGreaterThan(0.08);
  expect(instanceColor!.array[0]).toBeLessThan(0.12);
  layer.dispose();
});

it("costs the plainest machines nothing", () => {
  const layer = farShadesLayer(() => 0, new Color(), false);
  expect(layer.radii!(qualityPreset("low", false).veg)).toEqual([0, 0]);
  layer.dispose();
});
