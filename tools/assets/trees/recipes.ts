import { type Detail, detailOf } from "../kit/growth/detail";
import { builders, modelRecipes, type PartsBuilder } from "../kit/modelRecipes";
import type { Recipes } from "../recipes";
import { bare } from "./bare";
import { bareForms } from "./bareForms";
import { broadleaf } from "./broadleaf";
import { broadleafForms, cypressForms } from "./broadleafForms";
import { conifer, coniferGroup } from "./conifer";
import { coniferForms } from "./coniferForms";
import { cypress } from "./cypress";
import { fallen, stump } from "./deadWood";
import { fallenWood, stumps } from "./deadWoodForms";
import { flatCrown } from "./flatCrown";
import { flatCrownForms } from "./flatCrownForms";

const common = (isLow: boolean): Detail => (isLow ? "low" : "plain");

const withLow: Record<string, PartsBuilder> = {
  ...builders(coniferForms.near, (name, form, isLow) => conifer(name, form, detailOf(isLow))),
  ...builders(flatCrownForms.near, (name, form, isLow) => flatCrown(name, form, detailOf(isLow))),
  ...builders(broadleafForms.near, (name, form, isLow) => broadleaf(name, form, detailOf(isLow))),
  ...builders(coniferForms.plain, (name, form, isLow) => conifer(name, form, common(isLow))),
  ...builders(flatCrownForms.plain, (name, form, isLow) => flatCrown(name, form, common(isLow))),
  ...builders(cypressForms, cypress),
  ...builders(broadleafForms.plain, (name, form, isLow) => broadleaf(name, form, common(isLow))),
  tree_pine_group: (name, isLow) => coniferGroup(name, coniferForms.plain.tree_pine_a, isLow),
  ...builders(bareForms.near, bare),
  ...builders(bareForms.plain, bare),
  ...builders(stumps.near, stump),
  ...builders(fallenWood.near, fallen),
};

const plain: Record<string, PartsBuilder> = { ...builders(stumps.plain, stump), ...builders(fallenWood.plain, fallen) };

export const names: readonly string[] = [...Object.keys(withLow), ...Object.keys(plain)];

export const recipes: Recipes = modelRecipes(withLow, plain);
