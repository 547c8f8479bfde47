import type { Steps } from "../../../../core/steps";
import { isDryAndLevel } from "../../../landscape/groundUse";
import type { Place } from "../../../records";
import { hasRoadside } from "../../../routes/routePlace";
import { footpathReachM } from "../../../routes/villageReach";
import { villageHomes } from "../../villages/homes";
import type { SectionPlacer } from "../../placement/sectionPlacer";
import type { EggSink } from "../eggSink";
import { troddenEarth } from "../troddenEarth";

/** Distance of a footpath from the road's middle, between the road's posts and street lamps. */
const besideM = 6.3;
const halfM = 0.7;
const everyM = 2.8;

/** Lays paths of bare ground along a village's street: where people walk, no grass grows. */
export function* placeFootpaths(placer: SectionPlacer, { decal, group }: Pick<EggSink, "decal" | "group">): Steps {
  const {
    world,
    world: { def, route },
    section: { villages },
    groundAt,
  } = placer;
  for (const village of villages) {
    if (villageHomes(world, village).houses.length === 0) continue;
    const centreM = def.villages[village].at * route.length;
    const reachM = footpathReachM(def.villages[village]);
    for (const side of [-1, 1]) {
      let path: Place[] = [];
      const lay = () => {
        if (path.length > 3) decal.push(troddenEarth(placer, path, halfM, group.position, everyM));
        path = [];
      };
      for (let atM = centreM - reachM; atM <= centreM + reachM; atM += everyM) {
        const place = placer.ground.side(atM, side * besideM);
        const isOpen =
          (route.loop || (atM > 0 && atM < route.length)) &&
          hasRoadside(world, route.wrap(atM)) &&
          !placer.ground.isInEvent(...place) &&
          isDryAndLevel(world, ...place, { aboveWaterM: 0 }, groundAt);
        if (isOpen) path.push(place);
        else lay();
      }
      lay();
      yield;
    }
  }
}
