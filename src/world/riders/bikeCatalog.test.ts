import { expect, it } from "vitest";
import { bikeZone, defaultSaddleHeight, isUprightBike, pickBikeType } from "./bikeCatalog";

it("gives each rider a bike that fits the land, and always the same", () => {
  expect(pickBikeType("1201:bot1", "coast")).toBe("beach");
  expect(bikeZone({ theme: "lake" })).toBe("coast");
  const city = Array.from({ length: 400 }, (_, i) => pickBikeType(`7:bot${i}`, "city"));
  expect(city.filter(isUprightBike).length / 400).toBeCloseTo(0.4, 1);
  expect(Array.from({ length: 100 }, (_, i) => pickBikeType(`7:bot${i}`, "city", true)).some(isUprightBike)).toBe(
    false,
  );
});

it("knows a saddle height for each bike", () => {
  expect([defaultSaddleHeight("road"), defaultSaddleHeight("gravel")]).toEqual([0.735, expect.closeTo(0.7285, 5)]);
  expect(defaultSaddleHeight("mamachari")).toBeLessThan(0.69);
});
