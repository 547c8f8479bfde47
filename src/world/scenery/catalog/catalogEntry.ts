import type { ThemeId } from "../../records";

export type CatalogCategory =
  | "prop"
  | "rock"
  | "animal"
  | "tree"
  | "bush"
  | "fence"
  | "flower"
  | "grass"
  | "boat"
  | "conifer"
  | "crop"
  | "landmark"
  | "house"
  | "barn"
  | "vehicle"
  | "bench"
  | "church"
  | "windmill"
  | "farmhouse"
  | "hut"
  | "lamp";

/**
 * A model that worlds may show. It stands on its lowest point and faces +Z; what is lined up, such as a fence, lies
 * along X.
 */
export interface CatalogEntry {
  /** Also the name of its file. */
  name: string;
  category: CatalogCategory;
  themes: readonly ThemeId[] | "all";
  /** Height to which it is scaled. Single copies may be a little larger or smaller. */
  heightM: number;
  /** Its weight in the draw among models that it competes with; 1 without. */
  weight?: number;
  /** A lighter model that stands in for it at low detail. */
  lowName?: string;
  /** For those who make the model: in German, only where the name doesn't say it all. */
  note?: string;
}

interface More extends Pick<CatalogEntry, "weight" | "lowName" | "note"> {
  /** Whether there is a lighter model of the same name, followed by "_low". */
  low?: true;
}

export function entry(
  name: string,
  category: CatalogCategory,
  heightM: number,
  themes: CatalogEntry["themes"],
  { low, ...more }: More = {},
): CatalogEntry {
  return { name, category, heightM, themes, ...(low && { lowName: `${name}_low` }), ...more };
}
