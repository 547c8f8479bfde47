import { expect, it } from "vitest";
import { cityLook, themeIds, themePresets } from "./themes";

it("gives every theme a ground of its own, and the city one that belongs to no theme", () => {
  expect(themeIds.map((id) => themePresets[id].id)).toEqual(themeIds);
  const shapes = themeIds.map((id) => themePresets[id].shape);
  expect(new Set(shapes).size).toBe(themeIds.length);
  expect(cityLook.id).toBe("lake");
  expect(shapes).not.toContain(cityLook.shape);
});

it("shares out all fields among the crops", () => {
  for (const { fields } of [themePresets.vineyard, themePresets.farmland]) {
    expect(fields?.crops.reduce((sum, { weight }) => sum + weight, 0)).toBeCloseTo(1, 9);
  }
});
