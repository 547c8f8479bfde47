import { expect, it } from "vitest";
import { lookupCatalogEntry } from "../scenery/catalog/sceneryCatalog";
import { plantCatalog } from "./plantCatalog";

it("names 46 models, none of which the scenery catalog has too", () => {
  const names = new Set(Object.values(plantCatalog).flatMap((kinds) => Object.values(kinds).flat()).map(({ name }) => name));
  expect(names.size).toBe(46);
  expect([...names].filter((name) => lookupCatalogEntry(name))).toEqual([]);
});
