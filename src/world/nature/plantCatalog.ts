import type { ThemeId } from "../records";

export type PlantKind = "broadleaf" | "pine" | "poplar" | "bush" | "rock" | "dune" | "reed";

export interface PlantModelEntry {
  name: string;
  /** Metres that it is scaled to. */
  h: number;
  /** Its share among those of its kind; 1 without. */
  w?: number;
  /** Factor on the size that it is placed in; 1 without. */
  s?: number;
  /** A lighter model for the distance. */
  low?: string;
  /** Taken from the scenery catalog. */
  kit?: boolean;
}

/** What grows and lies about in each theme, before the scenery catalog adds its own. */
export const plantCatalog: Readonly<Record<ThemeId, Partial<Record<PlantKind, readonly PlantModelEntry[]>>>> = {
  lake: {
    broadleaf: [{ name: "tree_a", h: 8.5 }, { name: "tree_c", h: 8 }, { name: "tree_birch", h: 10 }, { name: "tree_willow", h: 8 }],
    pine: [{ name: "tree_pine_a", h: 12 }],
    bush: [{ name: "bush_b", h: 1.4 }, { name: "bush_d", h: 1.7 }],
    rock: [{ name: "rock_a", h: 1.3 }, { name: "rock_d", h: 1 }],
  },
  hills: {
    broadleaf: [{ name: "tree_a", h: 9 }, { name: "tree_c", h: 8.5 }, { name: "tree_d", h: 8 }, { name: "tree_autumn", h: 9 }],
    pine: [{ name: "tree_pine_a", h: 13 }, { name: "tree_pine_group", h: 14 }, { name: "tree_autumn_pine", h: 9, w: 0.5 }],
    poplar: [{ name: "tree_cone_autumn", h: 8 }],
    bush: [{ name: "bush_b", h: 1.4 }, { name: "bush_d", h: 1.7 }, { name: "bush_a", h: 1.5 }],
    rock: [{ name: "rock_a", h: 1.3 }, { name: "rocks_b", h: 1.1 }],
  },
  alpine: {
    broadleaf: [{ name: "tree_birch", h: 9 }, { name: "tree_d", h: 7.5 }],
    pine: [{ name: "tree_pine_a", h: 13 }, { name: "tree_pine_group", h: 15 }],
    bush: [{ name: "bush_b", h: 1.2 }, { name: "bush_d", h: 1.4 }],
    rock: [{ name: "rock_large_a", h: 2.6 }, { name: "rock_large_b", h: 2.2 }, { name: "rock_a", h: 1.4 }],
  },
  coast: {
    broadleaf: [{ name: "tree_olive_b", h: 6 }, { name: "tree_c", h: 7.5 }, { name: "tree_willow", h: 7, w: 0.4 }, { name: "tree_palm", h: 9, w: 0.25 }],
    pine: [{ name: "tree_pine_a", h: 12 }],
    poplar: [{ name: "tree_cypress", h: 9 }],
    bush: [{ name: "bush_b", h: 1.2 }, { name: "bush_d", h: 1.4 }],
    rock: [{ name: "rock_coast_b", h: 1.4 }, { name: "rock_coast_a", h: 1.2 }, { name: "rocks_coast_small", h: 0.5, w: 0.6 }],
    dune: [{ name: "dune_grass", h: 0.9 }],
  },
  vineyard: {
    broadleaf: [{ name: "tree_olive_a", h: 5 }, { name: "tree_olive_b", h: 5 }, { name: "tree_c", h: 7, w: 0.3 }],
    pine: [{ name: "tree_pine_a", h: 11 }],
    poplar: [{ name: "tree_cypress", h: 10 }],
    bush: [{ name: "bush_b", h: 1.1 }, { name: "bush_d", h: 1.3 }],
    rock: [{ name: "rock_a", h: 1.1 }, { name: "rock_sand_a", h: 1, w: 0.5 }],
  },
  canyon: {
    broadleaf: [
      { name: "tree_acacia", h: 6 },
      { name: "dead_tree_a", h: 5, w: 0.6 },
      { name: "dead_tree_b", h: 4, w: 0.5 },
      { name: "dead_tree_c", h: 3.5, w: 0.5 },
    ],
    pine: [{ name: "tree_d", h: 5 }],
    poplar: [{ name: "cactus_a", h: 3.2 }, { name: "cactus_b", h: 1.8, w: 0.6 }],
    bush: [{ name: "cactus_c", h: 0.9 }, { name: "cactus_d", h: 1.2 }, { name: "rock_sand_b", h: 0.8, w: 0.6 }],
    rock: [
      { name: "rock_red_a", h: 4 },
      { name: "rock_red_b", h: 3.5 },
      { name: "rock_red_c", h: 2.5 },
      { name: "rock_sand_a", h: 1.5, w: 0.6 },
      { name: "rock_red_tall", h: 12, w: 0.12, s: 0.55 },
    ],
  },
  winter: {
    broadleaf: [{ name: "tree_birch_snow", h: 9 }, { name: "birch_dead_snow", h: 6, w: 0.4 }, { name: "dead_tree_snow", h: 6, w: 0.3 }],
    pine: [{ name: "tree_pine_snow", h: 9 }],
    poplar: [{ name: "dead_tree_snow", h: 7 }],
    bush: [{ name: "bush_snow", h: 1.2 }],
    rock: [{ name: "rock_snow", h: 1.5 }],
  },
  farmland: {
    broadleaf: [{ name: "tree_a", h: 9 }, { name: "tree_c", h: 8.5 }, { name: "tree_d", h: 8 }, { name: "tree_willow", h: 8, w: 0.3 }],
    pine: [{ name: "tree_pine_a", h: 12 }],
    bush: [{ name: "bush_b", h: 1.4 }, { name: "bush_d", h: 1.6 }],
    rock: [{ name: "rock_a", h: 1.2 }],
  },
};
