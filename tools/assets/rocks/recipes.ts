import { builders, modelRecipes } from "../kit/modelRecipes";
import type { Recipes } from "../recipes";
import { basalt } from "./basalt";
import { basaltForms, layeredForms, rockForms } from "./forms";
import { layered } from "./layered";
import { stones } from "./stones";

const withLow = {
  ...builders(rockForms.near, stones),
  ...builders(layeredForms.near, layered),
  ...builders(basaltForms, basalt),
};
const plain = { ...builders(rockForms.plain, stones), ...builders(layeredForms.plain, layered) };

export const names: readonly string[] = [...Object.keys(withLow), ...Object.keys(plain)];

export const recipes: Recipes = modelRecipes(withLow, plain);
