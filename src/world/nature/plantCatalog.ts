import type { ThemeId } from "../records";

export type PlantKind = "broadleaf" | "pine" | "poplar" | "bush" | "rock" | "dune" | "reed";

export const isTree = (kind: string): boolean => kind === "broadleaf" || kind === "pine" || kind === "poplar";

export interface PlantModelEntry {
  name: string;
  /** Height in metres that it is scaled to. */
  h: number;
  /** Its weight among the models of its kind; 1 without. */
  w?: number;
  /** Its weight in woods; `w` without. */
  wood?: number;
  /** Factor on the size that it is placed in; 1 without. */
  s?: number;
  /** A lighter model for the distance. */
  low?: string;
  /** Has scales in place of leaves, as cypresses do: fine as needles, and the darkest green under a southern sun. */
  isScaly?: true;
  /** Taken from the scenery catalog. */
  kit?: boolean;
}

/** A tree whose lighter model for the distance has the same name with `_low`. */
const tree = (name: string, h: number, w?: number): PlantModelEntry => ({ name, h, w, low: `${name}_low` });

/** What grows and lies about in each theme, before the scenery catalog adds its own. */
export const plantCatalog: Readonly<Record<ThemeId, Partial<Record<PlantKind, readonly PlantModelEntry[]>>>> = {
  lake: {
    broadleaf: [tree("tree_a", 8.5), tree("tree_c", 8), tree("tree_birch", 10), tree("tree_willow", 8)],
    pine: [tree("tree_pine_a", 12)],
    bush: [
      { name: "bush_b", h: 1.4 },
      { name: "bush_d", h: 1.7 },
    ],
    rock: [
      { name: "rock_a", h: 1.3 },
      { name: "rock_d", h: 1 },
    ],
  },
  hills: {
    broadleaf: [tree("tree_a", 9), tree("tree_c", 8.5), tree("tree_d", 8), tree("tree_autumn", 9)],
    pine: [tree("tree_pine_a", 13), tree("tree_pine_group", 14), tree("tree_autumn_pine", 9, 0.5)],
    poplar: [tree("tree_cone_autumn", 8)],
    bush: [
      { name: "bush_b", h: 1.4 },
      { name: "bush_d", h: 1.7 },
      { name: "bush_a", h: 1.5 },
    ],
    rock: [
      { name: "rock_a", h: 1.3 },
      { name: "rocks_b", h: 1.1 },
    ],
  },
  alpine: {
    broadleaf: [tree("tree_birch", 9), tree("tree_d", 7.5)],
    pine: [tree("tree_pine_a", 13), tree("tree_pine_group", 15)],
    bush: [
      { name: "bush_b", h: 1.2 },
      { name: "bush_d", h: 1.4 },
    ],
    rock: [
      { name: "rock_large_a", h: 2.6 },
      { name: "rock_large_b", h: 2.2 },
      { name: "rock_a", h: 1.4 },
    ],
  },
  coast: {
    broadleaf: [tree("tree_olive_b", 6), tree("tree_c", 7.5), tree("tree_willow", 7, 0.4), tree("tree_palm", 9, 0.25)],
    pine: [tree("tree_pine_a", 12)],
    poplar: [{ ...tree("tree_cypress", 9), isScaly: true }],
    bush: [
      { name: "bush_b", h: 1.2 },
      { name: "bush_d", h: 1.4 },
    ],
    rock: [
      { name: "rock_coast_b", h: 1.4 },
      { name: "rock_coast_a", h: 1.2 },
      { name: "rocks_coast_small", h: 0.5, w: 0.6 },
    ],
    dune: [{ name: "dune_grass", h: 0.9 }],
  },
  vineyard: {
    broadleaf: [tree("tree_olive_a", 5), tree("tree_olive_b", 5), tree("tree_c", 7, 0.3)],
    pine: [tree("tree_pine_a", 11)],
    poplar: [{ ...tree("tree_cypress", 10), isScaly: true }],
    bush: [
      { name: "bush_b", h: 1.1 },
      { name: "bush_d", h: 1.3 },
    ],
    rock: [
      { name: "rock_a", h: 1.1 },
      { name: "rock_sand_a", h: 1, w: 0.5 },
    ],
  },
  canyon: {
    broadleaf: [
      tree("tree_acacia", 6),
      tree("dead_tree_a", 5, 0.6),
      tree("dead_tree_b", 4, 0.5),
      tree("dead_tree_c", 3.5, 0.5),
    ],
    pine: [tree("tree_d", 5)],
    poplar: [
      { name: "cactus_a", h: 3.2 },
      { name: "cactus_b", h: 1.8, w: 0.6 },
    ],
    bush: [
      { name: "cactus_c", h: 0.9 },
      { name: "cactus_d", h: 1.2 },
      { name: "rock_sand_b", h: 0.8, w: 0.6 },
    ],
    rock: [
      { name: "rock_red_a", h: 4 },
      { name: "rock_red_b", h: 3.5 },
      { name: "rock_red_c", h: 2.5 },
      { name: "rock_sand_a", h: 1.5, w: 0.6 },
      { name: "rock_red_tall", h: 12, w: 0.12, s: 0.55 },
    ],
  },
  winter: {
    broadleaf: [tree("tree_birch_snow", 9), tree("birch_dead_snow", 6, 0.4), tree("dead_tree_snow", 6, 0.3)],
    pine: [tree("tree_pine_snow", 9)],
    poplar: [tree("dead_tree_snow", 7)],
    bush: [{ name: "bush_snow", h: 1.2 }],
    rock: [{ name: "rock_snow", h: 1.5 }],
  },
  farmland: {
    broadleaf: [tree("tree_a", 9), tree("tree_c", 8.5), tree("tree_d", 8), tree("tree_willow", 8, 0.3)],
    pine: [tree("tree_pine_a", 12)],
    bush: [
      { name: "bush_b", h: 1.4 },
      { name: "bush_d", h: 1.6 },
    ],
    rock: [{ name: "rock_a", h: 1.2 }],
  },
};
