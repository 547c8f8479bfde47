import type { Steps } from "../core/steps";
import { cityKeepouts } from "./city/cityKeepouts";
import { createCity } from "./city/createCity";
import { createLamps } from "./nature/lamps/createLamps";
import { landmarkFelling } from "./nature/plants/placement/landmarkViews";
import { vegetationModelNames } from "./nature/plants/vegetationModels";
import { VegetationSystem } from "./nature/plants/vegetationSystem";
import { WaterSystem } from "./nature/water/waterSystem";
import type { Footprint, WorldLayout } from "./records";
import { loadFigures } from "./riders/figure/figures";
import { markPostKeepouts } from "./routes/markPosts";
import { createBuildings } from "./scenery/buildings/createBuildings";
import { createDecor } from "./scenery/decor/createDecor";
import { decorModelNames } from "./scenery/decor/decorModelNames";
import { buildLandmarkGroup } from "./scenery/landmarks/buildLandmarkGroup";
import { landmarkKeepouts } from "./scenery/landmarks/siting/landmarkKeepouts";
import { findRouteLandmarks } from "./scenery/landmarks/siting/routeLandmarks";
import { buildSignposts } from "./scenery/signposts/buildSignposts";
import { signpostKeepouts } from "./scenery/signposts/signpostSites";
import { villageGardens } from "./scenery/villages/gardens";
import { villageKeepouts } from "./scenery/villages/homes";
import { createNameTags } from "./tags/createNameTags";
import { emptyWorld, type WorldProviders } from "./view/providers";

const keepouts = new WeakMap<WorldLayout, readonly Footprint[]>();

function* findKeepouts(layout: WorldLayout): Steps<readonly Footprint[]> {
  const city = yield* cityKeepouts(layout);
  yield* findRouteLandmarks(layout);
  layout.scenery.setFelling(landmarkFelling(layout));
  const signposts = signpostKeepouts(layout);
  yield;
  const homes = [...(yield* villageKeepouts(layout)), ...(yield* villageGardens(layout))];
  return [...landmarkKeepouts(layout), ...signposts, ...homes, ...markPostKeepouts(layout.route), ...city];
}

/** Everything that stands in a world, for rides, tests, benches and pictures alike. */
export const fullWorld: WorldProviders = {
  ...emptyWorld,
  vegetationModelNames,
  createVegetation: (...site) => VegetationSystem.steps(...site),
  createWater: (layout, textures, sunDir, reflections) => new WaterSystem(layout, textures, sunDir, reflections),
  *decorModelNames(layout, preset) {
    yield* findRouteLandmarks(layout);
    return decorModelNames(layout, preset);
  },
  createBuildings,
  createDecor,
  createCity,
  createLamps,
  *landmarkKeepouts(layout) {
    const circles = keepouts.get(layout) ?? (yield* findKeepouts(layout));
    keepouts.set(layout, circles);
    return circles;
  },
  buildLandmarkGroup,
  buildSignposts,
  createNameTags,
  loadFigures,
};
