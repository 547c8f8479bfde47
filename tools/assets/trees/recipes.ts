import { detailOf } from "../kit/growth/detail";
import { builders, modelRecipes, type PartsBuilder } from "../kit/modelRecipes";
import type { Recipes } from "../recipes";
import { bare } from "./bare";
import { bareForms } from "./bareForms";
import { broadleaf } from "./broadleaf";
import { broadleafForms } from "./broadleafForms";
import { conifer, coniferGroup } from "./conifer";
import { coniferForms } from "./coniferForms";
import { fallen, stump } from "./deadWood";
import { fallenWood, stumps } from "./deadWoodForms";
import { flatCrown } from "./flatCrown";
import { flatCrownForms } from "./flatCrownForms";

const withLow: Record<string, PartsBuilder> = {
  ...builders(coniferForms.near, (name, form, isLow) => conifer(name, form, detailOf(isLow))),
  ...builders(flatCrownForms.near, (name, form, isLow) => flatCrown(name, form, detailOf(isLow))),
  ...builders(bareForms.near, bare),
  ...builders(stumps.near, stump),
  ...builders(fallenWood.near, fallen),
  ...builders(broadleafForms.near, (name, form, isLow) => broadleaf(name, form, detailOf(isLow))),
};

/** Common trees have one form for all distances. */
const plain: Record<string, PartsBuilder> = {
  ...builders(coniferForms.plain, (name, form) => conifer(name, form, "plain")),
  ...builders(flatCrownForms.plain, (name, form) => flatCrown(name, form, "plain")),
  ...builders(bareForms.plain, bare),
  ...builders(stumps.plain, stump),
  ...builders(fallenWood.plain, fallen),
  tree_pine_group: (name) => coniferGroup(name, coniferForms.plain.tree_pine_a),
  ...builders(broadleafForms.plain, (name, form) => broadleaf(name, form, "plain")),
};

export const names: readonly string[] = [...Object.keys(withLow), ...Object.keys(plain)];

export const recipes: Recipes = modelRecipes(withLow, plain);
