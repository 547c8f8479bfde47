import { decorRecipes, figureRecipes } from "../kit/decorRecipes";
import type { Recipes } from "../recipes";
import { cafeTable } from "./carried";
import { crowd } from "./crowd";
import { spectator } from "./spectator";

export const names: readonly string[] = [...Object.keys(crowd), "pp_cafe_table"];

const figures = Object.entries(crowd).map(([name, who]) => figureRecipes(name, (isLow) => spectator(name, who, isLow)));

export const recipes: Recipes = Object.assign(decorRecipes({ pp_cafe_table: cafeTable }), ...figures) as Recipes;
