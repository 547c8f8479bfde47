import { expect, it } from "vitest";
import { lookupCatalogEntry } from "../scenery/catalog/sceneryCatalog";
import { plantCatalog } from "./plantCatalog";

it("names models of its own, none of which the scenery catalog has too", () => {
  const names = new Set(
    Object.values(plantCatalog)
      .flatMap((kinds) => Object.values(kinds).flat())
      .map(({ name }) => name),
  );
  expect(
    names.size,
    "`npx vitest run tools/assets` says what a new model still lacks. Once it has all, correct this number",
  ).toBe(46);
  expect(
    [...names].filter((name) => lookupCatalogEntry(name)),
    "The scenery catalog has these already: take them from there, or choose other names",
  ).toEqual([]);
});
