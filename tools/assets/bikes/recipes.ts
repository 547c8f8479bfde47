import { glb } from "../kit/glb";
import { modelFile } from "../kit/modelRecipes";
import type { Recipes } from "../recipes";
import { levels } from "./detail";
import { buildGravel, gravelMeasures } from "./gravel";
import type { BikeName, Measures } from "./layout";
import { bikeModel, type Workbench } from "./workbench";

const bikes: Partial<Record<BikeName, readonly [Measures, (bench: Workbench) => void]>> = {
  gravel: [gravelMeasures, buildGravel],
};

export const recipes: Recipes = Object.fromEntries(Object.entries(bikes).flatMap(([name, [measures, build]]) => levels.map(({ suffix, detail }) =>
  [modelFile(`bike_${name}${suffix}`), async () => glb(bikeModel(name as BikeName, measures, detail, build))] as const)));
