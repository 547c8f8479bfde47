import { decorRecipes } from "../kit/decorRecipes";
import { builders, type PartsBuilder } from "../kit/modelRecipes";
import type { Recipes } from "../recipes";
import { rowingBoat, rowingBoats } from "./rowing";

const boats: Record<string, PartsBuilder> = { ...builders(rowingBoats, rowingBoat) };

export const names: readonly string[] = Object.keys(boats);

export const recipes: Recipes = decorRecipes(boats);
