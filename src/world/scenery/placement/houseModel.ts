import type { WorldModels } from "../../landscape/buildSite";
import type { ThemePreset, VillageHouse } from "../../records";
import { themePresets } from "../../routes/themes";
import type { PropSpec } from "../catalog/propSpec";
import { propModels } from "../catalog/propModels";
import { themeCatalogProps } from "../catalog/themeCatalogProps";
import { themeDecorKits } from "../catalog/themeDecorKits";
import { pickSeeded } from "./draws";
import type { ModelShelf } from "./modelShelf";

/**
 * Models chosen for houses, for each set of world models. They are kept, since code that builds houses and code that
 * places models have to agree, also when a file arrives between the two.
 */
const choices = new WeakMap<WorldModels, Map<VillageHouse, string | undefined>>();

/** The model that stands for a house, or undefined: then the program builds it. */
export function houseModel(shelf: ModelShelf, theme: ThemePreset, house: VillageHouse): string | undefined {
  let known = choices.get(shelf.models);
  if (!known) choices.set(shelf.models, (known = new Map()));
  if (!known.has(house)) known.set(house, choose(shelf, theme, house)?.name);
  return known.get(house);
}

/**
 * Scale, at most 1, at which a model is no longer than 1.3 times the longer side of a house's plot. Catalogue models
 * that would shrink below `smallest` aren't chosen.
 */
export const plotScale = ({ w, d }: VillageHouse, longestM: number): number =>
  Math.min(1, (Math.max(w, d) * 1.3) / longestM);
const smallest = 0.8;

function choose(shelf: ModelShelf, theme: ThemePreset, house: VillageHouse): PropSpec | undefined {
  const kit = themeDecorKits[theme.id];
  const catalog = themeCatalogProps(theme.id);
  const own = (specs: readonly (PropSpec | undefined)[]) =>
    specs.filter((spec) => spec !== undefined).filter(({ name }) => shelf.has(name));
  const fitting = (specs: readonly PropSpec[]) =>
    specs.filter(({ name }) => {
      const size = shelf.size(name);
      return size && plotScale(house, Math.max(size.x, size.z)) >= smallest;
    });
  const pick = (specs: readonly PropSpec[], seed: number) =>
    pickSeeded(specs, Math.round(house.x), Math.round(house.z), seed);
  if (house.kind === "church")
    return pick([...own(kit.church ? [propModels.church] : []), ...fitting(catalog.churches)], 41);
  if (house.kind === "barn") return pick([...own([kit.barn]), ...fitting(catalog.barns)], 43);

  const fromCatalog = fitting(catalog.houses);
  const homes = [...own(kit.houses), ...fromCatalog];
  const share = theme.village.models ?? themePresets[theme.id].village.models ?? 0;
  const modelled = Math.min(0.8, share + (share > 0 ? Math.min(0.1, 0.03 * fromCatalog.length) : 0));
  return house.pick < modelled
    ? homes[Math.min(homes.length - 1, Math.floor((house.pick / modelled) * homes.length))]
    : undefined;
}
