import { decorRecipes } from "../kit/decorRecipes";
import type { PartsBuilder } from "../kit/modelRecipes";
import type { Recipes } from "../recipes";

const yards: Record<string, PartsBuilder> = {};

export const names: readonly string[] = Object.keys(yards);

export const recipes: Recipes = decorRecipes(yards);
