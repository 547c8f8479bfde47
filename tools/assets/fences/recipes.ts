import { decorRecipes } from "../kit/decorRecipes";
import { builders, type PartsBuilder } from "../kit/modelRecipes";
import type { Recipes } from "../recipes";
import { dryWall, wallForms } from "./dryWalls";
import { paleForms, pales, picketForms, pickets, railForms, rails } from "./pales";

const fences: Record<string, PartsBuilder> = { ...builders(paleForms, pales), ...builders(picketForms, pickets), ...builders(railForms, rails), ...builders(wallForms, dryWall) };

export const names: readonly string[] = Object.keys(fences);

export const recipes: Recipes = decorRecipes(fences);
