import { glb } from "../kit/glb";
import { modelFile } from "../kit/modelRecipes";
import type { Recipes } from "../recipes";
import { people } from "./looks";
import { person } from "./person";

export const recipes: Recipes = Object.fromEntries(
  Object.entries(people).map(([name, look]) => [modelFile(name), () => glb(person(name, look))]),
);
