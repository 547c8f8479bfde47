import { optional, type Steps } from "../../core/steps";
import { loadWorldModel } from "../files/models/worldModels";
import { fullWorld } from "../fullWorld";
import { worldLayoutSteps } from "../landscape/worldLayout";
import { currentQuality } from "../quality/preset";
import type { RouteEntry, WorldLayout } from "../records";
import { placeEggs } from "../scenery/eggs/routeEggs";
import { tileM } from "../space/cells";

/** From the start: what grows there is needed first. */
const startM = 500;

/** Lays out a route, finds the places of what stands and grows there, as far as they depend on the land alone, and sends for the models: a ride that begins on it needn't. */
export function* surveyWorld(def: RouteEntry): Steps<WorldLayout> {
  const layout = yield* worldLayoutSteps(def);
  yield* optional("The ride has to look for these places itself.", function* () {
    const { scenery, route, theme } = layout;
    for (const name of [...fullWorld.vegetationModelNames(theme.id), ...yield* fullWorld.decorModelNames(layout, currentQuality())]) void loadWorldModel(name);
    scenery.setFootprints(yield* fullWorld.landmarkKeepouts(layout));
    yield* placeEggs(layout, () => true);
    const { x, z } = route.pointAt(0);
    for (let ix = Math.floor((x - startM) / tileM); ix <= (x + startM) / tileM; ix++) {
      for (let iz = Math.floor((z - startM) / tileM); iz <= (z + startM) / tileM; iz++) yield* scenery.tileSteps(ix, iz);
    }
  });
  return layout;
}
