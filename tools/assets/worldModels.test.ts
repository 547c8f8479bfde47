import { existsSync } from "node:fs";
import { expect, it } from "vitest";
import { plantCatalog } from "../../src/world/nature/plantCatalog";
import { propModels } from "../../src/world/scenery/catalog/propModels";
import { sceneryCatalog } from "../../src/world/scenery/catalog/sceneryCatalog";
import { modelFile } from "./kit/modelRecipes";

// Rides leave out what has no file, without a word.
it("has a file for every model that the worlds' tables name", () => {
  const names = [
    ...sceneryCatalog.flatMap(({ name, lowName }) => [name, lowName]),
    ...Object.values(propModels).map(({ name }) => name),
    ...Object.values(plantCatalog)
      .flatMap((kinds) => Object.values(kinds).flat())
      .flatMap(({ name, low }) => [name, low]),
  ].filter((name) => name !== undefined);
  expect(
    [...new Set(names)].filter((name) => !existsSync(`assets/${modelFile(name)}`)),
    "`npm run assets NAME` makes them",
  ).toEqual([]);
});
