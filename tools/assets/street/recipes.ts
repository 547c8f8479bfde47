import { decorRecipes } from "../kit/decorRecipes";
import { builders, type PartsBuilder } from "../kit/modelRecipes";
import type { Recipes } from "../recipes";
import { logBench } from "./benches";
import { armLamp, armLamps } from "./lamps";

const street: Record<string, PartsBuilder> = { ...builders(armLamps, armLamp), bench_wood: logBench };

export const names: readonly string[] = Object.keys(street);

export const recipes: Recipes = decorRecipes(street);
