import { decorRecipes } from "../kit/decorRecipes";
import { builders, type PartsBuilder } from "../kit/modelRecipes";
import type { Recipes } from "../recipes";
import { logBench } from "./benches";
import { armLamp, armLamps, modernLamp, modernLamps } from "./lamps";
import { lantern, lanterns } from "./lanterns";
import { slatBench, slatBenches } from "./slatBenches";

const street: Record<string, PartsBuilder> = {
  ...builders(armLamps, armLamp), ...builders(modernLamps, modernLamp), ...builders(lanterns, lantern), bench_wood: logBench, ...builders(slatBenches, slatBench),
};

export const names: readonly string[] = Object.keys(street);

export const recipes: Recipes = decorRecipes(street);
