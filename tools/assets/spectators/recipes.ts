import { figureRecipes } from "../kit/decorRecipes";
import type { Recipes } from "../recipes";
import { crowd } from "./crowd";
import { spectator } from "./spectator";

export const names: readonly string[] = Object.keys(crowd);

export const recipes: Recipes = Object.assign({}, ...Object.entries(crowd).map(([name, who]) => figureRecipes(name, (isLow) => spectator(name, who, isLow)))) as Recipes;
