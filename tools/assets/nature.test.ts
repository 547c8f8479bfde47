import { expect, it } from "vitest";
import { plantCatalog } from "../../src/world/nature/plantCatalog";
import { sceneryCatalog } from "../../src/world/scenery/catalog/sceneryCatalog";
import { names as plants } from "./plants/recipes";
import { names as rocks } from "./rocks/recipes";
import { names as trees } from "./trees/recipes";

const growing = /^(tree|conifer|bush|rock|grass|flower)$/;

it("makes every plant, rock and field that the worlds ask for, and each only once", () => {
  const made = [...trees, ...plants, ...rocks];
  const wanted = [
    ...sceneryCatalog
      .filter(({ name, category }) => growing.test(category) || /^fa_(field|vine|orchard)/.test(name))
      .map(({ name }) => name),
    ...Object.values(plantCatalog)
      .flatMap((kinds) => Object.values(kinds).flat())
      .map(({ name }) => name),
  ];
  expect(
    wanted.filter((name) => !made.includes(name)),
    "Give each a row in a table of forms in tools/assets/trees, plants or rocks",
  ).toEqual([]);
  expect(made).toHaveLength(new Set(made).size);
});
