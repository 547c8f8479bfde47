import type { WorldModels } from "../landscape/buildSite";

const choices = new WeakMap<WorldModels, boolean>();

/**
 * Whether a world has the model of a kilometre stone, which then replaces the stones that the road builds itself.
 * Decided once per world: both places that set stones have to agree, even if the model's file arrives late.
 */
export function hasKmStoneModel(models: WorldModels): boolean {
  let known = choices.get(models);
  if (known === undefined) choices.set(models, (known = models.has("pr_km_stone")));
  return known;
}
