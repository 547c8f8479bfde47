import { Color } from "three";
import { expect, it } from "vitest";
import { waterLightFactors, waterLightFromColour } from "./waterLight";
import { waterCacheKey, waterDefines } from "./waterVariant";

it.each([
  {
    variant: { kind: "river", layers: 2, mirror: false, lamps: true },
    key: "li-water-river-2-l",
    defines: ["W_LAYERS 2", "W_RIVER", "W_LAMPS"],
  },
  {
    variant: { kind: "river", layers: 3, mirror: true, lamps: true },
    key: "li-water-river-3-m-l",
    defines: ["W_LAYERS 3", "W_RIVER", "W_MIRROR", "W_COLUMNS"],
  },
  {
    variant: { kind: "sea", layers: 7, mirror: false, lamps: true },
    key: "li-water-sea-7-l",
    defines: ["W_LAYERS 3", "W_SEA"],
  },
] as const)("$key", ({ variant, key, defines }) => {
  expect(waterCacheKey(variant)).toBe(key);
  expect(waterDefines(variant).split("\n")).toEqual(defines.map((define) => `#define ${define}`));
});

it.each([
  { light: "warm daylight", colour: 0xfff4e0, dim: 0, factors: { glint: 1, spec: 1, moon: 0, night: 0 } },
  { light: "dim daylight", colour: 0xfff4e0, dim: 0.5, factors: { glint: 0, spec: 0, moon: 0, night: 1 } },
  { light: "moonlight", colour: 0x9fb4e0, dim: 0.6, factors: { glint: 0, spec: 0.6, moon: 0.6, night: 1 } },
])("$light on water", ({ colour, dim, factors }) => {
  const { isMoonlight, ...sky } = waterLightFromColour(new Color(colour), dim);
  expect(waterLightFactors(sky, isMoonlight)).toEqual(factors);
});
