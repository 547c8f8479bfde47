import { expect, it } from "vitest";
import { SkyShade } from "./skyShade";

it.each([
  { land: "a plain", heightAt: () => 300, least: 0, most: 0 },
  { land: "an even slope", heightAt: (x: number, z: number) => 0.6 * x - 0.3 * z, least: 0, most: 0.001 },
  { land: "a ridge", heightAt: (x: number) => -0.8 * Math.abs(x), least: 0, most: 0 },
  { land: "a gully", heightAt: (x: number) => 0.8 * Math.abs(x), least: 0.6, most: 0.9 },
  { land: "the foot of a mountain", heightAt: (x: number) => Math.max(0, 0.8 * x), least: 0.05, most: 0.5 },
  { land: "a place 600 m before it", heightAt: (x: number) => Math.max(0, 0.8 * (x - 600)), least: 0, most: 0.01 },
])("$land is shaded from $least to $most", ({ heightAt, least, most }) => {
  const shade = new SkyShade({ heightAt }).at(0, 0);
  expect(shade).toBeGreaterThanOrEqual(least);
  expect(shade).toBeLessThanOrEqual(most);
});
