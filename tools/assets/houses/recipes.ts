import { decorRecipes } from "../kit/decorRecipes";
import { builders } from "../kit/modelRecipes";
import type { Recipes } from "../recipes";
import { farmhouse } from "./farmhouse";
import { home } from "./home";
import { farmhouseForms, homeForms } from "./homeForms";

const houses = { ...builders(homeForms, home), ...builders(farmhouseForms, farmhouse) };

export const names: readonly string[] = Object.keys(houses);

export const recipes: Recipes = decorRecipes(houses);
