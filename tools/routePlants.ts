import { plantCatalog } from "../src/world/nature/plantCatalog";
import { isInSeason } from "../src/world/nature/plants/seasons";
import { vegetationModels } from "../src/world/nature/plants/vegetationModels";
import type { ThemeId } from "../src/world/records";
import { assetAllowedInTheme } from "../src/world/scenery/catalog/climate";
import { sceneryCatalog } from "../src/world/scenery/catalog/sceneryCatalog";

/**
 * Lists the trees and bushes that name a theme in their tables and still don't grow there, with what keeps them out.
 * Hedges are left out, since they stand in gardens.
 */
export function plantReport(theme: ThemeId): string {
  const grown = new Set([...vegetationModels(theme).values()].flat().map(({ name }) => name));
  const named = [
    ...Object.entries(plantCatalog[theme]).flatMap(([kind, entries]) => entries.map(({ name }) => ({ name, kind }))),
    ...sceneryCatalog
      .filter(({ themes }) => themes.includes(theme))
      .map(({ name, category }) => ({ name, kind: category })),
  ].filter(
    ({ name, kind }) =>
      /broadleaf|pine|poplar|tree|conifer|bush/.test(kind) && !grown.has(name) && !name.includes("hedge"),
  );
  const reasons: Record<string, string[]> = {};
  for (const { name, kind } of named) {
    const reason = !assetAllowedInTheme(name, theme)
      ? "`strangers` in climate.ts"
      : !isInSeason(theme, name, kind)
        ? "`strangers` in seasons.ts"
        : "more frequent ones of their kind";
    (reasons[reason] ??= []).push(name);
  }
  return `  plants that name ${theme} and don't grow there: ${
    Object.entries(reasons)
      .map(([reason, names]) => `${names.join(", ")} (${reason})`)
      .join("; ") || "none"
  }`;
}
