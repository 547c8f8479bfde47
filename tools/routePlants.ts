import { plantCatalog } from "../src/world/nature/plantCatalog";
import { isInSeason } from "../src/world/nature/plants/seasons";
import { vegetationModels } from "../src/world/nature/plants/vegetationModels";
import type { ThemeId } from "../src/world/records";
import { assetAllowedInTheme } from "../src/world/scenery/catalog/climate";
import { sceneryCatalog } from "../src/world/scenery/catalog/sceneryCatalog";

/** Which plants name a theme and don't grow there, with what keeps them out. Hedges stand in gardens. */
export function plantReport(theme: ThemeId): string {
  const grown = new Set([...vegetationModels(theme).values()].flat().map(({ name }) => name));
  const named = [
    ...Object.entries(plantCatalog[theme]).flatMap(([kind, entries]) => entries.map(({ name }) => ({ name, kind }))),
    ...sceneryCatalog.filter(({ themes }) => themes.includes(theme)).map(({ name, category }) => ({ name, kind: category })),
  ].filter(({ name, kind }) => /broadleaf|pine|poplar|tree|conifer|bush/.test(kind) && !grown.has(name) && !name.includes("hedge"));
  const reasons = { "`strangers` in climate.ts": [], "`strangers` in seasons.ts": [], "more frequent ones of their kind": [] } as Record<string, string[]>;
  const [climate, season, others] = Object.values(reasons);
  for (const { name, kind } of named) (!assetAllowedInTheme(name, theme) ? climate : !isInSeason(theme, name, kind) ? season : others).push(name);
  return `  plants that name ${theme} and don't grow there: ${Object.entries(reasons).map(([reason, names]) => `${names.join(", ") || "none"} (${reason})`).join("; ")}`;
}
