import { decorRecipes } from "../kit/decorRecipes";
import type { PartsBuilder } from "../kit/modelRecipes";
import type { Recipes } from "../recipes";

const boats: Record<string, PartsBuilder> = {};

export const names: readonly string[] = Object.keys(boats);

export const recipes: Recipes = decorRecipes(boats);
