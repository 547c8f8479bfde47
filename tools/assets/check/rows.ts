import { plantCatalog } from "../../../src/world/nature/plantCatalog";
import { sceneryCatalog } from "../../../src/world/scenery/catalog/sceneryCatalog";

/** What the program's tables say about a model that stands still. */
export interface StandingRow {
  name: string;
  heightM: number;
  lowName?: string;
  /** Triangles at least and at most, and at most in the simple form. */
  triangles: readonly [least: number, most: number, mostInLow: number];
}

const budgets = {
  tree: [0, 5000, 600],
  // Fewer are drawn unchanged to the horizon.
  wildTree: [651, 2400, 600],
  small: [0, 1200, 250],
  cliff: [0, 2500, 250],
  field: [0, 2500, 250],
  tuft: [0, 250, 0],
} as const;

const fromCatalog = sceneryCatalog.map(({ name, category, heightM, lowName }): StandingRow => {
  const isCactus = /saguaro|kaktus|opuntie/.test(name);
  const budget = /cliff|klippe/.test(name) ? "cliff"
    : (category === "tree" || category === "conifer") && !isCactus ? "tree"
    : category === "crop" ? "field"
    : category === "grass" || category === "flower" ? "tuft" : "small";
  return { name, heightM, lowName, triangles: budgets[budget] };
});

const fromPlants = Object.values(plantCatalog).flatMap((kinds) => Object.values(kinds).flat()).map(({ name, h, low }): StandingRow => {
  const budget = /tree|birch/.test(name) ? "wildTree" : name === "dune_grass" ? "tuft" : "small";
  return { name, heightM: h, lowName: low, triangles: budgets[budget] };
});

/** What gardens and sights beside the road ask for. */
const besideRoads: StandingRow[] = [
  { name: "rock_formation", heightM: 18, triangles: budgets.small },
  { name: "hedge", heightM: 1.3, triangles: budgets.small },
];

export const standingRows: ReadonlyMap<string, StandingRow> = new Map([...fromCatalog, ...fromPlants, ...besideRoads].map((row) => [row.name, row]));
