import { glb } from "../kit/glb";
import { modelFile } from "../kit/modelRecipes";
import type { Recipes } from "../recipes";
import { aeroMeasures, buildAero } from "./aero";
import { beachMeasures, buildBeach } from "./beach";
import { buildCruiser, cruiserMeasures } from "./cruiser";
import { levels } from "./detail";
import { buildGravel, gravelMeasures } from "./gravel";
import type { BikeName, Measures } from "./layout";
import { buildMamachari, mamachariMeasures } from "./mamachari";
import { buildStadtrad, stadtradMeasures } from "./stadtrad";
import { bikeModel, type Workbench } from "./workbench";

const bikes: Readonly<Record<BikeName, readonly [Measures, (bench: Workbench) => void]>> = {
  aero: [aeroMeasures, buildAero],
  gravel: [gravelMeasures, buildGravel],
  cruiser: [cruiserMeasures, buildCruiser],
  beach: [beachMeasures, buildBeach],
  stadtrad: [stadtradMeasures, buildStadtrad],
  mamachari: [mamachariMeasures, buildMamachari],
};

export const recipes: Recipes = Object.fromEntries(
  Object.entries(bikes).flatMap(([name, [measures, build]]) =>
    levels.map(
      ({ suffix, detail }) =>
        [
          modelFile(`bike_${name}${suffix}`),
          async () => glb(bikeModel(name as BikeName, measures, detail, build)),
        ] as const,
    ),
  ),
);
