import { decorRecipes } from "../kit/decorRecipes";
import { builders } from "../kit/modelRecipes";
import type { Recipes } from "../recipes";
import { home } from "./home";
import { homeForms } from "./homeForms";

const houses = { ...builders(homeForms, home) };

export const names: readonly string[] = Object.keys(houses);

export const recipes: Recipes = decorRecipes(houses);
