import type { ThemeId } from "../../records";
import type { CatalogCategory } from "../../scenery/catalog/catalogEntry";
import { assetAllowedInTheme } from "../../scenery/catalog/climate";
import { placementGroups } from "../../scenery/catalog/placementGroups";
import { catalogByCategory, catalogModelNames, modelNames } from "../../scenery/catalog/themeCatalog";
import { plantCatalog, type PlantKind, type PlantModelEntry } from "../plantCatalog";
import { inSeason } from "./seasons";

/** The most models of a kind, by how much a machine can draw. Kinds that are missing have no limit. */
export const modelCaps: Readonly<Record<"low" | "mid" | "high", Partial<Record<PlantKind, number>>>> = {
  low: { broadleaf: 3, pine: 3, poplar: 2, bush: 2, rock: 2, reed: 1 },
  mid: { broadleaf: 5, pine: 4, poplar: 2, bush: 3, rock: 3, reed: 2 },
  high: { broadleaf: 8, pine: 6, poplar: 3, bush: 5, rock: 5, reed: 2 },
};

const kindOf: Partial<Record<CatalogCategory, PlantKind>> = {
  tree: "broadleaf",
  conifer: "pine",
  bush: "bush",
  rock: "rock",
};
const groundCoverCategories = ["grass", "flower"] as const;

function kindOfEntry(name: string, category: CatalogCategory): PlantKind | undefined {
  if (/hedge|hecke/i.test(name)) return undefined;
  if (/reed|schilf/i.test(name)) return "reed";
  return category === "tree" && /pappel|poplar|zypresse|cypress/i.test(name) ? "poplar" : kindOf[category];
}

/** The models of each kind in a theme. Those of the scenery catalog come after the theme's own. */
export function vegetationModels(theme: ThemeId): Map<PlantKind, readonly PlantModelEntry[]> {
  const kinds = new Map<PlantKind, PlantModelEntry[]>();
  const listOf = (kind: PlantKind) => kinds.get(kind) ?? kinds.set(kind, []).get(kind)!;
  for (const [kind, entries] of Object.entries(plantCatalog[theme])) {
    listOf(kind as PlantKind).push(...entries.filter(({ name }) => assetAllowedInTheme(name, theme)));
  }
  for (const { name, category, heightM, weight, lowName } of catalogByCategory(
    theme,
    "tree",
    "conifer",
    "bush",
    "rock",
    "grass",
  )) {
    const kind = kindOfEntry(name, category);
    if (!kind || listOf(kind).some((known) => known.name === name)) continue;
    listOf(kind).push({ name, h: heightM, w: weight, low: lowName, kit: true });
  }
  return new Map(
    Array.from(kinds, ([kind, all]) => [kind, topByWeight(inSeason(theme, kind, all), modelCaps.high[kind])]),
  );
}

/** Returns the entries with the greatest weight, at most `most` of them, in the order of the list. */
export function topByWeight(entries: readonly PlantModelEntry[], most = Infinity): readonly PlantModelEntry[] {
  if (entries.length <= most) return entries;
  const weightOf = ({ w = 1, kit }: PlantModelEntry) => (kit ? 1.15 * w : w);
  const kept = new Set(entries.toSorted((a, b) => weightOf(b) - weightOf(a)).slice(0, most));
  return entries.filter((entry) => kept.has(entry));
}

/** For each entry, which of the kept ones stands in its place: itself, or one of about its height. */
export function standIns(entries: readonly PlantModelEntry[], kept: readonly PlantModelEntry[]): number[] {
  return entries.map((entry) => {
    const unlike = (other: PlantModelEntry) => (other === entry ? -1 : Math.abs(other.h - entry.h));
    return kept.indexOf(kept.reduce((best, other) => (unlike(other) < unlike(best) ? other : best)));
  });
}

/** Files to load before a world's plants are made: also those of the grass around the rider and of far fields. */
export function vegetationModelNames(theme: ThemeId): string[] {
  return [
    ...new Set([
      ...[...vegetationModels(theme).values()].flat().flatMap(({ name, low }) => (low ? [name, low] : [name])),
      ...catalogModelNames(theme, groundCoverCategories),
      ...(placementGroups(theme).get("fieldTile") ?? []).flatMap(modelNames),
    ]),
  ];
}
