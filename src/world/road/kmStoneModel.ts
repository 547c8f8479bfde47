import type { WorldModels } from "../landscape/buildSite";

const choices = new WeakMap<WorldModels, boolean>();

/** Whether models of kilometre stones stand in a world, in place of the road's own. Decided once: whoever sets either has to agree, also when the file arrives late. */
export function hasKmStoneModel(models: WorldModels): boolean {
  let known = choices.get(models);
  if (known === undefined) choices.set(models, (known = models.has("pr_km_stone")));
  return known;
}
