import { optional, type Steps } from "../../core/steps";
import { loadWorldModel } from "../files/models/worldModels";
import { fullWorld } from "../fullWorld";
import { worldLayoutSteps } from "../landscape/worldLayout";
import { currentQuality } from "../quality/preset";
import type { RouteEntry, WorldLayout } from "../records";
import { bakePeople } from "../riders/crowd/bakePeople";
import { pedestrianScene } from "../riders/crowd/scenes";
import { placeEggs } from "../scenery/eggs/routeEggs";
import { tileM, toSquare } from "../space/cells";
import { farStepM } from "../terrain/tiles/groundMix";
import { wakeLand } from "../terrain/tiles/tileGeometry";

/**
 * Lays out a route, finds the places of what stands and grows there, as far as they depend on the land alone, and gets
 * its models and people ready: a ride that begins on it needn't.
 */
export function* surveyWorld(def: RouteEntry): Steps<WorldLayout> {
  const layout = yield* worldLayoutSteps(def);
  yield* optional("The ride has to look for these places itself.", function* () {
    const { scenery, route, theme } = layout;
    for (const name of [
      ...fullWorld.vegetationModelNames(theme.id),
      ...(yield* fullWorld.decorModelNames(layout, currentQuality())),
    ])
      void loadWorldModel(name);
    scenery.setFootprints(yield* fullWorld.landmarkKeepouts(layout));
    yield* placeEggs(layout, () => true);
    const { x, z } = route.pointAt(0);
    // All that grows within sight of the start.
    const startM = currentQuality().veg.treeFar;
    for (let ix = Math.floor((x - startM) / tileM); ix <= (x + startM) / tileM; ix++) {
      for (let iz = Math.floor((z - startM) / tileM); iz <= (z + startM) / tileM; iz++) {
        if (toSquare(ix * tileM, iz * tileM, tileM, x, z) > startM) continue;
        yield* scenery.tileSteps(ix, iz);
        yield* wakeLand(layout, ix * tileM, iz * tileM, farStepM);
      }
    }
    void bakePeople(pedestrianScene(theme.id, def.city !== undefined));
  });
  return layout;
}
