import { plantCatalog } from "../../../src/world/nature/plantCatalog";
import { propModels } from "../../../src/world/scenery/catalog/propModels";
import type { PropSpec } from "../../../src/world/scenery/catalog/propSpec";
import { sceneryCatalog } from "../../../src/world/scenery/catalog/sceneryCatalog";

/** What the program's tables say about a model that stands still. */
export interface StandingRow {
  name: string;
  heightM: number;
  lowName?: string;
  /** Fewest and most triangles of the full form, and most of the simple one. */
  triangles: readonly [least: number, most: number, mostInLow: number];
}

const budgets = {
  tree: [0, 5000, 600],
  // A tree with 650 triangles or fewer has no simpler form: it is drawn unchanged to the horizon.
  wildTree: [651, 2400, 600],
  small: [0, 1200, 250],
  cliff: [0, 2500, 250],
  field: [0, 2500, 250],
  tuft: [0, 250, 0],
} as const;

const fromCatalog = sceneryCatalog.map(({ name, category, heightM, lowName }): StandingRow => {
  const isCactus = /saguaro|kaktus|opuntie/.test(name);
  const budget = /cliff|klippe/.test(name)
    ? "cliff"
    : (category === "tree" || category === "conifer") && !isCactus
      ? "tree"
      : category === "crop"
        ? "field"
        : category === "grass" || category === "flower"
          ? "tuft"
          : "small";
  return { name, heightM, lowName, triangles: budgets[budget] };
});

const fromPlants = Object.values(plantCatalog)
  .flatMap((kinds) => Object.values(kinds).flat())
  .map(({ name, h, low }): StandingRow => {
    const budget = /tree|birch/.test(name) ? "wildTree" : name === "dune_grass" ? "tuft" : "small";
    return { name, heightM: h, lowName: low, triangles: budgets[budget] };
  });

/** What stands beside roads and isn't in the catalog. */
const fromProps = Object.values<PropSpec>(propModels).flatMap(({ name, h }): StandingRow[] =>
  h ? [{ name, heightM: h, triangles: budgets.small }] : [],
);

export const standingRows: ReadonlyMap<string, StandingRow> = new Map(
  [...fromProps, ...fromCatalog, ...fromPlants].map((row) => [row.name, row]),
);
