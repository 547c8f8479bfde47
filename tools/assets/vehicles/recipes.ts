import { decorRecipes } from "../kit/decorRecipes";
import type { PartsBuilder } from "../kit/modelRecipes";
import type { Recipes } from "../recipes";

const vehicles: Record<string, PartsBuilder> = {};

export const names: readonly string[] = Object.keys(vehicles);

export const recipes: Recipes = decorRecipes(vehicles);
