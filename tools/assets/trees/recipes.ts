import { fullAndLow, type PartsBuilder } from "../kit/modelRecipes";
import type { Recipes } from "../recipes";
import { conifer, spruce } from "./conifer";

const trees: Record<string, PartsBuilder> = {
  tn_fichte: (name, isLow) => conifer(name, spruce, isLow),
};

export const recipes: Recipes = Object.assign({}, ...Object.entries(trees).map(([name, build]) => fullAndLow(name, build))) as Recipes;
