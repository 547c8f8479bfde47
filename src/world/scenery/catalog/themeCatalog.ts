import type { ThemeId } from "../../records";
import type { CatalogCategory, CatalogEntry } from "./catalogEntry";
import { assetAllowedInTheme } from "./climate";
import { sceneryCatalog } from "./sceneryCatalog";

export function isInTheme({ name, themes }: CatalogEntry, theme: ThemeId): boolean {
  return (themes === "all" || themes.includes(theme)) && assetAllowedInTheme(name, theme);
}

/** Returns a theme's models of some categories, in the catalog's order. */
export function catalogByCategory(theme: ThemeId, ...categories: readonly CatalogCategory[]): CatalogEntry[] {
  return sceneryCatalog.filter((entry) => categories.includes(entry.category) && isInTheme(entry, theme));
}

/** Names of the files to load, lighter models included. */
export function catalogModelNames(theme: ThemeId, categories: readonly CatalogCategory[]): string[] {
  return catalogByCategory(theme, ...categories).flatMap(modelNames);
}

export function modelNames({ name, lowName }: CatalogEntry): string[] {
  return lowName ? [name, lowName] : [name];
}
