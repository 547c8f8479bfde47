import { decorRecipes } from "../kit/decorRecipes";
import type { PartsBuilder } from "../kit/modelRecipes";
import type { Recipes } from "../recipes";

const towers: Record<string, PartsBuilder> = {};

export const names: readonly string[] = Object.keys(towers);

export const recipes: Recipes = decorRecipes(towers);
